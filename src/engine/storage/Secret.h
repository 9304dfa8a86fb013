#pragma once
#include <string>

// A text that nobody can guess.
std::string MakeSecret();
// A hash that recognises the secret. It can be stored, because the secret can't be computed from it.
std::string HashOfSecret(const std::string& secret);

// Whoever knows the public key of a secret can seal texts that only the owner of the secret can read.
std::string PublicKeyOf(const std::string& secret);
// Both return an empty text if the key is wrong.
std::string SealFor(const std::string& publicKey, const std::string& text);
std::string OpenSealed(const std::string& secret, const std::string& sealed);
