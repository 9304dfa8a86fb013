#pragma once

namespace GameFramework {

// The sounds that tell players how something went, wherever they do it.
class SoundManager {
public:
    static void PlayButtonClick();
    static void PlayError();
    static void PlaySuccess();
};

} // namespace GameFramework
