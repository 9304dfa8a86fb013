#pragma once
#include "audio/AudioImpactManager.h"
#include "combat/WeaponInfo.h"
#include "core/BoatCommands.h"
#include "core/CombatCommands.h"
#include "core/FishingCommands.h"
#include "core/ItemCommands.h"
#include "core/LifeCommands.h"
#include "core/NPCCommands.h"
#include "core/OnlineChatManager.h"
#include "core/PlayerCommands.h"
#include "core/PurchaseCommands.h"
#include "core/RigidbodySync.h"
#include "economy/casino/CasinoManager.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"
#include "guide/EndGameManager.h"

// What clients may ask of the host. A client never changes the world itself: it calls one of these, and whoever knows
// the matter checks the request and carries it out. Numbers are part of the protocol. The host's own client creates
// the one hub of a session.
class Server : public NetComponent {
    COMPONENT(Server, NetComponent)
public:
    Server(); // in the source file, where the classes are known that the commands refer to

    static inline Static<Ref<Server>> Instance;
    // On every peer, when the hub starts and stops there.
    static inline Static<Event<>> OnServerStarted, OnServerStopped;

    // Where things live that come into the world during the game.
    Object* DynamicObjectsHolder() const { return _dynamicObjectsHolder; }

    ServerCall<Appearance, uint64_t> SpawnPlayer{this, 0, &PlayerCommands::SpawnPlayer};
    ServerCall<Ref<Player>, Ref<DeadPlayer>> ResurrectPlayer{this, 1, &LifeCommands::ResurrectPlayer};
    ServerCall<Ref<DeadPlayer>, float> UpdateDeadPlayerResurrectPercent{
        this, 2, &LifeCommands::UpdateDeadPlayerResurrectPercent};
    ServerCall<Ref<Player>, Vec3, Quat> RespawnPlayer{this, 3, &LifeCommands::RespawnPlayer};
    ServerCall<Ref<Player>, Vec3, float> TeleportPlayer{this, 4, &PlayerCommands::TeleportPlayer};
    ServerCall<Ref<Item>, Ref<Player>, Ref<Item>> SetItemHolder{this, 5, &ItemCommands::SetItemHolder};
    TargetCall<Ref<Item>, Ref<Item>> TargetReconcileRejectedItemPickup{
        this, 6, &ItemCommands::TargetReconcileRejectedItemPickup};
    ServerCall<Ref<Item>> HandOverItemSimulation{this, 7, &ItemCommands::HandOverItemSimulation};
    ServerCall<Ref<Item>, Connection, BodyPose> UpdateItemPosRot{this, 8, &ItemCommands::UpdateItemPosRot};
    ServerCall<Ref<Item>, Connection> SetSyncedSimulator{this, 9, &ItemCommands::SetSyncedSimulator};
    ServerCall<Ref<Tool>, Vec3, Quat> UpdateHeldToolPosRot{this, 10, &ItemCommands::UpdateHeldToolPosRot};
    ServerCall<Ref<Player>, Vec3, Vec2, bool, bool> UpdatePlayerPosRot{this, 11,
                                                                       &PlayerCommands::UpdatePlayerPosRot};
    ServerCall<Ref<Player>, bool> UpdatePlayerCrouching{this, 12, &PlayerCommands::UpdatePlayerCrouching};
    ServerCall<Ref<Player>, int> SelectInvSlot{this, 13, &ItemCommands::SelectInvSlot};
    ServerCall<Ref<Player>, Ref<Item>, uint8_t> PutItemInInventory{this, 14,
                                                                   &ItemCommands::PutItemInInventory};
    ServerCall<Ref<Player>, Ref<Item>> RemoveItemFromInventory{this, 15,
                                                               &ItemCommands::RemoveItemFromInventory};
    ServerCall<Ref<Player>, Vec3, Quat> DropAllItems{this, 16, &ItemCommands::DropAllItems};
    ServerCall<Ref<Item>, uint8_t> PlayImpactSound{this, 17, &AudioImpactManager::RelayImpactSound};
    ServerCall<Ref<FishingRod>, Vec3, int, float> UpdateBaitPosAndLineLength{
        this, 18, &FishingCommands::UpdateBaitPosAndLineLength};
    ServerCall<Ref<FishingRod>> ReleaseItemFromBait{this, 19, &FishingCommands::ReleaseItemFromBait};
    ServerCall<Ref<FishingRod>, float, bool> UpdateRodPullBack{this, 20, &FishingCommands::UpdateRodPullBack};
    ServerCall<Ref<Creature>, Ref<Player>, int, Vec3, Vec3> HitCreature{this, 21,
                                                                        &CombatCommands::HitCreature};
    ServerCall<Ref<Player>, WeaponInfo, uint32_t, uint32_t, Vec3, Vec3> AddProjectile{
        this, 22, &CombatCommands::AddProjectile};
    ServerCall<Ref<Player>, WeaponInfo, uint32_t, uint32_t, Vec3, std::vector<Vec3>> AddProjectiles{
        this, 23, &CombatCommands::AddProjectiles};
    ServerCall<Connection, uint32_t> ProjectileHitDynamic{this, 24, &CombatCommands::ProjectileHitDynamic};
    ServerCall<Ref<Weapon>> ReloadWeapon{this, 25, &CombatCommands::ReloadWeapon};
    ServerCall<uint8_t, Ref<Player>, Ref<Item>, Vec3, Quat, bool> BuyItem{this, 26,
                                                                          &PurchaseCommands::BuyItem};
    ServerCall<Ref<Player>, uint8_t> UnlockPocket{this, 27, &PurchaseCommands::UnlockPocket};
    ServerCall<Ref<Player>, uint8_t, int> BuyBait{this, 28, &PurchaseCommands::BuyBait};
    ServerCall<Ref<Player>, uint8_t> TakeItemFromNpc{this, 29, &NPCCommands::TakeItemFromNpc};
    ServerCall<Ref<Player>, uint8_t> ChangeBait{this, 30, &FishingCommands::ChangeBait};
    ServerCall<uint8_t> PlaceBet{this, 31, &CasinoManager::PlaceBet};
    ServerCall<Ref<Player>, bool> Punch{this, 33, &CombatCommands::Punch};
    ServerCall<Ref<Melee>, bool> MeleeAttack{this, 34, &CombatCommands::MeleeAttack};
    ServerCall<Ref<Tool>> InspectTool{this, 35, &ItemCommands::InspectTool};
    ServerCall<Ref<Player>, int, Vec3, Vec3, DamageType, Ref<Player>> HitPlayer{this, 36,
                                                                                &CombatCommands::HitPlayer};
    ServerCall<Ref<Explosive>, uint32_t, bool, bool, Ref<Player>> ActivateExplosive{
        this, 37, &CombatCommands::ActivateExplosive};
    ServerCall<Ref<Item>> GrillItemInLava{this, 38, &ItemCommands::GrillItemInLava};
    ServerCall<Ref<Item>, uint8_t> SetItemSkin{this, 39, &ItemCommands::SetItemSkin};
    ServerCall<uint8_t> SetBoatSkin{this, 40, &BoatCommands::SetBoatSkin};
    ServerCall<Ref<Item>, float> SetItemMultiplier{this, 43, &CombatCommands::SetItemMultiplier};
    ServerCall<Ref<Creature>, Ref<Player>> FinishEatingCreature{this, 41,
                                                                &LifeCommands::FinishEatingCreature};
    ServerCall<Ref<Player>, bool> ToggleEatCreature{this, 42, &LifeCommands::ToggleEatCreature};
    ServerCall<uint8_t> ClientSpokeToNpc{this, 44, &NPCCommands::ClientSpokeToNpc};
    ServerCall<Ref<Radio>, float> SetRadioFrequency{this, 45, &ItemCommands::SetRadioFrequency};
    ServerCall<Ref<Weapon>, uint8_t> BuyAttachment{this, 46, &PurchaseCommands::BuyAttachment};
    ServerCall<Ref<Weapon>> BuyBulletUpgrade{this, 47, &PurchaseCommands::BuyBulletUpgrade};
    ServerCall<Ref<Melee>> BuySharpnessUpgrade{this, 48, &PurchaseCommands::BuySharpnessUpgrade};
    ServerCall<uint64_t, std::string> SendChatMessage{this, 49, &OnlineChatManager::ReceiveChatMessage};
    ServerCall<Ref<Player>> SetDriver{this, 50, &BoatCommands::SetDriver};
    ServerCall<Half, Half> SendBoatInput{this, 51, &BoatCommands::SendBoatInput};
    ServerCall<Ref<Player>, bool, bool> SetIsAfk{this, 52, &PlayerCommands::SetIsAfk};
    ServerCall<Ref<Player>, uint8_t, int> BuyBoatMotor{this, 53, &PurchaseCommands::BuyBoatMotor};
    ServerCall<Ref<Player>, int> BuyBoatRadar{this, 54, &PurchaseCommands::BuyBoatRadar};
    ServerCall<> SendFinishGame{this, 55, &EndGameManager::SendFinishGame};
    ServerCall<Ref<Player>> SendFinishedTutorial{this, 56, &PlayerCommands::SendFinishedTutorial};

protected:
    void OnCreate() override;
    void OnClientStart() override;
    void OnClientStop() override;

private:
    Ref<Object> _dynamicObjectsHolder;
};
