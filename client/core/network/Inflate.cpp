#include "client/core/network/Inflate.h"

#include <zlib.h>

#include <algorithm>
#include <vector>

static constexpr size_t Limit = 32 << 20;

// A battle brings many small replies a second: the inflater and its buffer are kept.
static z_stream& Inflater()
{
    static z_stream stream{};
    static const int begun = inflateInit(&stream);
    if (begun != Z_OK) throw std::runtime_error("Inflater has no memory.");
    inflateReset(&stream);
    return stream;
}

qvio::ByteView Utils::BrindleDecompressWithCache(qvio::ByteView packed)
{
    static std::vector<uint8_t>& buffer = *new std::vector<uint8_t>(128 << 10);
    if (packed.empty()) return {};
    z_stream& stream = Inflater();
    stream.next_in = const_cast<Bytef*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());
    for (;;) {
        const size_t produced = stream.total_out;
        stream.next_out = buffer.data() + produced;
        stream.avail_out = static_cast<uInt>(buffer.size() - produced);
        const int result = inflate(&stream, Z_NO_FLUSH);
        if (stream.total_out > Limit) throw std::runtime_error("Decompressed data exceeds limit.");
        if (result == Z_STREAM_END) return {buffer.data(), stream.total_out};
        if (result == Z_NEED_DICT) throw std::runtime_error("Inflater needs dictionary (unsupported).");
        if (result != Z_OK && result != Z_BUF_ERROR)
            throw std::runtime_error("Inflater stalled (bad compressed data).");
        if (stream.avail_out > 0) throw std::runtime_error("Inflater needs more input but no input left.");
        // One byte beyond the limit tells a stream that holds more from one that ends there.
        buffer.resize(std::min(buffer.size() * 2, Limit + 1));
    }
}
