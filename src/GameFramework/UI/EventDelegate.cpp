/*
 * Makes calls that are kept in lists, where an entry holds either a callback or the name of a
 * method of its target. The list functions find entries by operator==, which ignores the argument,
 * the parameters and oneShot, so Add skips an entry that differs only in these.
 */
#include "GameFramework/UI/EventDelegate.h"

namespace GameFramework {

FIELDS(EventDelegate, target, method, argument, parameters, oneShot)

EventDelegate::EventDelegate(Component* target, std::string method, bool oneShot)
    : MethodCall{target, std::move(method), {}}, oneShot(oneShot) {}

// The callback is shared because std::function can't be compared: copies of this delegate hold the
// same pointer and are equal, while two delegates made from the same lambda are not.
EventDelegate::EventDelegate(Component* target, std::function<void()> callback, bool oneShot)
    : MethodCall{target, {}, {}}, oneShot(oneShot),
      _callback(std::make_shared<const std::function<void()>>(std::move(callback))) {}

static std::string ValuesOf(const std::vector<PropertyReference>& parameters) {
    // A single value is passed as it is, several as a JSON array: 3 and an empty value give
    // [3,null]. There must be at least one parameter, as the first one writes the opening bracket.
    if (parameters.size() == 1) return parameters.front().Get();
    std::string values;
    for (const PropertyReference& parameter : parameters) {
        std::string value = parameter.Get();
        values += (values.empty() ? "[" : ",") + (value.empty() ? "null" : value);
    }
    return values + "]";
}

bool EventDelegate::Execute() const {
    if (!IsValid()) return false;
    if (_callback) {
        (*_callback)();
        return true;
    }
    // A copy, so that the parameters' present values replace the argument for this call only.
    MethodCall call = *this;
    if (!parameters.empty()) Json::Parse(ValuesOf(parameters), call.argument);
    return call();
}

bool EventDelegate::operator==(const EventDelegate& other) const {
    return target == other.target && method == other.method && _callback == other._callback;
}

void EventDelegate::Execute(List& list) {
    for (size_t i = 0; i < list.size();) {
        EventDelegate entry = list[i]; // a copy, because the call may change the list
        RunGuarded(entry.target, "what follows", [&] { entry.Execute(); });
        // If the call has removed its own entry, the next one has moved to this index, so `i` must
        // stay: when A removes itself from [A, B], B is at 0 and runs next.
        bool isStillThere = i < list.size() && list[i] == entry;
        if (isStillThere && entry.oneShot) list.erase(list.begin() + static_cast<ptrdiff_t>(i));
        if (isStillThere && !entry.oneShot) i++;
    }
}

bool EventDelegate::IsValid(const List& list) {
    return std::any_of(list.begin(), list.end(), [](const EventDelegate& entry) { return entry.IsValid(); });
}

void EventDelegate::Add(List& list, const EventDelegate& entry) {
    if (std::find(list.begin(), list.end(), entry) == list.end()) list.push_back(entry);
}

bool EventDelegate::Remove(List& list, const EventDelegate& entry) {
    auto found = std::find(list.begin(), list.end(), entry);
    if (found == list.end()) return false;
    list.erase(found);
    return true;
}

} // namespace GameFramework
