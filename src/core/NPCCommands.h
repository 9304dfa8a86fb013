#pragma once
#include "engine/core/Ref.h"
#include "engine/net/Connection.h"

class Player;

// The host's answers to what clients ask of islanders.
class NPCCommands {
public:
    // What the islander holds out. The first who asks gets it.
    static void TakeItemFromNpc(Ref<Player> player, uint8_t npcID);
    static void ClientSpokeToNpc(Connection sender, uint8_t npcID);
};
