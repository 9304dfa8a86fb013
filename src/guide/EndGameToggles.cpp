#include "guide/EndGameToggles.h"
#include "quests/EndGameManager.h"

FIELDS(EndGameToggles, _disableInEndGame, _enableInEndGame)

Routine EndGameToggles::Choose() {
    co_await Until([] { return EndGameManager::IsReady(); });
    bool hasEnded = EndGameManager::HasFinishedGame();
    if (_disableInEndGame) _disableInEndGame->SetActive(!hasEnded);
    if (_enableInEndGame) _enableInEndGame->SetActive(hasEnded);
}
