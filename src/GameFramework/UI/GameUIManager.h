#pragma once
#include "GameFramework/MonoSingleton.h"

// Keeps the object of screens that outlive scenes, once.
class GameUIManager : public GameFramework::MonoSingleton<GameUIManager> {
    COMPONENT(GameUIManager, MonoSingleton)
};
