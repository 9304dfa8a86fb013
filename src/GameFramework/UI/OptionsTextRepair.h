#pragma once

class Object;

// Gives all texts of a panel the font that has every Chinese character.
class OptionsTextRepair {
public:
    static void Apply(Object* panel);
};
