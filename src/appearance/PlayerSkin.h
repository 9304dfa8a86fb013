#pragma once
#include "core/Appearance.h"
#include "engine/net/NetComponent.h"

class CharacterVisual;
class SkinnedMeshRenderer;

// A player's look, which is sent to everybody together with the character.
class PlayerSkin : public NetComponent {
    COMPONENT(PlayerSkin, NetComponent)
public:
    const Appearance& Look() const { return _look; }

    // ---- Host only; call this before the player enters the session
    void SetLook(const Appearance& look) { _look = look; }

protected:
    void OnClientStart() override;

private:
    void DressHands();

    Sync<Appearance> _look{this, 0};
    Ref<CharacterVisual> _figure;
    Ref<SkinnedMeshRenderer> _hands; // the hands that the owner sees
};
