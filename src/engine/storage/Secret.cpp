#include "engine/storage/Secret.h"
#include <sodium.h>
#include <stdexcept>

static constexpr size_t Size = 32; // bytes

static std::string ToHex(const unsigned char* bytes) {
    std::string text(2 * Size + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes, Size);
    text.pop_back();
    return text;
}

std::string MakeSecret() {
    if (sodium_init() < 0) throw std::runtime_error("this machine gives no random numbers");
    unsigned char bytes[Size];
    randombytes_buf(bytes, Size);
    return ToHex(bytes);
}

std::string HashOfSecret(const std::string& secret) {
    unsigned char hash[Size];
    crypto_generichash(hash, Size, reinterpret_cast<const unsigned char*>(secret.data()), secret.size(),
                       nullptr, 0);
    return ToHex(hash);
}
