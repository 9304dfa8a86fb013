#include "StorageTest.h"
#include "engine/data/Cache.h"
#include "engine/data/Json.h"
#include "engine/scene/Frame.h"
#include "engine/storage/WholeFile.h"
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

static const std::string profile = "Saves/local.txt";

// The disk refuses one call, or the process ends there.
static int callsBefore = -1;
static bool ends = false;
static int Strike() {
    if (callsBefore-- != 0) return 0;
    if (ends) _exit(1);
    errno = ENOSPC;
    return -1;
}
static const DiskCalls sound = diskCalls;
static const DiskCalls faulty = {
    [](int file, const void* bytes, size_t size) -> ssize_t {
        if (callsBefore == 0) return sound.write(file, bytes, size / 2) < 0 ? -1 : Strike();
        return Strike() ? -1 : sound.write(file, bytes, size);
    },
    [](int file) { return Strike() ? -1 : sound.flush(file); },
    [](const char* from, const char* to) { return Strike() ? -1 : sound.rename(from, to); },
};

static bool IsSave(const std::string& content) { return content.starts_with('{') && content.ends_with('}'); }
static std::string Save(char kind) { return "{" + std::string(100000, kind) + "}"; }

namespace {
class DataFolderTest : public StorageTest {
protected:
    ~DataFolderTest() override { diskCalls = sound; }

    // The first save and the second are stored, then the third meets the fault.
    static void SaveTwice() {
        Start start;
        for (char kind : {'1', '2'}) {
            DataFolder::WriteWithBackup(profile, Save(kind), IsSave);
            DataFolder::Flush();
        }
    }
    static void ExpectWhole(int fault) {
        EXPECT_THAT(Read(profile), testing::AnyOf(Save('2'), Save('3'))) << fault;
        EXPECT_THAT(Read(profile + ".backup"), testing::AnyOf(Save('1'), Save('2'))) << fault;
    }
};
} // namespace

TEST_F(DataFolderTest, ASaveSurvivesAnEndAtEveryPlace) {
    int status = 1;
    for (int place = 0; status != 0; place++) {
        SaveTwice();
        pid_t child = fork();
        if (child == 0) {
            callsBefore = place;
            ends = true;
            diskCalls = faulty;
            Start start;
            DataFolder::WriteWithBackup(profile, Save('3'), IsSave);
            DataFolder::Flush();
            _exit(0);
        }
        waitpid(child, &status, 0);
        Start again;
        ExpectWhole(place);
        DataFolder::Write(profile, Save('4'));
        EXPECT_EQ(Read(profile), Save('4')) << place;
        ASSERT_LT(place, 20);
    }
}

TEST_F(DataFolderTest, EveryRefusalOfTheDiskIsReportedAndLosesNothing) {
    static std::string told;
    for (int place = 0; callsBefore < 0; place++) {
        SaveTwice();
        Start start;
        callsBefore = place;
        told.clear();
        diskCalls = faulty;
        DataFolder::WriteWithBackup(profile, Save('3'), IsSave,
                                    [](const std::string& problem) { told = problem; });
        DataFolder::Exists(profile); // waits
        diskCalls = sound;
        EXPECT_EQ(told, "");
        FrameLoop::Run(0);
        if (callsBefore < 0) {
            EXPECT_THAT(told, testing::AllOf(HasSubstr("/Saves"), HasSubstr("No space left"))) << place;
        }
        ExpectWhole(place);
        EXPECT_THAT(DataFolder::List("Saves", ".tmp"), IsEmpty());
        ASSERT_LT(place, 20);
    }
}

TEST_F(DataFolderTest, ContentIsOnTheDiskBeforeItsName) {
    static std::string order;
    Start start;
    DataFolder::Write("worlds.txt", "1");
    DataFolder::Flush();
    diskCalls = {[](int file, const void* bytes, size_t) {
                     order += "write ";
                     return sound.write(file, bytes, 1); // disks may take less than they are given
                 },
                 [](int file) {
                     order += "flush ";
                     return sound.flush(file);
                 },
                 [](const char* from, const char* to) {
                     order += "rename ";
                     return sound.rename(from, to);
                 }};
    DataFolder::Write("worlds.txt", "23");
    EXPECT_EQ(Read("worlds.txt"), "23");
    EXPECT_EQ(order, "write write flush rename flush ");
}

