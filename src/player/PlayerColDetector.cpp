#include "player/PlayerColDetector.h"

FIELDS(PlayerColDetector)
