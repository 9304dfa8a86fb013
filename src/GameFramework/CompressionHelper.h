#pragma once
#include <string>
#include <string_view>

// Compresses and decompresses data in the gzip format.
class CompressionHelper {
public:
    static std::string Compress(std::string_view data);
    // Throws if the data isn't gzip, or would be larger than the limit.
    static std::string Decompress(std::string_view compressedData, size_t limit = 64 << 20);
};
