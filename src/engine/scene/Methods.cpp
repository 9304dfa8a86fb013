#include "engine/scene/Methods.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include <set>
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

static Static<std::set<std::string>> reported;

bool MethodCall::operator()() const {
    if (!target) return false;
    if (const Method* found = MethodList::Find(target->GetType(), method)) {
        found->Call(*target, argument);
        return true;
    }
    std::string problem = Format("Could not find method '{}' on {}", method, target->GetType().name);
    if (reported->insert(problem).second) LogError("{}", problem);
    return false;
}
