#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Label;
class Picture;

// A curtain over the picture while an island isn't there yet.
class LoadingManager : public Component {
    COMPONENT(LoadingManager, Component)
public:
    // `instant` lifts the curtain as fast as it fell.
    static void ToggleLoading(bool to, bool instant);
    static inline Static<bool> IsLoadingIn{false}; // while it lifts

protected:
    void OnCreate() override;

private:
    static inline Static<Ref<LoadingManager>> _instance;
    void Toggle(bool to, bool instant);

    Ref<Label> _loadingText;
    Ref<Picture> _loadingBackground;
    float _loadTweenTime = 0.25f, _unloadBackgroundTweenTime = 2;
    bool _isShowingLoading = false;
};
