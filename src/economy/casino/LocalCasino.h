#pragma once
#include "economy/casino/RouletteSpin.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

class AudioSource;
class BetButton;
class CasinoLamps;
class Label;

// What this peer's player sees and hears of the roulette table. Its CasinoManager stands beside it and knows the rest.
class LocalCasino : public Component {
    COMPONENT(LocalCasino, Component)
public:
    void SetTotalWorthText(int worth);
    void OnRouletteStart(BetColor color);
    void OnRouletteEnd(BetColor color, bool won);
    void UpdateButtons();

    static inline Static<Event<BetColor>> OnWon; // by this peer's player

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    Routine CountWorth(bool won);
    void SetPrompt(const std::string& text, Color color);
    void ShowSpin();

    Ref<Object> _wheel, _ball, _stakes, _effectsPos;
    Ref<Label> _curWorthText, _placeBetsHereText;
    Ref<AudioSource> _ballSource;
    Ref<CasinoLamps> _lamps;

    std::vector<Ref<BetButton>> _betButtons;
    RouletteThrow _start; // that is shown
    RouletteSpin _spin{_start};
    int _knocks = 0;
    int _curBetWorth = 0, _targetBetWorth = 0; // what the text shows, and will
    bool _hasWon = false;                      // and the text hasn't counted it yet
    Routine _worthRoutine;
};
