#include "GameFramework/DefaultResourceLoader.h"

namespace GameFramework {

static std::string In(const char* folder, std::string_view name) { return std::string(folder).append(name); }

Template* DefaultResourceLoader::LoadUI(std::string_view path) {
    return Assets::Load<Template>(In("UI/", path));
}
Template* DefaultResourceLoader::LoadItem(std::string_view path) {
    return Assets::Load<Template>(In("Items/", path));
}
Sprite* DefaultResourceLoader::LoadSprite(std::string_view fileName) {
    return Sprite::Find(In("Icon/", fileName));
}

} // namespace GameFramework
