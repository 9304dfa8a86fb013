#include "frontend/SkipManager.h"
#include "engine/input/InputActions.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"

FIELDS(SkipManager, _skipGroup, _skipImage, _skipGroupTime, _totalSkipTime)

void SkipManager::OnStart() {
    InputAction& skip = InputActions::Get("Skip");
    skip.OnPerformed.Add(this, [this](const InputContext&) { StartSkipping(); });
    skip.OnCanceled.Add(this, [this](const InputContext&) { CancelSkipping(); });
}

void SkipManager::StartSkipping() {
    if (!OnSkip->HasListeners()) return CancelSkipping();
    Fade(1);
    Fill(1, _totalSkipTime - _skipImage->Fill(), [this] { Skipped(); });
}

void SkipManager::CancelSkipping() {
    Fill(0, _skipGroupTime - _skipGroup->Alpha());
    Fade(0);
}

void SkipManager::Skipped() {
    OnSkip();
    CancelSkipping();
}

static void Change(Component& shown, float from, float to, float seconds, std::function<void(float)> step,
                   std::function<void()> done = {}) {
    Tween::Cancel(&shown.object);
    Tween::Value(&shown.object, from, to, std::max(seconds, 0.0f), std::move(step))
        .Ease(Ease::OutQuad)
        .OnDone(std::move(done));
}

void SkipManager::Fade(float alpha) {
    float now = _skipGroup->Alpha();
    Change(*_skipGroup, now, alpha, _skipGroupTime - now,
           [this](float shown) { _skipGroup->SetAlpha(shown); });
}

void SkipManager::Fill(float share, float seconds, std::function<void()> done) {
    Change(
        *_skipImage, _skipImage->Fill(), share, seconds, [this](float fill) { _skipImage->SetFill(fill); },
        std::move(done));
}
