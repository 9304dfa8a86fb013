#pragma once
#include "appearance/Clothes.h"
#include "core/Appearance.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

struct LocalSaveObject;

// All clothes that there are, in the order in which saves and messages name them, and which of them this player has, and has
// tried on. The first hat and the first accessory are none at all.
class SkinManager : public Component {
    COMPONENT(SkinManager, Component)
public:
    // The last one for an index that only newer games know.
    static const Clothes::Piece& Get(ColoringPart part, uint8_t index);
    // What is seen there; of the skin itself, SkinOf.
    static std::array<Color, 3> ColorsOf(const Appearance& look, ColoringPart part);
    static Color SkinOf(const Appearance& look);
    // So many pieces further among those that the player has; after the last one comes the first.
    static uint8_t GetMeshIndex(ColoringPart part, uint8_t from, int toChange);

    // ---- New clothes
    static bool BringsClothes(Achievement achievement);
    static void OnNewOutfitSelected(ColoringPart part, uint8_t index);
    static bool HasUnSeenSpecificClothing(ColoringPart part);
    static bool HasUnseenClothing();

protected:
    void OnCreate() override;

private:
    struct Entry {
        bool IsUnlocked() const;

        Clothes::Piece piece;
        Achievement achievement = Achievement::None;
        bool isSeen = false;
    };
    using Entries = std::vector<Entry>;
    static Entries& Of(ColoringPart part) { return _instance->_all[static_cast<size_t>(part)]; }
    void ReadProfile(const LocalSaveObject& profile);
    void WriteProfile(LocalSaveObject& profile);

    static inline Static<Ref<SkinManager>> _instance;
    std::vector<Clothes::Piece> _bodies;
    std::vector<Clothes*> _allClothes;

    std::array<Entries, 4> _all; // for each part
};
