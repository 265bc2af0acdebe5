#pragma once

#include "protocol/codec/Octets.h"

// What no message needs: bytes that are changed in place, and a stream that can go back.
namespace qvio {

// New bytes are 0.
void Resize(Octets& bytes, uint32_t size);
void Push_back(Octets& bytes, uint8_t byte);
// A place behind the end is an error.
void Insert(Octets& bytes, uint32_t from, ByteView inserted);
void Erase(Octets& bytes, uint32_t from, uint32_t to);
// Each byte, for whoever looks for a fault: "00 1F A0".
std::string Dump(const Octets& bytes);

// Texts as they travel: UTF-16LE.
std::string GetString(const Octets& bytes);
void SetString(Octets& bytes, const std::string& text);

// As short for -5 as for 5.
OctetsStream& Compact_sint32(OctetsStream& os, int32_t x);
int32_t Uncompact_sint32(OctetsStream& os);

// Reads bytes of its own, to which more can come. Whoever finds that not all of something is there yet goes back to
// where he began.
class OctetsTransaction : public OctetsStream {
public:
    explicit OctetsTransaction(Octets bytes) : own(std::move(bytes)) { SetExternalBuffer(own.View()); }
    OctetsTransaction(const OctetsTransaction& other);
    OctetsTransaction& operator=(const OctetsTransaction&) = delete;

    void Add(ByteView arrived);

    uint32_t Position() const { return own.Size() - Remain(); }
    // A place behind the end is the end.
    void Position(uint32_t place);

    void Begin() { tranpos = Position(); }
    void Rollback() { Position(tranpos); }
    // Forgets what has been read, once that is worth it.
    void Commit();

private:
    static constexpr uint32_t MAXSPARE = 16384;

    Octets own;
    uint32_t tranpos = 0;
};

}
