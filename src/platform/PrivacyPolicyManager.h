#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <functional>

// Tells the player which data the game stores. Asks only until the player has agreed once.
class PrivacyPolicyManager : public Component {
    COMPONENT(PrivacyPolicyManager, Component)
public:
    static inline Static<Ref<PrivacyPolicyManager>> Instance;

    void Show(std::function<void()> completeFunc); // called when the player has agreed
    void AccpetClick();

protected:
    void OnCreate() override { Instance = this; }

private:
    Ref<Object> m_Root;
    std::function<void()> m_completeFunc;
};
