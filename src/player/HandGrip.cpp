#include "player/HandGrip.h"

FIELDS(HandGrip, _right, _fingerBends)
