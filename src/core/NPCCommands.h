#pragma once
#include "engine/core/Ref.h"
#include "engine/net/Connection.h"

class Player;

// The host's answers to requests about islanders.
class NPCCommands {
public:
    // Gives the player what the islander holds out. The first player who asks gets it.
    static void TakeItemFromNpc(Ref<Player> player, uint8_t npcID);
    static void ClientSpokeToNpc(Connection sender, uint8_t npcID);
};
