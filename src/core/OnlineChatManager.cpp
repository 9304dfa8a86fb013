#include "core/OnlineChatManager.h"
#include "engine/net/Network.h"
#include "engine/scene/Time.h"
#include <set>

FIELDS(OnlineChatManager)

static constexpr double SecondsPerMessage = 1, MessagesInARow = 5;

// When each connection will have used up what it has said, at the usual pace (real time).
static SessionStatic<std::map<uint32_t, double>> busyUntil;
static double LatestAllowed() { return Time::Real() + (MessagesInARow - 1) * SecondsPerMessage; }

static SessionStatic<double> latestOfTheGone{0.0};

// A newcomer goes on where the last guest stopped, so that nobody gains anything by leaving and joining again.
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

// Whoever is refused hears of it once, until the next message that gets through.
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
