#include "platform/ChannelSDKManager.h"
#include "platform/AccountDialog.h"
#include "platform/AnalyticsManager.h"

FIELDS(ChannelSDKManager, _store, LoginBtn)

void ChannelSDKManager::Login() {
    SetLoginButtonsVisible(false);
    _store->Login(CompleteFunc);
    AnalyticsManager::SendEventInternal("channel_login");
}

void ChannelSDKManager::SetLoginButtonsVisible(bool visible) { LoginBtn->SetActive(visible); }
