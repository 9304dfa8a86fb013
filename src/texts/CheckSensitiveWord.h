#pragma once
#include "engine/scene/Component.h"
#include <string_view>

// Masks offensive words in the TextField on its object as soon as the player has written them.
class CheckSensitiveWord : public Component {
    COMPONENT(CheckSensitiveWord, Component)
public:
    static bool HasSensitiveWord(std::string_view text); // not used yet

protected:
    void OnStart() override;
};
