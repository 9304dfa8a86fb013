#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

// Carries what players say to everyone. Stands in the scene "Game".
class OnlineChatManager : public NetComponent {
    COMPONENT(OnlineChatManager, NetComponent)
public:
    static inline Static<Ref<OnlineChatManager>> Instance;

    // The host's answer to a client's chat message: everyone gets the message word for word. A guest who sends too many
    // in a row is held back and told so.
    static void ReceiveChatMessage(Connection sender, uint64_t from, const std::string& message);

    // From the host to everyone: the speaker's id and the message.
    ObserverCall<uint64_t, std::string> SendChatMessage{this, 0, &OnlineChatManager::ShowMessage};
    static inline Static<Event<uint64_t, const std::string&>> OnChatMessage; // on every peer
    static inline Static<Event<>> OnTooFast; // this peer's player has been held back

protected:
    void OnCreate() override;

private:
    TargetCall<> SendTooFast{this, 1, &OnlineChatManager::HearTooFast};
    void HearTooFast() { OnTooFast(); }
    bool MaySpeakNow(Connection sender);
    void ShowMessage(uint64_t from, const std::string& message) { OnChatMessage(from, message); }
};
