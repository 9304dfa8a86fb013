#include "platform/RateUsPanelUI.h"
#include "creatures/bosses/BossManager.h"
#include "engine/platform/Browser.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/Control.h"

FIELDS(RateUsPanelUI, _storePage, screenSp, starList, rateUsButton, closeButton)

static constexpr std::string_view StarsKey = "rate.selectedStars";
static constexpr Color Chosen{1, 0.65f, 0.05f, 1}, NotChosen{0.72f, 0.74f, 0.78f, 1};

bool RateUsPanelUI::IsRatingSupported() const { return Browser::CanOpen(_storePage); }

void RateUsPanelUI::OnCreate() {
    BossManager::OnGlobalBossDeath->Add(this, [this] {
        if (BossManager::Boss->BossType() == BossType::Boss) _isDue = true;
    });
    for (size_t i = 0; i < starList.size(); i++)
        starList[i]->OnClicked.Add(this, [this, i] { ClickStar(static_cast<int>(i) + 1); });
    rateUsButton->OnClicked.Add(this, &RateUsPanelUI::CLickRateUs);
    closeButton->OnClicked.Add(this, &RateUsPanelUI::CLickCancel);
}

// Runs only in the main menu. The question can't open earlier, because the menu closes all panels when it opens.
void RateUsPanelUI::OnFrame() {
    if (!std::exchange(_isDue, false) || !IsRatingSupported() || Preferences::Has(StarsKey)) return;
    ClickStar(0);
    screenSp->SetActive(true);
}

void RateUsPanelUI::ClickStar(int rating) {
    starIndex = std::clamp(rating, 0, static_cast<int>(starList.size()));
    for (int i = 0; const Ref<Button>& star : starList)
        star->Get<Graphic>()->SetColor(i++ < starIndex ? Chosen : NotChosen);
    rateUsButton->SetInteractable(starIndex > 0);
}

void RateUsPanelUI::CLickRateUs() {
    if (starIndex == 0) return;
    Preferences::SetInt(StarsKey, starIndex);
    Preferences::Save();
    Browser::Open(_storePage);
    CLickCancel();
}

void RateUsPanelUI::CLickCancel() { screenSp->SetActive(false); }
