#include "items/Item.h"

FIELDS(Item, _id, _nameLocalized, _cost, _worth, _weight, _ignoredBySeagulls, _ignoredByMoneyNPC, IsQuestItem)
