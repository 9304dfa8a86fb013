#pragma once
#include "engine/scene/Component.h"

class Template;

// Creates the map that the player has chosen when the scene starts.
class GameSceneManager : public Component {
    COMPONENT(GameSceneManager, Component)
protected:
    void OnStart() override;

private:
    Template* GameScene = nullptr;
    Template* GameScene_2 = nullptr; // the second map; if none, it looks like the first one
};
