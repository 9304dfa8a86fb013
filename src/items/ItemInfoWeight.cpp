#include "items/ItemInfoWeight.h"

FIELDS(ItemInfoWeight, _itemToSpawn, _weight)