TEST_F(DataFolderTest, DamagedContentNeverReplacesGoodContent) {
    SaveTwice();
    Start start;
    LogCapture log;
    DataFolder::WriteWithBackup(profile, "{torn", IsSave);
    DataFolder::Flush();
    EXPECT_TRUE(log.Contains("Temporary local save failed validation: "));
    ExpectWhole(0);

    DataFolder::Write(profile, "  ");
    DataFolder::Flush(); // otherwise the next write takes its place
    DataFolder::WriteWithBackup(profile, Save('3'), IsSave);
    EXPECT_EQ(Read(profile), Save('3'));
    EXPECT_EQ(Read(profile + ".backup"), Save('1'));
    EXPECT_EQ(Read(profile + ".damaged"), "  ");
}

TEST_F(DataFolderTest, NoDamagedBitChangesAValueUnnoticed) {
    Start start;
    const std::string save = R"({"Money":502,"Name":"Bay"})", path = folder + "/" + profile;
    for (int i = 0; i < 2; i++) {
        DataFolder::WriteWithBackup(profile, save, IsSave);
        DataFolder::Flush();
    }
    std::string stored;
    ASSERT_TRUE(ReadFile(path, stored));
    for (size_t bit = 0; bit < stored.size() * 8; bit++) {
        std::string damaged = stored, read;
        damaged[bit / 8] = static_cast<char>(damaged[bit / 8] ^ 1 << bit % 8);
        ReplaceFile(path, damaged);
        try {
            DataFolder::Read(profile, read);
        } catch (const std::exception&) {
            continue;
        }
        EXPECT_TRUE(!IsSave(read) || read.ends_with(save.substr(1))) << read;
    }
}

// Other programs can read and change what is stored.
TEST_F(DataFolderTest, RecordsStayJsonAndCanBeEdited) {
    Start start;
    const std::string path = folder + "/" + profile, backup = path + ".backup";
    Json json;
    for (const char* record : {R"({"Money":1})", "{}"}) {
        DataFolder::WriteWithBackup(profile, record, IsSave);
        EXPECT_EQ(Read(profile), record);
        std::string stored;
        ASSERT_TRUE(ReadFile(path, stored));
        EXPECT_EQ(Json::Parse(stored, json), "") << stored;
    }
    struct {
        const char *file, *backup, *read; // "" when the file is refused, so the backup is used
        bool isTold = false;              // in the log
    } cases[] = {{R"({"Hash":"1","Money":9})", R"({"Money":1})", ""},
                 {R"({"Hash":"1","Money":9})", nullptr, R"({"Money":9})", true},
                 {R"({"Hash":"1","Money":9})", R"({"Hash":"1","Money":1})", R"({"Money":9})", true},
                 {R"({ "Money": 9 })", R"({"Money":1})", R"({ "Money": 9 })"}};
    for (const auto& test : cases) {
        ReplaceFile(path, test.file);
        DeleteFile(backup);
        if (test.backup) ReplaceFile(backup, test.backup);
        LogCapture log;
        if (*test.read)
            EXPECT_EQ(Read(profile), test.read);
        else
            EXPECT_THROW(Read(profile), std::runtime_error);
        EXPECT_EQ(log.Contains("somebody has changed it"), test.isTold);
    }
    // Older versions stored the hash as a last line.
    ReplaceFile(path, "{\"Money\":7}\n#" + std::to_string(HashBytes("{\"Money\":7}")));
    EXPECT_EQ(Read(profile), "{\"Money\":7}");
}

