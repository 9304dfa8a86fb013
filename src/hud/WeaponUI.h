#pragma once
#include "engine/scene/Component.h"
#include "engine/scene/Tween.h"

class CanvasGroup;
class Item;
class Label;
class ScreenRect;

// The view through the scope of a gun, and what a closer look at the thing in one's hands tells.
class WeaponUI : public Component {
    COMPONENT(WeaponUI, Component)
public:
    void ToggleSniperUI(bool to);
    // Where the scope is in the world, how far it is pulled to the middle of the screen, and how large it shows.
    void SetSniperUI(Vec3 position, float posWeight, float scale);

    // For some seconds; the name and worth of the thing, and a text below.
    void ShowInspectText(Item* item, const std::string& extraDescription);
    void HideInspectInfo();

protected:
    void OnFrame() override;

private:
    void WriteItemTexts();
    float TextHeight() const;
    void Resize(float from, float to, Ease ease);
    void StayOpen();

    Ref<CanvasGroup> _sniperUI;
    Ref<ScreenRect> _sniperLinesHolder, _horizontalSniperLine, _verticalSniperLine;
    bool _isShowingSniperUI = false;

    Ref<ScreenRect> _weaponInspectHolder;
    Ref<Label> _inspectedNameText, _descriptionText;
    Ref<Item> _inspectedItem;
    std::string _extraDescription;
    int _shownWorth = 0;
    float _shownCookness = 0;
};
