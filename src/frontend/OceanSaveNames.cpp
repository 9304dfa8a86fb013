#include "frontend/OceanSaveNames.h"
#include "core/SaveRecords.h"
#include <charconv>
#include <set>

static constexpr std::string_view Prefix = "存档";

static std::string NameOf(int slot) { return std::string(Prefix) + std::to_string(slot); }

// 0 if the name has no slot. The game gives names like 存档1, never 存档01.
static int SlotOf(const std::string& name) {
    int slot = 0;
    if (name.starts_with(Prefix))
        std::from_chars(name.data() + Prefix.size(), name.data() + name.size(), slot);
    return slot > 0 && name == NameOf(slot) ? slot : 0;
}

static int FirstFree(const std::set<int>& taken) {
    int slot = 1;
    while (taken.contains(slot)) slot++;
    return slot;
}

std::map<std::string, int> OceanSaveNames::Slots(const std::vector<ServerSaveObject>& saves) {
    std::map<std::string, int> slots;
    std::set<int> taken;
    for (const ServerSaveObject& save : saves)
        if (int slot = slots[save.Name] = SlotOf(save.Name)) taken.insert(slot);
    for (auto& [name, slot] : slots)
        if (slot == 0) taken.insert(slot = FirstFree(taken));
    return slots;
}

std::string OceanSaveNames::Next(const std::vector<ServerSaveObject>& saves) {
    std::set<int> taken;
    for (const auto& [name, slot] : Slots(saves)) taken.insert(slot);
    return NameOf(FirstFree(taken));
}
