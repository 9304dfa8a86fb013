#include "combat/Attackable.h"

FIELDS(Attackable)
