#pragma once
#include "platform/ChannelSDKManager.h"

class TextField;

// The game's own store of accounts: one on this device, made by giving a name.
class AccountDialog : public Component {
    COMPONENT(AccountDialog, Component)
public:
    // Asks for the name if there is no account yet.
    void Login(ChannelSDKManager::OnLogin callback);
    void Confirm();
    void Cancel();

protected:
    void OnCreate() override;

private:
    void Answer(bool result, const std::string& name = {});

    Ref<Object> _window;
    Ref<TextField> _nameField;
    ChannelSDKManager::OnLogin _callback;
};
