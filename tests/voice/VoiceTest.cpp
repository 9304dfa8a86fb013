#include "audio/AudioManager.h"
#include "core/PlayerManager.h"
#include "engine/input/RawInput.h"
#include "engine/net/Network.h"
#include "engine/sound/AudioSource.h"
#include "player/Player.h"
#include "player/PlayerMouth.h"
#include "support/GameWorld.h"
#include "voice/HushVc.h"
#include "voice/NetVoiceProvider.h"
#include "voice/VcMicAudioInput.h"
#include <cmath>
#include <gtest/gtest.h>

struct VoiceTest : testing::Test {
    GameWorld host, speaker, listener;

    void SetUp() override {
        host.Host();
        for (GameWorld* guest : {&speaker, &listener}) {
            ASSERT_TRUE(host.Until(GameWorld::IsPlaying));
            guest->Join();
        }
        for (GameWorld* game : {&host, &speaker, &listener})
            ASSERT_TRUE(
                game->Until([] { return Player::LocalPlayer && PlayerManager::Players->size() == 3; }));
        speaker.Enter();
        id = (*Player::LocalPlayer)->NetId();
    }

    uint32_t id = 0; // id of the speaker's player
    Player& Speaker(GameWorld& seenBy) {
        seenBy.Enter();
        return **std::find_if(PlayerManager::Players->begin(), PlayerManager::Players->end(),
                              [&](const Ref<Player>& player) { return player->NetId() == id; });
    }
    void ToggleTone() { Speaker(speaker).Get<VcMicAudioInput>()->ToggleTone(); }
    AudioSource& Voice(GameWorld& heardBy) {
        return *Speaker(heardBy).object.Find("Voice")->Get<AudioSource>();
    }
    // The loudness, in decibels, of the voice that this game plays.
    float Loudness(GameWorld& heardBy) { return Voice(heardBy).Loudness(); }
    void Relay(GameWorld& from, VoiceFrame frame) {
        Speaker(from).Get<NetVoiceProvider>()->ServerRelayFrame.Unreliable(frame);
        from.Run(GameWorld::FrameSeconds);
    }
};

TEST_F(VoiceTest, EverybodyElseHearsWhoSpeaksAndSeesIt) {
    const Object& jaw = Speaker(listener).Mouth()->Jaw();
    const Object& lip = *jaw.Find("MouthLower");
    Quat closed = jaw.LocalRotation();
    ToggleTone();
    float opened = 0, narrowest = 1;
    for (int i = 0; i < 50; i++) {
        host.Run(GameWorld::FrameSeconds);
        opened = std::max(opened, Angle(closed, jaw.LocalRotation()));
        narrowest = std::min(narrowest, lip.LocalScale().x);
    }
    EXPECT_GT(opened, 3);
    EXPECT_LT(narrowest, 0.999f);
    for (GameWorld* game : {&host, &listener}) {
        EXPECT_NEAR(Loudness(*game), -17, 1.5f);
        EXPECT_NEAR(Voice(*game).Pitch(), 1, 0.1f);
        EXPECT_LT(Distance(Voice(*game).object.Position(), Speaker(*game).Position()), 1.5f);
    }
    EXPECT_FALSE(Voice(speaker).IsPlaying());

    ToggleTone();
    host.Run(1);
    EXPECT_FALSE(Voice(listener).IsPlaying());
    EXPECT_LT(Angle(closed, jaw.LocalRotation()), 0.5f);
    EXPECT_NEAR(lip.LocalScale().x, 1, 0.01f);
}

TEST_F(VoiceTest, IsSilentUnlessThePlayerWantsToBeHeard) {
    ToggleTone();
    speaker.Enter();
    AudioManager::SetAudioInputType(VoiceInputType::Off);
    host.Run(0.5f);
    EXPECT_EQ(Loudness(host), -80);
    speaker.Enter();
    AudioManager::SetAudioInputType(VoiceInputType::PushToTalk);
    RawInput::SetKey("v", true);
    host.Run(0.5f);
    EXPECT_GT(Loudness(host), -20);
    speaker.Enter();
    RawInput::SetKey("v", false);
    host.Run(0.5f);
    EXPECT_EQ(Loudness(host), -80);
}

