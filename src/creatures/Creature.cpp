#include "creatures/Creature.h"

FIELDS(Creature, _bossType, _excludeFromJournal, _isEndangered, _maxHp, _bossHpMultiplier, _bossTimeInSeconds,
       _fullnessToRestore, _hpToRestore, UseDrinkSound)
