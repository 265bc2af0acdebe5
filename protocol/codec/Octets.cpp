/*
 * Implements a growable byte buffer and a stream that writes to the end of its own buffer but
 * reads from a separate range of borrowed bytes. Writing goes through Append, which enlarges the
 * buffer when needed; reading moves position towards end. Lengths and counts show their width in
 * the top bits of their first byte, and texts, byte blocks and element counts are built on them.
 */
#include "protocol/codec/Octets.h"

#include "protocol/codec/Text.h"

#include <algorithm>

namespace qvio {

namespace {

constexpr uint32_t FirstCapacity = 128; // holds most bodies
constexpr uint32_t MaxCapacity = 1u << 30;

}

Octets& Octets::operator=(const Octets& other)
{
    if (this != &other) Replace(other.View());
    return *this;
}

Octets& Octets::operator=(Octets&& other) noexcept
{
    // The other object receives this one's former bytes and memory; it is not emptied.
    Swap(other);
    return *this;
}

void Octets::Enlarge(uint32_t size)
{
    if (size > MaxCapacity) throw std::length_error("a buffer beyond 1 GiB");
    // Room for 5 bytes becomes 16, room for 130 becomes 256.
    capacity = std::bit_ceil(std::max(size, 16u));
    std::unique_ptr<uint8_t[]> larger(new uint8_t[capacity]);
    if (count) std::memcpy(larger.get(), buffer.get(), count);
    buffer = std::move(larger);
}

void Octets::Replace(ByteView bytes)
{
    // With a count of 0, Enlarge doesn't copy bytes that are about to be overwritten.
    count = 0;
    // Capped at one above the maximum: a view too long for 32 bits then throws in Enlarge, where a
    // plain cast could wrap to a small size.
    Reserve(static_cast<uint32_t>(std::min<size_t>(bytes.size(), MaxCapacity + 1)));
    if (!bytes.empty()) std::memcpy(buffer.get(), bytes.data(), bytes.size());
    count = static_cast<uint32_t>(bytes.size());
}

void Octets::Swap(Octets& other) noexcept
{
    std::swap(buffer, other.buffer);
    std::swap(capacity, other.capacity);
    std::swap(count, other.count);
}

int32_t Octets::CompareTo(const Octets& other) const
{
    // No size exceeds 1 << 30, so the difference fits a signed number.
    if (count != other.count) return static_cast<int32_t>(count) - static_cast<int32_t>(other.count);
    return count ? std::memcmp(buffer.get(), other.buffer.get(), count) : 0;
}

int32_t Octets::GetHashCode() const
{
    // Unsigned, so that overflow wraps. The bytes 1, 2 give 32, then 994.
    uint32_t hash = 1;
    for (const uint8_t byte : View())
        hash = 31 * hash + byte;
    return static_cast<int32_t>(hash);
}

std::string Octets::ToString() const
{
    return "octets.size=" + std::to_string(count);
}

uint32_t OctetsStream::Output::Grown(uint32_t size) const
{
    // Subtracting can't wrap, since count stays within the maximum, whereas count + size could.
    if (size > MaxCapacity - count) throw std::length_error("a message beyond 1 GiB");
    return std::max(count + size, FirstCapacity);
}

void OctetsStream::SetExternalBuffer(ByteView bytes)
{
    // The allowance for UnmarshalCount, separate from MemoryBound: 1000 bytes permit 32 MiB and
    // 8000 bytes more.
    constexpr uint64_t Least = 32 << 20, EachByte = 8;
    position = bytes.data();
    end = bytes.data() + bytes.size();
    memoryLeft = Least + EachByte * bytes.size();
}

OctetsStream& OctetsStream::Compact_uint32(uint32_t x)
{
    // 5 is written as 05, 300 as 81 2C, 20000 as C0 00 4E 20; from 0x20000000 on, E0 precedes four
    // full bytes.
    if (x < 0x40) return Marshal(static_cast<uint8_t>(x));
    if (x < 0x4000) return Marshal(static_cast<int16_t>(x | 0x8000));
    if (x < 0x20000000) return Marshal(static_cast<int32_t>(x | 0xC0000000));
    return Marshal(uint8_t{0xE0}).Marshal(static_cast<int32_t>(x));
}

OctetsStream& OctetsStream::Marshal(ByteView bytes)
{
    Compact_uint32(static_cast<uint32_t>(bytes.size()));
    if (!bytes.empty()) std::memcpy(Append(static_cast<uint32_t>(bytes.size())), bytes.data(), bytes.size());
    return *this;
}

OctetsStream& OctetsStream::Marshal(const std::string& text)
{
    // Below 32 characters the length is at most 62 bytes, which still fits the single-byte form
    // that MarshalShort writes.
    if (text.size() < 32 && MarshalShort(text)) return *this;
    const uint32_t units = Utf16Length(text);
    Compact_uint32(2 * units);
    if (units) EncodeUtf16(text, units, Append(2 * units));
    return *this;
}

bool OctetsStream::MarshalShort(std::string_view ascii)
{
    const uint32_t length = static_cast<uint32_t>(2 * ascii.size());
    uint8_t* to = Append(1 + length);
    *to++ = static_cast<uint8_t>(length);
    // Collects the bits of all characters, so one test after the loop tells whether any was
    // outside ASCII.
    uint8_t all = 0;
    for (const char c : ascii) {
        *to++ = static_cast<uint8_t>(c);
        *to++ = 0;
        all |= static_cast<uint8_t>(c);
    }
    if (all < 0x80) return true;
    out.TakeBack(1 + length);
    return false;
}

uint32_t OctetsStream::BeginLength()
{
    // An offset, not a pointer: later writes may move the buffer.
    const uint32_t place = out.Size();
    Append(4);
    return place;
}

void OctetsStream::EndLength(uint32_t place)
{
    StoreBigEndian(out.At(place), out.Size() - place);
}

int32_t OctetsStream::Uncompact_uint32()
{
    if (position == end) return 0;
    const uint8_t first = *position;
    if (first < 0x80) return Unmarshal_byte();
    // The masks take the width bits off again: 81 2C is 0x812C & 0x7FFF, which is 300.
    if (first < 0xC0) return UnmarshalNumber<int16_t>() & 0x7FFF;
    if (first < 0xE0) return UnmarshalNumber<int32_t>() & 0x3FFFFFFF;
    ++position;
    return UnmarshalNumber<int32_t>();
}

uint32_t OctetsStream::UnmarshalCount(uint32_t leastBytesEach, uint32_t memoryEach)
{
    const int32_t count = Uncompact_uint32();
    if (count <= 0) return 0;
    // Dividing avoids a product that could overflow; leastBytesEach must not be 0. With 40 bytes
    // left and 8 for each, 5 elements pass and 6 throw.
    if (static_cast<uint32_t>(count) > Remain() / leastBytesEach)
        throw MarshalException("a count of " + std::to_string(count) + " with " + std::to_string(Remain()) +
                               " bytes left");
    const uint64_t memory = static_cast<uint64_t>(count) * memoryEach;
    if (memory > memoryLeft) throw MarshalException("a count of " + std::to_string(count) + " needs too much memory");
    // Spent for the rest of the reading, so many small lists together meet the same limit as one
    // large list.
    memoryLeft -= memory;
    return static_cast<uint32_t>(count);
}

ByteView OctetsStream::Unmarshal_bytes()
{
    const int32_t length = Uncompact_uint32();
    if (length <= 0 || length > end - position) return {};
    // The view points into the caller's bytes; nothing is copied.
    const uint8_t* bytes = position;
    position += length;
    return {bytes, static_cast<size_t>(length)};
}

void OctetsStream::Unmarshal(std::string& text)
{
    DecodeUtf16(Unmarshal_bytes(), text);
}

std::string OctetsStream::Unmarshal_string()
{
    std::string text;
    Unmarshal(text);
    return text;
}

const uint8_t* OctetsStream::BeginBody()
{
    const uint8_t* start = position;
    const int32_t length = Unmarshal_int();
    // The length counts from its own first byte: 10 leaves six bytes for fields. A negative one
    // puts the stop at the start, so that Inside is false at once, and one that is too large stops
    // at the end of the stream.
    return start + std::clamp<ptrdiff_t>(length, 0, end - start);
}

}
