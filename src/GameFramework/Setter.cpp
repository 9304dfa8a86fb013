#include "GameFramework/Setter.h"
#include "engine/core/Log.h"

void Setter::Replace(Component& old) {
    LogWarning("Instance was already set on {0}, destroying {1}, located on {2}", old.object.Name(),
               old.GetType().name, old.object.Name());
    Destroy(&old);
}
