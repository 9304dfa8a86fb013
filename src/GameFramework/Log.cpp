#include "GameFramework/Log.h"
#include "GameFramework/UI/UiTools.h"
#include "engine/core/Log.h"

namespace GameFramework {

void Log::D(std::string_view message, const Object* context) {
    if (!Enable) return;
    context ? LogInfo("{} ({})", message, UiTools::GetHierarchy(context)) : LogInfo("{}", message);
}

void Log::W(std::string_view message) {
    if (Enable) LogWarning("{}", message);
}

void Log::E(std::string_view message) {
    if (Enable) LogError("{}", message);
}

} // namespace GameFramework
