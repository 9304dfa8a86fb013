#pragma once
#include "GameFramework/MonoSingleton.h"

// Keeps the object that holds the screens when scenes change. There is only one.
class GameUIManager : public GameFramework::MonoSingleton<GameUIManager> {
    COMPONENT(GameUIManager, MonoSingleton)
};
