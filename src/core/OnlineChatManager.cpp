#include "core/OnlineChatManager.h"
#include "engine/core/Utf8.h"
#include "engine/core/Words.h"
#include "engine/net/Network.h"
#include "engine/scene/Time.h"
#include "texts/SensitiveWordUtil.h"

FIELDS(OnlineChatManager)

static constexpr size_t LongestMessage = 200; // characters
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

static bool MaySpeakNow(Connection sender) {
    double& until = (*busyUntil)[sender.id];
    if (until > LatestAllowed()) return false;
    until = std::max(until, Time::Real()) + SecondsPerMessage;
    return true;
}

void OnlineChatManager::ReceiveChatMessage(Connection sender, uint64_t from, const std::string& message) {
    std::string line = SensitiveWordUtil::ReplaceSensitiveWords(ToLine(message, LongestMessage));
    if (Instance && !IsBlank(line) && MaySpeakNow(sender)) Instance->SendChatMessage(from, line);
}
