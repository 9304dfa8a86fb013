#pragma once
#include "engine/data/Value.h"

// How a hit looks and sounds.
ENUM(DamageType, NoEffect, Generic, Penetration, Bite)
