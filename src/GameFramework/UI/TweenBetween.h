#pragma once
#include "GameFramework/UI/UITweener.h"

namespace GameFramework {

// A tweener from one value to another. Each subclass says which value of the object that is.
template<class T> class TweenBetween : public UITweener {
public:
    static constexpr const ComponentType& TypeInfo = UITweener::TypeInfo;

    T from, to;

    explicit TweenBetween(T both = {}) : from(both), to(both) {}

    virtual T value() const = 0;
    virtual void SetValue(T value) = 0;
    void SetStartToCurrentValue() override { from = value(); }
    void SetEndToCurrentValue() override { to = value(); }
    void SetCurrentValueToStart() { SetValue(from); }
    void SetCurrentValueToEnd() { SetValue(to); }
    void SetEnd(T end) { to = end; }

protected:
    void OnUpdate(float factor, bool) override { SetValue(Mix(factor)); }
    T Mix(float factor) const { return from * (1 - factor) + to * factor; } // exact at both ends
};

} // namespace GameFramework
