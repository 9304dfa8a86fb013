#pragma once
#include "GameFramework/UI/UIManager.h"
#include "GameFramework/UI/UIUtils.h"
#include "devtools/GMCommandCatalog.h"

class Button;
class Label;
class ScrollView;
class Template;

// The commands for developers as buttons. If a command needs an item, the panel first asks which one. Then the command
// runs as if it had been typed.
class GMPanel : public GameFramework::UIBase {
    COMPONENT(GMPanel, UIBase)
protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    using UIUtils = GameFramework::UIUtils;
    using Choice = UIUtils::Choice;
    void Show(const std::string& title, const std::vector<Choice>& choices, std::function<void()> back);
    void ShowMain();
    void OpenItemPicker(const GMCommandCatalog::Entry& entry);
    void ShowSkins(const GMCommandCatalog::Entry& entry, uint8_t item);

    Ref<Label> _title;
    Ref<ScrollView> _list;
    Ref<Button> _backButton, _closeButton;
    Template* _buttonTemplate = nullptr;
    std::vector<Ref<Button>> _buttons;
    std::function<void()> _back;
};

// Shows the button that opens the panel, to developers only.
class GM_Switch : public Component {
    COMPONENT(GM_Switch, Component)
protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    Ref<Button> _button;
};
