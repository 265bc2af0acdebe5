/*
 * Hands SocketWorker replies that carry other replies, in batches or compressed with zlib, and
 * checks which messages come out. The helpers build a reply from the inside out: Numbered makes a
 * Challenge, Pack compresses bytes, and Compressed and Batch wrap them together with the protocol
 * number of what is inside. Open passes the outermost one straight to Receive, without a socket,
 * and returns the versions that a listener heard, in their order.
 */
#include "tests/core/NetworkTest.h"

#include "protocol/messages/client/protocol.h"
#include "protocol/messages/common/protocol.h"
#include "protocol/messages/gate/gate.h"
#include "protocol/messages/lobby/compress.h"
#include "protocol/messages/ls/common.h"

#include <zlib.h>

using testing::StartsWith;

namespace {

using qvio::Octets;
constexpr int32_t Challenged = Challenge::PROTOCOL_TYPE;

// Compresses with zlib and keeps at most `kept` bytes of the result, which lets a test cut a
// stream short. The default is more than the packed sizes used here.
Octets Pack(const Octets& bytes, size_t kept = 1000000)
{
    std::vector<uint8_t> packed(compressBound(bytes.Size()));
    // compress() takes the room in the buffer from `size` and leaves the length it used there.
    uLongf size = packed.size();
    compress(packed.data(), &size, bytes.Data(), bytes.Size());
    return Octets(qvio::ByteView(packed.data(), std::min<size_t>(size, kept)));
}

template <class Wrapper>
Octets Compressed(int32_t pid, const Octets& packed)
{
    return qvio::ToBytes(typename Wrapper::Data{.protocolId = pid, .compressData = packed});
}

Octets Batch(const std::vector<std::pair<int32_t, Octets>>& messages)
{
    PosBatchProtocolDataRep::Data batch;
    for (const auto& [pid, body] : messages)
        batch.protocolDatas.push_back(Share(ProtocolBean{.protocolId = pid, .protocolData = body}));
    return qvio::ToBytes(batch);
}

Octets Numbered(int32_t version)
{
    return qvio::ToBytes(Challenge::Data{.version = version});
}

}

class WrappedReplies : public NetworkTest {
protected:
    // The numbers of the messages that come out.
    std::vector<int32_t> Open(int32_t pid, const Octets& body)
    {
        // The listener has to exist before the reply is received. It is destroyed afterwards, so
        // that another call hears nothing twice.
        const auto ear = Ear<Challenge>::Make();
        SocketWorker::Instance()->Receive(NetChannelType::Battle, pid, body.View());
        Frame();
        std::vector<int32_t> versions;
        for (const auto& each : ear->heard)
            versions.push_back(each->version);
        ear->Owner().Destroy();
        return versions;
    }
};

TEST_F(WrappedReplies, ComeOutInTheirOrder)
{
    // No protocol has the number 78. That entry is passed over without ending the batch, so 3
    // still comes after 1 and 2, and 9 does not.
    const Octets batch =
        Batch({{Challenged, Numbered(1)},
               {LogicCompressDataRep::PROTOCOL_TYPE, Compressed<LogicCompressDataRep>(Challenged, Pack(Numbered(2)))},
               {78, Numbered(9)},
               {Challenged, Numbered(3)}});
    EXPECT_THAT(Open(PosBatchProtocolDataRep::PROTOCOL_TYPE, batch), ElementsAre(1, 2, 3));
    EXPECT_THAT(Open(PosCompressDataRep::PROTOCOL_TYPE,
                     Compressed<PosCompressDataRep>(PosBatchProtocolDataRep::PROTOCOL_TYPE, Pack(batch))),
                ElementsAre(1, 2, 3));
    EXPECT_THAT(TakeFailures(), ElementsAre("Can't found protocol of id 78")) << "once, however many come";
}

// An earlier reply is still in the buffer: nothing of it may come out again.
TEST_F(WrappedReplies, AreDroppedWhenTheyAreBroken)
{
    constexpr int32_t Compress = LobbyCompressDataRep::PROTOCOL_TYPE;
    const Octets inner = Numbered(4);
    // One byte more than 32 MiB, which packs into a small reply: the limit has to hold for the
    // unpacked size.
    const Octets huge = Octets(qvio::ByteView(std::vector<uint8_t>((32 << 20) + 1)));
    // The first three fail while unpacking: a stream cut after 12 bytes, one that grows too large
    // and one that was not compressed. The other two fail while the Challenge is read, from no
    // bytes at all and from one byte too few.
    const std::pair<Octets, const char*> cases[] = {
        {Pack(inner, 12), "Inflater needs more input but no input left."},
        {Pack(huge), "Decompressed data exceeds limit."},
        {Octets(inner.View()), "Inflater stalled (bad compressed data)."},
        {Octets(), "a compressed Challenge is cut"},
        {Pack(Octets(inner.View().first(inner.Size() - 1))), "a compressed Challenge is cut"},
    };
    for (const auto& [packed, message] : cases) {
        EXPECT_THAT(Open(Compress, Compressed<LobbyCompressDataRep>(Challenged, Pack(inner))), ElementsAre(4));
        EXPECT_THAT(Open(Compress, Compressed<LobbyCompressDataRep>(Challenged, packed)), IsEmpty());
        EXPECT_THAT(TakeFailures(), ElementsAre(StartsWith(message)));
    }
}

TEST_F(WrappedReplies, DoNotNestForEver)
{
    Octets nested = Numbered(5);
    int32_t pid = Challenged;
    // The first round wraps the Challenge, and the other 999 wrap the batch before them. Opening
    // them has to stop at some depth with one failure, rather than use up the stack.
    for (int i = 0; i < 1000; i++) {
        nested = Batch({{pid, nested}});
        pid = PosBatchProtocolDataRep::PROTOCOL_TYPE;
    }
    EXPECT_THAT(Open(pid, nested), IsEmpty());
    EXPECT_THAT(TakeFailures(), ElementsAre(StartsWith("replies are wrapped too deeply")));
}
