#include "modes/arena/ArenaHudView.h"
#include "audio/AudioManager.h"
#include "engine/core/Format.h"
#include "engine/scene/Methods.h"
#include "engine/scene/Time.h"
#include "engine/scene/Tween.h"
#include "engine/text/Markup.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "frontend/ButtonManager.h"
#include "frontend/MainMenuManager.h"
#include "frontend/PauseManager.h"
#include "texts/LocalizationManager.h"

FIELDS(ArenaHudView, _match, _screen, _blueScore, _redScore, _timer, _phase, _armor, _blueLives, _redLives,
       _killRow, _pause, _result, _announcement, _killer, _victim, _resultTitle, _resultScore, _resultFacts)
METHODS(ArenaHudView, Replay, Exit)

using enum RivalArenaMatch::Team;
using Phase = RivalArenaMatch::Phase;

static constexpr Color Cyan{0.16f, 0.82f, 1, 1}, Coral{1, 0.38f, 0.48f, 1},
    Fallen{0.32f, 0.42f, 0.55f, 0.45f};
// Darker, as they lie on white.
static constexpr Color ResultBlue{0.031f, 0.663f, 0.918f, 1}, ResultRed{0.918f, 0.431f, 0.337f, 1};
static constexpr float KillSeconds = 4, ButtonDelay = 1;

static const std::string& Text(std::string_view key) { return LocalizationManager::Text(key); }

static std::string InTeamColor(const std::string& name, RivalArenaMatch::Team team) {
    return InColor(EscapeMarkup(name), team == Blue ? Cyan : Coral);
}

void ArenaHudView::ShowKill(const std::string& killer, Team killersTeam, const std::string& victim) {
    _killer->SetText(InTeamColor(killer, killersTeam));
    _victim->SetText(InTeamColor(victim, killersTeam == Blue ? Red : Blue));
    _killUntil = Time::Now() + KillSeconds;
}

void ArenaHudView::Replay() {
    _killUntil = 0; // the last kill belongs to the match before
    _match->Replay();
}
void ArenaHudView::Exit() { ButtonManager::Instance->MainMenuButton(); }

void ArenaHudView::OnLateFrame() {
    const RivalArenaMatch& match = *_match;
    _screen->SetActive(match.Round() > 0 && !PauseManager::IsPaused && !MainMenuManager::IsInMenu);
    _killRow->SetActive(match.State() != Phase::MatchEnd && Time::Now() < _killUntil);
    Shown now{match.State(),
              match.Round(),
              std::max(static_cast<int>(std::ceil(match.Remaining())), 0),
              match.Score(Blue),
              match.Score(Red),
              match.Alive(Blue),
              match.Alive(Red),
              match.PlayerAlive() ? match.PlayerArmor() : -1};
    if (now == _shown) return;
    Sound(now);
    _shown = now;
    Refresh(match);
    Announce(match);
}

static const std::string& RoundResult(const RivalArenaMatch& match) {
    return Text(match.Winner() == Blue  ? "ArenaBlueRound"
                : match.Winner() == Red ? "ArenaRedRound"
                                        : "ArenaDraw");
}

static std::string PhaseText(const RivalArenaMatch& match) {
    switch (match.State()) {
    case Phase::Loading:
    case Phase::Preparation:
        return Text("ArenaPreparation");
    case Phase::MatchEnd:
        return Text("ArenaOver");
    case Phase::RoundEnd:
        return RoundResult(match) + Text("ArenaNextRound");
    default:
        return Format(Text("ArenaRound"), match.Round());
    }
}

static void ShowLives(const std::vector<Ref<Picture>>& lives, int alive, Color color) {
    for (size_t i = 0; i < lives.size(); i++)
        lives[i]->SetColor(static_cast<int>(i) < alive ? color : Fallen);
}

void ArenaHudView::Refresh(const RivalArenaMatch& match) {
    _blueScore->SetText(std::to_string(_shown.blueScore));
    _redScore->SetText(std::to_string(_shown.redScore));
    bool isOver = _shown.phase == Phase::MatchEnd;
    _timer->SetText(isOver ? Text("ArenaEnd")
                           : Format("{0:D2}:{1:D2}", _shown.seconds / 60, _shown.seconds % 60));
    _phase->SetText(PhaseText(match));
    _armor->SetText(_shown.armor < 0 ? Text("ArenaDead") : Format(Text("ArenaArmor"), _shown.armor));
    ShowLives(_blueLives, _shown.blueAlive, Cyan);
    ShowLives(_redLives, _shown.redAlive, Coral);
    if (isOver && !_result->IsSwitchedOn()) ShowResult(match);
    _result->SetActive(isOver);
    _pause->SetActive(_shown.armor < 0 && !isOver);
}

void ArenaHudView::Announce(const RivalArenaMatch& match) {
    static constexpr int Countdown = 3;
    bool counts = _shown.phase == Phase::Preparation && _shown.seconds <= Countdown;
    _announcement->object.SetActive(counts || _shown.phase == Phase::RoundEnd);
    if (counts)
        _announcement->SetText(std::to_string(_shown.seconds));
    else if (match.Winner() == RivalArenaMatch::Nobody)
        _announcement->SetText(RoundResult(match));
    else
        _announcement->SetText(InTeamColor(RoundResult(match), match.Winner()));
}

void ArenaHudView::Sound(const Shown& now) const {
    static constexpr int LastSeconds = 5;
    bool isNew = now.phase != _shown.phase;
    switch (now.phase) {
    case Phase::Fighting:
        if (isNew) return AudioManager::PlayGlobalClip("ArenaGo");
        [[fallthrough]];
    case Phase::Preparation:
        if (now.seconds <= LastSeconds && now.seconds != _shown.seconds)
            AudioManager::PlayGlobalClip("ArenaTick");
        return;
    case Phase::RoundEnd:
    case Phase::MatchEnd:
        if (isNew)
            AudioManager::PlayGlobalClip(_match->Winner() == Blue  ? "ArenaWon"
                                         : _match->Winner() == Red ? "ArenaLost"
                                                                   : "ArenaDraw");
        return;
    case Phase::Loading:
        return;
    }
}

void ArenaHudView::ShowResult(const RivalArenaMatch& match) {
    _resultTitle->SetText(Text(match.Winner() == Blue ? "ArenaBlueWins" : "ArenaRedWins"));
    _resultScore->SetText(InColor(std::to_string(match.Score(Blue)), ResultBlue) + "   :   " +
                          InColor(std::to_string(match.Score(Red)), ResultRed));
    _resultFacts->SetText(Format(Text("ArenaFacts"), match.Kills(), match.Deaths()));
    // Players who are still shooting shouldn't press a button by that.
    auto* buttons = _result->Get<CanvasGroup>();
    buttons->SetInteractable(false);
    Tween::Delay(_result, ButtonDelay, [buttons] { buttons->SetInteractable(true); });
}
