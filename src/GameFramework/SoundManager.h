#pragma once

namespace GameFramework {

// Plays the sounds of success and failure, which are the same in all screens.
class SoundManager {
public:
    static void PlayButtonClick();
    static void PlayError();
    static void PlaySuccess();
};

} // namespace GameFramework
