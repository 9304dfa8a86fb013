#pragma once
#include "engine/math/Random.h"
#include "engine/scene/Time.h"
#include <deque>
#include <map>
#include <string>

// Plays at random, like an impatient child that also knows the commands for developers.
class Monkey {
public:
    explicit Monkey(uint64_t seed) : _random(seed) {}

    // The next command for Drive. The same seed gives the same commands as long as the game does the same.
    std::string Next();
    // Logs an error for each state that a correct game can't have.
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
    std::string TakeSomething();
    std::string DeveloperCommand();

    template<class List> const auto& Any(const List& list) {
        return list[static_cast<size_t>(_random.Int(0, static_cast<int>(std::size(list))))];
    }
    std::string Number(float min, float max);
    std::string Pixel();
    std::string Thing();

    Random _random;
    std::deque<std::string> _plan;       // commands that belong together
    std::map<std::string, int> _touched; // how often each control was used
    double _freeSince = Time::Real();    // when the player or the menu last reacted to input
};
