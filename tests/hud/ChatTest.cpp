#include "core/OnlineChatManager.h"
#include "core/PlayerManager.h"
#include "core/SaveManager.h"
#include "core/Server.h"
#include "engine/core/Log.h"
#include "engine/input/RawInput.h"
#include "engine/scene/Scene.h"
#include "engine/storage/DataFolder.h"
#include "engine/text/Markup.h"
#include "engine/ui/Label.h"
#include "frontend/PauseManager.h"
#include "hud/ChatManager.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include "texts/LocalizationManager.h"
#include <gmock/gmock.h>

using testing::EndsWith;
using testing::HasSubstr;
using testing::MatchesRegex;
using testing::Not;

// A host and a guest who can talk.
struct ChatTest : testing::Test {
    GameWorld host, guest;

    void SetUp() override {
        host.Host();
        ASSERT_TRUE(host.Until(GameWorld::IsPlaying));
        guest.Join();
        auto knowsBoth = [] { return Player::LocalPlayer && PlayerManager::Players->size() == 2; };
        ASSERT_TRUE(guest.Until(knowsBoth) && host.Until(knowsBoth));
    }

    static void Tap(GameWorld& world, Key key) {
        world.Enter();
        RawInput::SetKey(key, true);
        world.Run(GameWorld::FrameSeconds);
        world.Enter();
        RawInput::SetKey(key, false);
        world.Run(GameWorld::FrameSeconds);
    }
    static void Say(GameWorld& world, const std::string& text) {
        Tap(world, "enter");
        world.Enter();
        RawInput::TypeText(text);
        Tap(world, "enter");
        world.Run(0.2f);
    }
    // All messages as the player reads them, and the height of the window.
    static std::string Read(GameWorld& world) {
        world.Enter();
        return StripMarkup(Part("Lines/Text")->Get<Label>()->Text());
    }
    static float Height(GameWorld& world) {
        world.Enter();
        return ScreenRect::Of(*Part("Lines")->Parent()).Size().y;
    }
    static Object* Part(const std::string& path) {
        return Scenes::FindObject("Chat")->Find("Window/" + path);
    }
};

TEST_F(ChatTest, EveryoneReadsWhatIsTypedForAWhile) {
    Tap(guest, "enter");
    EXPECT_TRUE(ChatManager::IsTyping);
    EXPECT_TRUE(Player::LocalPlayer->BlockInputs());
    guest.Enter();
    RawInput::TypeText("<size=900><color=red>hello");
    Tap(guest, "enter");
    EXPECT_FALSE(ChatManager::IsTyping);
    EXPECT_FALSE(Player::LocalPlayer->BlockInputs());
    host.Run(0.3f);
    for (GameWorld* world : {&host, &guest})
        EXPECT_THAT(Read(*world), EndsWith("] <size=900><color=red>hello"));
    float one = Height(host);
    EXPECT_GT(one, 20);

    host.Run(2.5f);
    Say(guest, "again");
    EXPECT_GT(Height(host), one + 20);
    host.Run(2.5f);
    EXPECT_NEAR(Height(host), one, 1);
    host.Run(3);
    EXPECT_EQ(Height(host), 0);
}

TEST_F(ChatTest, ShowsOnlyWholeMessages) {
    static constexpr float Margins = 16;
    std::vector<float> heights;
    for (int i = 0; i < 3; i++) {
        Say(host, "有人说了一句很长很长的话，要占两行才写得下，后面还有几个字");
        heights.push_back(Height(host) - Margins);
    }
    EXPECT_NEAR(heights[1], 2 * heights[0], 1);
    EXPECT_NEAR(heights[2], 2 * heights[0], 1) << "five lines have no room for three such messages";
}

TEST_F(ChatTest, PausingThrowsAwayWhatWasTyped) {
    Tap(host, "enter");
    host.Enter();
    RawInput::TypeText("secret");
    host.Run(0.1f);
    PauseManager::TogglePause(true);
    EXPECT_FALSE(ChatManager::IsTyping);
    Tap(host, "enter");
    EXPECT_FALSE(ChatManager::IsTyping);
    PauseManager::TogglePause(false);
    Say(host, "   ");
    Say(host, "hello");
    EXPECT_THAT(Read(guest), EndsWith("] hello"));
    EXPECT_THAT(Read(guest), Not(HasSubstr("\n")));
}

TEST_F(ChatTest, EscapeThrowsAwayWhatWasTyped) {
    Tap(host, "enter");
    host.Enter();
    RawInput::TypeText("secret");
    Tap(host, "escape");
    host.Enter();
    EXPECT_FALSE(ChatManager::IsTyping);
    Say(host, "hello");
    EXPECT_THAT(Read(host), EndsWith("] hello"));
}

TEST_F(ChatTest, TellsWhenTheWorldWasSaved) {
    host.Enter();
    ASSERT_TRUE(SaveManager::CreateServer("<b>", false, false, Difficulty::Default));
    SaveManager::SaveServer(true);
    EXPECT_EQ(Read(host), "");
    SaveManager::SaveServer(false);
    DataFolder::Flush(); // the result is written when the file is stored
    EXPECT_THAT(Read(host), MatchesRegex("已保存 <b> [0-9]+月[0-9]+日 - [0-9][0-9]:[0-9][0-9]:[0-9][0-9]"));
}

TEST_F(ChatTest, GuestsSpeakForThemselvesBrieflyAndNotAllTheTime) {
    guest.Enter();
    uint64_t hosts = PlayerManager::OtherPlayers->front()->SteamID(), own = Player::LocalPlayer->SteamID();
    auto send = [&](uint64_t from, const std::string& text, int times = 1) {
        guest.Enter();
        for (int i = 0; i < times; i++) Server::Instance->SendChatMessage(from, text);
        guest.Run(0.2f);
        return Read(host);
    };
    send(hosts, "as the host");
    send(0, "as the server");
    EXPECT_EQ(Read(host), "");
    EXPECT_THAT(send(own, "傻逼 你好"), EndsWith("] 傻逼 你好")) << "word for word";

    std::string text = send(own, "one\ntwo\x1b" + std::string(2000, 'x'));
    EXPECT_THAT(text, HasSubstr("] onetwoxxx"));
    EXPECT_EQ(std::count(text.begin(), text.end(), 'x'), 114);
    text = send(own, "spam", 50);
    EXPECT_EQ(std::count(text.begin(), text.end(), '\n'), 4) << "five at once";
    EXPECT_THAT(Read(guest), EndsWith("spam\n" + LocalizationManager::Text("ChatTooFast"))) << "told once";
    host.Enter();
    for (int i = 0; i < 8; i++) Server::Instance->SendChatMessage(hosts, "#");
    host.Run(0.2f);
    EXPECT_EQ(std::ranges::count(Read(guest), '#'), 8) << "the host isn't held back";
    guest.Run(1);
    EXPECT_THAT(send(own, "sorry"), EndsWith("] sorry"));

    guest.Leave();
    ASSERT_TRUE(host.Until([] { return PlayerManager::Players->size() == 1; }));
    guest.Join();
    ASSERT_TRUE(guest.Until([] { return *Player::LocalPlayer; }));
    text = send(Player::LocalPlayer->SteamID(), "z", 5);
    EXPECT_LT(std::count(text.begin(), text.end(), 'z'), 4) << "one for each second that it took to join";
}
