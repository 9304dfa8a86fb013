/*
 * Loads the tree of sound groups once, at first use, and translates between a group's name and its
 * index. A parent always has a lower index than its children, because a group can only name one
 * that is already in the list.
 */
#include "engine/sound/SoundGroup.h"
#include "engine/core/Format.h"
#include "engine/data/Asset.h"

static constexpr const char* File = "Sounds/Groups.json";

namespace {
struct Group {
    std::string name;
    int parent;
};
} // namespace

static int IndexIn(const std::vector<Group>& groups, std::string_view name) {
    for (size_t i = 0; i < groups.size(); i++)
        if (groups[i].name == name) return static_cast<int>(i);
    return -1;
}

static std::vector<Group> LoadGroups() {
    std::vector<Group> groups;
    Json json;
    Assets::Read(File, json);
    ReadContext context(File);
    for (const Json& item : json.Items()) {
        int parent = IndexIn(groups, item.Text());
        if (parent < 0 && !groups.empty()) context.Report(item, "a group named above was expected");
        // The first group becomes the root, whatever its text says; later ones with an unknown
        // parent go right below it. Groups beyond Max are dropped, as the mixer's arrays have no
        // place for them.
        if (groups.size() < SoundGroup::Max)
            groups.push_back({item.Key(), groups.empty() ? -1 : std::max(parent, 0)});
    }
    // Index 0 must exist even without a usable file.
    if (groups.empty()) groups.push_back({"Master", -1});
    return groups;
}

static const std::vector<Group>& Groups() {
    static const std::vector<Group> groups = LoadGroups();
    return groups;
}

// Gives -1 for an unknown name, which Name and Parent don't accept.
int SoundGroup::Find(std::string_view name) { return IndexIn(Groups(), name); }
std::string_view SoundGroup::Name(int index) { return Groups()[index].name; }
int SoundGroup::Parent(int index) { return Groups()[index].parent; }

bool ValueTraits<SoundGroup>::Read(SoundGroup& value, const Json& json, ReadContext& context) {
    int index = SoundGroup::Find(json.Text());
    if (index < 0) return context.Report(json, Format("there is no sound group \"{}\"", json.Text()));
    value.index = index;
    return true;
}
void ValueTraits<SoundGroup>::Write(const SoundGroup& value, JsonWriter& writer) {
    writer.Text(SoundGroup::Name(value.index));
}
