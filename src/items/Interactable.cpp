#include "items/Interactable.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"
#include <utility>

FIELDS(Interactable, _modelsToOutline, _textTarget)

void Interactable::OnCreate() {
    if (!_textTarget) _textTarget = &object;
}

Interactable* Interactable::Get(const Collider& collider) {
    return collider.object.GetInParents<Interactable>();
}

void Interactable::ToggleIsInteractable(bool to) {
    object.SetLayer(Layers::Find(to ? "Interactable" : "Default"));
}

void Interactable::SetOutline(bool outlined) {
    if (std::exchange(_isHovering, outlined) == outlined) return;
    for (const Ref<Object>& model : _modelsToOutline)
        if (model) model->SetLayer(Layers::Find(outlined ? "OutlinedObject" : "Default"));
}
