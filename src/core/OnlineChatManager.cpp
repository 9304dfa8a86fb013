#include "core/OnlineChatManager.h"
#include "core/ChatManager.h"
#include "engine/core/Utf8.h"
#include "engine/core/Words.h"
#include "engine/scene/Time.h"
#include "platform/SensitiveWordUtil.h"

FIELDS(OnlineChatManager)

static constexpr size_t LongestMessage = 200; // characters
static constexpr double SecondsPerMessage = 1, MessagesInARow = 5;

static void ShowMessage(Connection, uint64_t from, const std::string& message) {
    ChatManager::ChatMessage(from, message);
}

OnlineChatManager::OnlineChatManager() : SendChatMessage(this, 0, &ShowMessage) {}

// Until when the messages of each connection would last at the usual pace.
static SessionStatic<std::map<uint32_t, double>> busyUntil;

static bool MaySpeakNow(Connection sender) {
    double &until = (*busyUntil)[sender.id], now = Time::Real();
    if (until > now + (MessagesInARow - 1) * SecondsPerMessage) return false;
    until = std::max(until, now) + SecondsPerMessage;
    return true;
}

void OnlineChatManager::ReceiveChatMessage(Connection sender, uint64_t from, const std::string& message) {
    std::string line = SensitiveWordUtil::ReplaceSensitiveWords(ToLine(message, LongestMessage));
    if (Instance && !IsBlank(line) && MaySpeakNow(sender)) Instance->SendChatMessage(from, line);
}
