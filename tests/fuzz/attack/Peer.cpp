#include "fuzz/attack/Peer.h"
#include "core/ConnectionManager.h"
#include "engine/net/Network.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Time.h"
#include <chrono>
#include <ctime>
#include <thread>

using Clock = std::chrono::steady_clock;

static constexpr std::chrono::milliseconds FrameTime{20};
static constexpr int LongestStart = 500; // frames of the host, which lets in one guest in each

Peer::Peer(uint16_t port) {
    ConnectionManager::Instance->Port = port;
    Time::SetSteady(false);
}

bool Peer::Host() {
    _isHost = true;
    _game.Host();
    return Begin();
}

bool Peer::Join() {
    _game.Join();
    return Begin();
}

bool Peer::Begin() {
    for (int end = *HostFrames + LongestStart; *HostFrames < end && !IsPlaying();) {
        Frame();
        if (Network::ClientState() == NetState::Stopped) return false;
    }
    return IsPlaying();
}

void Peer::Leave() {
    _game.Leave();
    Frame();
}

bool Peer::IsPlaying() const { return Network::IsClient() && GameWorld::IsPlaying(); }

static double ThreadMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

double Peer::Frame() {
    if (_isHost) ++*HostFrames;
    static auto last = Clock::now();
    auto begin = Clock::now();
    double before = ThreadMilliseconds();
    FrameLoop::Run(std::min(std::chrono::duration<float>(begin - std::exchange(last, begin)).count(), 0.25f));
    double took = ThreadMilliseconds() - before;
    std::this_thread::sleep_until(begin + FrameTime);
    return took;
}
