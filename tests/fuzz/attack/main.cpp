// Intruders attack a running host over its real port, while another guest joins, plays and leaves. Fails if a frame of
// the host takes too long, or if the guest can't play: attack SECONDS ["junk, silence"]

#include "core/PlayerManager.h"
#include "core/Server.h"
#include "engine/core/Log.h"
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
static constexpr Intruder intruders[] = {{"forged calls", &Forge},
                                         {"empty messages", &SendNothings},
                                         {"calls without end", &CallWithoutEnd},
                                         {"calls before the login", &CallBeforeLogin},
                                         {"silence", &KeepSilent},
                                         {"junk", &SendJunk}};

namespace {
// Memory that all processes share.
struct Board {
    std::atomic<bool> isOpen, isAttack;
    std::atomic<int> visits, failures;
};

struct Stretch {
    double longest = 0, total = 0;
    int frames = 0, crouches = 0;
};
} // namespace

// Joins, crouches and stands up for a while, and leaves.
static void Visit(uint16_t port, Board& board) {
    Peer guest(port);
    while (true) {
        (guest.Join() ? board.visits : board.failures)++;
        for (int frame = 0; frame < 100 && guest.IsPlaying(); frame++) {
            if (frame % 10 == 0)
                Server::Instance->UpdatePlayerCrouching(Player::LocalPlayer, frame % 20 == 0);
            guest.Frame();
        }
        guest.Leave();
    }
}

static Stretch Play(Peer& host, double seconds) {
    Stretch stretch;
    std::map<uint64_t, bool> crouching;
    for (time_t end = time(nullptr) + static_cast<time_t>(seconds); time(nullptr) < end; stretch.frames++) {
        double took = host.Frame();
        stretch.total += took;
        stretch.longest = std::max(stretch.longest, took);
        for (const Ref<Player>& player : *PlayerManager::Players)
            if (player)
                stretch.crouches += std::exchange(crouching[player->SteamID()], player->IsCrouching()) !=
                                    player->IsCrouching();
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

static void Tell(const char* name, const Stretch& stretch, int visits, int failures) {
    std::printf("%s: %d frames, %.1f ms each, %.1f ms at most; %d visits, %d failed, crouched %d times\n",
                name, stretch.frames, stretch.total / stretch.frames, stretch.longest, visits, failures,
                stretch.crouches);
}

int main(int count, char** words) {
    double seconds = count > 1 ? std::atof(words[1]) : 10;
    auto port = static_cast<uint16_t>(31000 + getpid() % 1000);
    void* shared = mmap(nullptr, sizeof(Board), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    Board& board = *new (shared) Board();
    Start(board.isOpen, [&] { Visit(port, board); });
    for (const Intruder& intruder : intruders)
        if (count < 3 || std::string_view(words[2]).find(intruder.name) != std::string_view::npos)
            Start(board.isAttack, [&] { intruder.run(port); });

    LogCapture log;
    Peer host(port);
    host.Host();
    Play(host, 2);
    // The first text on a screen loads a font. In the game the menu does that; here it would be the death of the player.
    Player::LocalPlayer->Vitals()->TakeDamage(1000, {}, true);
    Play(host, 3);
    Player::LocalPlayer->Dying()->RequestNormalRespawnFromUI();
    board.isOpen = true;
    Play(host, 3); // until the guest's game has started
    Stretch quiet = Play(host, seconds / 2);
    int visits = board.visits, failures = board.failures;
    Tell("In peace", quiet, visits, failures);
    board.isAttack = true;
    Stretch attacked = Play(host, seconds);
    visits = board.visits - visits;
    failures = board.failures - failures;
    Tell("Attacked", attacked, visits, failures);
    bool isSmooth = attacked.longest < std::max(LongestFrame, quiet.longest * 2);
    bool isPlayed = visits > 0 && failures == 0 && attacked.crouches > quiet.crouches / 2;
    if (!isSmooth) std::puts("The host was held up");
    if (!isPlayed) std::puts("The other guest couldn't play on");
    return isSmooth && isPlayed ? 0 : 1;
}
