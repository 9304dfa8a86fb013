#include "platform/AccountDialog.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "core/OfflineIdentity.h"
#include "engine/core/Format.h"
#include "engine/scene/Methods.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/TextField.h"
#include "texts/LocalizationManager.h"

FIELDS(AccountDialog, _window, _nameField)
METHODS(AccountDialog, Confirm, Cancel)

static std::string SuggestedName() {
    return Format(LocalizationManager::Text("SuggestedName"), OfflineIdentity::UserId() % 10000);
}

void AccountDialog::OnCreate() {
    // Whoever taps the suggested name wants to type another one, not to add something to it.
    _nameField->OnUsed.Add(this, [this] {
        if (_nameField->Text() == SuggestedName()) _nameField->SelectAll();
    });
    _nameField->OnSubmit.Add(this, [this](const std::string&) { Confirm(); });
}

void AccountDialog::Login(ChannelSDKManager::OnLogin callback) {
    _callback = std::move(callback);
    std::string known = Preferences::GetString(OfflineIdentity::NameKey);
    if (!known.empty()) return Answer(true, known);
    _nameField->SetText(SuggestedName());
    _window->SetActive(true);
    _nameField->Activate();
    _nameField->SelectAll();
}

void AccountDialog::Confirm() {
    _nameField->Deactivate(); // masks offensive words, because other players see the name
    std::string name = _nameField->Text();
    name.erase(0, name.find_first_not_of(' '));
    name.erase(name.find_last_not_of(' ') + 1);
    if (name.empty()) return SecondTipUI::Show(LocalizationManager::Text("NameMissing"));
    Preferences::SetString(OfflineIdentity::NameKey, name);
    Preferences::Save();
    Answer(true, name);
}

void AccountDialog::Cancel() { Answer(false); }

void AccountDialog::Answer(bool result, const std::string& name) {
    _window->SetActive(false);
    if (_callback)
        _callback(result, result ? std::to_string(OfflineIdentity::UserId()) : "", name,
                  ""); // no token, because there is no store
}
