#pragma once
#include "engine/scene/Scene.h"
#include "platform/AdRewardAds.h"

// Makes ads last only a second, so that tests don't have to wait. The next ad is loaded after `secondsToLoad`.
inline void SetQuickAds(float secondsToLoad = 0) {
    Component* ad = Scenes::FindObject("Platform")->Find("Ad")->Get<AdRewardAds>();
    *AdRewardAds::TypeInfo.FindField("_seconds")->As<float>(ad) = 1;
    *AdRewardAds::TypeInfo.FindField("_secondsToLoad")->As<float>(ad) = secondsToLoad;
}
