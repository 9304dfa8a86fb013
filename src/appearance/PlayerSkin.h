#pragma once
#include "core/Appearance.h"
#include "engine/net/NetComponent.h"

class CharacterVisual;
class SkinnedMeshRenderer;

// How a player looks, which everybody is told along with the character.
class PlayerSkin : public NetComponent {
    COMPONENT(PlayerSkin, NetComponent)
public:
    const Appearance& Look() const { return _look; }

    // ---- Host only, before it enters the session
    void SetLook(const Appearance& look) { _look = look; }

protected:
    void OnClientStart() override;

private:
    void DressHands();

    Sync<Appearance> _look{this, 0};
    Ref<CharacterVisual> _figure;
    Ref<SkinnedMeshRenderer> _hands; // the owner's, as he sees them
};
