#include "modes/arena/ArenaHudView.h"
#include "engine/core/Format.h"
#include "engine/math/Math.h"
#include "engine/scene/Methods.h"
#include "engine/scene/Time.h"
#include "engine/text/Markup.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "frontend/ButtonManager.h"
#include "frontend/LocalizationManager.h"
#include "frontend/MainMenuManager.h"
#include "frontend/PauseManager.h"

FIELDS(ArenaHudView, _match, _screen, _blueScore, _redScore, _timer, _phase, _armor, _blueLives, _redLives,
       _killRow, _result, _kill, _resultTitle, _resultScore, _resultFacts)
METHODS(ArenaHudView, Replay, Exit)

using enum RivalArenaMatch::Team;
using Phase = RivalArenaMatch::Phase;

static constexpr Color Cyan{0.16f, 0.82f, 1, 1}, Coral{1, 0.38f, 0.48f, 1},
    Fallen{0.32f, 0.42f, 0.55f, 0.45f};
static constexpr float KillSeconds = 4;

static const std::string& Text(std::string_view key) { return LocalizationManager::Text(key); }

static std::string InTeamColor(const std::string& name, RivalArenaMatch::Team team) {
    return InColor(EscapeMarkup(name), team == Blue ? Cyan : Coral);
}

void ArenaHudView::ShowKill(const std::string& killer, Team killersTeam, const std::string& victim) {
    Team victimsTeam = killersTeam == Blue ? Red : Blue;
    _kill->SetText(InTeamColor(killer, killersTeam) + "  »  " + InTeamColor(victim, victimsTeam));
    _killUntil = Time::Now() + KillSeconds;
}

void ArenaHudView::Replay() { _match->Replay(); }
void ArenaHudView::Exit() { ButtonManager::Instance->MainMenuButton(); }

void ArenaHudView::OnLateFrame() {
    bool isShown = !PauseManager::IsPaused && !MainMenuManager::IsInMenu;
    if (_screen->IsSwitchedOn() != isShown) _screen->SetActive(isShown);
    if (isShown) Refresh(*_match);
}

static std::string PhaseText(const RivalArenaMatch& match) {
    switch (match.State()) {
    case Phase::Preparation:
        return Text("ArenaPreparation");
    case Phase::MatchEnd:
        return Text("ArenaOver");
    case Phase::RoundEnd:
        return Text(match.Winner() == Blue  ? "ArenaBlueRound"
                    : match.Winner() == Red ? "ArenaRedRound"
                                            : "ArenaDraw") +
               Text("ArenaNextRound");
    default:
        return Format(Text("ArenaRound"), std::max(match.Round(), 1));
    }
}

static void ShowLives(const std::vector<Ref<Picture>>& lives, int alive, Color color) {
    for (size_t i = 0; i < lives.size(); i++)
        lives[i]->SetColor(static_cast<int>(i) < alive ? color : Fallen);
}

void ArenaHudView::Refresh(const RivalArenaMatch& match) {
    bool isOver = match.State() == Phase::MatchEnd;
    int seconds = std::max(static_cast<int>(std::ceil(match.Remaining())), 0);
    _blueScore->SetText(std::to_string(match.Score(Blue)));
    _redScore->SetText(std::to_string(match.Score(Red)));
    _timer->SetText(Format("{0:D2}:{1:D2}", seconds / 60, seconds % 60));
    _phase->SetText(PhaseText(match));
    _armor->SetText(match.PlayerAlive() ? Format(Text("ArenaArmor"), match.PlayerArmor())
                                        : Text("ArenaDead"));
    ShowLives(_blueLives, match.Alive(Blue), Cyan);
    ShowLives(_redLives, match.Alive(Red), Coral);
    _killRow->SetActive(!isOver && Time::Now() < _killUntil);
    if (isOver && !_result->IsSwitchedOn()) ShowResult(match);
    _result->SetActive(isOver);
}

void ArenaHudView::ShowResult(const RivalArenaMatch& match) {
    _resultTitle->SetText(Text(match.Winner() == Blue ? "ArenaBlueWins" : "ArenaRedWins"));
    _resultScore->SetText(InColor(std::to_string(match.Score(Blue)), Cyan) + "   :   " +
                          InColor(std::to_string(match.Score(Red)), Coral));
    _resultFacts->SetText(Format(Text("ArenaFacts"), match.Kills(), match.Deaths()));
}
