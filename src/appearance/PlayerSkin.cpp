#include "appearance/PlayerSkin.h"
#include "appearance/CharacterVisual.h"
#include "appearance/SkinManager.h"
#include "effects/ShaderManager.h"
#include "engine/graphics/SkinnedMeshRenderer.h"

FIELDS(PlayerSkin, _figure, _hands)

void PlayerSkin::OnClientStart() {
    _figure->Show(Look());
    if (IsOwner()) ShaderManager::SetPlayerColors(*_hands, SkinManager::SkinOf(Look()));
}
