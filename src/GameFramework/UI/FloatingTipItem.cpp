#include "GameFramework/UI/FloatingTipItem.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

FIELDS(FloatingTipItem, tipText, _bubble, floatDuration, fadeDuration, floatDistance)

static constexpr float Gap = 10, LiftSpeed = 600;

void FloatingTipItem::OnCreate() {
    rectTransform = &ScreenRect::Of(object);
    canvasGroup = Get<CanvasGroup>() ? Get<CanvasGroup>() : object.Add<CanvasGroup>();
}

void FloatingTipItem::ShowTip(const std::string& message) {
    tipText->SetText(message);
    canvasGroup->SetAlpha(1);
    rectTransform->SetPosition({});
    _lift = 0;
    if (_bubble) _bubble->SetPosition({});
    Layout::ArrangeNow(object); // for MakeRoom
    StopRoutines();
    Float();
}

void FloatingTipItem::MakeRoom(const FloatingTipItem& newer) {
    if (newer._bubble) _lift += newer._bubble->Size().y + Gap;
}

void FloatingTipItem::OnFrame() {
    if (_bubble)
        _bubble->SetPosition({0, MoveTowards(_bubble->Position().y, _lift, LiftSpeed * Time::Delta())});
}

Routine FloatingTipItem::Float() {
    Vec2 start = rectTransform->Position(), end = start + Vec2{0, floatDistance};
    for (float elapsed = 0; elapsed < floatDuration; elapsed += Time::Delta()) {
        rectTransform->SetPosition(Lerp(start, end, elapsed / floatDuration));
        co_await NextFrame{};
    }
    rectTransform->SetPosition(end);
    for (float elapsed = 0; elapsed < fadeDuration; elapsed += Time::Delta()) {
        canvasGroup->SetAlpha(1 - elapsed / fadeDuration);
        co_await NextFrame{};
    }
    canvasGroup->SetAlpha(0);
    object.SetActive(false);
}
