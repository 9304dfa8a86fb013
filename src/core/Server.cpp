#include "core/Server.h"
#include "audio/AudioImpactManager.h"
#include "combat/Explosive.h"
#include "combat/Melee.h"
#include "combat/Weapon.h"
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
#include "creatures/Creature.h"
#include "economy/casino/CasinoManager.h"
#include "engine/net/Half.h"
#include "fishing/FishingRod.h"
#include "guide/EndGameManager.h"
#include "items/Radio.h"
#include "player/DeadPlayer.h"
#include "player/Player.h"

FIELDS(Server, _dynamicObjectsHolder)

// The numbers are part of the protocol.
// clang-format off: a table
Server::Server()
    : SpawnPlayer{this, 0, &PlayerCommands::SpawnPlayer},
      ResurrectPlayer{this, 1, &LifeCommands::ResurrectPlayer},
      UpdateDeadPlayerResurrectPercent{this, 2, &LifeCommands::UpdateDeadPlayerResurrectPercent},
      RespawnPlayer{this, 3, &LifeCommands::RespawnPlayer},
      TeleportPlayer{this, 4, &PlayerCommands::TeleportPlayer},
      SetItemHolder{this, 5, &ItemCommands::SetItemHolder},
      TargetReconcileRejectedItemPickup{this, 6, &ItemCommands::TargetReconcileRejectedItemPickup},
      HandOverItemSimulation{this, 7, &ItemCommands::HandOverItemSimulation},
      UpdateItemPosRot{this, 8, &ItemCommands::UpdateItemPosRot},
      SetSyncedSimulator{this, 9, &ItemCommands::SetSyncedSimulator},
      UpdateHeldToolPosRot{this, 10, &ItemCommands::UpdateHeldToolPosRot},
      UpdatePlayerPosRot{this, 11, &PlayerCommands::UpdatePlayerPosRot},
      UpdatePlayerCrouching{this, 12, &PlayerCommands::UpdatePlayerCrouching},
      SelectInvSlot{this, 13, &ItemCommands::SelectInvSlot},
      PutItemInInventory{this, 14, &ItemCommands::PutItemInInventory},
      RemoveItemFromInventory{this, 15, &ItemCommands::RemoveItemFromInventory},
      DropAllItems{this, 16, &ItemCommands::DropAllItems},
      PlayImpactSound{this, 17, &AudioImpactManager::RelayImpactSound},
      UpdateBaitPosAndLineLength{this, 18, &FishingCommands::UpdateBaitPosAndLineLength},
      ReleaseItemFromBait{this, 19, &FishingCommands::ReleaseItemFromBait},
      UpdateRodPullBack{this, 20, &FishingCommands::UpdateRodPullBack},
      HitCreature{this, 21, &CombatCommands::HitCreature},
      AddProjectile{this, 22, &CombatCommands::AddProjectile},
      AddProjectiles{this, 23, &CombatCommands::AddProjectiles},
      ProjectileHitDynamic{this, 24, &CombatCommands::ProjectileHitDynamic},
      ReloadWeapon{this, 25, &CombatCommands::ReloadWeapon},
      BuyItem{this, 26, &PurchaseCommands::BuyItem},
      UnlockPocket{this, 27, &PurchaseCommands::UnlockPocket},
      BuyBait{this, 28, &PurchaseCommands::BuyBait},
      TakeItemFromNpc{this, 29, &NPCCommands::TakeItemFromNpc},
      ChangeBait{this, 30, &FishingCommands::ChangeBait},
      PlaceBet{this, 31, &CasinoManager::PlaceBet},
      Punch{this, 33, &CombatCommands::Punch},
      MeleeAttack{this, 34, &CombatCommands::MeleeAttack},
      InspectTool{this, 35, &ItemCommands::InspectTool},
      HitPlayer{this, 36, &CombatCommands::HitPlayer},
      ActivateExplosive{this, 37, &CombatCommands::ActivateExplosive},
      GrillItemInLava{this, 38, &ItemCommands::GrillItemInLava},
      SetItemSkin{this, 39, &ItemCommands::SetItemSkin},
      SetBoatSkin{this, 40, &BoatCommands::SetBoatSkin},
      SetItemMultiplier{this, 43, &CombatCommands::SetItemMultiplier},
      FinishEatingCreature{this, 41, &LifeCommands::FinishEatingCreature},
      ToggleEatCreature{this, 42, &LifeCommands::ToggleEatCreature},
      ClientSpokeToNpc{this, 44, &NPCCommands::ClientSpokeToNpc},
      SetRadioFrequency{this, 45, &ItemCommands::SetRadioFrequency},
      BuyAttachment{this, 46, &PurchaseCommands::BuyAttachment},
      BuyBulletUpgrade{this, 47, &PurchaseCommands::BuyBulletUpgrade},
      BuySharpnessUpgrade{this, 48, &PurchaseCommands::BuySharpnessUpgrade},
      SendChatMessage{this, 49, &OnlineChatManager::ReceiveChatMessage},
      SetDriver{this, 50, &BoatCommands::SetDriver},
      SendBoatInput{this, 51, &BoatCommands::SendBoatInput},
      SetIsAfk{this, 52, &PlayerCommands::SetIsAfk},
      BuyBoatMotor{this, 53, &PurchaseCommands::BuyBoatMotor},
      BuyBoatRadar{this, 54, &PurchaseCommands::BuyBoatRadar},
      SendFinishGame{this, 55, &EndGameManager::SendFinishGame},
      SendFinishedTutorial{this, 56, &PlayerCommands::SendFinishedTutorial} {}
// clang-format on

void Server::OnCreate() { Instance = this; }

void Server::OnClientStart() { OnServerStarted(); }

void Server::OnClientStop() {
    Instance = nullptr;
    OnServerStopped();
}
