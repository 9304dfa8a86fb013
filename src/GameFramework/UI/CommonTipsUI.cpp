/*
 * Asks a question in a dialog that is reached through Instance, so callers need no reference to
 * it. Show stores the two callbacks, and the confirm button or Decline hands one of them to
 * Answer. Whether a question is open is told by the active state of `_dialog` alone.
 */
#include "GameFramework/UI/CommonTipsUI.h"
#include "GameFramework/SoundManager.h"
#include "engine/core/Log.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

using GameFramework::SoundManager;

FIELDS(CommonTipsUI, _dialog, titleText, contentText, confirmButton, cancelButton)

void CommonTipsUI::OnCreate() {
    if (object.IsDestroying()) return; // a scene was loaded again whose screens exist already
    Instance = this;
    confirmButton->OnClicked.Add(this, [this] {
        SoundManager::PlayConfirm();
        Answer(_onConfirm);
    });
    cancelButton->OnClicked.Add(this, &CommonTipsUI::Decline);
}

void CommonTipsUI::Show(const std::string& title, const std::string& content, std::function<void()> onConfirm,
                        std::function<void()> onCancel) {
    CommonTipsUI* dialog = *Instance;
    if (!dialog) {
        // Neither callback runs in this case.
        LogWarning("Nobody can be asked: {} {}", title, content);
        return;
    }
    dialog->_dialog->SetActive(true);
    dialog->titleText->SetText(title);
    dialog->contentText->SetText(content);
    dialog->_onConfirm = std::move(onConfirm);
    dialog->_onCancel = std::move(onCancel);
}

bool CommonTipsUI::IsAsking(const std::string& title) {
    CommonTipsUI* dialog = *Instance;
    return dialog && dialog->_dialog->IsActive() && dialog->titleText->Text() == title;
}

bool CommonTipsUI::Decline() {
    CommonTipsUI* dialog = *Instance;
    // Checked before the sound, so that calling this with no question open stays silent.
    if (!dialog || !dialog->_dialog->IsActive()) return false;
    SoundManager::PlayCancel();
    dialog->Answer(dialog->_onCancel);
    return true;
}

void CommonTipsUI::Answer(std::function<void()>& action) {
    // Closed before the callback runs; closing afterwards would hide a question that the callback
    // has just opened.
    _dialog->SetActive(false);
    // Moved out first, because the action may ask the next question.
    std::function<void()> chosen = std::move(action);
    // `action` is one of these two members. Clearing them after the call would wipe the callbacks
    // of a question asked by `chosen`.
    _onConfirm = _onCancel = nullptr;
    if (chosen) chosen();
}
