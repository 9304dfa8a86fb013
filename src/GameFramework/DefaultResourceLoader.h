#pragma once
#include "engine/scene/Template.h"
#include "engine/ui/Sprite.h"
#include <string_view>

namespace GameFramework {

// Finds what windows show, by short names: DefaultResourceLoader::LoadSprite("Anchor") is the picture data/Icon/Anchor.
// Returns none, without an error, if there is no such file.
class DefaultResourceLoader {
public:
    static Template* LoadUI(std::string_view path);   // a window or a part of one
    static Template* LoadItem(std::string_view path); // a thing of the world
    static Sprite* LoadSprite(std::string_view fileName);

    // By the kind of file. A template can be that of an item or, if there is no such item, of a window.
    template<class T> static T* Load(std::string_view path) {
        if constexpr (std::is_same_v<T, Sprite>) {
            return LoadSprite(path);
        } else {
            Template* item = LoadItem(path);
            return item ? item : LoadUI(path);
        }
    }
};

} // namespace GameFramework
