#include "texts/SensitiveWordUtil.h"
#include "engine/core/World.h"
#include "engine/data/Asset.h"
#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

namespace fs = std::filesystem;

TEST(SensitiveWordUtil, MasksListedWordsWhateverSignsStandBetween) {
    World world;
    std::string before = Assets::Folder();
    fs::path folder = fs::temp_directory_path() / ("words-" + std::to_string(getpid()));
    fs::create_directories(folder / "Compliance");
    std::ofstream(folder / "Compliance/sensitiveword.txt") << "ab\n坏 蛋\n\nno!\n";
    Assets::SetFolder(folder);
    struct {
        const char *typed, *shown;
    } cases[] = {
        {"", ""},       {"ab", "**"},         {"AB", "AB"},       {"a-b", "***"}, {"xab", "x**"},
        {"abb", "***"}, {"ab--x", "****x"},   {"no!", "no!"},     {"a🐟b", "***"}, {"你这坏蛋。", "你这**。"},
        {"a", "a"},     {"坏天气", "坏天气"}, {"存档1", "存档1"},
    };
    for (const auto& [typed, shown] : cases)
        EXPECT_EQ(SensitiveWordUtil::ReplaceSensitiveWords(typed), shown) << typed;
    Assets::SetFolder(before);
    fs::remove_all(folder);
}
