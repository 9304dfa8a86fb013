#pragma once
#include "creatures/AttackingFish.h"
#include "creatures/bosses/BossTumble.h"

// A fish to be fought on land, which faces its target. A Boss flies into a rage when half of its health is gone; nothing
// hurts it until the rage is over.
class BossFish : public AttackingFish {
    COMPONENT(BossFish, AttackingFish)
protected:
    void OnStep() override;
    void UpdateMovement() override;
    void AttackTarget() override;

    // ---- On the peer that simulates it
    virtual void Move();     // for one step, unless the boss rages
    virtual void OnRage() {} // the rage begins
    bool HasRaged() const { return _hasRaged; }
    bool IsRaging() const { return _isRaging; }

private:
    Routine Rage();
    void Splash(); // on every peer
    bool IsCutOff() const;
    void LeapOff();

    BossTumble _rage{.Seconds = 3, .UpVel = 1, .AngVel = 25};

    bool _hasRaged = false, _isRaging = false;
    bool _isInWater = false;
    double _leapsOffUntil = 0;
};
