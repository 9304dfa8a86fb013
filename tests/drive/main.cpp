#include "drive/Drive.h"
#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/data/Asset.h"
#include "engine/graphics/Screenshot.h"
#include "engine/scene/Time.h"
#include "engine/sound/Mixer.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Preferences.h"
#include "support/ScratchFolder.h"
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <unistd.h>

static constexpr const char* Usage =
    "drive [--data DIR] [--size WxH] [--keys] [--realtime] [--first] [--play] SCRIPT";

namespace {
struct Options {
    std::string data, script;
    int width = 1280, height = 720;
    bool isRealTime = false, isFirst = false, isPlay = false, usesKeys = false, isValid = true;

    Options(int count, char** words) {
        for (int i = 1; i < count; i++) {
            std::string word = words[i], next = i + 1 < count ? words[i + 1] : "";
            if (word == "--realtime")
                isRealTime = true;
            else if (word == "--keys")
                usesKeys = true;
            else if (word == "--first")
                isFirst = true;
            else if (word == "--play")
                isPlay = true;
            else if (word == "--data" && !next.empty())
                data = words[++i];
            else if (word == "--size" && std::sscanf(next.c_str(), "%dx%d", &width, &height) == 2)
                i++;
            else if (script.empty() && !word.starts_with("--"))
                script = word;
            else
                isValid = false;
        }
        isValid &= !script.empty() && width > 0 && height > 0;
    }
};
} // namespace

static int Play(std::istream& script, const Options& options) {
    World world;
    Assets::SetFolder(DATA_FOLDER); // an absolute path, because scripts are started from any folder
    DataFolder::SetPath(options.data);
    if (!options.isRealTime && !Preferences::Has("Offline.UserId"))
        Preferences::SetString("Offline.UserId", "1"); // the same in each run
    if (!options.isFirst) Drive::SkipFirstStart();
    Time::SetSteady(!options.isRealTime);
    if (!App::Start({.title = "",
                     .scene = "Boot",
                     .width = options.width,
                     .height = options.height,
                     .isHidden = !options.isPlay}))
        return 1;
    if (!options.isPlay) DrawOnlyForScreenshots();
    Drive drive(options.isRealTime, options.usesKeys);
    if (!options.isFirst) drive.Do("until menu 60");
    bool isPipe = std::filesystem::is_fifo(options.script); // from somebody who plays step by step
    std::string line;
    for (int number = 1; std::getline(script, line); number++) {
        try {
            drive.Do(line);
        } catch (const std::exception& problem) {
            std::cerr << options.script << ":" << number << ": " << line << ": " << problem.what()
                      << std::endl;
            if (!isPipe) return 1;
        }
    }
    if (!options.isPlay) return 0;
    Time::SetSteady(false);
    Mixer::OpenDevice();
    App::Run();
    return 0;
}

int main(int count, char** words) {
    Options options(count, words);
    std::ifstream script(options.script);
    if (!options.isValid || !script) {
        std::cerr << (options.isValid ? "There is no script " + options.script : Usage) << std::endl;
        return 1;
    }
    ScratchFolder scratch;
    if (options.data.empty()) options.data = scratch.path;
    return Play(script, options);
}
