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

// Shows the roulette table to this peer's player. On the host it also turns the wheel and rolls the ball, and sends
// both positions to the others in each tick. The CasinoManager beside it runs the bets.
class LocalCasino : public Component {
    COMPONENT(LocalCasino, Component)
public:
    // Host only. Returns the color on which the ball will stay, and reports it to the CasinoManager when that happens.
    BetColor ServerStartRoulette();

    // ---- Called on every peer by the host
    void SetTotalWorthText(int worth, bool won);
    void OnRouletteStart(BetColor color);
    void OnRouletteEnd(BetColor color, bool won);
    void ObserverUpdateObjects(Vec3 ballPos, float wheelRot); // place in the world; degrees

    // The pocket under the ball, as seen on this peer.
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

    Ref<Object> _wheel, _ball, _effectsPos;
    Ref<Label> _curWorthText, _placeBetsHereText;
    Ref<AudioSource> _ballSource;
    Ref<CasinoLamps> _lamps;
    float _ballVol = 0.1f; // greatest volume
    // Change of the volume in a second, downwards and upwards.
    float _ballVolRetSpeed = 0.1f, _ballVolAccSpeed = 0.1f;

    std::vector<Ref<BetButton>> _betButtons;
    int _curPocket = 0; // where the ball was in the last frame
    // The number that the text shows, and the one that it counts to.
    int _curBetWorth = 0, _targetBetWorth = 0;
    Routine _worthRoutine;

    std::optional<RouletteSpin> _spin; // host only; none before the first bet
    bool _isPlaying = false;           // the ball hasn't decided the bet yet

    struct WheelAndBall {
        Vec3 ballPos;
        float wheelRot;
    };
    std::optional<WheelAndBall> _told; // the last message from the host
};
