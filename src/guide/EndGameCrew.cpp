#include "guide/EndGameCrew.h"
#include "appearance/CharacterVisual.h"
#include "appearance/PlayerSkin.h"
#include "core/PlayerManager.h"
#include "player/Player.h"

FIELDS(EndGameCrew, _characters)

void EndGameCrew::OnEnable() {
    const std::vector<Ref<Player>>& players = *PlayerManager::Players;
    for (size_t i = 0; i < _characters.size(); i++) {
        bool isThere = i < players.size() && players[i];
        _characters[i]->object.SetActive(isThere);
        if (isThere) _characters[i]->Show(players[i]->Skin()->Look());
    }
}
