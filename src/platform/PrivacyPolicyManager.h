#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <functional>

// Tells once what the game remembers, and goes on when the player agrees.
class PrivacyPolicyManager : public Component {
    COMPONENT(PrivacyPolicyManager, Component)
public:
    static inline Static<Ref<PrivacyPolicyManager>> Instance;

    void Show(std::function<void()> completeFunc);
    void AccpetClick();

protected:
    void OnCreate() override { Instance = this; }

private:
    Ref<Object> m_Root;
    std::function<void()> m_completeFunc;
};
