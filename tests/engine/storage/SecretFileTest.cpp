#include "engine/storage/SecretFile.h"
#include "StorageTest.h"
#include "engine/core/World.h"
#include "engine/data/MapValue.h"
#include "engine/data/Record.h"

using testing::HasSubstr;
using testing::Not;

namespace {
struct Furniture {
    RECORD(Furniture)
    std::string InstanceId;
    Vec3 Position;
};
class SecretFileTest : public StorageTest {
protected:
    // Two starts of the game, each of which counts.
    static void Play() {
        for (int gold : {1, 2}) {
            Start start;
            SecretFile("effect").Write("PlayerStats", std::map<std::string, int>{{"gold", gold}});
        }
    }
    static int Gold() {
        std::map<std::string, int> stats;
        return SecretFile("effect").Read("PlayerStats", stats) ? stats["gold"] : 0;
    }
};
} // namespace
FIELDS(Furniture, InstanceId, Position)

TEST_F(SecretFileTest, KeepsValuesOfAllKindsToItself) {
    {
        Start start;
        SecretFile file("effect");
        EXPECT_FALSE(file.Has("PlacementFurnitureData_v1"));
        file.Write("PlacementFurnitureData_v1", std::vector<Furniture>{{"chair7", {1, 2, 3}}});
        file.Write("ConsumableInventoryItems", std::vector<int>{5, 5, 7});
        file.Write("gone", true);
        file.Delete("gone");
    }
    Start start;
    SecretFile file("effect");
    std::vector<Furniture> placed;
    std::vector<int> items;
    bool flag = false;
    ASSERT_TRUE(file.Read("PlacementFurnitureData_v1", placed));
    EXPECT_EQ(placed.at(0).InstanceId, "chair7");
    EXPECT_EQ(placed.at(0).Position, Vec3(1, 2, 3));
    EXPECT_TRUE(file.Read("ConsumableInventoryItems", items));
    EXPECT_EQ(items, std::vector({5, 5, 7}));
    EXPECT_FALSE(file.Has("gone"));
    LogCapture log;
    EXPECT_FALSE(file.Read("ConsumableInventoryItems", flag));
    EXPECT_THAT(Read("effect"), Not(HasSubstr("chair")));
}

TEST_F(SecretFileTest, UsesTheBackupOfAFileThatWasTouched) {
    void (*const damages[])(std::string&) = {
        [](std::string& content) { content[content.size() / 2] ^= 1; },
        [](std::string& content) { content.pop_back(); },
        [](std::string& content) { content.clear(); },
    };
    for (auto damage : damages) {
        Play();
        Start start;
        std::string content = Read("effect");
        damage(content);
        DataFolder::Write("effect", content);
        LogCapture log;
        EXPECT_EQ(Gold(), 1);
        EXPECT_TRUE(log.Contains("effect is damaged"));
        SecretFile("effect").Write("other", 1);
        EXPECT_EQ(Gold(), 1);
        EXPECT_EQ(Read("effect.damaged"), content);
    }
}

TEST_F(SecretFileTest, OneWholeCopyOfTheKeyIsEnough) {
    for (const char* copy : {"secret.key", "secret.key.backup"})
        for (bool isShort : {false, true}) {
            Play();
            Start start;
            std::string key = Read(copy);
            key[7] ^= 1;
            DataFolder::Write(copy, isShort ? "short" : key);
            EXPECT_EQ(Gold(), 2) << copy;
            SecretFile("effect").Write("other", 1);
            EXPECT_EQ(Gold(), 2) << copy;
            EXPECT_EQ(Read("secret.key") == Read("secret.key.backup"), isShort);
            std::filesystem::remove_all(folder);
        }
}

TEST_F(SecretFileTest, ALostKeyCostsNoFile) {
    Play();
    Start start;
    LogCapture log;
    std::string content = Read("effect"), secret = Read("secret.key");
    for (const char* copy : {"secret.key", "secret.key.backup"}) DataFolder::Write(copy, "short");
    EXPECT_EQ(Gold(), 0);
    SecretFile("effect").Write("other", 1);
    EXPECT_EQ(Read("effect.damaged"), content);
    EXPECT_NE(Read("secret.key"), secret);
}

TEST_F(SecretFileTest, WorksWithoutADisk) {
    Start start;
    LogCapture log;
    DataFolder::SetPath("/proc/none");
    SecretFile file("effect");
    file.Write("a", 3);
    int value = 0;
    EXPECT_TRUE(file.Read("a", value));
    EXPECT_EQ(value, 3);
    DataFolder::Flush();
    EXPECT_TRUE(log.Contains("/proc/none"));
}
