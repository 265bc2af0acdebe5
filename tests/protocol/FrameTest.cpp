/*
 * Writes frames with ToFrame and has FrameReader find them again, first from pieces of several
 * sizes, then from a stream with a broken length.
 */
#include "protocol/codec/Frame.h"

#include <gmock/gmock.h>

using namespace qvio;
using Bytes = std::vector<uint8_t>;
using Frames = std::vector<std::pair<int32_t, Bytes>>;

static void Append(Bytes& stream, const std::string& frame)
{
    stream.insert(stream.end(), frame.begin(), frame.end());
}

TEST(Frame, ComesOutWholeHoweverItIsCut)
{
    // An empty body, a negative id and a body longer than a piece of 4096 bytes are among them.
    const Frames sent = {{0x140004, Bytes(3, 7)}, {0xB0070, {}}, {0xC0836, Bytes(10000, 1)}, {-1, Bytes(1, 0)}};
    Bytes stream;
    for (const auto& [pid, body] : sent)
        Append(stream, ToFrame(pid, body));

    // Pieces of 1 and 3 bytes cut through the head of a frame, while 100000 bytes hold the whole
    // stream at once.
    for (const size_t piece : {1, 3, 8, 4096, 100000}) {
        FrameReader reader;
        Frames received;
        for (size_t at = 0; at < stream.size(); at += piece)
            reader.Read(ByteView(stream).subspan(at, std::min(piece, stream.size() - at)),
                        [&](int32_t pid, Bytes body) { received.emplace_back(pid, std::move(body)); });
        EXPECT_EQ(received, sent) << piece;
    }
}

TEST(Frame, EndsTheStreamAtALengthThatCantBe)
{
    for (const int32_t length : {3, 0, -1, (32 << 20) + 1, 0x7FFFFFFF}) {
        Bytes stream;
        Append(stream, ToFrame(5, Bytes(2, 2)));
        Append(stream, ToFrame(6, Bytes(2, 2)));
        // The first frame takes 4 bytes of length, 4 of id and 2 of body, so the second one's
        // length begins at 10. The first must still be delivered before the exception.
        StoreBigEndian(stream.data() + 10, length);
        FrameReader reader;
        int received = 0;
        EXPECT_THROW(reader.Read(stream, [&](int32_t, Bytes) { received++; }), MarshalException) << length;
        EXPECT_EQ(received, 1);
    }
}