TEST_F(DataFolderTest, ReadsWhatWasJustWritten) {
    Start start;
    for (int i = 0; i < 100; i++) DataFolder::Write("Saves/存档1.txt", std::to_string(i));
    DataFolder::Write("Saves/a.txt", "a");
    DataFolder::Write("Saves/a.json", "a");
    DataFolder::Write("Saves/Old/b.txt", "b");
    DataFolder::Flush();
    std::filesystem::create_symlink("loop.txt", folder + "/Saves/loop.txt"); // to itself
    EXPECT_EQ(Read("Saves/存档1.txt"), "99");
    EXPECT_THAT(DataFolder::List("Saves", ".txt"), ElementsAre("Saves/a.txt", "Saves/存档1.txt"));
    EXPECT_THAT(DataFolder::List("None", ".txt"), IsEmpty());

    DataFolder::Move("Saves/a.txt", "Saves/c.txt");
    DataFolder::Delete("Saves/存档1.txt");
    DataFolder::Delete("Saves/存档1.txt");
    EXPECT_THAT(DataFolder::List("Saves", ".txt"), ElementsAre("Saves/c.txt"));
    EXPECT_FALSE(DataFolder::Exists("Saves/a.txt"));
    std::string content;
    EXPECT_THROW(DataFolder::Read("Saves", content), std::runtime_error);
    mkfifo((folder + "/Saves/pipe.txt").c_str(), 0600);
    EXPECT_THROW(DataFolder::Read("Saves/pipe.txt", content), std::runtime_error);
}

// Two windows of one user, which open and close in any order, and a third one later.
TEST_F(DataFolderTest, EachWindowHasAFolderOfItsOwn) {
    const std::string second = folder + "-2";
    std::filesystem::remove_all(second);
    for (bool firstClosesFirst : {true, false, true}) {
        auto one = std::make_unique<Start>();
        EXPECT_EQ(DataFolder::Window(), 1);
        int played = std::atoi(Read("played").c_str()); // "none" the first time
        auto two = std::make_unique<Start>();
        EXPECT_EQ(DataFolder::Path(), second);
        EXPECT_EQ(DataFolder::Window(), 2);
        EXPECT_EQ(std::atoi(Read("played").c_str()), played * 10);
        DataFolder::Write("played", std::to_string((played + 1) * 10));
        one->world.MakeCurrent();
        DataFolder::Write("played", std::to_string(played + 1));
        (firstClosesFirst ? one : two).reset();
        Start three; // takes what is free
        EXPECT_EQ(DataFolder::Window(), firstClosesFirst ? 1 : 2);
        EXPECT_EQ(Read("played"), std::to_string((played + 1) * (firstClosesFirst ? 1 : 10)));
    }
    std::filesystem::remove_all(second);
}

TEST_F(DataFolderTest, WhoStartsAgainAtOnceWaitsForTheGameThatEnds) {
    auto last = std::make_unique<FolderLock>(folder);
    std::thread end([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        last.reset();
    });
    Start next;
    EXPECT_EQ(DataFolder::Path(), folder);
    end.join();
}

TEST_F(DataFolderTest, OnlyTheOwnerCanLookInside) {
    {
        Start start;
        DataFolder::Write(profile, "mine"); // the end of the game stores it
    }
    for (const std::string& path : {folder, folder + "/Saves", folder + "/" + profile}) {
        struct stat info {};
        ASSERT_EQ(stat(path.c_str(), &info), 0) << path;
        EXPECT_EQ(info.st_mode & 077, 0) << path;
    }
}

TEST_F(DataFolderTest, KnowsWhatCanBeAFileName) {
    for (const char* name : {"存档1", "a b", "...", "Local"})
        EXPECT_TRUE(DataFolder::IsFileName(name)) << name;
    for (const std::string& name :
         {std::string(), std::string(" \u3000"), std::string("../x"), std::string("a\\b"),
          std::string("a\0", 2), std::string("a\nb"), std::string("\xFF"), std::string(201, 'a')})
        EXPECT_FALSE(DataFolder::IsFileName(name)) << name;
}
