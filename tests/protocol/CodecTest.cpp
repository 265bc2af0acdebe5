/*
 * Pins down the bytes of the protocol and how they are read back: numbers, lengths, texts, whole
 * bodies and the containers they use. Most tests write a value, compare the bytes or read them
 * again; others feed bytes made by hand that are cut off, too long or claim too much. Single reads
 * answer missing bytes with an empty value, while a body with an impossible count throws. Bodies
 * come from a pool, so the tests also check who holds one and what is left in it.
 */
#include "protocol/codec/OctetsTools.h"
#include "protocol/codec/Registry.h"
#include "protocol/codec/Text.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/objects.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/common/map.h"
#include "protocol/messages/core/protocol.h"

#include <gmock/gmock.h>

using namespace qvio;
using Bytes = std::vector<uint8_t>;

namespace {

// The bytes are copied out because the stream ends with this function.
template <class T>
Bytes Written(T value)
{
    OctetsStream os;
    os.Marshal(value);
    return Bytes(os.Written().begin(), os.Written().end());
}

}

TEST(Stream, WritesLengthsInTheShortestForm)
{
    // The first bits tell the size: up to 63 one byte, up to 16383 two bytes starting with 10, up
    // to 0x1FFFFFFF four bytes starting with 110. Above that 0xE0 comes first and the number
    // follows in four bytes. So 64 is 0x8000 + 0x40, written as 80 40.
    const std::pair<uint32_t, Bytes> cases[] = {
        {0, {0x00}},
        {63, {0x3F}},
        {64, {0x80, 0x40}},
        {16383, {0xBF, 0xFF}},
        {16384, {0xC0, 0x00, 0x40, 0x00}},
        {0x1FFFFFFF, {0xDF, 0xFF, 0xFF, 0xFF}},
        {0x20000000, {0xE0, 0x20, 0x00, 0x00, 0x00}},
    };
    for (const auto& [length, bytes] : cases) {
        OctetsStream os;
        os.Compact_uint32(length);
        EXPECT_EQ(Bytes(os.Written().begin(), os.Written().end()), bytes) << length;
        EXPECT_EQ(OctetsStream(bytes).Uncompact_uint32(), static_cast<int32_t>(length));
    }
}

TEST(Stream, ReadsLengthsThatItWouldNotWrite)
{
    // The writer uses one byte only up to 63, but the reader takes any first byte below 0x80 as
    // the whole number.
    EXPECT_EQ(OctetsStream(Bytes{0x7F}).Uncompact_uint32(), 127);
    // The result is signed, so a length above INT32_MAX comes out negative.
    EXPECT_EQ(OctetsStream(Bytes{0xE0, 0xFF, 0xFF, 0xFF, 0xFF}).Uncompact_uint32(), -1);
}

TEST(Stream, WritesTheHighestByteFirst)
{
    EXPECT_EQ(Written(int32_t{258}), (Bytes{0, 0, 1, 2}));
    EXPECT_EQ(Written(int64_t{1}), (Bytes{0, 0, 0, 0, 0, 0, 0, 1}));
    EXPECT_EQ(Written(1.0f), (Bytes{0x3F, 0x80, 0, 0}));
    EXPECT_EQ(Written(int16_t{-2}), (Bytes{0xFF, 0xFE}));
    // The length counts bytes, not letters: three letters of two bytes make 6. Within a letter the
    // low byte comes first, unlike in the numbers above.
    EXPECT_EQ(Written(std::string("abc")), (Bytes{6, 0x61, 0, 0x62, 0, 0x63, 0}));
}

TEST(Stream, GivesNothingAndStaysWhenBytesRunOut)
{
    const Bytes three{7, 8, 9};
    OctetsStream os{three};
    // An int needs four bytes and there are three. The read gives 0 and does not move, so the next
    // one still finds the 7.
    EXPECT_EQ(os.Unmarshal_int(), 0);
    EXPECT_EQ(os.Unmarshal_byte(), 7);

    const Bytes shortText{10, 'a', 0, 'b', 0};
    OctetsStream text{shortText};
    EXPECT_EQ(text.Unmarshal_string(), "");
    EXPECT_EQ(text.Remain(), 4u); // only the length is used up
}

TEST(Stream, GoesBackUntilAllHasArrived)
{
    OctetsTransaction os(Octets(Bytes(20000, 7)));
    // Two bytes are left, too few for an int. Rollback gives back the one already read, and with
    // the two added the int is 07 07 08 09.
    os.Position(19998);
    os.Begin();
    EXPECT_EQ(os.Unmarshal_byte(), 7);
    os.Rollback();
    os.Add(Bytes{8, 9});
    EXPECT_EQ(os.Unmarshal_int(), 0x07070809);
    os.Commit();
    // Commit drops what has been read, so the position starts at 0 again.
    EXPECT_EQ(os.Position(), 0u);
    os.Add(Bytes{1});
    // The copy has its own position: reading from one does not move the other.
    OctetsTransaction copy = os;
    EXPECT_EQ(os.Unmarshal_byte(), 1);
    EXPECT_EQ(copy.Unmarshal_byte(), 1);
}

