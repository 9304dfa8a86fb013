#pragma once
#include "engine/scene/Component.h"

// Lets the button beside it open a web page. Who publishes the game writes the address into the data file; without one
// there is no button.
class LinkButton : public Component {
    COMPONENT(LinkButton, Component)
protected:
    void OnCreate() override;

private:
    std::string _address;
};
