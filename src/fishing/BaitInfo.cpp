#include "fishing/BaitInfo.h"
#include "engine/recipes/Mesh.h"

FIELDS(BaitInfo, _nameLocalized, _descriptionLocalized, _cost, _lostOnBaitChance, _catchTimeMinMax,
       _requireReelingToCatch, _itemWeights, _mesh, _hookPoint, _inventoryRot)
