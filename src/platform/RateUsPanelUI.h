#pragma once
#include "engine/scene/Component.h"

class Button;

// Asks the player to rate the game with one to five stars, and then opens the game's page in the store. The question
// comes in the main menu after the player has beaten a boss. The publisher writes the page's address into the data
// file. Without an address, the player isn't asked.
class RateUsPanelUI : public Component {
    COMPONENT(RateUsPanelUI, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    bool IsRatingSupported() const;
    void ClickStar(int rating);
    void CLickRateUs();
    void CLickCancel();

    std::string _storePage;
    Ref<Object> screenSp;
    std::vector<Ref<Button>> starList;
    Ref<Button> rateUsButton, closeButton;

    bool _isDue = false;
    int starIndex = 0; // number of stars that the player has chosen
};
