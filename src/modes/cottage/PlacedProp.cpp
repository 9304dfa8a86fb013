#include "modes/cottage/PlacedProp.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Template.h"
#include "modes/cottage/PlacementCatalog.h"
#include "platform/GameDataStatic.h"

FIELDS(PlacedProp)

bool PlacedProp::IsRug() const { return Get<MeshCollider>()->IsTrigger(); }

PlacedProp* PlacedProp::Create(const PlacementDefinition& furniture, std::string persistentInstanceId,
                               Vec3 position, Quat rotation, Object* parent) {
    auto shape = [&](Object& piece) {
        auto* prop = piece.Get<PlacedProp>();
        prop->_furniture = &furniture;
        prop->_persistentInstanceId =
            persistentInstanceId.empty() ? GameDataStatic::NewId() : std::move(persistentInstanceId);
        piece.Get<MeshRenderer>()->SetMesh(furniture.Model);
        piece.Get<MeshCollider>()->SetMesh(furniture.Model->Shared());
    };
    return Instantiate(furniture.Template->Original(), position, rotation, parent, shape)->Get<PlacedProp>();
}
