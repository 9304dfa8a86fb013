#include "platform/PrivacyPolicyManager.h"
#include "engine/scene/Methods.h"
#include "engine/storage/Preferences.h"

FIELDS(PrivacyPolicyManager, m_Root)
METHODS(PrivacyPolicyManager, AccpetClick)

static constexpr std::string_view AcceptedKey = "PrivacyPolicy";

void PrivacyPolicyManager::Show(std::function<void()> completeFunc) {
    m_completeFunc = std::move(completeFunc);
    if (!Preferences::Has(AcceptedKey))
        m_Root->SetActive(true);
    else if (m_completeFunc)
        m_completeFunc();
}

void PrivacyPolicyManager::AccpetClick() {
    m_Root->SetActive(false);
    if (m_completeFunc) m_completeFunc();
    Preferences::SetInt(AcceptedKey, 1);
    Preferences::Save();
}
