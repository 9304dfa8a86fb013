#include "engine/platform/Window.h"
#include <gtest/gtest.h>
