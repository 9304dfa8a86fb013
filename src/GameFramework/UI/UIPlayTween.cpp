/*
 * Starts the tweeners of a target when the chosen trigger occurs, and reports when they have all
 * ended. Pointer and focus events go through React or OnClick to Play, which collects the matching
 * tweeners and starts each with OnFinished as its callback. OnFinished counts mActive down; the
 * last call switches the target off if wanted and tells the listeners. mActivated remembers a
 * forward play whose return is still due, for OnDisable and OnDragOut.
 */
#include "GameFramework/UI/UIPlayTween.h"
#include "GameFramework/UI/UiTools.h"
#include "engine/scene/Time.h"
#include "engine/ui/Control.h"

namespace GameFramework {

FIELDS(UIPlayTween, tweenTarget, tweenGroup, trigger, playDirection, resetOnPlay, resetIfDisabled,
       ifDisabledOnPlay, disableWhenFinished, includeChildren, onFinished, eventReceiver, callWhenFinished)
METHODS(UIPlayTween, Play, PlayForward, OnFinished, OnDragOver, OnDragOut)

static constexpr double DoubleClickSeconds = 0.35;

void UIPlayTween::OnCreate() {
    // Leaves one way to report the end: a valid entry in onFinished rules out eventReceiver.
    if (EventDelegate::IsValid(onFinished)) eventReceiver = nullptr;
}

// ---- What happens here

// A disabled control doesn't react, so that it doesn't look as if it could be used.
bool UIPlayTween::CanBeUsed() const {
    auto* control = Get<Control>();
    return !control || control->IsInteractable();
}

void UIPlayTween::React(Trigger what, bool begins) {
    // Only the beginning is blocked: a control that is disabled during a hover still plays back.
    if (begins && !CanBeUsed()) return;
    // Relies on the order in Trigger, where the True and False forms follow their base: OnHover +
    // 2 is OnHoverFalse.
    auto oneOfBoth = static_cast<Trigger>(static_cast<int>(what) + (begins ? 1 : 2));
    if (trigger != what && trigger != oneOfBoth) return;
    mActivated = begins && trigger == what;
    Play(begins);
}

void UIPlayTween::OnClick(const PointerEvent&) {
    // Clicks at 5.0 and 5.2 s make a double click; a third at 5.4 makes another, as each click is
    // stored.
    bool isDouble = Time::Real() - std::exchange(_clickedAt, Time::Real()) < DoubleClickSeconds;
    if (!CanBeUsed()) return;
    if (trigger == Trigger::OnClick || (trigger == Trigger::OnDoubleClick && isDouble)) Play(true);
}

void UIPlayTween::OnDragOver() {
    if (trigger == Trigger::OnHover) React(Trigger::OnHover, true);
}

void UIPlayTween::OnDragOut() {
    if (std::exchange(mActivated, false)) Play(false);
}

// Stops the tweeners without calling onFinished.
void UIPlayTween::OnDisable() {
    if (!std::exchange(mActivated, false)) return;
    for (const Ref<UITweener>& tween : mTweens)
        if (tween) {
            tween->SetEnabled(false);
            // Shows the state before the play: factor 1 for Reverse, else 0.
            tween->Sample(playDirection == Direction::Reverse, false);
        }
}

// ---- Playing

void UIPlayTween::Play(bool forward) {
    mActive = 0;
    Object& target = tweenTarget ? *tweenTarget : object;
    if (!target.IsActive()) {
        if (ifDisabledOnPlay != EnableCondition::EnableThenPlay) return;
        UiTools::SetActive(&target, true);
    }
    mTweens.clear();
    for (UITweener* tween : target.AllInChildren<UITweener>(false))
        if ((includeChildren || &tween->object == &target) && tween->tweenGroup == tweenGroup)
            mTweens.push_back(tween);
    // Without tweeners, OnFinished would never be called, so the target is switched off here.
    if (mTweens.empty() && disableWhenFinished != DisableCondition::DoNotDisable) target.SetActive(false);
    // Must be set before the loop, in which a tweener can already call OnFinished.
    mActive = static_cast<int>(mTweens.size());
    // A copy, because a tweener without duration finishes at once.
    for (const Ref<UITweener>& tween : std::vector(mTweens))
        Start(*tween, forward != (playDirection == Direction::Reverse));
}

void UIPlayTween::Start(UITweener& tween, bool forward) {
    EventDelegate::Add(tween.onFinished, {this, "OnFinished", true});
    if (playDirection == Direction::Toggle) return tween.Toggle();
    if (resetOnPlay || (resetIfDisabled && !tween.IsEnabled())) {
        // Sets the direction first, as ResetToBeginning chooses its end by it; the second Play
        // then starts from there.
        tween.Play(forward);
        tween.ResetToBeginning();
    }
    tween.Play(forward);
}

void UIPlayTween::OnFinished() {
    if (--mActive != 0) return;
    // Comes before the callbacks, so that one of them may switch the target on again.
    if (ShouldDisable()) (tweenTarget ? *tweenTarget : object).SetActive(false);
    EventDelegate::Execute(onFinished);
    if (Ref<Object> receiver = std::exchange(eventReceiver, nullptr))
        UiTools::Execute(*receiver, callWhenFinished);
}

bool UIPlayTween::ShouldDisable() const {
    if (disableWhenFinished == DisableCondition::DoNotDisable) return false;
    Direction wanted = disableWhenFinished == DisableCondition::DisableAfterForward ? Direction::Forward
                                                                                    : Direction::Reverse;
    return std::all_of(mTweens.begin(), mTweens.end(),
                       [&](const auto& tween) { return !tween || tween->direction() == wanted; });
}

} // namespace GameFramework
