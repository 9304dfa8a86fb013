#pragma once
#include <map>
#include <string>
#include <vector>

struct ServerSaveObject;

// Gives each world a slot: 存档3 has the third one, worlds with other names take the free ones.
class OceanSaveNames {
public:
    // By the world's name.
    static std::map<std::string, int> Slots(const std::vector<ServerSaveObject>& saves);
    // The name for a new world, with the lowest free slot.
    static std::string Next(const std::vector<ServerSaveObject>& saves);
};
