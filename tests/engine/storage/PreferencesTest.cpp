#include "engine/storage/Preferences.h"
#include "StorageTest.h"
#include <limits>

using PreferencesTest = StorageTest;

TEST_F(PreferencesTest, OutliveTheGame) {
    {
        Start start;
        EXPECT_EQ(Preferences::GetInt("playedCount", 7), 7);
        Preferences::SetInt("playedCount", INT32_MIN);
        Preferences::SetFloat("Sound", 0.1f);
        Preferences::SetFloat("Broken", std::numeric_limits<float>::infinity());
        Preferences::SetString("Offline.UserId", "小鱼\n");
        Preferences::SetInt("gone", 1);
        Preferences::Delete("gone");
        EXPECT_EQ(Preferences::GetFloat("Broken", 2), 2);
    }
    Start start;
    EXPECT_EQ(Preferences::GetInt("playedCount"), INT32_MIN);
    EXPECT_EQ(Preferences::GetFloat("Sound"), 0.1f);
    EXPECT_EQ(Preferences::GetInt("Sound", 7), 7);
    EXPECT_EQ(Preferences::GetString("Offline.UserId"), "小鱼\n");
    EXPECT_EQ(Preferences::GetString("Sound", "text"), "text");
    EXPECT_FALSE(Preferences::Has("Broken"));
    EXPECT_FALSE(Preferences::Has("gone"));
}

TEST_F(PreferencesTest, SurviveADamagedFile) {
    struct {
        const char *content, *reported;
        int sound;
    } cases[] = {
        {R"({"Sound": 3, "list": [1]})", "list", 3},
        {R"({"Sound": 3)", "line 1", 7},
        {"", "line 1", 7},
        {R"({"Sound": 1e999, "Music": 1})", "", 7},
    };
    for (auto& [content, reported, sound] : cases) {
        LogCapture log;
        Start start;
        DataFolder::Write("preferences.json", content);
        EXPECT_EQ(Preferences::GetInt("Sound", 7), sound) << content;
        EXPECT_TRUE(log.Contains(reported)) << log.Text();
        EXPECT_EQ(log.Text().empty(), !*reported) << log.Text();
        Preferences::SetInt("Music", 1);
        Preferences::Save();
        EXPECT_EQ(Read("preferences.json.damaged"), *reported ? content : "none");
        DataFolder::Delete("preferences.json.damaged");
    }
}

TEST_F(PreferencesTest, ABackupTakesTheirPlace) {
    for (int sound : {1, 2}) {
        Start start;
        Preferences::SetInt("Sound", sound);
    }
    for (const char* damage : {"{", "gone"}) {
        LogCapture log;
        Start start;
        DataFolder::Write("preferences.json", damage);
        if (damage == std::string("gone")) DataFolder::Delete("preferences.json");
        EXPECT_EQ(Preferences::GetInt("Sound"), 1) << damage;
        EXPECT_TRUE(log.Contains("preferences.json")) << damage;
    }
}
