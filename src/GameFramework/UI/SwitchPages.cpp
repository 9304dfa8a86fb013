/*
 * Shows the first page at creation, then hides the current page and shows its neighbour on each
 * turn.
 */
#include "GameFramework/UI/SwitchPages.h"
#include "GameFramework/UI/UiMath.h"
#include "engine/scene/Methods.h"

FIELDS(SwitchPages, pages)
METHODS(SwitchPages, SwitchPage)

void SwitchPages::OnCreate() {
    for (const Ref<Object>& page : pages) page->SetActive(&page == pages.data());
}

void SwitchPages::SwitchPage(bool next) {
    if (pages.empty()) return;
    auto count = static_cast<int>(pages.size());
    pages[_currentPageIndex]->SetActive(false);
    // With 3 pages, going on from index 2 gives 3, which RepeatIndex turns into 0.
    _currentPageIndex = GameFramework::UiMath::RepeatIndex(_currentPageIndex + (next ? 1 : -1), count);
    pages[_currentPageIndex]->SetActive(true);
}
