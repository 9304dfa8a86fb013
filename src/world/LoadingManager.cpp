#include "world/LoadingManager.h"
#include "GameFramework/Setter.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

FIELDS(LoadingManager, _loadingText, _loadingBackground, _loadTweenTime, _unloadBackgroundTweenTime)

void LoadingManager::OnCreate() {
    Setter::SetSingleInstance(_instance, this);
    _loadingText->object.SetActive(false);
}

void LoadingManager::ToggleLoading(bool to, bool instant) {
    if (_instance && to != _instance->_isShowingLoading) _instance->Toggle(to, instant);
}

void LoadingManager::Toggle(bool to, bool instant) {
    Object *text = &_loadingText->object, *background = &_loadingBackground->object;
    text->SetActive(true);
    _isShowingLoading = to;
    IsLoadingIn = !to;
    Tween::Cancel(text);
    Tween::Cancel(background);
    if (to) text->SetLocalScale(Vec3::Zero);
    _loadingBackground->SetColor(Color::Black.WithAlpha(to ? 0 : 1));

    Tween::Scale(text, to ? Vec3::One : Vec3::Zero, _loadTweenTime)
        .Ease(to ? Ease::OutBack : Ease::InBack)
        .OnDone([this, text] { text->SetActive(_isShowingLoading); });
    float seconds = to || instant ? _loadTweenTime : _unloadBackgroundTweenTime;
    Tween::Value(background, _loadingBackground->GetColor().a, to ? 1 : 0, seconds, [this](float alpha) {
        _loadingBackground->SetColor(Color::Black.WithAlpha(alpha));
    }).OnDone([] { IsLoadingIn = false; });
}
