#pragma once
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/storage/DataFolder.h"
#include <filesystem>
#include <gmock/gmock.h>
#include <unistd.h>

// Begins with an empty data folder, which outlives each start of the game.
class StorageTest : public testing::Test {
protected:
    StorageTest() { std::filesystem::remove_all(folder); }
    ~StorageTest() override { std::filesystem::remove_all(folder); }

    struct Start {
        Start() { DataFolder::SetPath(folder); }
        World world;
    };
    static std::string Read(std::string_view name) {
        std::string content = "none";
        DataFolder::Read(name, content);
        return content;
    }

    static inline const std::string folder = testing::TempDir() + "storage-test-" + std::to_string(getpid());
};
