#pragma once
#include "engine/scene/Component.h"

// Makes the button on the same object open a web page. The publisher writes the address into the data file. Without an
// address, the button is hidden.
class LinkButton : public Component {
    COMPONENT(LinkButton, Component)
protected:
    void OnCreate() override;

private:
    std::string _address;
};
