#include "world/Island.h"

FIELDS(Island, _islandSize)

void Island::OnCreate() {
    IslandSize = _islandSize;
    IslandPos = object.Position();
}
