#pragma once
#include <string>
#include <string_view>

// Streams in the gzip format.
class CompressionHelper {
public:
    static std::string Compress(std::string_view data);
    // Throws when the data is no such stream, or would become larger than the limit.
    static std::string Decompress(std::string_view compressedData, size_t limit = 64 << 20);
};
