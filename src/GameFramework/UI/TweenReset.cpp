/*
 * Rewinds and enables the listed tweeners. An empty list is filled by a search and then kept;
 * entries that are gone are skipped.
 */
#include "GameFramework/UI/TweenReset.h"
#include "GameFramework/UI/UITweener.h"

namespace GameFramework {

FIELDS(TweenReset, t)

void TweenReset::OnEnable() {
    if (t.empty())
        for (UITweener* tweener : object.AllInChildren<UITweener>()) t.push_back(tweener);
    for (const Ref<UITweener>& tweener : t) {
        if (!tweener) continue;
        tweener->ResetToBeginning();
        tweener->SetEnabled(true);
    }
}

} // namespace GameFramework
