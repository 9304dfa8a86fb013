#pragma once
#include "economy/casino/RouletteSpin.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include <optional>

class AudioSource;
class BetButton;
class CasinoLamps;
class Label;

// The roulette table as this peer's player sees and hears it. On the host it also turns the wheel and rolls the ball; all
// others are told in each tick where both are. Its CasinoManager stands beside it and keeps the bank.
class LocalCasino : public Component {
    COMPONENT(LocalCasino, Component)
public:
    // Host only. It tells the CasinoManager the result.
    void ServerStartRoulette();

    // ---- What the host tells every peer
    void SetTotalWorthText(int worth, bool won);
    void OnRouletteStart(BetColor color);
    void OnRouletteEnd(BetColor color, bool won);
    void ObserverUpdateObjects(Vec3 ballPos, float wheelRot); // in the world; degrees

    // Under the ball, as this peer shows it.
    int Pocket() const;

    static inline Static<Event<BetColor>> OnWon; // by this peer's player

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void RollBall();
    void FollowHost();
    void PlayBallSound();
    void TellOthers();
    void ToggleSpecific(BetColor color);
    void ToggleAll(bool to);
    Routine CountWorth(bool won);
    void SetPrompt(const std::string& text, Color color);

    Ref<Object> _wheel, _ball, _stakes, _effectsPos;
    Ref<Label> _curWorthText, _placeBetsHereText;
    Ref<AudioSource> _ballSource;
    Ref<CasinoLamps> _lamps;
    float _ballVol = 0.1f;                                  // the loudest
    float _ballVolRetSpeed = 0.1f, _ballVolAccSpeed = 0.1f; // how fast it gets softer and louder, in a second

    std::vector<Ref<BetButton>> _betButtons;
    int _curPocket = 0;                        // under the ball in the last frame
    int _curBetWorth = 0, _targetBetWorth = 0; // what the text shows, and will
    Routine _worthRoutine;

    std::optional<RouletteSpin> _spin; // host only, from the first bet on
    bool _isPlaying = false;           // the host waits for the result

    struct WheelAndBall {
        Vec3 ballPos;
        float wheelRot;
    };
    std::optional<WheelAndBall> _told; // by the host
};
