#pragma once
#include "engine/core/World.h"
#include "engine/math/Random.h"

// Random numbers for everything that needn't be repeatable: Chance->Float(0, 360)
inline Static<Random> Chance;
