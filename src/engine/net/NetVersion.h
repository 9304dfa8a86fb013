#pragma once
#include <cstdint>

// A hash of all that this program and another one must have alike to understand each other: the numbers and types of
// all calls and values. For the sources of this folder only.
uint64_t NetVersion();
