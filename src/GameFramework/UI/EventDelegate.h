#pragma once
#include "GameFramework/UI/PropertyReference.h"
#include "engine/scene/Methods.h"
#include <memory>

namespace GameFramework {

// A call that is made when something has happened. A data file names the method, perhaps with arguments or with
// other components' values as the arguments. Code can also give a callback, which isn't called any more once its target
// is gone.
//     {"target": "./Window", "method": "Close"}
//     {"target": "./Bar", "method": "SetFill", "parameters": [{"target": "./Slider", "name": "_value"}]}
struct EventDelegate : MethodCall {
    RECORD(EventDelegate)
    using List = std::vector<EventDelegate>;

    EventDelegate() = default;
    EventDelegate(Component* target, std::string method, bool oneShot = false);
    EventDelegate(Component* target, std::function<void()> callback, bool oneShot = false);

    std::vector<PropertyReference> parameters; // their values are used instead of the argument
    bool oneShot = false;                      // removed from its list when it runs

    bool IsValid() const { return target && (_callback || !method.empty()); }
    bool Execute() const; // false if there was nothing to call
    // True for the same method of the same component, and for copies of the same callback.
    bool operator==(const EventDelegate& other) const;

    // Runs all entries, also those that an entry adds, but not those that it removes. If one fails, the others still run.
    static void Execute(List& list);
    static bool IsValid(const List& list);                   // true if any entry is valid
    static void Add(List& list, const EventDelegate& entry); // does nothing if the list has it
    static bool Remove(List& list, const EventDelegate& entry);

private:
    std::shared_ptr<const std::function<void()>> _callback;
};

} // namespace GameFramework