TEST_F(VoiceTest, MutingAndDeafeningStopWhatTheySay) {
    ToggleTone();
    HushVc& own = *Speaker(speaker).Get<HushVc>();
    HushVc& heard = *Speaker(host).Get<HushVc>();
    auto isHeard = [&] {
        host.Run(0.7f);
        return Loudness(host) > -20;
    };
    EXPECT_TRUE(isHeard());
    EXPECT_TRUE(heard.isSpeaking);

    heard.isOutputMuted = true;
    EXPECT_FALSE(isHeard());
    EXPECT_TRUE(heard.isSpeaking); // the speaker still tries to speak
    heard.isOutputMuted = false;
    EXPECT_TRUE(isHeard());

    host.Enter();
    HushVc& listening = *(*Player::LocalPlayer)->Get<HushVc>();
    listening.isDeafened = true;
    EXPECT_FALSE(isHeard());
    listening.isDeafened = false;

    own.isInputMuted = own.isEchoEnabled = true;
    EXPECT_FALSE(isHeard());
    EXPECT_FALSE(heard.isSpeaking);
    EXPECT_GT(Loudness(speaker), -20); // only the speaker hears the echo
}

TEST_F(VoiceTest, NobodySpeaksForOthersOrJamsThem) {
    VoiceFrame frame;
    Relay(listener, frame);
    host.Run(0.1f);
    EXPECT_FALSE(Voice(host).IsPlaying());

    frame.index = VoiceFrame::MaxIndex;
    frame.timestamp = VoiceFrame::MaxTimestamp;
    frame.length = 3;
    frame.bytes = {255, 255, 255}; // bytes that aren't encoded speech
    Relay(speaker, frame);
    ToggleTone();
    host.Run(3);
    EXPECT_NEAR(Loudness(host), -17, 1.5f);
}

TEST_F(VoiceTest, NobodyFloodsTheOthers) {
    host.Enter();
    uint64_t before = Network::SentBytes();
    VoiceFrame frame;
    frame.length = 1000;
    auto& provider = *Speaker(speaker).Get<NetVoiceProvider>();
    for (; frame.index < 500; frame.index++) provider.ServerRelayFrame.Unreliable(frame);
    host.Run(0.2f);
    host.Enter();
    EXPECT_NEAR(static_cast<double>(Network::SentBytes() - before), 110'000, 20'000);
}

// ---- On the wire

static VoiceFrame ReadFrame(std::vector<uint8_t> bytes) {
    MessageReader reader(bytes.data(), bytes.size());
    VoiceFrame frame = ReadWire<VoiceFrame>(reader);
    reader.End();
    return frame;
}

TEST(VoiceFrame, IsSmallAndComesOutTheSame) {
    VoiceFrame frame;
    frame.index = 300;
    frame.timestamp = 1.5;
    frame.additionalLatency = 0.3f;
    frame.length = 2;
    frame.bytes = {7, 8};
    MessageWriter writer;
    WriteWire(writer, frame);
    EXPECT_EQ(writer.Data(), (std::vector<uint8_t>{0xD8, 4, 0, 0, 0, 0, 0, 0, 0xF8, 0x3F, 255, 2, 0, 7, 8}));
    VoiceFrame read = ReadFrame(writer.Data());
    EXPECT_EQ(read.index, 300);
    EXPECT_EQ(read.timestamp, 1.5);
    EXPECT_FLOAT_EQ(read.additionalLatency, 0.2f);
    EXPECT_EQ(read.Data()[1], 8);
}

TEST(VoiceFrame, RefusesWhatNobodySays) {
    for (std::vector<uint8_t> bytes : {
             std::vector<uint8_t>{1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}, // a negative index
             {0, 0, 0, 0, 0, 0, 0, 0xF8, 0x7F, 0, 0, 0},               // NaN
             {0, 0, 0, 0, 0, 0, 0, 0xF0, 0x7F, 0, 0, 0},               // infinite
             {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0},                     // shorter than its length says
         })
        EXPECT_THROW(ReadFrame(bytes), BadMessage);
    std::vector<uint8_t> tooLong(12 + VoiceFrame::MaxBytes + 1);
    tooLong[10] = 0xFC, tooLong[11] = 4;
    EXPECT_THROW(ReadFrame(tooLong), BadMessage);
}
