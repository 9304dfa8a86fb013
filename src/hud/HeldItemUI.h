#pragma once
#include "engine/scene/Component.h"

class CanvasGroup;
class Label;
class Picture;
struct HeldUses;

// Short words about what the player has in the hands, and how far it will be thrown.
class HeldItemUI : public Component {
    COMPONENT(HeldItemUI, Component)
public:
    // What can be done now with the thing in the hands, until it is hidden or replaced.
    void ShowSpecificItemInfo(const std::string& info);
    void HideSpecificItemInfo();
    // In the upper part of the screen, for some seconds.
    void ShowToast(const std::string& text);

protected:
    void OnFrame() override;

private:
    void ShowHint(const HeldUses& uses); // when it changes
    void FadeToast();

    Ref<Object> _itemInfo;
    Ref<Label> _itemInfoText;
    Ref<CanvasGroup> _toast;
    Ref<Label> _toastText;
    Ref<Picture> _dropCircle;

    std::string _hint;
    bool _isInfoShown = false;
};
