#pragma once
#include "GameFramework/UI/UIChild.h"

class Button;
class Canvas;
class CanvasGroup;

namespace GameFramework {

ENUM(UILayer, Background, Normal, Popup, Tips, Top)

// A window that UIManager opens. Its template is the file in data/UI with the name of its class. While another window
// covers an open one, the lower window is only hidden: it keeps running, and OnEnable isn't called when it is shown
// again.
class UIBase : public UIChild {
    COMPONENT(UIBase, UIChild)
public:
    using Callback = std::function<void()>;

    virtual UILayer uiLayer() const { return UILayer::Normal; }

    void Open(const Datas& datas) override;
    virtual void SetVisible(bool visible);
    bool IsVisible() const; // open, and not hidden by another window

    // Windows with a higher depth lie in front.
    int Depth() const;
    void SetDepth(int depth);

    // A window with an animation calls onComplete at the animation's end:
    //     void PlayOpenAnimation(Callback onComplete) override { Appear::PopUp(_card).OnDone(onComplete); }
    // Open is called after the first opening, Close after each closing.
    virtual void PlayOpenAnimation(Callback onComplete) { onComplete(); }
    virtual void PlayCloseAnimation(Callback onComplete) { onComplete(); }

protected:
    void SetCloseBtn(Button& button);
    virtual void OnCloseBtnClick();

    // Shows or hides the whole window, or only a group in it, at once.
    void OpenAlpha(CanvasGroup* group = nullptr) { SetAlpha(group, 1); }
    void CloseAlpha(CanvasGroup* group = nullptr) { SetAlpha(group, 0); }

private:
    friend class UIManager;
    Canvas& OwnCanvas() const;
    void SetAlpha(CanvasGroup* group, float alpha);
    // Wraps a callback for the end of an animation: it does nothing if the window was opened or closed again meanwhile.
    Callback Changing(Callback then);

    int _changes = 0; // number of openings and closings so far
};

} // namespace GameFramework
