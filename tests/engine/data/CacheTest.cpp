#include "engine/data/Cache.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <thread>

namespace fs = std::filesystem;

class CacheTest : public testing::Test {
protected:
    CacheTest() {
        fs::remove_all(folder);
        setenv("XDG_CACHE_HOME", folder.c_str(), true);
    }
    ~CacheTest() override { fs::remove_all(folder); }

    fs::path TheFile() const {
        for (const auto& entry : fs::recursive_directory_iterator(folder))
            if (entry.is_regular_file()) return entry.path();
        return {};
    }

    std::string folder = testing::TempDir() + "cache-test", bytes;
};

TEST_F(CacheTest, GivesBackOnlyWholeEntries) {
    EXPECT_FALSE(ReadCache("mesh", 7, bytes));
    std::string content = std::string("a\0b", 3) + std::string(100000, 'x');
    WriteCache("mesh", 7, content);
    ASSERT_TRUE(ReadCache("mesh", 7, bytes));
    EXPECT_EQ(bytes, content);
    EXPECT_FALSE(ReadCache("sound", 7, bytes));

    for (size_t size : {50000, 8, 3, 0}) {
        fs::resize_file(TheFile(), size);
        EXPECT_FALSE(ReadCache("mesh", 7, bytes)) << size;
    }
    WriteCache("mesh", 7, "");
    EXPECT_TRUE(ReadCache("mesh", 7, bytes));
    EXPECT_EQ(bytes, "");

    fs::path file = TheFile();
    fs::remove(file);
    fs::create_directory(file);
    WriteCache("mesh", 7, content);
    EXPECT_FALSE(ReadCache("mesh", 7, bytes)) << "a folder is in the way";
}

TEST_F(CacheTest, ForgetsWhatNobodyUsesAnyMore) {
    auto now = fs::file_time_type::clock::now();
    for (uint64_t key : {1, 2, 3}) {
        WriteCache("mesh", key, "x");
        fs::last_write_time(TheFile().parent_path() / std::to_string(key), now - std::chrono::hours(24 * 40));
    }
    EXPECT_TRUE(ReadCache("mesh", 2, bytes)); // this one is used again
    WriteCache("mesh", 3, "x");
    TidyCache();
    EXPECT_FALSE(ReadCache("mesh", 1, bytes));
    EXPECT_TRUE(ReadCache("mesh", 2, bytes));
    EXPECT_TRUE(ReadCache("mesh", 3, bytes));
}

TEST_F(CacheTest, WritersOfOneEntryDisturbNobody) {
    std::string content(200000, 'x');
    WriteCache("mesh", 1, content);
    std::jthread other([&] {
        for (int i = 0; i < 50; i++) WriteCache("mesh", 1, content);
    });
    for (int i = 0; i < 50; i++) {
        WriteCache("mesh", 1, content);
        EXPECT_TRUE(ReadCache("mesh", 1, bytes));
    }
}

TEST_F(CacheTest, HashesTellTextsApart) {
    EXPECT_NE(HashBytes("a"), HashBytes("b"));
    EXPECT_NE(HashBytes("a"), HashBytes("a", 1));
    EXPECT_NE(HashBytes("a"), HashBytes(std::string_view("a\0", 2)));
    EXPECT_NE(HashBytes("12345678abcdefgh"), HashBytes("abcdefgh12345678"));
}
