#pragma once
#include "engine/scene/Component.h"
#include "modes/arena/RivalArenaMatch.h"

class Label;
class Picture;

// Shows the score and the clock of a match, the player's armor, the last kill, and the result at the end.
class ArenaHudView : public Component {
    COMPONENT(ArenaHudView, Component)
public:
    using Team = RivalArenaMatch::Team;
    void ShowKill(const std::string& killer, Team killersTeam, const std::string& victim);

    // ---- Buttons of the result
    void Replay();
    void Exit();

protected:
    void OnLateFrame() override;

private:
    struct Shown {
        RivalArenaMatch::Phase phase;
        int round, seconds;
        int blueScore, redScore, blueAlive, redAlive;
        int armor; // -1: the player is dead
        bool operator==(const Shown&) const = default;
    };
    void Refresh(const RivalArenaMatch& match);
    void Announce(const RivalArenaMatch& match);
    void Sound(const Shown& now) const; // of what has changed
    void ShowResult(const RivalArenaMatch& match);

    Ref<RivalArenaMatch> _match;
    Ref<Object> _screen; // the parent of everything here
    Ref<Label> _blueScore, _redScore, _timer, _phase, _armor;
    std::vector<Ref<Picture>> _blueLives, _redLives;
    Ref<Object> _killRow, _result;
    Ref<Object> _pause;       // a button for the dead, who have no other
    Ref<Label> _announcement; // in the middle: the countdown, and who has won a round
    Ref<Label> _killer, _victim, _resultTitle, _resultScore, _resultFacts;
    double _killUntil = 0;
    Shown _shown{};
};
