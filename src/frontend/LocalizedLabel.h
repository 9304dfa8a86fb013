#pragma once
#include "engine/scene/Component.h"
#include "texts/LocalizedString.h"

// Shows a text from data/Texts in the label of the same object: "Label": {}, "LocalizedLabel": {"_text": "Cancel"}
class LocalizedLabel : public Component {
    COMPONENT(LocalizedLabel, Component)
protected:
    void OnCreate() override;

private:
    LocalizedString _text;
};
