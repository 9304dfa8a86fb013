#pragma once
#include "GameFramework/UI/EventDelegate.h"
#include "engine/core/World.h"

namespace GameFramework {

ENUM(TweenMethod, Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut)
ENUM(TweenStyle, Once, Loop, PingPong)
ENUM(Direction, Reverse, Toggle, Forward)

// Changes something of its object as time goes by, while it is enabled. For data files, and for what gets new ends while it
// is still on its way: there code calls Begin. Whatever else code starts is a Tween.
//     "TweenAlpha": {"from": 0.3, "to": 0.7, "duration": 1.5, "style": "PingPong"}
class UITweener : public Component {
    COMPONENT(UITweener, Component)
public:
    using Method = TweenMethod;
    using Style = TweenStyle;

    static inline Static<Ref<UITweener>> current; // the one whose end is being told

    Method method = Method::Linear;
    Style style = Style::Once;
    Curve animationCurve = Curve::Linear(0, 0, 1, 1); // on top of the method
    bool ignoreTimeScale = true;
    float delay = 0, duration = 1; // seconds; the delay counts whenever it is enabled
    bool steeperCurves = false;    // of the three that ease
    int tweenGroup = 0;            // for UIPlayTween
    bool usePhysicsStep = false;
    EventDelegate::List onFinished; // only a tweener that runs once has an end
    // The end is also told to all components of an object that have a method of that name.
    Ref<Object> eventReceiver;
    std::string callWhenFinished;

    void SetOnFinished(const EventDelegate& entry) { onFinished = {entry}; }
    void AddOnFinished(const EventDelegate& entry) { EventDelegate::Add(onFinished, entry); }
    void RemoveOnFinished(const EventDelegate& entry) { EventDelegate::Remove(onFinished, entry); }

    // From where it is now, and a first step at once.
    void Play(bool forward);
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Toggle(); // the other way; from the beginning always forward
    void ResetToBeginning();
    // Shows what it is like at that share of the way.
    void Sample(float factor, bool isFinished);

    float tweenFactor() const { return mFactor; }
    void SetTweenFactor(float factor) { mFactor = std::clamp(factor, 0.0f, 1.0f); }
    Direction direction() const { return _isReversed ? Direction::Reverse : Direction::Forward; }

    virtual void SetStartToCurrentValue() {}
    virtual void SetEndToCurrentValue() {}

    // Goes from how things are now to that end: UITweener::Begin<TweenFill>(*_bar, 0.3f, share). Nobody is told of the end
    // of one that takes no time.
    template<class T, class Value>
    static T* Begin(Object& object, float duration, const Value& to, float delay = 0) {
        T& tween = Of<T>(object);
        tween.SetStartToCurrentValue();
        tween.SetEnd(to);
        tween.Restart(duration, delay);
        return &tween;
    }
    // The object's tweener of that class that is in no group, or a new one.
    template<class T> static T& Of(Object& object) {
        for (Component* component : object.Components())
            if (auto* tween = dynamic_cast<T*>(component); tween && !tween->tweenGroup) return *tween;
        return *object.Add<T>();
    }

protected:
    // What the tweener changes, added if need be.
    template<class T> T& Companion() const {
        T* companion = Get<T>();
        return companion ? *companion : *object.Add<T>();
    }

    // The factor may leave 0..1 where the curve does.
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
};

} // namespace GameFramework
