#pragma once
#include "platform/ChannelSDKManager.h"

class TextField;

// Asks the player for a name. Stands in for the login of a store: the account with that name exists only on this
// device.
class AccountDialog : public Component {
    COMPONENT(AccountDialog, Component)
public:
    // Shows the dialog only if the player hasn't given a name yet.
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
