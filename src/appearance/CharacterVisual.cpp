#include "appearance/CharacterVisual.h"
#include "appearance/SkinManager.h"
#include "appearance/VisualOverlay.h"
#include "effects/ShaderManager.h"
#include "engine/graphics/SkinnedMeshRenderer.h"

FIELDS(CharacterVisual, _skeleton)

void CharacterVisual::OnCreate() {
    for (size_t i = 0; i < _parts.size(); i++) {
        std::string name = EnumName(static_cast<ColoringPart>(i));
        _parts[i] = Object::Create(name, &object)->Add<SkinnedMeshRenderer>();
        _parts[i]->object.SetLayer(object.Layer());
        _parts[i]->SetSkeleton(_skeleton ? _skeleton.Get() : &object);
        _parts[i]->SetMaterial(Assets::Load<Material>("Materials/Outfit"));
    }
    Show(_look);
    _parts[0]->Bones(); // creates the bone objects
}

void CharacterVisual::Toggle(bool visible) {
    for (const Ref<SkinnedMeshRenderer>& part : _parts)
        if (part) part->SetEnabled(visible);
}

void CharacterVisual::Show(const Appearance& look) {
    _look = look;
    if (!_parts[0]) return; // OnCreate comes later
    Color skin = SkinManager::SkinOf(look);
    for (size_t i = 0; i < _parts.size(); i++) {
        auto part = static_cast<ColoringPart>(i);
        bool isWorn = part == ColoringPart::Skin || !look.IsBean();
        _parts[i]->SetMesh(isWorn ? SkinManager::Get(part, look[part].index).mesh : nullptr);
        ShaderManager::SetPlayerColors(*_parts[i], skin, SkinManager::ColorsOf(look, part));
    }
    MeshRenderer& outfit = *_parts[static_cast<size_t>(ColoringPart::Outfit)];
    VisualOverlay::Attach(object, outfit, look.IsBean() ? "BeanCharacter" : "PlayerHolder", !look.IsBean());
}
