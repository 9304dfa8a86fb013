#pragma once
#include "GameFramework/TurnList.h"
#include "GameFramework/MonoSingleton.h"
#include <functional>

class FloatingTipItem;
class Label;
class Template;

// In front of everything and there for as long as the game runs: short tips, and notices that wait or want an answer.
class TopCanvasManager : public GameFramework::MonoSingleton<TopCanvasManager> {
    COMPONENT(TopCanvasManager, MonoSingleton)
public:
    using Action = std::function<void()>;

    // Floats up and fades. The oldest one makes room when there are too many.
    void ShowTip(const std::string& message);

    // Hides by itself after some seconds.
    void ShowPopupConnection(const std::string& tipStr, float waitTime);
    void HidePopupConnection();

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
    static bool DeclinePopupTip(); // for Escape: false when nothing is being asked

    // Until HideAdsTip, or for that many seconds. While it shows, another one is ignored.
    void ShowAdsTip(const std::string& tipStr, float hideAfterSeconds = 0);
    void HideAdsTip();

protected:
    void OnStart() override { FillPool(); }

private:
    void FillPool();

    Ref<Object> Popup_Connection, Popup_Error, Popup_Tip, Popup_AdsTip;
    Ref<Label> Text_Connection, Text_ErrorContent, Text_AdsTip;
    Ref<Label> m_TitleText, m_ContentText, m_ExtraText, m_ConfirmBtnText, m_CancelBtnText;
    Ref<Object> cancelButtonRoot, btnTag;
    Action PopupErrorOkHandler, PopupTipOkHandler, PopupTipCancelHandler;
    Routine _connectionTimer, _adsTipTimer;

    Ref<Object> tipParent;
    Template* _tipTemplate = nullptr;
    int poolSize = 5;
    TurnList<Ref<FloatingTipItem>> tipPool;
};
