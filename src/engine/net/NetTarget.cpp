#include "engine/net/NetTarget.h"
#include "engine/core/Format.h"
#include "engine/net/NetSession.h"
#include <algorithm>

const ComponentType& NetTarget::TypeNamed(std::string_view name) {
    const ComponentType* type = ComponentType::Find(name);
    if (!type || !type->IsA(NetComponent::TypeInfo))
        throw std::logic_error(Format("{} is no networked component: references to it can't travel", name));
    return *type;
}

NetTarget NetTarget::OfObject(Tracked* target) {
    auto* object = static_cast<Object*>(target);
    if (!object) return {};
    NetSession& session = NetSession::Get();
    NetObject* known = session.objects.Find(*object);
    // An object that isn't in the session yet may enter it later, but one that is being destroyed can't.
    if (!known && session.host.IsRunning() && !object->IsDestroying() && object->Get<NetComponent>())
        known = &session.objects.Number(*object);
    return {known ? known->id : 0};
}

NetTarget NetTarget::OfComponent(Tracked* target) {
    auto* component = static_cast<Component*>(target);
    NetTarget found = component ? OfObject(&component->object) : NetTarget{};
    if (!found.object) return found;
    auto& parts = NetSession::Get().objects.Find(found.object)->parts;
    auto part = std::ranges::find(parts, component);
    if (part == parts.end()) return {};
    found.part = static_cast<uint8_t>(part - parts.begin() + 1);
    return found;
}

Tracked* NetTarget::FindObject() const {
    NetObject* found = NetSession::Get().objects.Find(object);
    return found ? found->object.Get() : nullptr;
}

Tracked* NetTarget::FindComponent(const ComponentType& type) const {
    NetObject* found = NetSession::Get().objects.Find(object);
    if (!found || !part || part > found->parts.size()) return nullptr;
    NetComponent* component = found->parts[part - 1];
    return component && component->GetType().IsA(type) ? component : nullptr;
}
