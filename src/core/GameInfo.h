#pragma once
#include "engine/core/World.h"
#include "engine/data/Value.h"
#include "engine/physics/SurfaceGrip.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

class AttachmentInfo;
class BaitInfo;
class Camera;
class Creature;
class Item;
class Template;
class Texture;

// What everybody reads about the game: its tuning values, the templates that code needs by name, and the numbers that
// baits, attachments, creatures and items have in messages and saves. Stands first in the scene "Game", so that it is
// there before anything asks.
//     GameInfo::Instance->LevelLayer          GameInfo::IDToItem(id)
class GameInfo : public Component {
    COMPONENT(GameInfo, Component)
public:
    static inline Static<Ref<GameInfo>> Instance;

    // ---- Templates
    Template* PlayerTemplate = nullptr;
    Template* DeadPlayerTemplate = nullptr;
    Template* ClientTemplate = nullptr; // one for each connection
    Template* ServerTemplate = nullptr;
    Template* WorldTextTemplate = nullptr;
    Template* CheatQuestItem = nullptr; // taken by whoever wants anything, while cheats are on

    // ---- Layers
    LayerMask LevelLayer; // the ground and what stands on it
    LayerMask ItemLayer, ItemPartLayer, ItemAndInHandLayer, InteractableLayer;
    LayerMask ProjectileHitLayer, NpcProjectileHitLayer; // what shots of players and of everyone else hit
    LayerMask CanJumpOnLayers, LegStepOnLayers;
    LayerMask AffectedByExplosionLayer;
    LayerMask BoatLayer, NpcLayer;
    LayerMask PlayerLayer, PlayerLayers; // other players, and this device's too

    // ---- Play
    float MinVelForItemsToHavePlayerColWhenLow = 3; // slower items near the ground let players pass
    float HeadShotDamageMulti = 1.5f;
    float PlayerKillForce = 250, PlayerDeathForceMultiFromCreature = 20;
    float BoatProjectileForce = 20; // newton seconds, of a shot or a blow
    float MaxItemVel = 40;
    SurfaceGrip HoldingPhysicsMat{0, 0};        // of held items, which glide along walls
    Curve CooknessWorthCurve, CooknessEatCurve; // from raw, 0, over done, 1, to burnt, 2
    float SnapToServerTime = 0.25f;             // in which a body glides to where its host has it
    Curve SnapToServerCurve;
    Vec2 DefaultMinMaxFishVelForDamage{4, 20}; // of thrown creatures
    float DefaultVelDamageMulti = 0.5f;

    // ---- Looks and sounds
    Curve BloodDecalSizeMulti; // by damage
    Color RedColor, GreenColor, OrangeColor, MiniBossColor, CommonColor, RareColor, LegendaryColor;
    Gradient DripGradient; // of texts about rare variants
    // What the cameras of the inventory and the journal draw into.
    std::shared_ptr<Texture> InventoryTexture, JournalTexture;
    std::string DefaultStepSound, WaterStepSound, BoatStepSound;
    int StepSoundCount = 1;

    // ---- Catalogue: the same order on every machine, for places in these lists travel in messages and saves. What
    // isn't listed has the place 255.
    // The empty bait, then the others by price.
    static const std::vector<BaitInfo*>& AllBaits() { return Instance->_allBaits; }
    static uint8_t GetIndexOfBait(const BaitInfo* bait);
    // By name.
    static const std::vector<AttachmentInfo*>& AllAttachments() { return Instance->_allAttachments; }
    static uint8_t GetIndexOfAttachment(const AttachmentInfo* attachment);

    // Items are the originals of their templates: Instantiate(&item->object).
    static Item* IDToItem(uint8_t id); // none when there is no such kind
    static Item* GetSpawnable(std::string_view spawnKey);
    static const std::vector<Item*>& GetAllSpawnables() { return Instance->_allItems; }
    static std::string ToSpawnKey(std::string_view name); // "Cast Rod" is "castrod"

    // Those of the journal: bosses last, then by worth.
    static int AllCreatureCount() { return static_cast<int>(Instance->_allCreatures.size()); }
    static Creature* GetCreature(int index);
    static bool HasKilledAllCreatures(bool checkDrip);
    static int KilledCreaturesCount(bool checkDrip);
    static void ToggleAllCreaturesKilled(bool to, bool drip);

    // ---- While the game runs
    static inline Static<float> TickMulti{0.0f};           // physics steps per network tick
    static inline Static<float> FixedTimeMultiplier{0.0f}; // physics steps per second
    static inline Static<Ref<Camera>> CurCamera;           // that shows the player's view, if any
    static inline Static<int> Seed{0};                     // of the world

    static void GenerateSeed();

protected:
    void OnCreate() override;

private:
    void MakeTextures();
    void ListBaits();
    void ListItems();
    void ListCreatures();

    BaitInfo* _emptyBait = nullptr;
    std::vector<BaitInfo*> _defaultBaits; // what rods bring along; nobody owns or buys them

    std::vector<BaitInfo*> _allBaits;
    std::vector<AttachmentInfo*> _allAttachments;
    std::vector<Item*> _allItems;
    std::vector<Creature*> _allCreatures;
};
