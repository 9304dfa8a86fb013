#pragma once
#include "engine/data/Value.h"

ENUM(Difficulty, Easy, Default, Hard)
