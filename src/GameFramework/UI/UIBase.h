#pragma once
#include "engine/scene/Component.h"

class Button;

namespace GameFramework {

ENUM(UILayer, Background, Normal, Popup, Tips, Top)

// A window that UIManager opens. Its template lies in data/UI and has the name of its class. OnEnable comes whenever it is
// seen again.
class UIBase : public Component {
    COMPONENT(UIBase, Component)
public:
    virtual UILayer uiLayer() const { return UILayer::Normal; }
    bool IsOpen() const { return _isOpen; }

protected:
    void SetCloseBtn(Button& button);

private:
    friend class UIManager;
    bool _isOpen = false; // perhaps below another one
};

} // namespace GameFramework
