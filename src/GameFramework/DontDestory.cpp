#include "GameFramework/DontDestory.h"
#include "engine/scene/Scene.h"

FIELDS(DontDestory)

void DontDestory::OnStart() { Scenes::Persist(&object); }
