#pragma once
#include "engine/animation/AnimationClip.h"

// The states of an Animator and the changes between them, from files like data/Animations/Seagull.animator.json:
//
//     {
//         "states": { // an Animator begins with the first one
//             "Glide": {"clip": "Animations/Seagull/Glide"},
//             "Dive": {"clip": "Animations/Seagull/Dive", "speed": 1.5},
//             "Aim": {"clip": "Animations/Seagull/Aim", "follows": "Angle"} // that parameter is its progress, 0..1
//         },
//         "transitions": [ // the first whose conditions hold is taken
//             {"to": "Dive", "when": "Diving"}, // from any other state
//             {"from": "Dive", "to": "Glide", "when": "Height > 20 and not Hungry", "fade": 0.5}
//         ]
//     }
//
// Conditions name parameters that the game sets. "ended" holds when the state's clip has come to its end. A transition
// without "when" has that condition.
class AnimatorStates : public Asset {
public:
    static const AssetKind Kind;
    static constexpr size_t None = SIZE_MAX;
    static constexpr size_t Ended = 0; // index of the parameter "ended"

    struct State {
        std::string name;
        AnimationClip* clip = nullptr; // without a clip the object is at rest
        float speed = 1;
        size_t followed = None;
    };
    struct Condition {
        size_t parameter;
        bool isAbove; // otherwise below `limit`
        float limit;
    };
    struct Transition {
        size_t from, to; // `from` is None for a transition from any other state
        float fade;
        std::vector<Condition> conditions;
    };

    std::vector<State> states;
    std::vector<Transition> transitions;
    std::vector<std::string> parameters{"ended"};
};