TEST(Stream, KeepsTheSignOfShortNumbers)
{
    // The sign takes one bit of each form, so one byte reaches from -32 to 31 where a length
    // reaches 63, and 8192 no longer fits into two.
    const std::pair<int32_t, size_t> cases[] = {{0, 1},  {-1, 1},   {31, 1},        {-32, 1},
                                                {32, 2}, {8192, 4}, {INT32_MAX, 5}, {INT32_MIN, 5}};
    for (const auto& [number, size] : cases) {
        OctetsStream os;
        Compact_sint32(os, number);
        EXPECT_EQ(os.Written().size(), size) << number;
        OctetsStream read(os.Written());
        EXPECT_EQ(Uncompact_sint32(read), number);
    }
}

TEST(Text, TravelsWithoutLoss)
{
    const std::string texts[] = {"",      "plain",
                                 "Größe", "第一军",
                                 "🚀",     "\xED\xA0\x80 half a pair \xED\xB0\x80"}; // unpaired surrogates, as received
    for (const std::string& text : texts) {
        OctetsStream os;
        os.Marshal(text);
        EXPECT_EQ(OctetsStream(os.Written()).Unmarshal_string(), text);
    }
    OctetsStream cut;
    // 0xC3 begins a letter of two bytes, but the second is missing. It is replaced by U+FFFD.
    cut.Marshal(std::string("caf\xC3"));
    EXPECT_EQ(OctetsStream(cut.Written()).Unmarshal_string(), "caf\uFFFD");
    // The rocket lies outside the basic plane and takes two units; the space and the letter take
    // one each.
    EXPECT_EQ(Utf16Length("🚀 a"), 4u);
}

TEST(Text, HashesAsTheServersDo)
{
    // Each step is hash * 31 + letter: 97 * 31 + 98 = 3105, and 3105 * 31 + 99 = 96354.
    const std::pair<const char*, int32_t> cases[] = {{"", 0}, {"a", 97}, {"ab", 3105}, {"abc", 96354}};
    for (const auto& [text, hash] : cases)
        EXPECT_EQ(HashHelper::GetHashCode(text), hash);
}

TEST(Octets, ChangeInTheMiddle)
{
    // Every case starts from {1, 2, 3}. Inserting the bytes into themselves must work although the
    // source lies in the buffer that grows. Growing after shrinking gives 0, not the old 2. A
    // position behind the end throws and changes nothing, while position 3, the end itself, is
    // allowed for inserting.
    const struct {
        void (*change)(Octets&);
        Bytes after;
    } cases[] = {
        {[](Octets& bytes) {
             Insert(bytes, 1, Bytes{8, 9});
         },
         {1, 8, 9, 2, 3}},
        {[](Octets& bytes) { Insert(bytes, 3, bytes.View()); }, {1, 2, 3, 1, 2, 3}},
        {[](Octets& bytes) { Erase(bytes, 0, 2); }, {3}},
        {[](Octets& bytes) { Push_back(bytes, 4); }, {1, 2, 3, 4}},
        {[](Octets& bytes) { Resize(bytes, 1), Resize(bytes, 2); }, {1, 0}},
        {[](Octets& bytes) { SetString(bytes, "é"); }, {0xE9, 0}},
        {[](Octets& bytes) { EXPECT_THROW(Erase(bytes, 2, 4), std::out_of_range); }, {1, 2, 3}},
        {[](Octets& bytes) { EXPECT_THROW(Insert(bytes, 4, {}), std::out_of_range); }, {1, 2, 3}},
    };
    for (const auto& each : cases) {
        Octets bytes(Bytes{1, 2, 3});
        each.change(bytes);
        EXPECT_EQ(Bytes(bytes.View().begin(), bytes.View().end()), each.after);
    }
}

TEST(Octets, CompareByLengthFirst)
{
    // A shorter one is smaller whatever its bytes are; only at equal length do the bytes decide,
    // taken as unsigned.
    EXPECT_LT(Octets(Bytes{0xFF}).CompareTo(Octets(Bytes{0, 0})), 0);
    EXPECT_GT(Octets(Bytes{0x80}).CompareTo(Octets(Bytes{0x7F})), 0);
    // It starts with 1, and the byte counts as unsigned: 1 * 31 + 255 = 286.
    EXPECT_EQ(Octets(Bytes{0xFF}).GetHashCode(), 286);
    EXPECT_EQ(Octets().GetHashCode(), 1);
}

