#include "core/Leash.h"
#include "core/GameInfo.h"
#include "engine/net/Network.h"
#include <algorithm>

static constexpr float Farthest = 400; // metres; things that were shot fly so far
static constexpr float Far = 50;       // metres
static constexpr double Memory = 600;  // seconds

void Leash::Pay(float most) {
    auto seconds = static_cast<float>(Network::SecondsSince(std::exchange(_paidTick, Network::Tick())));
    _way = std::min(_way + GameInfo::Instance->MaxItemVel * seconds, most);
}

void Leash::Take(Connection guest, Vec3 place) {
    Pay(Slack);
    if (!HasLost(guest)) _start = place;
    _guest = guest;
}

bool Leash::Allows(Vec3 from, Vec3 to) {
    Pay(Farthest);
    float way = Distance(from, to);
    if (way > _way) return false;
    _way -= way;
    if (Distance(_start, to) > Far) _lostTick = Network::Tick();
    return true;
}

bool Leash::HasLost(Connection guest) const {
    bool isSuspect = _guest == guest || !_guest.IsActive();
    return isSuspect && _lostTick && Network::SecondsSince(_lostTick) < Memory;
}
