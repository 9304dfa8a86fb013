#pragma once
#include "engine/core/World.h"
#include "engine/data/Record.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

class Label;

ENUM(EventType, ClawMachine, CoinDrop, LuckyWheel)

// An event that comes again so many seconds after it was used.
struct CountDownEvent {
    RECORD(CountDownEvent)
    EventType eventType = EventType::ClawMachine;
    int countdownDuration = 3600;
    Ref<Label> countdownText; // the time left; none: it isn't shown
    Ref<Object> redPoint;     // shown when the time is up; none: nothing is

    int64_t end = 0; // seconds since 1970; 0: the time is up
};

// Shows how long events still have to wait. The time goes on while the game is closed. A screen that has events takes this
// component, and restarts an event when the player uses it:
//     if (!EventCountDownManager::CanExecute(EventType::LuckyWheel)) return;
//     EventCountDownManager::Instance->StartCountDown(EventType::LuckyWheel);
class EventCountDownManager : public Component {
    COMPONENT(EventCountDownManager, Component)
public:
    static inline Static<Ref<EventCountDownManager>> Instance;

    void StartCountDown(EventType type);
    static bool CanExecute(EventType type); // the time is up

protected:
    void OnCreate() override { Instance = this; }
    void OnStart() override;

private:
    static void AddCountDown(CountDownEvent& event, bool isAdd);
    static void Show(CountDownEvent& event);
    Routine CountDown();

    std::vector<CountDownEvent> events;
    Routine _countDown;
};
