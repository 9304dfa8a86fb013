#pragma once
#include "GameFramework/MonoSingleton.h"
#include "GameFramework/TurnList.h"
#include <functional>

class FloatingTipItem;
class Label;
class Template;

// The front screen, which exists as long as the game: short tips, notices to wait for, and questions.
class TopCanvasManager : public GameFramework::MonoSingleton<TopCanvasManager> {
    COMPONENT(TopCanvasManager, MonoSingleton)
public:
    using Action = std::function<void()>;

    // Shows a tip that floats up and fades. If there are too many, the oldest one is replaced.
    void ShowTip(const std::string& message);

    // The notice disappears after `waitTime` seconds, or with HidePopupConnection.
    // With a `cancel`, it has a button for that.
    void ShowPopupConnection(const std::string& tipStr, float waitTime, Action cancel = {});
    void HidePopupConnection();
    void ClickConnectionCancelHandler() { CancelPopupConnection(); }

    void ShowPopupError(const std::string& tipStr, Action _PopupErrorOkHandler);
    void HidePopupError();
    void ClickPopupErrorOkHandler();

    struct Question {
        std::string tipStr, titleStr, confirmBtnText,
            cancelBtnText; // "确定" and "取消" when there is nothing else to say
        Action confirmAction, cancelAction;
        bool hideCancelButton = false;
        std::string extraText;
        bool showBtnTag = false;
    };
    void ShowPopupTip(const Question& question);
    void HidePopupTip();
    void ClickPopupOkHandler();
    void ClickPopupCancelHandler();
    static bool IsAsking(); // a question is shown

    // Shows the tip until HideAdsTip, or for that many seconds. Ignored while another one is shown.
    void ShowAdsTip(const std::string& tipStr, float hideAfterSeconds = 0);
    void HideAdsTip();

    // For Escape: cancels what the player waits for, or answers no to the question in front. False if there is neither.
    static bool CloseFront();

protected:
    void OnStart() override { FillPool(); }

private:
    void FillPool();
    bool CancelPopupConnection();
    bool DeclinePopupTip();

    Ref<Object> Popup_Connection, _cancelConnection, Popup_Error, Popup_Tip, Popup_AdsTip;
    Ref<Label> Text_Connection, Text_ErrorContent, Text_AdsTip;
    Ref<Label> m_TitleText, m_ContentText, m_ExtraText, m_ConfirmBtnText, m_CancelBtnText;
    Ref<Object> cancelButtonRoot, btnTag;
    Action _onCancelConnection, PopupErrorOkHandler, PopupTipOkHandler, PopupTipCancelHandler;
    void HideLater(uint32_t& timer, float seconds, void (TopCanvasManager::*hide)());
    uint32_t _connectionTimer = 0, _adsTipTimer = 0; // numbers of their last calls

    Ref<Object> tipParent;
    Template* _tipTemplate = nullptr;
    int poolSize = 5;
    TurnList<Ref<FloatingTipItem>> tipPool;
};
