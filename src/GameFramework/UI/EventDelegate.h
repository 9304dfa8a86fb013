#pragma once
#include "GameFramework/UI/PropertyReference.h"
#include "engine/scene/Methods.h"

namespace GameFramework {

// What is to happen when something else has. Data files name a method that they may call, perhaps with an argument or with
// a value that some component has at that moment; code may also give a callback, which ends with its target.
//     {"target": "./Window", "method": "Close"}
//     {"target": "./Bar", "method": "SetFill", "parameter": {"target": "./Slider", "name": "_value"}}
struct EventDelegate : MethodCall {
    RECORD(EventDelegate)
    using List = std::vector<EventDelegate>;

    EventDelegate() = default;
    EventDelegate(Component* target, std::string method, bool oneShot = false);
    EventDelegate(Component* target, std::function<void()> callback, bool oneShot = false);

    PropertyReference parameter; // instead of the argument
    bool oneShot = false;        // leaves its list when it runs

    bool IsValid() const { return target && (_callback || !method.empty()); }
    bool Execute() const; // whether there was something to call
    // The same method of the same component. Callbacks are all different.
    bool operator==(const EventDelegate& other) const;

    // Runs the list as it stands, whatever that changes in it. One that fails keeps no other from running.
    static void Execute(List& list);
    static bool IsValid(const List& list);                   // whether one of them is
    static void Add(List& list, const EventDelegate& entry); // unless it is there
    static bool Remove(List& list, const EventDelegate& entry);

private:
    std::function<void()> _callback;
};

} // namespace GameFramework
