#pragma once
#include "GameFramework/UI/UIChild.h"

class Button;
class Canvas;
class CanvasGroup;

namespace GameFramework {

ENUM(UILayer, Background, Normal, Popup, Tips, Top)

// A window that UIManager opens. Its template lies in data/UI and has the name of its class.
// An open window may be hidden below another one: it goes on with what it does, and OnEnable doesn't come again.
class UIBase : public UIChild {
    COMPONENT(UIBase, UIChild)
public:
    using Callback = std::function<void()>;

    virtual UILayer uiLayer() const { return UILayer::Normal; }

    void Open(const Datas& datas) override;
    virtual void SetVisible(bool visible);
    bool IsVisible() const; // neither closed nor hidden

    // Windows with a higher one lie in front.
    int Depth() const;
    void SetDepth(int depth);

    // A window that comes or goes slowly calls onComplete at the end of it:
    //     void PlayOpenAnimation(Callback onComplete) override { Appear::PopUp(_card).OnDone(onComplete); }
    // Open comes after the first opening, Close after each closing.
    virtual void PlayOpenAnimation(Callback onComplete) { onComplete(); }
    virtual void PlayCloseAnimation(Callback onComplete) { onComplete(); }

protected:
    void SetCloseBtn(Button& button);
    virtual void OnCloseBtnClick();

    // Shows or hides the whole window at once, or a group in it.
    void OpenAlpha(CanvasGroup* group = nullptr) { SetAlpha(group, 1); }
    void CloseAlpha(CanvasGroup* group = nullptr) { SetAlpha(group, 0); }

private:
    friend class UIManager;
    Canvas& OwnCanvas() const;
    void SetAlpha(CanvasGroup* group, float alpha);
    // For the end of an animation: does nothing when the window has been opened or closed again in the meantime.
    Callback Changing(Callback then);

    int _changes = 0; // openings and closings so far
};

} // namespace GameFramework
