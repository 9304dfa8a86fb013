#pragma once
#include "engine/core/World.h"
#include "engine/math/Vector.h"
#include <cstdint>
#include <functional>
#include <string>

// A running game without window or menu: the scene "Game", as a host or a client. Several can exist in one process;
// their frames run in turn.
class GameWorld {
public:
    // Stores its data in a folder of its own, and removes that at the end. A given folder is kept.
    explicit GameWorld(std::string dataFolder = {});
    ~GameWorld();

    void Host();
    void Join(); // joins the game that has hosted last
    void Leave();

    // Makes this game the current one, whose statics are used.
    void Enter() { _world.MakeCurrent(); }
    // Runs frames of all games until the condition holds in this one. False if that takes more than `seconds` of game
    // time.
    bool Until(const std::function<bool()>& condition, float seconds = 10);
    void Run(float seconds);
    static bool IsPlaying(); // this game's player exists
    void LookAt(Vec3 place); // this game's player turns there

    static constexpr float FrameSeconds = 1 / 50.0f;

private:
    static void RunFrames();

    struct DataFolderOfTest {
        explicit DataFolderOfTest(std::string given);
        ~DataFolderOfTest();
        std::string path;
        bool isOwn;
    };
    DataFolderOfTest _data; // destroyed last, because the world stores its last files when it ends
    World _world;
};
