#pragma once
#include "engine/math/Random.h"
#include "engine/scene/Time.h"
#include <map>
#include <string>

// An impatient child with the game in its hands, and with the commands for developers.
class Monkey {
public:
    explicit Monkey(uint64_t seed) : _random(seed) {}

    // What it wants to do next, as a line for Drive. The same seed wants the same as long as the game answers the same.
    std::string Next();
    // Logs errors about what can't be in a sound game.
    void Check();

private:
    std::string InMenu();
    std::string InPlay();
    std::string AsHost();
    std::string Anywhere();

    std::string Touch();
    std::string PressKey();
    std::string PressPad();
    std::string GoToSomething();
    std::string DeveloperCommand();

    template<class List> const auto& Any(const List& list) {
        return list[static_cast<size_t>(_random.Int(0, static_cast<int>(std::size(list))))];
    }
    std::string Number(float min, float max);
    std::string Pixel();
    std::string Thing();

    Random _random;
    std::map<std::string, int> _touched; // how often each control was
    double _freeSince = Time::Real();    // when the player, or the menu, listened last
};
