#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class AccountDialog;

// Who is logged in, and through which store the game came here. Stands in the scene "Boot".
class ChannelSDKManager : public Component {
    COMPONENT(ChannelSDKManager, Component)
public:
    static constexpr std::string_view uChannel = "hykb";
    static inline Static<std::string> uid, uName; // empty until then

    // `token`: the store's proof of the login, which is never shown or logged in full.
    using OnLogin = std::function<void(bool result, const std::string& userId, const std::string& userName,
                                       const std::string& token)>;
    OnLogin CompleteFunc;

    // Answers at once for somebody whom the store knows.
    void Login();
    void SetLoginButtonsVisible(bool visible);

private:
    Ref<AccountDialog> _store;
    Ref<Object> LoginBtn;
};
