#pragma once
#include "core/DamageType.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"
#include <optional>

class Creature;
class DeadPlayer;
class Explosive;
class FishingRod;
class Item;
class Melee;
class Player;
class Radio;
class Tool;
class Weapon;
struct Appearance;
struct BodyPose;
struct Half;
struct WeaponInfo;

// The requests that clients may send to the host. A client never changes the world itself: it calls one of these. The
// table in Server.cpp says for each request who may send it and which class handles it. The host's own client creates
// the one Server of a session.
//
// SpawnPlayer also carries the player's number and secret, which tell guests apart. Poses carry the tick at which they
// were true, and those of items a count and whether it is the last one, because messages can be late.
class Server : public NetComponent {
    COMPONENT(Server, NetComponent)
public:
    Server();

    static inline Static<Ref<Server>> Instance;
    // Raised on every peer when the Server object starts and stops there.
    static inline Static<Event<>> OnServerStarted, OnServerStopped;

    // On the host: the guns that players have got from shops since the session began.
    int GunsBought = 0;

    // The parent of objects that are created during the game.
    Object* DynamicObjectsHolder() const { return _dynamicObjectsHolder; }

    ServerCall<Appearance, uint64_t, std::string> SpawnPlayer;
    ServerCall<Ref<Player>, Ref<DeadPlayer>> ResurrectPlayer;
    ServerCall<Ref<DeadPlayer>, float> UpdateDeadPlayerResurrectPercent;
    ServerCall<Ref<Player>, Vec3, Quat> RespawnPlayer;
    ServerCall<Ref<Player>, Vec3, float> TeleportPlayer;
    ServerCall<Ref<Item>, Ref<Player>, Ref<Item>> SetItemHolder;
    TargetCall<Ref<Item>, Ref<Item>> TargetReconcileRejectedItemPickup;
    ServerCall<Ref<Item>> HandOverItemSimulation;
    ServerCall<Ref<Item>, Connection, BodyPose> UpdateItemPosRot;
    ServerCall<Ref<Item>, Connection> SetSyncedSimulator;
    ServerCall<Ref<Tool>, Vec3, Quat> UpdateHeldToolPosRot;
    ServerCall<Ref<Player>, Vec3, Vec2, bool, bool, uint32_t> UpdatePlayerPosRot;
    ServerCall<Ref<Player>, bool> UpdatePlayerCrouching;
    ServerCall<Ref<Player>, int> SelectInvSlot;
    ServerCall<Ref<Player>, Ref<Item>, uint8_t> PutItemInInventory;
    ServerCall<Ref<Player>, Ref<Item>> RemoveItemFromInventory;
    ServerCall<Ref<Player>, Vec3, Quat> DropAllItems;
    ServerCall<Ref<Item>, uint8_t> PlayImpactSound;
    ServerCall<Ref<FishingRod>, Vec3, int, float> UpdateBaitPosAndLineLength;
    ServerCall<Ref<FishingRod>> ReleaseItemFromBait;
    ServerCall<Ref<FishingRod>, float, bool> UpdateRodPullBack;
    ServerCall<Ref<Creature>, Ref<Player>, int, Vec3, Vec3> HitCreature;
    ServerCall<Ref<Player>, std::optional<WeaponInfo>, uint32_t, uint32_t, Vec3, Vec3> AddProjectile;
    ServerCall<Ref<Player>, std::optional<WeaponInfo>, uint32_t, uint32_t, Vec3, std::vector<Vec3>>
        AddProjectiles;
    ServerCall<Connection, uint32_t> ProjectileHitDynamic;
    ServerCall<Ref<Weapon>> ReloadWeapon;
    ServerCall<uint8_t, Ref<Player>, Ref<Item>, Vec3, Quat, bool> BuyItem;
    ServerCall<Ref<Player>, uint8_t> UnlockPocket;
    ServerCall<Ref<Player>, uint8_t, int> BuyBait;
    ServerCall<Ref<Player>, uint8_t> TakeItemFromNpc;
    ServerCall<Ref<Player>, uint8_t> ChangeBait;
    ServerCall<uint8_t> PlaceBet;
    ServerCall<Vec3, float> UpdateRoulette;
    ServerCall<Ref<Player>, Ref<Object>, bool, Vec3> Punch;
    ServerCall<Ref<Melee>, Ref<Object>, bool, Vec3> MeleeAttack;
    ServerCall<Ref<Tool>> InspectTool;
    ServerCall<Ref<Player>, int, Vec3, Vec3, DamageType, Ref<Player>> HitPlayer;
    ServerCall<Ref<Explosive>, uint32_t, bool, bool, Ref<Player>> ActivateExplosive;
    ServerCall<Ref<Item>> GrillItemInLava;
    ServerCall<Ref<Item>, uint8_t> SetItemSkin;
    ServerCall<uint8_t> SetBoatSkin;
    ServerCall<Ref<Creature>, Ref<Player>> FinishEatingCreature;
    ServerCall<Ref<Player>, bool> ToggleEatCreature;
    ServerCall<Ref<Item>, float> SetItemMultiplier;
    ServerCall<uint8_t> ClientSpokeToNpc;
    ServerCall<Ref<Radio>, float> SetRadioFrequency;
    ServerCall<Ref<Weapon>, uint8_t> BuyAttachment;
    ServerCall<Ref<Weapon>> BuyBulletUpgrade;
    ServerCall<Ref<Melee>> BuySharpnessUpgrade;
    ServerCall<uint64_t, std::string> SendChatMessage;
    ServerCall<Ref<Player>> SetDriver;
    ServerCall<Half, Half> SendBoatInput;
    ServerCall<Ref<Player>, bool, bool> SetIsAfk;
    ServerCall<Ref<Player>, uint8_t, int> BuyBoatMotor;
    ServerCall<Ref<Player>, int> BuyBoatRadar;
    ServerCall<> SendFinishGame;
    ServerCall<Ref<Player>> SendFinishedTutorial;

protected:
    void OnCreate() override;
    void OnClientStart() override;
    void OnClientStop() override;

private:
    Ref<Object> _dynamicObjectsHolder;
};
