#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class Picture;

// Holding "Skip" fills a ring, and a full one skips whatever listens at that time. Without a listener nothing shows.
//     SkipManager::OnSkip->Add(this, &Credits::End);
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
    // Of the whole way; what is there already shortens it.
    float _skipGroupTime = 0.25f, _totalSkipTime = 1;
};
