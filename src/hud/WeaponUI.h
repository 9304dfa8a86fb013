#pragma once
#include "combat/Weapon.h"
#include "engine/scene/Component.h"
#include "engine/scene/Tween.h"

class CanvasGroup;
class Label;
class ScreenRect;

// The view through a gun's scope, and the texts that are shown when the player looks at the item in the hand.
class WeaponUI : public Component {
    COMPONENT(WeaponUI, Component)
public:
    static constexpr int LateOrder = 100; // the view has turned by then

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void ToggleSniperUI(bool to);
    void SetSniperUI(const Weapon::ScopeView& scope);

    // Shows the name and worth of the item, with a text below, for some seconds.
    void ShowInspectText(Item* item, const std::string& extraDescription);
    void HideInspectInfo();
    void WriteItemTexts();
    float TextHeight() const;
    void Resize(float from, float to, Ease ease);
    void StayOpen();

    Ref<CanvasGroup> _sniperUI;
    Ref<ScreenRect> _sniperLinesHolder, _horizontalSniperLine, _verticalSniperLine;
    bool _isShowingSniperUI = false;

    Ref<ScreenRect> _weaponInspectHolder;
    Ref<Label> _inspectedNameText, _descriptionText;
    bool _isInspecting = false;
    Ref<Item> _inspectedItem;
    std::string _extraDescription;
    int _shownWorth = 0;
    float _shownCookness = 0;
};
