#pragma once
#include "economy/casino/RouletteSpin.h"
#include "items/Interactable.h"

class Label;

// Bets what lies on the roulette table on a color.
class BetButton : public Interactable {
    COMPONENT(BetButton, Interactable)
public:
    static const std::string& NameOf(BetColor color);
    static ::Color PaintOf(BetColor color);

    BetColor Color() const { return _betColor; }
    // Pops up or sinks into the table.
    void Show(bool shown, bool usable);

    void Hover() override;
    void Interact(Player* player) override;

protected:
    void OnCreate() override;

private:
    Ref<Label> _payout;
    BetColor _betColor = BetColor::Black;
    bool _isShown = true;
};
