#pragma once
#include <string>

// A text that nobody can guess.
std::string MakeSecret();
// A hash that recognises the secret. It can be stored, because the secret can't be computed from it.
std::string HashOfSecret(const std::string& secret);
