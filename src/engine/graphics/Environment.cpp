#include "engine/graphics/Environment.h"
#include "engine/graphics/Texture.h"

FIELDS(Surroundings, horizon, sky, zenith, ground, skylight, clouds, fogDensity, fogColor, reflection)
FIELDS(Environment, _look)
