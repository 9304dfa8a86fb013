#pragma once
#include "engine/animation/AnimationClip.h"

// What an Animator can be doing and what makes it change, from files like data/Animations/Seagull.animator.json:
//
//     {
//         "states": { // it begins with the first
//             "Glide": {"clip": "Animations/Seagull/Glide"},
//             "Dive": {"clip": "Animations/Seagull/Dive", "speed": 1.5},
//             "Aim": {"clip": "Animations/Seagull/Aim", "follows": "Angle"} // stands where that parameter says, 0..1
//         },
//         "transitions": [ // the first whose conditions hold is taken
//             {"to": "Dive", "when": "Diving"}, // from any other state
//             {"from": "Dive", "to": "Glide", "when": "Height > 20 and not Hungry", "fade": 0.5}
//         ]
//     }
//
// Conditions name parameters that the game sets. "ended" holds once the state's clip has been played through; it is
// also meant where no condition stands.
class AnimatorStates : public Asset {
public:
    static const AssetKind Kind;
    static constexpr size_t None = SIZE_MAX;
    static constexpr size_t Ended = 0; // that parameter

    struct State {
        std::string name;
        AnimationClip* clip = nullptr; // without one everything stands at rest
        float speed = 1;
        size_t followed = None;
    };
    struct Condition {
        size_t parameter;
        bool isAbove; // else below
        float limit;
    };
    struct Transition {
        size_t from, to; // from None is from any
        float fade;
        std::vector<Condition> conditions;
    };

    std::vector<State> states;
    std::vector<Transition> transitions;
    std::vector<std::string> parameters{"ended"};
};
