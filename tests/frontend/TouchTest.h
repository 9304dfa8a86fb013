#pragma once
#include "core/GameInfo.h"
#include "hud/HudCanvases.h"
#include "items/HeldUses.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/PlayerTest.h"

// With fingers, on the screen during play.
struct TouchTest : PlayerTest {
    static Object* Part(std::string_view path) { return HudCanvases::Main()->Find(path); }
    static Object* Control(const std::string& name) { return Part("Touch controls/" + name); }
    static Vec2 Place(std::string_view path) {
        Vec3 place = Part(path)->Position();
        return {place.x, place.y};
    }
    static Vec2 PlaceOf(const std::string& control) { return Place("Touch controls/" + control); }

    void Put(int finger, Vec2 place) {
        game.Enter();
        RawInput::PutFinger(finger, place);
        game.Run(GameWorld::FrameSeconds);
    }
    void Move(int finger, Vec2 place) {
        RawInput::MoveFinger(finger, place);
        game.Run(GameWorld::FrameSeconds);
    }
    void Lift(int finger) {
        RawInput::LiftFinger(finger);
        game.Run(GameWorld::FrameSeconds);
    }
    // A tap that begins and ends within one frame.
    void Tap(Vec2 place) {
        RawInput::PutFinger(5, place);
        Lift(5);
        game.Run(0.2f);
    }
    void Hold(Key key, float seconds) {
        RawInput::SetKey(key, true);
        game.Run(seconds);
    }
    void Release(Key key) {
        RawInput::SetKey(key, false);
        game.Run(0.5f);
    }
    Item* PlaceThing(const char* kind) {
        Me().Camera()->AddTouchLook({0, -45});
        Vec3 place = Me().Position() + Me().CurPlayerRot().Forward() * 1.6f;
        Item* item = ItemManager::SpawnNewItem(GameInfo::GetSpawnable(kind), place, Quat());
        game.Run(1);
        return item;
    }
};

// Tells which of its functions the holder has used.
struct Rod : Item {
    COMPONENT(Rod, Item)
public:
    HeldUses uses;
    std::string story;
    HeldUses Uses() const override { return uses; }
    void PrimaryInput(const InputContext&) override { story += "primary "; }
    void PrimaryInputCancel(const InputContext&) override { story += "- "; }
    void SecondaryInput(const InputContext&) override { story += "secondary "; }
    void SecondaryInputCanceled(const InputContext&) override { story += "-- "; }
    void ReloadInput(const InputContext&) override { story += "reload "; }
    void InspectInput(const InputContext&) override { story += "inspect "; }
};
