#include "creatures/Creature.h"
#include "items/HeldUses.h"

FIELDS(Creature, _bossType, _excludeFromJournal, _isEndangered, _maxHp, _bossHpMultiplier, _bossTimeInSeconds,
       _fullnessToRestore, _hpToRestore, UseDrinkSound)

HeldUses Creature::Uses() const { return {.hint = IsAlive() ? "" : "HeldCreatureHint", .whileHeld = "Eat"}; }
