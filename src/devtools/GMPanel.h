#pragma once
#include "devtools/GMCommandCatalog.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <functional>

class Button;
class Label;
class ScrollView;
class Template;

// The commands for developers as buttons; those that need a thing let one choose it. Each is carried out as if it had been
// typed.
class GMPanel : public Component {
    COMPONENT(GMPanel, Component)
public:
    static bool IsOpen();
    static void Open();
    static void Close();
    static void Toggle();

protected:
    void OnCreate() override;

private:
    struct Choice {
        std::string name;
        std::function<void()> choose;
    };
    void Show(const std::string& title, const std::vector<Choice>& choices, std::function<void()> back);
    void ShowMain();
    void OpenItemPicker(const GMCommandCatalog::Entry& entry);
    void ShowSkins(const GMCommandCatalog::Entry& entry, uint8_t item);

    static inline Static<Ref<GMPanel>> _instance;

    Ref<Label> _title;
    Ref<ScrollView> _list;
    Ref<Button> _backButton, _closeButton;
    Template* _buttonTemplate = nullptr;
    std::function<void()> _back;
};

// Shows its button, which opens the panel, to developers only.
class GM_Switch : public Component {
    COMPONENT(GM_Switch, Component)
protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    Ref<Button> _button;
};
