#include "protocol/codec/Frame.h"

#include <algorithm>
#include <utility>

namespace qvio {

// As much as a compressed reply may hold once it is unpacked.
static constexpr int32_t LongestFrame = 32 << 20;

std::string ToFrame(int32_t pid, ByteView body)
{
    std::string frame(8 + body.size(), '\0');
    auto* bytes = reinterpret_cast<uint8_t*>(frame.data());
    StoreBigEndian(bytes, static_cast<int32_t>(body.size() + 4));
    StoreBigEndian(bytes + 4, pid);
    std::copy(body.begin(), body.end(), bytes + 8);
    return frame;
}

bool ReadFrame(ByteView bytes, int32_t& pid, ByteView& body)
{
    if (bytes.size() < 9 || LoadBigEndian<uint32_t>(bytes.data()) != bytes.size() - 4) return false;
    pid = LoadBigEndian<int32_t>(bytes.data() + 4);
    body = bytes.subspan(8);
    return true;
}

void FrameReader::Read(ByteView bytes, const Received& received)
{
    while (!bytes.empty()) {
        if (headSize < sizeof head) {
            const size_t taken = std::min(sizeof head - headSize, bytes.size());
            std::copy_n(bytes.begin(), taken, head + headSize);
            headSize += static_cast<uint32_t>(taken);
            bytes = bytes.subspan(taken);
            if (headSize < sizeof head) return;
            ReadHead();
        }
        const size_t taken = std::min(bodySize - body.size(), bytes.size());
        body.insert(body.end(), bytes.begin(), bytes.begin() + static_cast<ptrdiff_t>(taken));
        bytes = bytes.subspan(taken);
        if (body.size() < bodySize) return;
        headSize = 0;
        received(pid, std::exchange(body, {}));
    }
}

void FrameReader::ReadHead()
{
    const auto length = LoadBigEndian<int32_t>(head);
    if (length < 4 || length > LongestFrame) throw MarshalException("a frame of " + std::to_string(length) + " bytes");
    pid = LoadBigEndian<int32_t>(head + 4);
    bodySize = static_cast<uint32_t>(length) - 4;
    body.reserve(bodySize);
}

}
