#include "modes/arena/RivalMatchmakingView.h"
#include "GameFramework/Chance.h"
#include "GameFramework/UI/UIManager.h"
#include "engine/core/Format.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "modes/arena/DurorOzudiMode.h"
#include "texts/LocalizationManager.h"

using GameFramework::UIManager;

FIELDS(RivalMatchmakingView, _text, _cancel)

static constexpr int Places = 6;

void RivalMatchmakingView::OnCreate() { SetCloseBtn(*_cancel); }

// However the window is closed before the search has ended, the player stays in the menu.
void RivalMatchmakingView::OnDisable() {
    if (DurorOzudiMode::Entering) DurorOzudiMode::ReturnToMenu();
}

Routine RivalMatchmakingView::Run() {
    Random& random = *Chance;
    for (int ready = 1; ready < Places;) {
        _text->SetText(Format(LocalizationManager::Text("ArenaMatching"), ready));
        co_await RealSeconds{random.Float(0.55f, 1.65f)};
        ready = std::min(ready + (random.Chance(0.25f) ? 2 : 1), Places);
    }
    _text->SetText(Format(LocalizationManager::Text("ArenaMatching"), Places));
    co_await RealSeconds{random.Float(0.65f, 1.15f)};
    DurorOzudiMode::BeginSession();
    UIManager::Close(this);
}
