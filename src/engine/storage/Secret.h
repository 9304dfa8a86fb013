#pragma once
#include <string>

// A text that nobody can guess.
std::string MakeSecret();
// What may be stored to recognise a secret, but doesn't tell it.
std::string HashOfSecret(const std::string& secret);
