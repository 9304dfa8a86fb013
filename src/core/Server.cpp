#include "core/Server.h"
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
#include "core/SenderRules.h"
#include "creatures/Creature.h"
#include "economy/casino/CasinoManager.h"
#include "engine/net/Half.h"
#include "fishing/FishingRod.h"
#include "items/AudioImpactManager.h"
#include "items/Radio.h"
#include "player/DeadPlayer.h"
#include "player/Player.h"
#include "quests/EndGameManager.h"

FIELDS(Server, _dynamicObjectsHolder)

// Each call has a number, which is part of the protocol, a rule that says who may send it, and a handler.
// clang-format off
Server::Server()
    : SpawnPlayer{this, 0, From::Anyone, &PlayerCommands::SpawnPlayer},
      ResurrectPlayer{this, 1, From::Either(From::ThePlayer, From::ItsHolder), &LifeCommands::ResurrectPlayer},
      UpdateDeadPlayerResurrectPercent{this, 2, From::ItsHolder, &LifeCommands::UpdateDeadPlayerResurrectPercent},
      RespawnPlayer{this, 3, From::ThePlayer, &LifeCommands::RespawnPlayer},
      TeleportPlayer{this, 4, From::TheHost, &PlayerCommands::TeleportPlayer},
      SetItemHolder{this, 5, From::ThePlayerElse(From::ItsHolder), &ItemCommands::SetItemHolder},
      TargetReconcileRejectedItemPickup{this, 6, &ItemCommands::TargetReconcileRejectedItemPickup},
      HandOverItemSimulation{this, 7, From::ItsSimulator, &ItemCommands::HandOverItemSimulation},
      UpdateItemPosRot{this, 8, From::ThatPeer, &ItemCommands::UpdateItemPosRot},
      SetSyncedSimulator{this, 9, From::ThatPeer, &ItemCommands::SetSyncedSimulator},
      UpdateHeldToolPosRot{this, 10, From::ItsLastHolder, &ItemCommands::UpdateHeldToolPosRot},
      UpdatePlayerPosRot{this, 11, From::ThePlayer, &PlayerCommands::UpdatePlayerPosRot},
      UpdatePlayerCrouching{this, 12, From::ThePlayer, &PlayerCommands::UpdatePlayerCrouching},
      SelectInvSlot{this, 13, From::ThePlayer, &ItemCommands::SelectInvSlot},
      PutItemInInventory{this, 14, From::ThePlayer, &ItemCommands::PutItemInInventory},
      RemoveItemFromInventory{this, 15, From::ThePlayer, &ItemCommands::RemoveItemFromInventory},
      DropAllItems{this, 16, From::ThePlayer, &ItemCommands::DropAllItems},
      PlayImpactSound{this, 17, From::ItsSimulator, &AudioImpactManager::RelayImpactSound},
      UpdateBaitPosAndLineLength{this, 18, From::ItsLastHolder, &FishingCommands::UpdateBaitPosAndLineLength},
      ReleaseItemFromBait{this, 19, From::ItsHolder, &FishingCommands::ReleaseItemFromBait},
      UpdateRodPullBack{this, 20, From::ItsLastHolder, &FishingCommands::UpdateRodPullBack},
      HitCreature{this, 21, From::ThePlayer, &CombatCommands::HitCreature},
      AddProjectile{this, 22, From::ThePlayer, &CombatCommands::AddProjectile},
      AddProjectiles{this, 23, From::ThePlayer, &CombatCommands::AddProjectiles},
      ProjectileHitDynamic{this, 24, From::ThatPeer, &CombatCommands::ProjectileHitDynamic},
      ReloadWeapon{this, 25, From::ItsHolder, &CombatCommands::ReloadWeapon},
      BuyItem{this, 26, From::ThePlayer, &PurchaseCommands::BuyItem},
      UnlockPocket{this, 27, From::ThePlayer, &PurchaseCommands::UnlockPocket},
      BuyBait{this, 28, From::ThePlayer, &PurchaseCommands::BuyBait},
      TakeItemFromNpc{this, 29, From::ThePlayer, &NPCCommands::TakeItemFromNpc},
      ChangeBait{this, 30, From::ThePlayer, &FishingCommands::ChangeBait},
      PlaceBet{this, 31, From::Anyone, &CasinoManager::PlaceBet},
      UpdateRoulette{this, 32, From::TheHost, &CasinoManager::UpdateRoulette},
      Punch{this, 33, From::ThePlayer, &CombatCommands::Punch},
      MeleeAttack{this, 34, From::ItsHolder, &CombatCommands::MeleeAttack},
      InspectTool{this, 35, From::ItsHolder, &ItemCommands::InspectTool},
      HitPlayer{this, 36, From::ThePlayerElse(From::Anyone), &CombatCommands::HitPlayer},
      ActivateExplosive{this, 37, From::ThePlayerElse(From::ItsHolder), &CombatCommands::ActivateExplosive},
      GrillItemInLava{this, 38, From::ItsSimulator, &ItemCommands::GrillItemInLava},
      SetItemSkin{this, 39, From::ItsHolder, &ItemCommands::SetItemSkin},
      SetBoatSkin{this, 40, From::TheDriver, &BoatCommands::SetBoatSkin},
      FinishEatingCreature{this, 41, From::ThePlayer, &LifeCommands::FinishEatingCreature},
      ToggleEatCreature{this, 42, From::ThePlayer, &LifeCommands::ToggleEatCreature},
      SetItemMultiplier{this, 43, From::ItsKiller, &CombatCommands::SetItemMultiplier},
      ClientSpokeToNpc{this, 44, From::Anyone, &NPCCommands::ClientSpokeToNpc},
      SetRadioFrequency{this, 45, From::ItsHolder, &ItemCommands::SetRadioFrequency},
      BuyAttachment{this, 46, From::ItsHolder, &PurchaseCommands::BuyAttachment},
      BuyBulletUpgrade{this, 47, From::ItsHolder, &PurchaseCommands::BuyBulletUpgrade},
      BuySharpnessUpgrade{this, 48, From::ItsHolder, &PurchaseCommands::BuySharpnessUpgrade},
      SendChatMessage{this, 49, From::PlayerWithId, &OnlineChatManager::ReceiveChatMessage},
      SetDriver{this, 50, From::ThePlayerElse(From::TheDriver), &BoatCommands::SetDriver},
      SendBoatInput{this, 51, From::TheDriver, &BoatCommands::SendBoatInput},
      SetIsAfk{this, 52, From::ThePlayer, &PlayerCommands::SetIsAfk},
      BuyBoatMotor{this, 53, From::ThePlayer, &PurchaseCommands::BuyBoatMotor},
      BuyBoatRadar{this, 54, From::ThePlayer, &PurchaseCommands::BuyBoatRadar},
      SendFinishGame{this, 55, From::Anyone, &EndGameManager::SendFinishGame},
      SendFinishedTutorial{this, 56, From::ThePlayer, &PlayerCommands::SendFinishedTutorial} {}
// clang-format on

void Server::OnCreate() { Instance = this; }

void Server::OnClientStart() { OnServerStarted(); }

void Server::OnClientStop() {
    Instance = nullptr;
    OnServerStopped();
}
