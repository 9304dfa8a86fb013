#pragma once
#include <map>
#include <string>
#include <vector>

struct ServerSaveObject;

// Numbers for worlds, whatever they are called: 存档3 has the third slot, others take what is free.
class OceanSaveNames {
public:
    static std::map<std::string, int> Slots(const std::vector<ServerSaveObject>& saves); // by name
    // For a new world, with the lowest free slot.
    static std::string Next(const std::vector<ServerSaveObject>& saves);
};
