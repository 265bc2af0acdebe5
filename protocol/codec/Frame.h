#pragma once

#include "protocol/codec/Octets.h"

#include <functional>
#include <string>
#include <vector>

namespace qvio {

// A message on its way, over a socket as over HTTP: four bytes with the length of all that follows them, four with the
// type id, then the body.
std::string ToFrame(int32_t pid, ByteView body);

// True when the bytes are one whole frame with a body, as an HTTP request or reply is.
bool ReadFrame(ByteView bytes, int32_t& pid, ByteView& body);

// Cuts a stream into its frames, however it comes in pieces.
class FrameReader {
public:
    using Received = std::function<void(int32_t pid, std::vector<uint8_t> body)>;

    // Throws a MarshalException at a length that can't be. The frames before it have been given out.
    void Read(ByteView bytes, const Received& received);

private:
    void ReadHead();

    uint8_t head[8];
    uint32_t headSize = 0;
    int32_t pid = 0;
    uint32_t bodySize = 0;
    std::vector<uint8_t> body;
};

}
