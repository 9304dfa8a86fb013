#include "engine/core/Log.h"
#include "texts/LocalizationManager.h"
#include <fstream>
#include <gtest/gtest.h>
#include <regex>
#include <sstream>

namespace fs = std::filesystem;

// Every text that the code names must exist; otherwise players would see an empty place.
TEST(LocalizationManager, HasEveryTextThatTheGameAsksFor) {
    std::regex use(R"~((?:TEXT\(|(?:[^A-Za-z]Text|ShowTip|show|ask)\(")([A-Z]\w+)"?[),])~");
    int found = 0;
    for (const auto& file : fs::recursive_directory_iterator("src")) {
        std::string path = file.path().generic_string();
        if (path.starts_with("src/engine/") || !file.is_regular_file()) continue;
        std::stringstream content;
        content << std::ifstream(path).rdbuf();
        std::string text = content.str();
        if (text.find("LocalizationManager") == text.npos) continue;
        for (std::sregex_iterator it(text.begin(), text.end(), use), end; it != end; ++it) {
            if ((*it)[1] == "Key") continue;
            EXPECT_TRUE(LocalizationManager::Has((*it)[1].str())) << path << ": " << (*it)[1];
            found++;
        }
    }
    EXPECT_GT(found, 80);
}
