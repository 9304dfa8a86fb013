#pragma once
#include <span>
#include <string>
#include <vector>

// What a command needs to know: nothing, an item, a creature, or an item and the number of its skin.
enum class ArgMode { None, SpawnableItem, CreatureItem, SlotsItemAndSkin };

// All commands for developers. A new one is a line in the source file and its name in data/Texts: "Command KEY".
class GMCommandCatalog {
public:
    using Words = std::vector<std::string>;
    struct Entry {
        std::string_view CommandKey;
        ArgMode Mode;
        void (*Run)(const Words& words); // runs on the host; `words`: what was typed after the key
        const std::string& Label() const;
    };
    static std::span<const Entry> All();

    // "/slots castrod 3"
    static std::string BuildCommand(std::string_view commandKey, std::string_view itemKey = {},
                                    int skinIndex = -1);
};
