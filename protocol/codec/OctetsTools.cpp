/*
 * Edits byte buffers by copying them into a vector, changing that and writing it back, and
 * converts them to and from text. It also packs signed numbers and implements a stream that owns
 * the bytes it reads. That stream sees its buffer only through a view, so its position has to be
 * set anew after each change to the buffer.
 */
#include "protocol/codec/OctetsTools.h"

#include "protocol/codec/Text.h"

#include <algorithm>
#include <vector>

namespace qvio {

namespace {

using Bytes = std::vector<uint8_t>;

template <class Change>
void Edit(Octets& octets, Change change)
{
    Bytes bytes(octets.View().begin(), octets.View().end());
    change(bytes);
    octets.Replace(bytes);
}

void Check(bool isThere)
{
    if (!isThere) throw std::out_of_range("a place behind the end");
}

}

void Resize(Octets& octets, uint32_t size)
{
    Edit(octets, [size](Bytes& bytes) { bytes.resize(size); });
}

void Push_back(Octets& octets, uint8_t byte)
{
    Edit(octets, [byte](Bytes& bytes) { bytes.push_back(byte); });
}

void Insert(Octets& octets, uint32_t from, ByteView inserted)
{
    Check(from <= octets.Size());
    Edit(octets, [&](Bytes& bytes) { bytes.insert(bytes.begin() + from, inserted.begin(), inserted.end()); });
}

void Erase(Octets& octets, uint32_t from, uint32_t to)
{
    Check(from <= to && to <= octets.Size());
    Edit(octets, [&](Bytes& bytes) { bytes.erase(bytes.begin() + from, bytes.begin() + to); });
}

std::string Dump(const Octets& octets)
{
    static constexpr char Digits[] = "0123456789ABCDEF";
    std::string text;
    for (const uint8_t byte : octets.View()) {
        if (!text.empty()) text += ' ';
        text += {Digits[byte >> 4], Digits[byte & 15]};
    }
    return text;
}

std::string GetString(const Octets& octets)
{
    std::string text;
    DecodeUtf16(octets.View(), text);
    return text;
}

void SetString(Octets& octets, const std::string& text)
{
    const uint32_t units = Utf16Length(text);
    Bytes bytes(2 * units);
    EncodeUtf16(text, units, bytes.data());
    octets.Replace(bytes);
}

OctetsStream& Compact_sint32(OctetsStream& os, int32_t x)
{
    // Moves the sign into the lowest bit: -5 becomes 9 and 5 becomes 10.
    return os.Compact_uint32(static_cast<uint32_t>(x) << 1 ^ static_cast<uint32_t>(x >> 31));
}

int32_t Uncompact_sint32(OctetsStream& os)
{
    const uint32_t folded = static_cast<uint32_t>(os.Uncompact_uint32());
    // Undoes the folding: 9 gives 4 with all bits flipped, which is -5.
    return static_cast<int32_t>(folded >> 1 ^ (0 - (folded & 1)));
}

OctetsTransaction::OctetsTransaction(const OctetsTransaction& other) : OctetsTransaction(other.own)
{
    // The position carries over as an offset into the copied bytes, and the copy's rollback point
    // is set there too.
    Position(other.Position());
    Begin();
}

void OctetsTransaction::Add(ByteView arrived)
{
    // Must be taken before Insert: it is worked out from the buffer's size, which Insert changes.
    const uint32_t place = Position();
    Insert(own, own.Size(), arrived);
    Position(place);
}

void OctetsTransaction::Position(uint32_t place)
{
    // This also renews the memory allowance, according to the bytes from the new place on.
    SetExternalBuffer(own.View().subspan(std::min(place, own.Size())));
}

void OctetsTransaction::Commit()
{
    // Erasing copies all that remains, so it waits until 16384 bytes have been read. Until then
    // the rollback point stays too.
    if (Position() < MAXSPARE) return;
    Erase(own, 0, Position());
    Position(0);
    Begin();
}

}
