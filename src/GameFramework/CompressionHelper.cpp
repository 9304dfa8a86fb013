#include "GameFramework/CompressionHelper.h"
#include <stdexcept>
#include <zlib.h>

static constexpr int GzipFormat = 15 + 16;

namespace {
// A zlib stream with its input. The destructor releases it, also after an exception.
struct Stream : z_stream {
    using End = int (*)(z_stream*);
    Stream(std::string_view input, End end) : z_stream{}, end(end) {
        next_in = reinterpret_cast<Bytef*>(const_cast<char*>(input.data()));
        avail_in = static_cast<uInt>(input.size());
    }
    ~Stream() { end(this); }
    Stream(const Stream&) = delete;

    std::string Run(int (*work)(z_stream*, int), size_t limit) {
        std::string output;
        Bytef part[65536];
        int result;
        do {
            next_out = part;
            avail_out = sizeof part;
            result = work(this, Z_FINISH);
            output.append(reinterpret_cast<char*>(part), sizeof part - avail_out);
            if (output.size() > limit) throw std::runtime_error("the data is larger than allowed");
        } while (avail_out == 0 && result != Z_STREAM_END);
        if (result != Z_STREAM_END) throw std::runtime_error("the data is no whole gzip stream");
        return output;
    }

    End end;
};
} // namespace

std::string CompressionHelper::Compress(std::string_view data) {
    Stream stream(data, deflateEnd);
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipFormat, 8, Z_DEFAULT_STRATEGY);
    return stream.Run(deflate, std::string::npos);
}

std::string CompressionHelper::Decompress(std::string_view compressedData, size_t limit) {
    Stream stream(compressedData, inflateEnd);
    inflateInit2(&stream, GzipFormat);
    return stream.Run(inflate, limit);
}
