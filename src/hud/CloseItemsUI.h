#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Item;
class Picture;

// Small dots on items near the player, and on animals if there are few items. Living animals and dead players have
// colors of their own.
class CloseItemsUI : public Component {
    COMPONENT(CloseItemsUI, Component)
public:
    static constexpr int LateOrder = 100; // the view has turned by then

    static void ToggleItemDots(bool to) { _dotsEnabled = to; }

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    struct Dot {
        Ref<Picture> picture;
        Ref<Item> item;
    };
    struct Candidate {
        Item* item;
        bool isCreature;
        float distance;
    };
    void FindClosest();
    Color ColorOf(const Item& item) const;

    static inline Static<bool> _dotsEnabled{true};

    Ref<Object> _dotTemplate;
    int _closeItemsAmount = 5;
    Color _aliveColor{0.804f, 0.361f, 0.361f};

    std::vector<Dot> _closeItemsDots;
    std::vector<Candidate> _candidates; // only while they are sorted
    double _nextClosestItemsRefreshTime = 0;
};
