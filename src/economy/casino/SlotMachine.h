#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "items/Interactable.h"

class CasinoLamps;
class Item;
class Label;
class MachineSlot;
struct ItemSkin;
struct SlotPrize;
struct SlotRoll;

// Takes rare catches and trophies and gives skins for them. Whatever of that kind gets into its mouth starts the reel;
// who uses it with such a thing in the hands throws that in. What is won is up to its SlotMachineManager.
class SlotMachine : public Interactable {
    COMPONENT(SlotMachine, Interactable)
public:
    // Where the things vanish that it takes.
    static inline Static<Ref<Object>> SlotDestroyTarget;

    static bool IsPremium(const Item& item);

    // Turns the reel until it stops at one of the prizes.
    void Roll(const Player* roller, const SlotRoll& roll);

    static inline Static<Event<const ItemSkin&>> OnWon; // by this peer's player

    void Hover() override;
    void Interact(Player* player) override;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnTriggerStay(Collider& collider) override;

private:
    void TryQuickRoll(); // for looking at an ad
    void MakeReel();
    void TurnTo(float place);
    void PullArm();
    void ShowResult(const std::string& roller, const SlotPrize& prize);
    void WaitForPlayers();

    Ref<Object> _slotDestroyTarget, _reel, _arm;
    Ref<Label> _rollerText;
    Ref<CasinoLamps> _lamps;
    Vec3 _armPullRot{70, 0, 0};
    float _idleSpeed = 0.4f; // prizes a second that pass while nobody plays

    std::vector<Ref<MachineSlot>> _machineSlots;
    Quat _armOrigRot;
    float _place = 0; // of the reel: how many prizes have passed
    bool _isRolling = false;
    bool _offersRoll = false; // to who looks at it
};
