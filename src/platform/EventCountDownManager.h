#pragma once
#include "engine/scene/Component.h"
#include <cstdint>

class Button;
class Label;

// A gift that is there at first, and again every so often, also while nobody plays.
class EventCountDownManager : public Component {
    COMPONENT(EventCountDownManager, Component)
public:
    static bool CanExecute(); // it is there

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void StartCountDown() const;
    void Take();

    int countdownDuration = 3600; // seconds
    Ref<Button> _button;
    Ref<Label> countdownText;
    Ref<Object> redPoint;
    int64_t _shownSeconds = -1;
};
