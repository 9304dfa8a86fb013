#pragma once
#include "engine/scene/Component.h"

class Button;

// Asks who has beaten a boss, back in the main menu, how he likes the game: one to five stars. Who publishes the game writes
// the address of its page in the store into the data file, where the player can then tell others; without one nobody is
// asked.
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
    int starIndex = 0; // as many as are chosen
};
