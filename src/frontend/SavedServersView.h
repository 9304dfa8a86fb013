#pragma once
#include "engine/scene/Component.h"

class Button;
class Label;
class Template;
struct ServerSaveObject;

// All worlds by name, the last played one first, and details of the chosen one.
class SavedServersView : public Component {
    COMPONENT(SavedServersView, Component)
public:
    void Show();

private:
    void UpdateSavedServerButtons();
    void SelectServer(const std::string& name);
    void ShowInfo(const ServerSaveObject& world);

    Ref<Object> _savedServerButtons;
    Template* _buttonTemplate = nullptr;
    std::vector<Ref<Button>> _buttons;
    Ref<Object> _info;
    Ref<Label> _nameText, _lastPlayedText, _playtimeText, _islandText;
};
