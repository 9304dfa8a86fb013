#pragma once
#include <map>
#include <string>

// Counts what the device is told to draw. It takes time itself, so measure times without it.
//     DrawCosts costs;
//     DrawCosts::Counter = &costs; // until it is set to nullptr
struct DrawCosts {
    static inline DrawCosts* Counter = nullptr;

    struct Cost {
        int calls = 0, pieces = 0, triangles = 0;
    };
    // By pass, model and its level of detail: "shadow Models/Palm1 2".
    std::map<std::string, Cost> ofModels;

    Cost Sum() const {
        Cost sum;
        for (const auto& [name, cost] : ofModels) {
            sum.calls += cost.calls;
            sum.pieces += cost.pieces;
            sum.triangles += cost.triangles;
        }
        return sum;
    }
};
