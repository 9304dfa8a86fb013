#include "engine/animation/AnimatorStates.h"
#include "engine/core/Format.h"
#include <algorithm>
#include <charconv>

namespace {
// States and transitions as they stand in the file.
struct WrittenState {
    RECORD(WrittenState)
    AnimationClip* clip = nullptr;
    float speed = 1;
    std::string follows;
};
struct WrittenTransition {
    RECORD(WrittenTransition)
    std::string from, to, when = "ended";
    float fade = 0.2f;
};
} // namespace
FIELDS(WrittenState, clip, speed, follows)
FIELDS(WrittenTransition, from, to, when, fade)

static size_t ParameterNamed(std::string_view name, std::vector<std::string>& parameters) {
    auto found = std::find(parameters.begin(), parameters.end(), name);
    if (found == parameters.end()) found = parameters.emplace(found, name);
    return static_cast<size_t>(found - parameters.begin());
}

static void ReadState(const Json& json, AnimatorStates& machine, ReadContext& context) {
    WrittenState written;
    WrittenState::TypeInfo.Read(&written, json, context);
    machine.states.push_back({json.Key(), written.clip, written.speed});
    if (!written.follows.empty())
        machine.states.back().followed = ParameterNamed(written.follows, machine.parameters);
}

// "Hungry", "not Hungry", "Height > 20" or "Height < 20".
static bool ReadCondition(std::string_view text, AnimatorStates::Condition& condition,
                          std::vector<std::string>& parameters) {
    condition = {0, true, 0.5f};
    if (text.starts_with("not ")) {
        condition.isAbove = false;
        text.remove_prefix(4);
    } else if (size_t sign = text.find_first_of("<>"); sign != text.npos) {
        condition.isAbove = text[sign] == '>';
        std::string_view limit = text.substr(std::min(text.find_first_not_of(' ', sign + 1), text.size()));
        auto [end, error] = std::from_chars(limit.data(), limit.data() + limit.size(), condition.limit);
        if (error != std::errc() || end != limit.data() + limit.size()) return false;
        text = text.substr(0, text.find_last_not_of(' ', sign - 1) + 1);
    }
    if (text.empty() || text.find(' ') != text.npos) return false;
    condition.parameter = ParameterNamed(text, parameters);
    return true;
}

static bool ReadConditions(std::string_view text, std::vector<AnimatorStates::Condition>& conditions,
                           std::vector<std::string>& parameters) {
    static constexpr std::string_view And = " and ";
    while (!text.empty()) {
        size_t end = std::min(text.find(And), text.size());
        if (!ReadCondition(text.substr(0, end), conditions.emplace_back(), parameters)) return false;
        text.remove_prefix(std::min(end + And.size(), text.size()));
    }
    return true;
}

static size_t FindState(std::string_view name, const Json& at, const AnimatorStates& machine,
                        ReadContext& context) {
    for (size_t i = 0; i < machine.states.size(); i++)
        if (machine.states[i].name == name) return i;
    context.Report(at, Format("there is no state \"{}\"", name));
    return AnimatorStates::None;
}

static void ReadTransition(const Json& json, AnimatorStates& machine, ReadContext& context) {
    WrittenTransition written;
    if (!WrittenTransition::TypeInfo.Read(&written, json, context)) return;
    AnimatorStates::Transition transition{AnimatorStates::None, FindState(written.to, json, machine, context),
                                          written.fade};
    if (transition.to == AnimatorStates::None) return;
    if (!written.from.empty()) {
        transition.from = FindState(written.from, json, machine, context);
        if (transition.from == AnimatorStates::None) return;
    }
    if (ReadConditions(written.when, transition.conditions, machine.parameters))
        machine.transitions.push_back(std::move(transition));
    else
        context.Report(json["when"], "conditions like \"Height > 20 and not Hungry\" were expected");
}

static std::unique_ptr<Asset> LoadStates(const AssetFile& file) {
    Json json;
    if (!file.Parse(json)) return nullptr;
    ReadContext context(file.name);
    auto machine = std::make_unique<AnimatorStates>();
    for (const Json& member : json.Items())
        if (member.Key() != "states" && member.Key() != "transitions")
            context.Report(member, "states or transitions were expected");
    for (const Json& state : json["states"].Items()) ReadState(state, *machine, context);
    for (const Json& transition : json["transitions"].Items()) ReadTransition(transition, *machine, context);
    if (!machine->states.empty()) return machine;
    context.Report(json, "there are no states");
    return nullptr;
}

const AssetKind AnimatorStates::Kind{".animator.json", LoadStates};
