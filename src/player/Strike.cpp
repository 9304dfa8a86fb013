#include "player/Strike.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "combat/Attackable.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "core/ServerSettings.h"
#include "core/VantelUtils.h"
#include "engine/physics/Collider.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerBuffManager.h"

static constexpr int MostInTheWay = 16;
static constexpr int DeadlyDamage = 99999;

static Hit FindItem(const Pose& eyes, float range, float radius) {
    Hit hits[MostInTheWay];
    Vec3 from = eyes.position;
    for (Hit& hit : Physics::SphereCastAll(hits, from, radius, eyes.rotation.Forward(), range,
                                           GameInfo::Instance->ItemPartLayer, Triggers::Ignore)) {
        const Item* item = ItemManager::Get(*hit.collider);
        if (!item || !item->IsInteractable()) continue;
        // A sphere that touches the item from the start finds no point.
        if (hit.distance == 0) hit.point = hit.collider->ClosestPoint(from);
        if (!Physics::Linecast(from, hit.point, GameInfo::Instance->LevelLayer, Triggers::Ignore)) return hit;
    }
    return {};
}

Hit Strike::Find(const Player& attacker, float range, float radius) {
    Pose eyes = attacker.Eyes();
    if (Hit item = FindItem(eyes, range, radius)) return item;
    const GameInfo& info = **GameInfo::Instance;
    LayerMask layers = info.LevelLayer | info.PlayerLayers | info.BoatLayer | info.NpcLayer;
    Hit hits[MostInTheWay];
    for (const Hit& hit :
         Physics::RaycastAll(hits, eyes.position, eyes.rotation.Forward(), range, layers, Triggers::Ignore))
        if (PlayerManager::GetPlayerFromBodyPart(&hit.collider->object) != &attacker) return hit;
    return {};
}

int Strike::DamageBy(const Player* attacker, int damage) {
    if (ServerSettings::OneShotEnabled()) return DeadlyDamage;
    bool isHere = attacker && attacker->IsOwner();
    return isHere ? PlayerBuffManager::Instance()->GetOutgoingDamage(damage) : damage;
}

void Strike::Deal(const Hit& hit, Player& attacker, int damage, float force) {
    if (!hit.collider) return;
    damage = DamageBy(&attacker, damage);
    Vec3 direction = attacker.CamObject()->Forward();
    const Object& part = hit.collider->object;
    const GameInfo& info = **GameInfo::Instance;
    if (auto* victim = part.GetInParents<Attackable>())
        victim->LocalHit({.Point = hit.point,
                          .Direction = direction,
                          .Part = hit.object,
                          .Attacker = &attacker,
                          .Damage = damage,
                          .Force = Vec3{direction.x, std::max(direction.y, 0.0f), direction.z} * force});
    else if (info.BoatLayer.Has(part.Layer()))
        BoatManager::Push(direction * info.BoatProjectileForce, hit.point);
    else if (info.NpcLayer.Has(part.Layer()))
        VantelUtils::PlayDeadPlayerHitEffects(hit.point, direction, damage, &attacker, true);
}
