#include "appearance/Clothes.h"
#include "engine/recipes/Mesh.h"

FIELDS(Clothes::Piece, mesh, arms, colors)
FIELDS(Clothes, hat, outfit, accessory, achievement)
