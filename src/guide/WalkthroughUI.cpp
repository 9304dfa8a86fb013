#include "guide/WalkthroughUI.h"
#include "GameFramework/UI/GuideUIStyle.h"
#include "GameFramework/UI/OceanUI.h"
#include "GameFramework/UI/OceanUISprites.h"
#include "engine/core/Format.h"
#include "engine/scene/Template.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "frontend/LocalizationManager.h"
#include "guide/IslandWalkthrough.h"
#include "player/InputBlock.h"

FIELDS(WalkthroughUI, _holder, _steps, _tip, _openButton, _closeButton, _tabs)

using Texts = LocalizationManager;

// Pictures of GuideUIStyle.
static constexpr int Icons[IslandWalkthrough::Islands][IslandWalkthrough::Steps] = {{4, 4, 5, 5, 12, 13},
                                                                                    {6, 6, 7, 11, 12, 13},
                                                                                    {8, 9, 10, 11, 12, 13},
                                                                                    {7, 7, 11, 11, 12, 13},
                                                                                    {7, 14, 14, 14, 11, 13}};

static InputBlock reading([] { return *WalkthroughUI::IsOpen; });

void WalkthroughUI::OnCreate() {
    for (int i = 0; i < IslandWalkthrough::Steps; i++) {
        Object* card = Instantiate(Assets::Load<Template>("Screens/GuideStep"), _steps);
        _cards.push_back({card->Get<Picture>(), card->Find("Icon")->Get<Picture>(),
                          card->Find("Number")->Get<Label>(), card->Find("Text")->Get<Label>(),
                          card->Find("Present")});
    }
    for (size_t i = 0; i < _tabs.size(); i++) {
        _tabs[i]->object.Find("Text")->Get<Label>()->SetText(Texts::Text(Format("Island {0}", i + 1)));
        _tabs[i]->OnClicked.Add(this, [this, i] { Show(static_cast<int>(i)); });
    }
    _openButton->OnClicked.Add(this, &WalkthroughUI::Open);
    _closeButton->OnClicked.Add(this, [] { Close(); });
}

void WalkthroughUI::Open() {
    _instance = this;
    IsOpen = true;
    _holder->SetActive(true);
    Show(IslandWalkthrough::Find().island);
}

bool WalkthroughUI::Close() {
    if (!std::exchange(*IsOpen, false)) return false;
    _instance->_holder->SetActive(false);
    return true;
}

void WalkthroughUI::Show(int island) {
    Objective present = IslandWalkthrough::Find();
    for (size_t i = 0; i < _tabs.size(); i++) {
        bool isShown = static_cast<int>(i) == island;
        OceanUISprites::Apply(_tabs[i]->Get<Picture>(), isShown ? "blue" : "pale");
        _tabs[i]->object.Find("Text")->Get<Label>()->SetColor(isShown ? Color::White : OceanUI::Ink);
    }
    for (int i = 0; i < IslandWalkthrough::Steps; i++) {
        const Step& card = _cards[static_cast<size_t>(i)];
        bool isDone = island < present.island || (island == present.island && i < present.step);
        bool isPresent = island == present.island && i == present.step;
        GuideUIStyle::Skin(*card.card, isPresent ? "white" : "cream");
        card.icon->SetSprite(GuideUIStyle::Icon(Icons[island][i]));
        card.number->SetText(isDone ? "✓" : Format("{0}", i + 1));
        card.text->SetText(Texts::Text(Format("Island {0} Step {1}", island + 1, i + 1)));
        card.mark->SetActive(isPresent);
    }
    _tip->SetText(Texts::Text(Format("Island {0} Tip", island + 1)));
}
