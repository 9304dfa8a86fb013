#include "GameFramework/UI/UiTools.h"
#include <algorithm>

namespace GameFramework {

void UiTools::SetActive(Object* object, bool active) {
    if (!object) return;
    object->SetActive(active);
    auto children = object->Children();
    if (!active ||
        std::any_of(children.begin(), children.end(), [](auto* child) { return child->IsSwitchedOn(); }))
        return;
    for (Object* child : std::vector(children.begin(), children.end())) SetActive(child, true);
}

std::string UiTools::GetHierarchy(const Object* object) {
    if (!object) return {};
    std::string above = GetHierarchy(object->Parent());
    return above.empty() ? object->Name() : above + '\\' + object->Name();
}

} // namespace GameFramework
