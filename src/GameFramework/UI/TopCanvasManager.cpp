/*
 * Shows a message by filling in the labels of a prepared object and switching that object on. Tips
 * come from a small pool. The waiting notice and, if asked, the ads tip are hidden by a timer,
 * while errors and questions stay until a button or a Hide call closes them. The button handlers
 * for notices, errors and questions hide the popup first and then run the action stored when it
 * was shown.
 */
#include "GameFramework/UI/TopCanvasManager.h"
#include "GameFramework/SoundManager.h"
#include "GameFramework/Timer.h"
#include "GameFramework/UI/CommonTipsUI.h"
#include "GameFramework/UI/FloatingTipItem.h"
#include "engine/core/Log.h"
#include "engine/scene/Methods.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "texts/LocalizationManager.h"

FIELDS(TopCanvasManager, Popup_Connection, _cancelConnection, Popup_Error, Popup_Tip, Popup_AdsTip,
       Text_Connection, Text_ErrorContent, Text_AdsTip, m_TitleText, m_ContentText, m_ExtraText,
       m_ConfirmBtnText, m_CancelBtnText, cancelButtonRoot, btnTag, tipParent, _tipTemplate, poolSize)
METHODS(TopCanvasManager, ClickConnectionCancelHandler, ClickPopupErrorOkHandler, ClickPopupOkHandler,
        ClickPopupCancelHandler, HideAdsTip)

using GameFramework::SoundManager;
using GameFramework::Timer;

static void SetActive(const Ref<Object>& object, bool active) {
    if (object) object->SetActive(active);
}

// Without a replacement, an empty text is written as well, so that nothing from the previous
// message stays in the label.
static void SetText(const Ref<Label>& label, const std::string& text, const std::string& otherwise = {}) {
    if (label) label->SetText(text.empty() ? otherwise : text);
}

// Takes a copy of the action, because the action may ask the next question.
static void Run(TopCanvasManager::Action action) {
    if (action) action();
}

// ---- Tips

void TopCanvasManager::FillPool() {
    // Both OnStart and ShowTip call this, so a tip can be shown before OnStart; a filled pool is
    // left alone. Without a template the pool stays empty, and ShowTip writes to the log instead.
    if (!tipPool.empty() || !_tipTemplate) return;
    // A poolSize of 0 or less still gives one tip.
    for (int i = 0; i < std::max(poolSize, 1); i++) {
        Object* tip = Instantiate(_tipTemplate, tipParent ? &*tipParent : &object);
        tipPool.push_back(tip->Get<FloatingTipItem>());
        tip->SetActive(false);
    }
}

void TopCanvasManager::ShowTip(const std::string& message) {
    FillPool();
    if (tipPool.empty()) {
        LogInfo("Tip: {}", message);
        return;
    }
    FloatingTipItem& item = *tipPool.Next();
    item.ShowTip(message);
    // The other visible tips make room for the new one; tips that are switched off need no move.
    for (const Ref<FloatingTipItem>& other : tipPool)
        if (other != &item && other->object.IsActive()) other->MakeRoom(item);
}

// ---- Notices

void TopCanvasManager::HideLater(uint32_t& timer, float seconds, void (TopCanvasManager::*hide)()) {
    // Drops the previous call first. Otherwise a notice shown at 0 s for 10 s would also hide the
    // one that replaced it at 8 s, after only 2 s.
    Timer::Global().Remove(timer);
    // The timer may outlast this object, so the reference is checked before the call.
    timer = Timer::Global().After(seconds, [self = Ref(this), hide] {
        if (self) ((*self).*hide)();
    });
}

void TopCanvasManager::ShowPopupConnection(const std::string& tipStr, float waitTime, Action cancel) {
    SetActive(_cancelConnection, cancel != nullptr);
    // Replaces the action of an earlier notice without running it.
    _onCancelConnection = std::move(cancel);
    SetActive(Popup_Connection, true);
    SetText(Text_Connection, tipStr);
    HideLater(_connectionTimer, waitTime, &TopCanvasManager::HidePopupConnection);
}

