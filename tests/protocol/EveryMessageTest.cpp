/*
 * Takes each message type in the protocol list through its marshalling without naming any of them.
 * An object is made from the type's description, filled at random, and then written, read back,
 * cut short or copied. The generators have fixed seeds, so a failure comes again in the next run,
 * and the trace tells which message it was.
 */
#include "tests/protocol/Objects.h"

#include <gmock/gmock.h>

using namespace qvio;

TEST(EveryMessage, ComesBackFromItsBytes)
{
    std::mt19937 random(1);
    for (const ProtocolItem& item : ProtocolConfig::LoadPrococols()) {
        SCOPED_TRACE(item._name);
        for (int round = 0; round < 3; ++round) {
            const Body sent = New(*item._p);
            FillAtRandom(*item._p, sent.Get(), random);
            const Octets bytes = item.Marshal(sent);
            const Body received = item.Unmarshal(bytes.View());
            // Bytes are compared because they need no equality operator per type.
            EXPECT_EQ(item.Marshal(received), bytes);
            EXPECT_EQ(GetHashCode(*item._p, received.Get()), GetHashCode(*item._p, sent.Get()));
        }
    }
}

// Whatever arrives, nothing is read behind its end: the sanitizers watch.
TEST(EveryMessage, SurvivesBeingCutAnywhere)
{
    std::mt19937 random(2);
    int refused = 0;
    for (const ProtocolItem& item : ProtocolConfig::LoadPrococols()) {
        SCOPED_TRACE(item._name);
        const Body sent = New(*item._p);
        FillAtRandom(*item._p, sent.Get(), random);
        const Octets bytes = item.Marshal(sent);
        for (uint32_t length = 0; length < bytes.Size(); ++length) {
            // The cut bytes get an allocation of their own, so that a read behind them leaves it.
            // A shorter view of the whole buffer would hide that.
            const std::vector<uint8_t> cut(bytes.Data(), bytes.Data() + length);
            try {
                item.Unmarshal(cut);
            } catch (const MarshalException&) {
                refused++;
            }
        }
    }
    // A cut message isn't required to be refused. That some were shows that the loop has run.
    EXPECT_GT(refused, 0);
}

TEST(EveryMessage, CopiesDeeply)
{
    std::mt19937 random(3);
    for (const ProtocolItem& item : ProtocolConfig::LoadPrococols()) {
        SCOPED_TRACE(item._name);
        const Body from = New(*item._p), to = New(*item._p);
        FillAtRandom(*item._p, from.Get(), random);
        FillAtRandom(*item._p, to.Get(), random);
        CopyFrom(*item._p, to.Get(), from.Get());
        const Octets bytes = item.Marshal(from);
        // Overwriting the source shows whether the copy still shares a list or record with it.
        FillAtRandom(*item._p, from.Get(), random);
        EXPECT_EQ(ToString(*item._p, to.Get()), ToString(*item._p, item.Unmarshal(bytes.View()).Get()));
    }
}
