#include "GameFramework/CommonBaseComponent.h"
#include <utility>

namespace GameFramework {

FIELDS(CommonBaseComponent)

void CommonBaseComponent::Init() {
    if (!std::exchange(_isInitialized, true)) OnInit();
}

} // namespace GameFramework
