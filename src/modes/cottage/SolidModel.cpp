#include "modes/cottage/SolidModel.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/physics/Collider.h"

FIELDS(SolidModel)

void SolidModel::OnCreate() { Get<MeshCollider>()->SetMesh(Get<MeshRenderer>()->GetMesh()->Shared()); }
