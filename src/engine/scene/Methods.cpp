#include "engine/scene/Methods.h"
#include "engine/core/Log.h"
#include <unordered_map>

FIELDS(MethodCall, target, method, argument)

static std::unordered_map<const ComponentType*, std::vector<Method>>& Lists() {
    static std::unordered_map<const ComponentType*, std::vector<Method>> lists;
    return lists;
}

MethodList::MethodList(const ComponentType& type, std::vector<Method> methods) { Lists()[&type] = std::move(methods); }

const Method* MethodList::Find(const ComponentType& type, std::string_view name) {
    for (const ComponentType* t = &type; t; t = t->base)
        if (auto list = Lists().find(t); list != Lists().end())
            for (const Method& method : list->second)
                if (method.name == name) return &method;
    return nullptr;
}

void MethodCall::operator()() const {
    if (!target) return;
    if (const Method* found = MethodList::Find(target->GetType(), method))
        found->call(*target, argument);
    else
        LogWarning("{} has no method \"{}\" that data files may call", target->GetType().name, method);
}
