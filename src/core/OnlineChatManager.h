#pragma once
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

// Carries what players say to everyone. Stands in the scene "Game".
class OnlineChatManager : public NetComponent {
    COMPONENT(OnlineChatManager, NetComponent)
public:
    OnlineChatManager();

    static inline Static<Ref<OnlineChatManager>> Instance;

    // The host's answer to who wants to say something: only in his own name, not without end, and not all the time.
    static void ReceiveChatMessage(Connection sender, uint64_t from, const std::string& message);

    // Host to everyone: who says it, and what.
    ObserverCall<uint64_t, std::string> SendChatMessage;

protected:
    void OnCreate() override { Instance = this; }
};
