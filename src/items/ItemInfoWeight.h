#pragma once
#include "engine/scene/Template.h"

// What may be caught, and how often compared with the rest of its list.
struct ItemInfoWeight {
    RECORD(ItemInfoWeight)
    Template* ItemToSpawn() const { return _itemToSpawn; }
    float Weight() const { return _weight; }

private:
    Template* _itemToSpawn = nullptr;
    float _weight = 1;
};
