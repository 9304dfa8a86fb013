#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class Picture;

// While the player holds "Skip", a ring fills; when it is full, OnSkip is called. Without a listener the ring isn't
// shown.
//     SkipManager::OnSkip->Add(this, &Intro::End);
class SkipManager : public Component {
    COMPONENT(SkipManager, Component)
public:
    static inline Static<Event<>> OnSkip;

protected:
    void OnStart() override;

private:
    void StartSkipping();
    void CancelSkipping();
    void Skipped();
    void Fade(float alpha);
    void Fill(float share, float seconds, std::function<void()> done = {});

    Ref<CanvasGroup> _skipGroup;
    Ref<Picture> _skipImage;
    // Seconds to fade in and to fill the ring. What is partly done takes less.
    float _skipGroupTime = 0.25f, _totalSkipTime = 1;
};
