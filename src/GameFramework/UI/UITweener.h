#pragma once
#include "GameFramework/UI/EventDelegate.h"
#include "engine/core/World.h"

namespace GameFramework {

ENUM(TweenMethod, Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut)
ENUM(TweenStyle, Once, Loop, PingPong)
ENUM(Direction, Reverse, Toggle, Forward)

// Changes a value of its object over time while the tweener is enabled. Made for data files, and for code that changes
// the end value while the tweener is running: it calls Begin. Other code uses Tween.
//     "TweenAlpha": {"from": 0.3, "to": 0.7, "duration": 1.5, "style": "PingPong"}
class UITweener : public Component {
    COMPONENT(UITweener, Component)
public:
    using Method = TweenMethod;
    using Style = TweenStyle;

    static inline Static<Ref<UITweener>> current; // the tweener that is calling onFinished now

    Method method = Method::Linear;
    Style style = Style::Once;
    Curve animationCurve = Curve::Linear(0, 0, 1, 1); // applied after `method`
    bool ignoreTimeScale = true;
    float delay = 0, duration = 1; // seconds; the delay counts again whenever the tweener is enabled
    bool steeperCurves = false;    // for EaseIn, EaseOut and EaseInOut
    int tweenGroup = 0;            // lets UIPlayTween play only some of an object's tweeners
    bool usePhysicsStep = false;
    EventDelegate::List onFinished; // not called for loops, which have no end
    // At the end, the method `callWhenFinished` of all this object's components is called, too.
    Ref<Object> eventReceiver;
    std::string callWhenFinished;

    void SetOnFinished(const EventDelegate& entry) { onFinished = {entry}; }
    void AddOnFinished(const EventDelegate& entry) { EventDelegate::Add(onFinished, entry); }
    void RemoveOnFinished(const EventDelegate& entry);

    // Goes on from the present value, and makes the first step at once.
    void Play(bool forward);
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Toggle(); // changes the direction; at the beginning always goes forward
    void ResetToBeginning();
    // Shows the value at this share of the way.
    void Sample(float factor, bool isFinished);

    float tweenFactor() const { return mFactor; }
    void SetTweenFactor(float factor) { mFactor = std::clamp(factor, 0.0f, 1.0f); } // not used yet
    Direction direction() const { return _isReversed ? Direction::Reverse : Direction::Forward; }

    virtual void SetStartToCurrentValue() {}
    virtual void SetEndToCurrentValue() {}

    // Changes the present value to `to`: UITweener::Begin<TweenFill>(*_bar, 0.3f, share). With a duration of 0,
    // onFinished isn't called.
    template<class T, class Value>
    static T* Begin(Object& object, float duration, const Value& to, float delay = 0) {
        T& tween = Of<T>(object);
        tween.SetStartToCurrentValue();
        tween.SetEnd(to);
        tween.Restart(duration, delay);
        return &tween;
    }
    // Returns the object's tweener of that class without a group; adds one if there is none.
    template<class T> static T& Of(Object& object) {
        for (Component* component : object.Components())
            if (auto* tween = dynamic_cast<T*>(component); tween && !tween->tweenGroup) return *tween;
        return *object.Add<T>();
    }

protected:
    // The component that the tweener changes; added if the object has none.
    template<class T> T& Companion() const {
        T* companion = Get<T>();
        return companion ? *companion : *object.Add<T>();
    }

    // `factor` can be outside of 0 to 1 if the curve is.
    virtual void OnUpdate(float factor, bool isFinished) = 0;

    void OnStart() override;
    void OnFrame() override;
    void OnStep() override;
    void OnDisable() override { mStarted = false; }

private:
    void Restart(float duration, float delay);
    void Advance(float seconds);
    void Finish();
    float Ease(float factor) const;

    bool mStarted = false, _isReversed = false;
    double mStartTime = 0;
    float mFactor = 0;
    EventDelegate::List mTemp; // the entries of onFinished while they are being called
};

} // namespace GameFramework
