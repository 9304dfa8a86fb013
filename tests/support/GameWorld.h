#pragma once
#include "engine/core/World.h"
#include <cstdint>
#include <functional>
#include <string>

// A running game without window or menu: the scene "Game", as host or as a client. Several may live side by side in one
// process; their frames run in turn.
class GameWorld {
public:
    // Remembers things in a folder of its own, which it removes at its end unless one is given.
    explicit GameWorld(std::string dataFolder = {});
    ~GameWorld();

    void Host();
    void Join(); // the last one that hosts
    void Leave();

    // Makes this the game that statics belong to.
    void Enter() { _world.MakeCurrent(); }
    // Runs frames of all games until the condition holds in this one; false after that many game seconds.
    bool Until(const std::function<bool()>& condition, float seconds = 10);
    void Run(float seconds);
    static bool IsPlaying(); // whether this peer's player is there

    static constexpr float FrameSeconds = 1 / 50.0f;

private:
    static void RunFrames();

    struct DataFolderOfTest {
        explicit DataFolderOfTest(std::string given);
        ~DataFolderOfTest();
        std::string path;
        bool isOwn;
    };
    DataFolderOfTest _data; // the world stores its last files when it ends
    World _world;
};
