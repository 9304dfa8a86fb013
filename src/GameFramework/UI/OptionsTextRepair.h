#pragma once

class Object;

// Gives all texts of a panel the font that has all Chinese characters.
class OptionsTextRepair {
public:
    static void Apply(Object* panel);
};
