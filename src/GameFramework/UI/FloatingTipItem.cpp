/*
 * Lets a tip's bubble follow a target height. ShowTip sets both heights back to 0, MakeRoom raises
 * the target, and OnFrame moves the bubble there at up to 600 units a second.
 */
#include "GameFramework/UI/FloatingTipItem.h"
#include "engine/math/Math.h"
#include "engine/scene/Methods.h"
#include "engine/scene/Time.h"
#include "engine/ui/Label.h"

FIELDS(FloatingTipItem, tipText, _bubble)
METHODS(FloatingTipItem, Hide)

static constexpr float Gap = 10, LiftSpeed = 600;

void FloatingTipItem::ShowTip(const std::string& message) {
    Hide(); // the last message may still be floating
    object.SetActive(true);
    tipText->SetText(message);
    _lift = _height = 0;
    if (_bubble) _bubble->SetPosition({});
    Layout::ArrangeNow(object); // MakeRoom needs the bubble's size
}

void FloatingTipItem::MakeRoom(const FloatingTipItem& newer) {
    // Adds up over several newer tips: two bubbles 50 high raise the target by 2 * (50 + 10) = 120
    // units, a way of 0.2 seconds.
    if (newer._bubble) _lift += newer._bubble->Size().y + Gap;
}

void FloatingTipItem::OnFrame() {
    _height = MoveTowards(_height, _lift, LiftSpeed * Time::Delta());
    if (_bubble) _bubble->SetPosition({0, _height});
}
