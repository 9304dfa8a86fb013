#include "GameFramework/UI/EventDelegate.h"

namespace GameFramework {

FIELDS(EventDelegate, target, method, argument, parameter, oneShot)

EventDelegate::EventDelegate(Component* target, std::string method, bool oneShot)
    : MethodCall{target, std::move(method), {}}, oneShot(oneShot) {}

EventDelegate::EventDelegate(Component* target, std::function<void()> callback, bool oneShot)
    : MethodCall{target, {}, {}}, oneShot(oneShot), _callback(std::move(callback)) {}

bool EventDelegate::Execute() const {
    if (!IsValid()) return false;
    if (_callback) {
        _callback();
        return true;
    }
    MethodCall call = *this;
    if (parameter.IsValid()) Json::Parse(parameter.Get(), call.argument);
    call();
    return true;
}

bool EventDelegate::operator==(const EventDelegate& other) const {
    return target == other.target && method == other.method && !_callback && !other._callback;
}

void EventDelegate::Execute(List& list) {
    List running = list;
    std::erase_if(list, [](const EventDelegate& entry) { return entry.oneShot; });
    for (const EventDelegate& entry : running)
        RunGuarded(entry.target, "what follows", [&] { entry.Execute(); });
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
