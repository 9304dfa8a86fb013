#include "frontend/touch/MobileMenuButton.h"
#include "frontend/PauseManager.h"
#include "hud/ChatManager.h"
#include "platform/AdsManager.h"
#include "platform/AdsShopPanel.h"
#include "player/PlayerThinking.h"

FIELDS(MobileMenuButton, _action, _glow)

void MobileMenuButton::OnFrame() {
    if (_glow) _glow->SetActive(AdsFeatures::Enabled());
}

void MobileMenuButton::OnUse() {
    if (_action == MobileMenuAction::Settings) PauseManager::OpenOptionsFromUI();
    if (_action == MobileMenuAction::Chat) ChatManager::ToggleChatFromUI();
    if (_action == MobileMenuAction::Thinking) PlayerThinking::ToggleThinkingFromUI();
    if (_action == MobileMenuAction::Shop) AdsShopPanel::Toggle();
}
