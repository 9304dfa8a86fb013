#include "core/OnlineChatManager.h"
#include "engine/net/Network.h"
#include "engine/scene/Time.h"
#include <set>

FIELDS(OnlineChatManager)

static constexpr double SecondsPerMessage = 1, MessagesInARow = 5;

// For each connection, the time when all its messages are paid off, at the usual pace (real time).
static SessionStatic<std::map<uint32_t, double>> busyUntil;
static double LatestAllowed() { return Time::Real() + (MessagesInARow - 1) * SecondsPerMessage; }

static SessionStatic<double> latestOfTheGone{0.0};

// A new guest inherits the waiting time of the last one who left, so that leaving and joining again gains nothing.
void OnlineChatManager::OnCreate() {
    Instance = this;
    Network::OnConnection().Add(this, [](Connection connection, bool isThere) {
        double& until = (*busyUntil)[connection.id];
        if (isThere)
            until = *latestOfTheGone;
        else
            latestOfTheGone = std::max(*latestOfTheGone, until);
    });
}

// Guests who have been told that they write too fast. They are told again only after a message got through.
static SessionStatic<std::set<uint32_t>> told;

bool OnlineChatManager::MaySpeakNow(Connection sender) {
    if (sender.IsHost()) return true;
    double& until = (*busyUntil)[sender.id];
    if (until > LatestAllowed()) {
        if (told->insert(sender.id).second) SendTooFast(sender);
        return false;
    }
    told->erase(sender.id);
    until = std::max(until, Time::Real()) + SecondsPerMessage;
    return true;
}

void OnlineChatManager::ReceiveChatMessage(Connection sender, uint64_t from, const std::string& message) {
    if (Instance && Instance->MaySpeakNow(sender)) Instance->SendChatMessage(from, message);
}
