#pragma once
#include "engine/core/World.h"
#include "engine/data/Record.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

class Label;

ENUM(EventType, ClawMachine, CoinDrop, LuckyWheel)

// An event that the player can use again after some time.
struct CountDownEvent {
    RECORD(CountDownEvent)
    EventType eventType = EventType::ClawMachine;
    int countdownDuration = 3600; // seconds
    Ref<Label> countdownText;     // shows the time left; may be none
    Ref<Object> redPoint;         // shown when the time is up; may be none

    int64_t end = 0; // seconds since 1970; 0 if the time is up
};

// Shows how long the player still has to wait for each event. The time goes on while the game is closed. Add this
// component to a screen with events, and start the time again when the player uses an event:
//     if (!EventCountDownManager::CanExecute(EventType::LuckyWheel)) return;
//     EventCountDownManager::Instance->StartCountDown(EventType::LuckyWheel);
class EventCountDownManager : public Component {
    COMPONENT(EventCountDownManager, Component)
public:
    static inline Static<Ref<EventCountDownManager>> Instance;

    void StartCountDown(EventType type);
    static bool CanExecute(EventType type); // true if the time is up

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
