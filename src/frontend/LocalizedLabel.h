#pragma once
#include "engine/scene/Component.h"
#include "texts/LocalizationManager.h"

// Gives the label beside it a text of the table: "Label": {}, "LocalizedLabel": {"_text": "Cancel"}
class LocalizedLabel : public Component {
    COMPONENT(LocalizedLabel, Component)
protected:
    void OnCreate() override;

private:
    LocalizedString _text;
};