void TopCanvasManager::HidePopupConnection() {
    Timer::Global().Remove(_connectionTimer);
    SetActive(Popup_Connection, false);
}

bool TopCanvasManager::CancelPopupConnection() {
    if (!_onCancelConnection || !Popup_Connection->IsActive()) return false;
    HidePopupConnection();
    // The stored action is emptied before it runs. It can run only once, and if it shows a new
    // notice, the cancel action of that notice is kept.
    Run(std::exchange(_onCancelConnection, {}));
    return true;
}

void TopCanvasManager::ShowPopupError(const std::string& tipStr, Action _PopupErrorOkHandler) {
    SetActive(Popup_Error, true);
    SetText(Text_ErrorContent, tipStr);
    PopupErrorOkHandler = std::move(_PopupErrorOkHandler);
}

void TopCanvasManager::HidePopupError() { SetActive(Popup_Error, false); }

void TopCanvasManager::ClickPopupErrorOkHandler() {
    HidePopupError();
    Run(PopupErrorOkHandler);
}

void TopCanvasManager::ShowAdsTip(const std::string& tipStr, float hideAfterSeconds) {
    if (!Popup_AdsTip || Popup_AdsTip->IsSwitchedOn()) return;
    Popup_AdsTip->SetActive(true);
    SetText(Text_AdsTip, tipStr);
    // With 0 seconds no timer starts, and the tip stays until HideAdsTip.
    if (hideAfterSeconds > 0) HideLater(_adsTipTimer, hideAfterSeconds, &TopCanvasManager::HideAdsTip);
}

void TopCanvasManager::HideAdsTip() {
    SetActive(Popup_AdsTip, false);
    // A tip closed early must not leave its timer behind, because that would hide the next tip too
    // soon.
    Timer::Global().Remove(_adsTipTimer);
}

// ---- Questions

void TopCanvasManager::ShowPopupTip(const Question& question) {
    SetActive(Popup_Tip, true);
    SetText(m_TitleText, question.titleStr);
    SetText(m_ContentText, question.tipStr);
    SetText(m_ExtraText, question.extraText);
    SetText(m_ConfirmBtnText, question.confirmBtnText, LocalizationManager::Text("Confirm"));
    SetText(m_CancelBtnText, question.cancelBtnText, LocalizationManager::Text("Cancel"));
    SetActive(btnTag, question.showBtnTag);
    // Hides the whole button if its root is set, otherwise just the object of its label.
    if (cancelButtonRoot)
        cancelButtonRoot->SetActive(!question.hideCancelButton);
    else if (m_CancelBtnText)
        m_CancelBtnText->object.SetActive(!question.hideCancelButton);
    PopupTipOkHandler = question.confirmAction;
    PopupTipCancelHandler = question.cancelAction;
}

void TopCanvasManager::HidePopupTip() { SetActive(Popup_Tip, false); }

void TopCanvasManager::ClickPopupOkHandler() {
    SoundManager::PlayConfirm();
    // Hidden before the action runs: if the action asks the next question, that one must stay
    // visible.
    HidePopupTip();
    Run(PopupTipOkHandler);
}

void TopCanvasManager::ClickPopupCancelHandler() {
    SoundManager::PlayCancel();
    HidePopupTip();
    Run(PopupTipCancelHandler);
}

bool TopCanvasManager::IsAsking() {
    const TopCanvasManager* top = Existing();
    return top && top->Popup_Tip && top->Popup_Tip->IsActive();
}

bool TopCanvasManager::DeclinePopupTip() {
    if (!IsAsking()) return false;
    // A question whose cancel button is hidden can't be declined and stays open. The result is
    // still true, so the caller knows that a question is in front.
    if (!cancelButtonRoot || cancelButtonRoot->IsActive()) ClickPopupCancelHandler();
    return true;
}

bool TopCanvasManager::CloseFront() {
    TopCanvasManager* top = Existing();
    // Stops at the first one that reports true, so one call doesn't close several things at once.
    return top && (top->CancelPopupConnection() || CommonTipsUI::Decline() || top->DeclinePopupTip());
}
