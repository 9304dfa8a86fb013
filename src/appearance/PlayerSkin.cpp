#include "appearance/PlayerSkin.h"
#include "appearance/CharacterVisual.h"
#include "appearance/SkinManager.h"
#include "effects/ShaderManager.h"
#include "engine/graphics/SkinnedMeshRenderer.h"

FIELDS(PlayerSkin, _figure, _hands)

void PlayerSkin::OnClientStart() {
    _figure->Show(Look());
    if (IsOwner()) DressHands();
}

void PlayerSkin::DressHands() {
    const Clothes::Piece& outfit = SkinManager::Get(ColoringPart::Outfit, Look()[ColoringPart::Outfit].index);
    if (outfit.arms && !Look().IsBean()) _hands->SetMesh(outfit.arms);
    ShaderManager::SetPlayerColors(*_hands, SkinManager::SkinOf(Look()),
                                   SkinManager::ColorsOf(Look(), ColoringPart::Outfit));
}
