#pragma once
#include "engine/scene/Template.h"

// An item that can be caught, and how often it is caught compared with the others in its list.
struct ItemInfoWeight {
    RECORD(ItemInfoWeight)
    Template* ItemToSpawn() const { return _itemToSpawn; }
    float Weight() const { return _weight; }

private:
    Template* _itemToSpawn = nullptr;
    float _weight = 1;
};
