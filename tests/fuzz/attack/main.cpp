// Intruders attack a running host over its real port, while another guest joins, plays and leaves. Fails if a frame of
// the host takes too long, or if the guest can't play: attack SECONDS ["junk, silence"]

#include "OwnPorts.h"
#include "core/ConnectionManager.h"
#include "core/Server.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "fuzz/attack/Intruders.h"
#include "fuzz/attack/Peer.h"
#include "player/Player.h"
#include "player/PlayerDying.h"
#include "player/PlayerVitals.h"
#include <atomic>
#include <csignal>
#include <cstdio>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <unistd.h>

static constexpr double LongestFrame = 50; // milliseconds
// Frames of the host, not seconds, because on a busy machine the host is slow.
static constexpr int LongestAnswer = 100, LongestStretch = 3000;
static constexpr Intruder intruders[] = {{"forged calls", &Forge},
                                         {"empty messages", &SendNothings},
                                         {"calls without end", &CallWithoutEnd},
                                         {"calls before the login", &CallBeforeLogin},
                                         {"silence", &KeepSilent},
                                         {"half connections", &BeginConnections},
                                         {"taken seats", &KeepSeats},
                                         {"junk", &SendJunk}};

namespace {
// Memory that all processes share.
struct Board {
    std::atomic<bool> isOpen, isAttack;
    std::atomic<int> hostFrames, visits, failures;
};

struct Stretch {
    double longest = 0, total = 0;
    int frames = 0, visits = 0, failures = 0;
};
} // namespace

// Asks the host to let the guest crouch or stand up. Returns false if the host's answer doesn't come.
static bool Crouch(Peer& guest, bool isCrouching) {
    bool isAnswered = false;
    int end = *Peer::HostFrames + LongestAnswer;
    for (int frame = 0; *Peer::HostFrames < end && (frame < 10 || !isAnswered); frame++) {
        if (!guest.IsPlaying()) return false;
        // The guest's own movement may undo it: other players hit the guest into the air.
        if (frame % 10 == 0) Server::Instance->UpdatePlayerCrouching(Player::LocalPlayer, isCrouching);
        guest.Frame();
        isAnswered |= guest.IsPlaying() && Player::LocalPlayer->IsCrouching() == isCrouching;
    }
    return isAnswered;
}

// Joins, crouches and stands up for a while, and leaves.
static void Visit(uint16_t port, Board& board) {
    Peer guest(port);
    while (true) {
        LogCapture log;
        bool hasJoined = guest.Join(), isPlayed = hasJoined;
        for (int i = 0; i < 10 && isPlayed; i++) isPlayed = Crouch(guest, i % 2 == 0);
        (isPlayed ? board.visits : board.failures)++;
        if (!isPlayed && board.isOpen)
            std::printf("A guest couldn't %s\n%s", hasJoined ? "play on" : "join", log.Text().c_str());
        std::fflush(stdout);
        guest.Leave();
    }
}

// Plays for so many seconds, and on until so many of the guest's visits have ended.
static Stretch Play(Peer& host, double seconds, const Board& board, int visits) {
    Stretch stretch;
    int visitsBefore = board.visits, failuresBefore = board.failures;
    time_t end = time(nullptr) + static_cast<time_t>(seconds);
    while (stretch.visits + stretch.failures < visits ? stretch.frames < LongestStretch
                                                      : time(nullptr) < end) {
        double took = host.Frame();
        stretch.frames++;
        stretch.total += took;
        stretch.longest = std::max(stretch.longest, took);
        stretch.visits = board.visits - visitsBefore;
        stretch.failures = board.failures - failuresBefore;
    }
    return stretch;
}

// Starts a process that begins when `begins` is set, and ends with this one.
template<class Run> static void Start(const std::atomic<bool>& begins, Run run) {
    if (fork() != 0) return;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    LogCapture quiet;
    while (!begins) usleep(10000);
    run();
}

static void Tell(const char* name, const Stretch& stretch) {
    std::printf("%s: %d frames, %.1f ms each, %.1f ms at most; %d visits, %d failed\n", name, stretch.frames,
                stretch.total / stretch.frames, stretch.longest, stretch.visits, stretch.failures);
}

int main(int count, char** words) {
    double seconds = count > 1 ? std::atof(words[1]) : 10;
    auto port = static_cast<uint16_t>(OwnPorts());
    void* shared = mmap(nullptr, sizeof(Board), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    Board& board = *new (shared) Board();
    Peer::HostFrames = &board.hostFrames;
    Start(board.isOpen, [&] { Visit(port, board); });
    for (const Intruder& intruder : intruders)
        if (count < 3 || std::string_view(words[2]).find(intruder.name) != std::string_view::npos)
            Start(board.isAttack, [&] {
                World world;
                Network::SetDataVersion(ConnectionManager::DataVersion());
                intruder.run(port);
            });

    LogCapture log;
    Peer host(port);
    if (!host.Host()) {
        std::puts("The host couldn't start");
        return 1;
    }
    Play(host, 2, board, 0);
    // The first text on a screen loads a font. In the game the menu does that; here it would be the death of the player.
    Player::LocalPlayer->Vitals()->TakeDamage(1000, {}, true);
    Play(host, 3, board, 0);
    Player::LocalPlayer->Dying()->RequestNormalRespawnFromUI();
    board.isOpen = true;
    Play(host, 0, board, 1); // until the guest's game has started
    Stretch quiet = Play(host, seconds / 2, board, 1);
    Tell("In peace", quiet);
    board.isAttack = true;
    Stretch attacked = Play(host, seconds, board, 2); // the first of these visits may have begun in peace
    board.isOpen = false;
    Tell("Attacked", attacked);
    bool isSmooth = attacked.longest < std::max(LongestFrame, quiet.longest * 2);
    // A visit may take four times as many frames as in peace.
    bool isPlayed = attacked.visits > 1 && attacked.failures == 0 &&
                    attacked.frames * quiet.visits < 4 * quiet.frames * attacked.visits;
    if (!isSmooth) std::puts("The host was held up");
    if (!isPlayed) std::printf("The other guest couldn't play on. The host's log:\n%s", log.Text().c_str());
    return isSmooth && isPlayed ? 0 : 1;
}