TEST(Body, KeepsFieldsBehindItsEndAndSkipsUnknownOnes)
{
    qv::MapObjId id{.owner = 1, .instance = 2};
    // The length of 12 includes its own four bytes and the four of the check field, which leaves
    // room for the owner alone. The instance keeps its former value, 2.
    const Bytes cut{0, 0, 0, 12, 0, 0, 0, 0, 0, 0, 0, 9};
    OctetsStream shorter{cut};
    id.Unmarshal(shorter);
    EXPECT_EQ(id, (qv::MapObjId{.owner = 9, .instance = 2}));

    // The length of 20 covers four bytes more than the two known fields. They are skipped, so the
    // next read gets the 77 behind the body.
    const Bytes wide{0, 0, 0, 20, 0, 0, 0, 0, 0, 0, 0, 3, 0, 0, 0, 4, 1, 1, 1, 1, 77};
    OctetsStream longer{wide};
    id.Unmarshal(longer);
    EXPECT_EQ(id, (qv::MapObjId{.owner = 3, .instance = 4}));
    EXPECT_EQ(longer.Unmarshal_byte(), 77);
}

TEST(Body, RefusesACountThatItsBytesCannotHold)
{
    // sids: 2^31 - 1 elements, then nothing
    const Bytes body{0, 0, 0, 13, 0, 0, 0, 0, 0xE0, 0x7F, 0xFF, 0xFF, 0xFF};
    // The length is right, 4 + 4 + 5 = 13, so it is the count that has to be refused, before
    // memory is taken for it.
    EXPECT_THROW(ProtocolConfig::Find(0x2711)->Unmarshal(body), MarshalException);
}

TEST(Body, RefusesWhatWouldFillTheDevice)
{
    // Objects that hold nothing: four bytes each on the way, hundreds in memory.
    constexpr uint32_t Count = 2000000;
    OctetsStream body;
    const uint32_t length = body.BeginLength();
    body.Marshal(int32_t{0}); // the check field
    body.Compact_uint32(Count);
    // Unlike in the test before, the bytes for all elements are really there, so comparing the
    // count with the bytes left is not enough.
    std::fill_n(body.Append(4 * Count), 4 * Count, uint8_t{0});
    body.EndLength(length);
    EXPECT_THROW(ProtocolConfig::Find(qv::MoveToEnter::PROTOCOL_TYPE)->Unmarshal(body.Written()), MarshalException);
}

TEST(PooledBody, IsReusedOnlyWhenNobodyHoldsIt)
{
    const ProtocolItem& item = *ProtocolConfig::Find(qv::MoveBroadcast::PROTOCOL_TYPE);
    const Octets bytes = item.Marshal(Share(qv::MoveBroadcast::Data{}));
    const auto kept = item.Unmarshal(bytes.View()).As<qv::MoveBroadcast>();
    // The body is a temporary and goes back to the pool at the end of this line. The address is
    // only compared, never followed.
    const void* released = item.Unmarshal(bytes.View()).Get();
    const Body next = item.Unmarshal(bytes.View());
    EXPECT_EQ(next.Get(), released);
    EXPECT_NE(next.Get(), kept.get());
}

TEST(PooledBody, ShowsNothingOfItsFormerUse)
{
    const ProtocolItem& item = *ProtocolConfig::Find(qv::MoveBroadcast::PROTOCOL_TYPE);
    qv::MoveBroadcast::Data full;
    full.id = {7, 7};
    full.toList.push_back({1, 1});
    // The filled body is dropped at once, so that the next read gets it again.
    item.Unmarshal(item.Marshal(Share(full)).View());

    // A length of 8 is only the length itself and the check field. No field is read that could
    // overwrite the old id and list, so they have to be reset.
    const Bytes empty{0, 0, 0, 8, 0, 0, 0, 0};
    const auto reused = item.Unmarshal(empty).As<qv::MoveBroadcast>();
    EXPECT_EQ(reused->id, qv::MapObjId());
    EXPECT_TRUE(reused->toList.empty());
}

TEST(TextField, PassesThroughTheHookOnlyWhereItIsShown)
{
    Localization::Init([](const std::string& text) { return "<" + text + ">"; });
    // The hook is shared by the whole program. The destructor takes it out at the end of the test,
    // so that later tests get their texts unchanged.
    struct Restore {
        ~Restore() { Localization::Init(nullptr); }
    } restore;
    qv::EnterAttr object;
    object._gangName = "##KEY";
    EXPECT_EQ(object.gangName(), "<##KEY>");
    EXPECT_EQ(object._gangName, "##KEY");
}

TEST(Map, KeepsTheOrderOfArrival)
{
    Map<int32_t, int32_t> map;
    // 37 and 100 have no common factor, so each key from 0 to 99 comes up once, in mixed order,
    // and its value is its turn of arrival.
    for (int32_t i = 0; i < 100; ++i)
        map[(i * 37) % 100] = i;
    map.erase(37);
    int32_t expected = 0;
    for (const auto& [key, value] : map) {
        // Key 37 was the one with the value 1, so after its removal the values go from 0 straight
        // to 2. Looking up the others checks that they are still found after the gap.
        if (expected == 1) ++expected;
        EXPECT_EQ(value, expected++);
        EXPECT_EQ(map.at(key), value);
    }
    EXPECT_FALSE(map.contains(37));
    EXPECT_EQ(map.size(), 99u);
}
