#include "core/GameInfo.h"
#include "core/RigidbodySync.h"
#include "core/Server.h"
#include "creatures/Creature.h"
#include "engine/core/Format.h"
#include "engine/math/Math.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "fishing/Bait.h"
#include "fishing/FishingRod.h"
#include "items/LookAtPrompt.h"
#include "player/Player.h"
#include "player/PlayerInventory.h"
#include "player/PlayerUI.h"
#include "texts/LocalizationManager.h"
#include "world/WaterManager.h"

// The rod is raised until the catch hangs this far ahead, over dry ground if there is any. So it doesn't fall back into
// the sea when it is let go at the end of a jetty. A player whose toes are over the water swings it over the shoulder.
static constexpr float PlacesForCatch[] = {1.1f, 0.8f, 0.5f}, PlaceBehind = -0.9f;
static constexpr float RoomForCatch = 0.5f; // metres of dry ground on all sides, or it hops back at once
static constexpr float LineForRaising = 4, LineForLanding = 1.5f; // metres of line that are still out
static constexpr float DeepestGround = 2.5f;                      // metres below the player's middle
static constexpr float RaisingSpeed = 1;                          // ways a second
static constexpr float RaisingHaste = 4;  // share of that speed for each metre that the catch is too far away
static constexpr double LongestSwing = 2; // seconds that a catch takes to swing in

bool FishingRod::HasCatchWithin(float lineOut) const {
    const Item* item = _bait->ItemOnBait();
    const auto* creature = item ? item->Get<Creature>() : nullptr;
    return item && !(creature && creature->IsBoss()) && _bait->LineLength() < _minLineLength + lineOut;
}

bool FishingRod::HasCatchAtTip() const { return HasCatchWithin(LineForLanding); }

// ---- Letting go

void FishingRod::ReleaseItem(const Item* item) {
    if (!item || item != _bait->ItemOnBait()) return;
    if (IsHeldHere() && IsSwingingIn(*item)) {
        if (_letGoBy == 0) _letGoBy = Time::Now() + LongestSwing;
        if (Time::Now() < _letGoBy) return;
    }
    LetGo();
}

bool FishingRod::IsSwingingIn(const Item& item) const {
    if (!HasCatchAtTip()) return false;
    std::optional<float> place = PlaceForCatch(true);
    return place && (MetresAhead(item.object.Position()) > *place + RoomForCatch / 2 ||
                     !HasRoomOnShore(item.object.Position(), RoomForCatch / 2));
}

void FishingRod::LetGo() {
    _letGoBy = 0;
    Ref<Item> released = _bait->ItemOnBait();
    bool isNear = HasCatchAtTip();
    if (IsServer()) {
        if (IsHeldHere()) ServerReleaseItem(); // at once, or the line would pull the catch back
    } else {
        if (IsHeldHere()) Server::Instance->ReleaseItemFromBait(this);
        _bait->OnRemoveBaitJoint(released);
    }
    if (isNear && IsHeldHere()) Lay(*released);
}

void FishingRod::Lay(Item& released) const {
    // On the line, a catch hangs through the planks of a jetty, and would stay below them.
    const GameInfo& info = **GameInfo::Instance;
    Vec3 place = released.object.Position(), above = place;
    above.y = std::max(place.y, Holder()->Eyes().position.y);
    if (Hit deck = Physics::Linecast(above, place, info.LevelLayer | info.BoatLayer, Triggers::Ignore))
        place = deck.point + Vec3::Up * released.ModelHeight();
    // It lies across the view. So a crab, which walks to its right, comes inland.
    Quat across = Holder()->CurPlayerRot() * Quat::Euler(0, 90, 0);
    released.RigidbodySync()->StartSimulateLocal(place, across);
}

void FishingRod::ShowCatch(Item* item) {
    if (item == _shownCatch.Get()) return;
    _shownCatch = item;
    if (!item) return PlayerUI::HideLookAtText(this);
    std::string text =
        Format("{0}\n{1:0.##} {2} · ${3}", item->GetName(), item->Weight() * item->RandomizedWeight(),
               LocalizationManager::KilogramLocalized(), item->TotalWorth());
    PlayerUI::SetLookAtText(LookAtPrompt{.text = text,
                                         .place = LookAtPrompt::Place::BesideTarget,
                                         .source = this,
                                         .target = &item->object,
                                         .item = item,
                                         .isDrip = item->IsDrip()});
}

void FishingRod::ServerReleaseItem() {
    if (!_bait || !GameInfo::Instance) return; // when the game ends, both may go first
    Item* item = _bait->ServerItemOnBait();
    if (!item) return;
    item->SetAttachedRod(nullptr);
    if (Holder() && Holder()->Inventory())
        Holder()->Inventory()->ServerOnBaitUsed(*item, GameInfo::GetIndexOfBait(_bait->Info()));
}

// ---- Raising the rod

// The catch's weight, the kind of rod and the direction of the view all change where the catch hangs.
void FishingRod::Raise() {
    float haste = -1;
    if (HasCatchWithin(LineForRaising)) {
        float excess = MetresAhead(TipPosition()) - PlaceForCatch(_letGoBy > 0).value_or(PlacesForCatch[0]);
        haste = std::clamp(excess * RaisingHaste, -1.0f, 1.0f);
    }
    _raise = Clamp01(_raise + haste * RaisingSpeed * Time::Delta());
}

float FishingRod::MetresAhead(Vec3 place) const {
    return Dot(place - Holder()->Eyes().position, Holder()->CurPlayerRot().Forward());
}

std::optional<float> FishingRod::PlaceForCatch(bool isLetGo) const {
    auto hasRoom = [this](float ahead) {
        return HasRoomOnShore(Holder()->Position() + Holder()->CurPlayerRot().Forward() * ahead,
                              RoomForCatch);
    };
    for (float ahead : PlacesForCatch)
        if (hasRoom(ahead)) return ahead;
    return isLetGo && hasRoom(PlaceBehind) ? std::optional(PlaceBehind) : std::nullopt;
}

bool FishingRod::HasRoomOnShore(Vec3 place, float room) const {
    const GameInfo& info = **GameInfo::Instance;
    Quat facing = Holder()->CurPlayerRot();
    place.y = Holder()->Position().y;
    for (Vec3 side : {Vec3::Forward, -Vec3::Forward, Vec3::Right, -Vec3::Right, Vec3::Zero}) {
        Hit ground = Physics::Raycast(place + facing * side * room, -Vec3::Up, DeepestGround,
                                      info.LevelLayer | info.BoatLayer);
        if (!ground || WaterManager::IsUnderWater(ground.point)) return false;
    }
    return true;
}
