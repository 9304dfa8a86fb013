#include "creatures/BaitInfo.h"

FIELDS(BaitInfo, _nameLocalized, _descriptionLocalized, _cost, _lostOnBaitChance, _catchTimeMinMax,
       _requireReelingToCatch, _itemWeights)
