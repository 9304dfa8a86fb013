/*
 * Makes secrets and uses them as keys of sealed boxes, with every key, hash and box passed around
 * as hexadecimal text. The 32 random bytes behind a secret are also the private key, so its public
 * key can be computed again whenever it is needed. Input that isn't clean hexadecimal becomes an
 * empty vector, which the length checks then turn into an empty result.
 */
#include "engine/storage/Secret.h"
#include <sodium.h>
#include <stdexcept>
#include <vector>

static constexpr size_t Size = 32; // bytes

static std::string ToHex(const unsigned char* bytes, size_t size = Size) {
    // The library ends its text with a zero and needs room for it: 32 bytes take 65 characters
    // here, and 64 remain.
    std::string text(2 * size + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes, size);
    text.pop_back();
    return text;
}

// Empty if the text isn't written in hexadecimal digits.
static std::vector<unsigned char> FromHex(const std::string& text) {
    if (text.size() < 2) return {}; // the library mustn't be given an empty buffer
    std::vector<unsigned char> bytes(text.size() / 2);
    size_t size = 0;
    if (sodium_hex2bin(bytes.data(), bytes.size(), text.data(), text.size(), nullptr, &size, nullptr) != 0 ||
        size * 2 != text.size())
        bytes.clear();
    return bytes;
}

std::string MakeSecret() {
    if (sodium_init() < 0) throw std::runtime_error("this machine gives no random numbers");
    unsigned char bytes[Size];
    randombytes_buf(bytes, Size);
    return ToHex(bytes);
}

std::string HashOfSecret(const std::string& secret) {
    unsigned char hash[Size];
    // Hashes the digits as they are written, not the bytes they stand for. No key goes in, so the
    // same text gives the same hash each time.
    crypto_generichash(hash, Size, reinterpret_cast<const unsigned char*>(secret.data()), secret.size(),
                       nullptr, 0);
    return ToHex(hash);
}

static_assert(Size == crypto_box_SECRETKEYBYTES && Size == crypto_box_PUBLICKEYBYTES);

std::string PublicKeyOf(const std::string& secret) {
    std::vector<unsigned char> own = FromHex(secret);
    unsigned char key[Size];
    // The library reads 32 bytes without being told a length, so the size is checked first.
    if (own.size() != Size || crypto_scalarmult_base(key, own.data()) != 0) return {};
    return ToHex(key);
}

std::string SealFor(const std::string& publicKey, const std::string& text) {
    std::vector<unsigned char> key = FromHex(publicKey), sealed(text.size() + crypto_box_SEALBYTES);
    auto* plain = reinterpret_cast<const unsigned char*>(text.data());
    if (key.size() != Size || crypto_box_seal(sealed.data(), plain, text.size(), key.data()) != 0) return {};
    return ToHex(sealed.data(), sealed.size());
}

std::string OpenSealed(const std::string& secret, const std::string& sealed) {
    std::vector<unsigned char> own = FromHex(secret), key = FromHex(PublicKeyOf(secret)),
                               box = FromHex(sealed);
    // A key of the right size also proves that the secret was well formed. A shorter box would
    // make the subtraction below wrap around.
    if (key.size() != Size || box.size() < crypto_box_SEALBYTES) return {};
    std::string text(box.size() - crypto_box_SEALBYTES, '\0');
    auto* plain = reinterpret_cast<unsigned char*>(text.data());
    bool isOpen = crypto_box_seal_open(plain, box.data(), box.size(), key.data(), own.data()) == 0;
    return isOpen ? text : "";
}
