#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "combat/Weapon.h"
#include "core/GameInfo.h"
#include "core/SaveManager.h"
#include "core/Server.h"
#include "engine/input/InputActions.h"
#include "engine/input/RawInput.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "fishing/BaitInfo.h"
#include "hud/BaitSlot.h"
#include "hud/InventoryBar.h"
#include "hud/InventoryVariantSelectorUI.h"
#include "hud/SkinSlot.h"
#include "items/HeldUses.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/PlayerHolding.h"
#include "player/PlayerInventory.h"
#include "player/PlayerTest.h"

// Chooses baits and skins on the screen.
struct SelectorTest : PlayerTest {
    Item& Give(const char* kind) {
        Item* item = ItemManager::SpawnNewItem(GameInfo::GetSpawnable(kind), Position() + Vec3::Up, Quat());
        game.Run(0.1f);
        item->PickUp(&Me(), true, true);
        game.Run(0.5f);
        return *item;
    }
    // Opens the list of a slot and chooses from it.
    template<class Slot> void Choose(size_t place, size_t count) {
        auto* slot = Me().object.GetInChildren<Slot>();
        ASSERT_TRUE(slot);
        slot->OnPress({});
        auto choices = slot->object.template GetInChildren<InventoryVariantSelectorUI>()->object.Children();
        ASSERT_EQ(choices.size(), count);
        choices[place]->template Get<Button>()->Click();
        game.Run(0.2f);
    }
};

TEST_F(SelectorTest, OffersTheBaitsThatThePlayerHas) {
    Me().Inventory()->ServerBoughtBait(GameInfo::GetIndexOfBait(Assets::Load<BaitInfo>("Baits/Worm")));
    Give("castrod");
    Choose<BaitSlot>(1, 2);
    EXPECT_EQ(GameInfo::AllBaits()[Me().Inventory()->CurBait()]->Name(), "Worm");
    Choose<BaitSlot>(0, 2);
    EXPECT_EQ(Me().Inventory()->CurBait(), 0);
}

TEST_F(SelectorTest, ManyBaitsStayBelowTheMiddleOfTheView) {
    for (int bait = 1; bait < static_cast<int>(GameInfo::AllBaits().size()); bait++)
        Me().Inventory()->ServerBoughtBait(bait);
    Give("castrod");
    auto* slot = Me().object.GetInChildren<BaitSlot>();
    slot->OnPress({});
    game.Run(0.1f);
    for (Object* choice : slot->object.GetInChildren<InventoryVariantSelectorUI>()->object.Children())
        EXPECT_LT(ScreenRect::Of(*choice).Corners()[1].y, Canvas::ScreenSize().y / 2);
}

// Empty hands are needed for the boat's wheel.
TEST_F(SelectorTest, AGamepadEmptiesTheHandsThoughAllPocketsAreFull) {
    for (const char* kind : {"pistol", "knife", "castrod"}) Give(kind);
    ASSERT_FALSE(Me().Inventory()->CanStorePickup());
    Ref<InputDevice> gamepad = RawInput::AddGamepad("Gamepad", false);
    for (GamepadButton shoulder : {GamepadButton::RightShoulder, GamepadButton::LeftShoulder}) {
        std::set<const Item*> held;
        GamepadState pressed;
        pressed.Set(shoulder, true);
        for (int press = 0; press < 4; press++) {
            RawInput::SetGamepad(gamepad, pressed);
            game.Run(0.1f);
            RawInput::SetGamepad(gamepad, {});
            game.Run(0.3f);
            held.insert(Me().Holding()->HeldItem());
        }
        EXPECT_EQ(held.size(), 4u);
        EXPECT_TRUE(held.contains(nullptr));
    }
}

TEST_F(SelectorTest, ShowsWhatIsLeftInTheMagazine) {
    auto& gun = static_cast<Weapon&>(Give("pistol"));
    const Object* card = Me().object.GetInChildren<InventoryBar>()->object.Find("Rounds");
    auto* text = card->Find("Card/Text")->Get<Label>();
    EXPECT_EQ(text->Text(), "12/12");
    gun.PrimaryInput({});
    gun.PrimaryInputCancel({});
    game.Run(0.1f);
    EXPECT_EQ(text->Text(), "11/12");
    Give("machete");
    EXPECT_FALSE(card->IsActive());
}

TEST_F(SelectorTest, NoSlotMovesAwayBelowAFingerWhenAGunIsDrawn) {
    Canvas::SetScreenSize({1024, 768}); // hardly room for all pockets
    Me().Inventory()->UnlockExtraPocket(Me().Inventory()->GetMaxExtraSlots());
    SaveManager::UnlockLotterySkin(Give("pistol").ID(), 1);
    const Object& bar = Me().object.GetInChildren<InventoryBar>()->object;
    std::set<float> places;
    for (int press = 0; press < 4; press++) {
        Me().Inventory()->LocalTrySelectSlot(0);
        game.Run(0.5f);
        EXPECT_EQ(bar.Find("Rounds")->IsActive(), press % 2 == 1);
        EXPECT_EQ(bar.Find("Skin")->IsActive(), press % 2 == 1);
        places.insert(bar.Find("Slot 2")->Position().x);
    }
    EXPECT_EQ(places.size(), 1u);
}

TEST_F(SelectorTest, OffersTheLooksThatWereWon) {
    Item& machete = Give("machete");
    EXPECT_EQ(machete.Uses().hint, "");
    EXPECT_FALSE(Me().object.GetInChildren<SkinSlot>(false)); // there is no list for a single skin
    for (uint8_t skin : std::initializer_list<uint8_t>{4, 250})
        SaveManager::UnlockLotterySkin(machete.ID(), skin);
    game.Run(0.5f);
    EXPECT_EQ(machete.Uses().hint, "HeldToolHint");
    Choose<SkinSlot>(1, 2);
    EXPECT_EQ(machete.CurSkin(), 4);
    for (auto [key, skin] : {std::pair{Key("x"), 0}, {Key("x"), 4}, {Key("z"), 0}, {Key("z"), 4}}) {
        RawInput::SetKey(key, true);
        game.Run(0.1f);
        RawInput::SetKey(key, false);
        game.Run(0.1f);
        EXPECT_EQ(machete.CurSkin(), skin);
    }
}

TEST_F(SelectorTest, TheWheelOffersTheLooksOfTheBoat) {
    Boat& boat = **BoatManager::Boat;
    SaveManager::UnlockSkin(SaveManager::BoatAsItem, 2);
    game.Run(0.1f);
    EXPECT_FALSE(Me().object.GetInChildren<SkinSlot>(false));
    boat.UnlockBoat();
    Me().LocalTeleport(boat.DriverPos()->Position() + Vec3::Up * 0.2f, 0, true);
    game.Run(0.5f);
    Server::Instance->SetDriver(&Me());
    ASSERT_TRUE(game.Until(&Boat::IsDrivingLocally));
    game.Run(0.1f);
    Choose<SkinSlot>(1, 2);
    EXPECT_EQ(boat.CurSkin(), 2);
}
