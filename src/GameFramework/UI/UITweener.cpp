/*
 * Moves mFactor between 0 and 1 over time and hands the eased value to OnUpdate of the derived
 * class. OnFrame or OnStep, whichever usePhysicsStep selects, calls Advance, which waits for the
 * delay, moves on and samples. In the style Once, going past an end leads to Finish, which
 * disables the tweener and calls the listeners; the other styles wrap around.
 */
#include "GameFramework/UI/UITweener.h"
#include "GameFramework/UI/UiTools.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/scene/Tween.h"

namespace GameFramework {

FIELDS(UITweener, method, style, animationCurve, ignoreTimeScale, delay, duration, steeperCurves, tweenGroup,
       usePhysicsStep, onFinished, eventReceiver, callWhenFinished)
METHODS(UITweener, Play, PlayForward, PlayReverse, Toggle, ResetToBeginning)

// ---- Time

void UITweener::OnStart() { Advance(0); }

void UITweener::OnFrame() {
    if (!usePhysicsStep) Advance(ignoreTimeScale ? Time::RealDelta() : Time::Delta());
}

void UITweener::OnStep() {
    if (usePhysicsStep) Advance(Time::StepLength());
}

void UITweener::Advance(float seconds) {
    double now = ignoreTimeScale && !usePhysicsStep ? Time::Real() : Time::Now();
    // The first step after enabling only sets the start time; the frame time passed in doesn't
    // count.
    if (!std::exchange(mStarted, true)) {
        mStartTime = now + delay;
        seconds = 0;
    }
    if (now < mStartTime) return;
    float way = duration > 0 ? seconds / duration : 1;
    mFactor += _isReversed ? -way : way;
    bool isOutside = mFactor < 0 || mFactor > 1;
    if (style == Style::Once && (isOutside || duration <= 0)) return Finish();
    // 1.25 becomes 0.25 and -0.25 becomes 0.75; PingPong then mirrors them to 0.75 and 0.25 and
    // turns around.
    if (isOutside) mFactor -= std::floor(mFactor);
    if (isOutside && style == Style::PingPong) {
        mFactor = 1 - mFactor;
        _isReversed = !_isReversed;
    }
    Sample(mFactor, false);
}

void UITweener::Finish() {
    mFactor = Clamp01(mFactor);
    Sample(mFactor, true);
    // Comes before the callbacks, so that one of them can play the tweener again.
    SetEnabled(false);
    // A callback that makes this tweener finish again must not start the callbacks anew.
    if (current == this) return;
    Ref<UITweener> outer = std::exchange(*current, this);
    mTemp = std::exchange(onFinished, {}); // what a callback adds now waits for the next end
    EventDelegate::Execute(mTemp);
    for (const EventDelegate& entry : std::exchange(mTemp, {})) AddOnFinished(entry);
    if (eventReceiver) UiTools::Execute(*eventReceiver, callWhenFinished);
    current = outer;
}

void UITweener::RemoveOnFinished(const EventDelegate& entry) {
    EventDelegate::Remove(onFinished, entry);
    // During Finish the entries lie in mTemp; left there, this one would be put back.
    EventDelegate::Remove(mTemp, entry);
}

// ---- Control

void UITweener::Play(bool forward) {
    _isReversed = !forward;
    SetEnabled(true);
    Advance(0);
}

void UITweener::Toggle() {
    // At 0 it goes forward; at 1 after a forward run, back; at 0.4 on the way back, forward.
    _isReversed = mFactor > 0 && !_isReversed;
    SetEnabled(true);
}

void UITweener::ResetToBeginning() {
    mStarted = false;
    mFactor = _isReversed ? 1 : 0;
    Sample(mFactor, false);
}

void UITweener::Restart(float seconds, float wait) {
    duration = seconds;
    delay = wait;
    style = Style::Once;
    animationCurve = Curve::Linear(0, 0, 1, 1);
    onFinished.clear();
    mTemp.clear();
    eventReceiver = nullptr;
    // A tweener that is already enabled may get no OnDisable, so mStarted is cleared here to count
    // the delay anew.
    mStarted = _isReversed = false;
    mFactor = 0;
    if (duration <= 0) Sample(1, true);
    SetEnabled(duration > 0);
}

// ---- Easing

static float Bounce(float t) {
    // A parabola with its lowest point at `middle`: t = 0.5 gives about 0.016 + 0.75 = 0.766.
    auto arc = [t](float middle, float low) { return 7.5625f * (t - middle) * (t - middle) + low; };
    if (t < 0.363636f) return 7.5685f * t * t;
    if (t < 0.727272f) return arc(0.545454f, 0.75f);
    if (t < 0.90909f) return arc(0.818181f, 0.9375f);
    return arc(0.9545454f, 0.984375f);
}

float UITweener::Ease(float t) const {
    switch (method) {
    case Method::Linear:
        return t;
    case Method::EaseIn:
        t = Eased(::Ease::InSine, t);
        return steeperCurves ? t * t : t;
    case Method::EaseOut:
        t = Eased(::Ease::OutSine, t);
        return steeperCurves ? Eased(::Ease::OutQuad, t) : t;
    case Method::EaseInOut:
        // A quarter of the way gives 0.25 - 0.159 = 0.091, a slow beginning.
        t -= std::sin(2 * Pi * t) / (2 * Pi);
        return steeperCurves ? Eased(::Ease::InOutQuad, t) : t;
    case Method::BounceIn:
        // Bounces towards the end; BounceOut mirrors this and bounces at the beginning.
        return Bounce(t);
    case Method::BounceOut:
        return 1 - Bounce(1 - t);
    }
    return t;
}

void UITweener::Sample(float factor, bool isFinished) {
    OnUpdate(animationCurve(Ease(Clamp01(factor))), isFinished);
}

} // namespace GameFramework
