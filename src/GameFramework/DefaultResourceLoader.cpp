#include "GameFramework/DefaultResourceLoader.h"
#include "engine/scene/Template.h"

namespace GameFramework {

Template* DefaultResourceLoader::LoadUI(std::string_view path) {
    return Assets::Load<Template>("UI/" + std::string(path));
}
Template* DefaultResourceLoader::LoadItem(std::string_view path) {
    return Assets::Load<Template>("Item/" + std::string(path));
}
Template* DefaultResourceLoader::Load(std::string_view path) {
    Template* item = LoadItem(path);
    return item ? item : LoadUI(path);
}

} // namespace GameFramework
