#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class AccountDialog;

// Logs the player in, and knows which store the game comes from. Stands in the scene "Boot".
class ChannelSDKManager : public Component {
    COMPONENT(ChannelSDKManager, Component)
public:
    static constexpr std::string_view uChannel = "hykb";
    static inline Static<std::string> uid, uName; // of the player; empty before the login

    // `token`: proves the login to the store's servers. Never show or log all of it.
    using OnLogin = std::function<void(bool result, const std::string& userId, const std::string& userName,
                                       const std::string& token)>;
    OnLogin CompleteFunc;

    // Calls CompleteFunc: at once if the player has logged in before, otherwise after the login dialog.
    void Login();
    void SetLoginButtonsVisible(bool visible);

private:
    Ref<AccountDialog> _store;
    Ref<Object> LoginBtn;
};
