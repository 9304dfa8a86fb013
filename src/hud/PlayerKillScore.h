#pragma once
#include "creatures/KillScoreCalculator.h"
#include "engine/scene/Component.h"
#include <deque>

class BonusScoreRow;
class Label;

// Tells the player what a kill was worth, one bonus after the other. Kills wait for their turn.
class PlayerKillScore : public Component {
    COMPONENT(PlayerKillScore, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    struct KillScore {
        std::string Killed;
        int Worth;
        KillScoreCalculator::Bonuses Bonuses;
    };
    void AddKillScore(const std::string& killed, int worth, const KillScoreCalculator::Bonuses& bonuses);
    Routine ShowKillScores();
    Routine ShowBonus(BonusScoreRow* row, Bonus bonus);
    void SetMultiplier(float to);

    Ref<BonusScoreRow> _mainBonusScoreRow;
    std::vector<Ref<BonusScoreRow>> _bonusRows; // used in turn
    Ref<Label> _multiplierText;
    float _delayBetweenBonuses = 0.5f, _hideDelay = 1; // seconds
    float _animateScoreSpeed = 5; // the higher, the sooner the score reaches its new value

    std::deque<KillScore> _killScoreQueue;
    Routine _showing;
    float _curScore = 0, _baseScore = 0, _multiplier = 1;
};
