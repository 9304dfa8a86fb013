#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class Player;

// Shows the owner how the player is: colors fade with the health, and the edges of the screen flash with a hit and
// glow with a meal, poison or fire.
class PlayerEffects : public Component {
    COMPONENT(PlayerEffects, Component)
protected:
    void OnFrame() override;
    void OnDestroy() override;

private:
    struct Glow {
        float intensity = 0;
        Color color = Color::Black;
    };

    void NoticeChanges();
    void Pale();
    Glow Wanted() const;
    bool IsEnjoyingMeal() const;

    // ---- Template; speeds are shares of the way in a second
    Ref<Player> _player;
    Curve _effectsCurve{{{0, 0}, {0.5f, 1}}}; // how much color is left, by health
    float _saturationLerpSpeed = 10;
    float _deathSaturation = -60;
    Color _vignetteDamageColor{1, 0, 0}, _vignettePoisonColor{1, 0, 1}, _vignetteFireColor{0.545f, 0, 0},
        _vignetteRestoreHungerColor{1, 0.647f, 0};
    float _vignetteOnDamage = 1, _vignetteOnFullness = 1, _vignetteOnPoison = 1; // up to 3
    Vec2 _vignettePoisonMinMax{0.5f, 1};
    float _vignetteLerpSpeed = 2.5f, _vignetteEatEffectLerpSpeed = 1.5f;
    float _secondsForEatEffect = 0.5f;

    // ---- State
    int _lastHealth = 0, _lastFullness = 100;
    double _lastTimeEaten = -10;
    Glow _glow;
};
