#pragma once
#include "engine/scene/Scene.h"
#include "platform/AdRewardAds.h"

// Tests don't wait for real ads: these last a second, and the next one is there after that many.
inline void SetQuickAds(float secondsToLoad = 0) {
    Component* ad = Scenes::FindObject("Platform")->Find("Ad")->Get<AdRewardAds>();
    *AdRewardAds::TypeInfo.FindField("_seconds")->As<float>(ad) = 1;
    *AdRewardAds::TypeInfo.FindField("_secondsToLoad")->As<float>(ad) = secondsToLoad;
}
