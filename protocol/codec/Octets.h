#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace qvio {

using ByteView = std::span<const uint8_t>;

// Bytes that contradict themselves: a doubled map key, a count that the rest of the stream can't hold.
struct MarshalException : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A growable byte buffer. Clearing and refilling it keeps its memory.
class Octets {
public:
    Octets() = default;
    explicit Octets(ByteView bytes) { Replace(bytes); }
    Octets(const Octets& other) { Replace(other.View()); }
    Octets(Octets&& other) noexcept { Swap(other); }
    Octets& operator=(const Octets& other);
    Octets& operator=(Octets&& other) noexcept;

    uint32_t Size() const { return count; }
    uint32_t Capacity() const { return capacity; }
    const uint8_t* Data() const { return buffer.get(); }
    ByteView View() const { return {buffer.get(), count}; }

    // Makes room for at least `size` bytes: a power of two, 16 or more.
    void Reserve(uint32_t size)
    {
        if (size > capacity) Enlarge(size);
    }
    void Clear() { count = 0; }
    void Replace(ByteView bytes);
    void Swap(Octets& other) noexcept;

    // Shorter first, then by the first byte that differs.
    int32_t CompareTo(const Octets& other) const;
    int32_t GetHashCode() const;
    std::string ToString() const;

    friend bool operator==(const Octets& a, const Octets& b) { return a.CompareTo(b) == 0; }

protected:
    void Enlarge(uint32_t size);

    std::unique_ptr<uint8_t[]> buffer;
    uint32_t capacity = 0;
    uint32_t count = 0;
};

template <class T>
T LoadBigEndian(const uint8_t* from)
{
    T value;
    std::memcpy(&value, from, sizeof value);
    if constexpr (sizeof value == 2) return static_cast<T>(__builtin_bswap16(static_cast<uint16_t>(value)));
    if constexpr (sizeof value == 4) return static_cast<T>(__builtin_bswap32(static_cast<uint32_t>(value)));
    if constexpr (sizeof value == 8) return static_cast<T>(__builtin_bswap64(static_cast<uint64_t>(value)));
}

template <class T>
void StoreBigEndian(uint8_t* to, T value)
{
    if constexpr (sizeof value == 2) value = static_cast<T>(__builtin_bswap16(static_cast<uint16_t>(value)));
    if constexpr (sizeof value == 4) value = static_cast<T>(__builtin_bswap32(static_cast<uint32_t>(value)));
    if constexpr (sizeof value == 8) value = static_cast<T>(__builtin_bswap64(static_cast<uint64_t>(value)));
    std::memcpy(to, &value, sizeof value);
}

struct Type;

// Writes at the end, reads from the read position. Whole numbers travel with the highest byte first, texts as UTF-16LE
// behind their length in bytes, lengths and counts in one, two, four or five bytes.
//
// Reading never fails for want of bytes: it gives 0, false or nothing and stays where it is.
class OctetsStream {
public:
    OctetsStream() = default;

    // Reads the caller's bytes where they are; they must outlive the reading.
    explicit OctetsStream(ByteView bytes) { SetExternalBuffer(bytes); }
    void SetExternalBuffer(ByteView bytes);

    ByteView Written() const { return out.View(); }
    Octets TakeWritten() { return std::move(out); }
    void Clear() { out.Clear(); }

    // Room for `size` more bytes, which the caller fills.
    uint8_t* Append(uint32_t size);

    OctetsStream& Marshal(bool x) { return Marshal(static_cast<uint8_t>(x)); }
    OctetsStream& Marshal(uint8_t x);
    OctetsStream& Marshal(int16_t x) { return MarshalNumber(x); }
    OctetsStream& Marshal(int32_t x) { return MarshalNumber(x); }
    OctetsStream& Marshal(int64_t x) { return MarshalNumber(x); }
    OctetsStream& Marshal(float x) { return MarshalNumber(std::bit_cast<int32_t>(x)); }
    OctetsStream& Marshal(double x) { return MarshalNumber(std::bit_cast<int64_t>(x)); }
    OctetsStream& Marshal(const std::string& text);
    OctetsStream& Marshal(const Octets& bytes) { return Marshal(bytes.View()); }
    OctetsStream& Marshal(ByteView bytes);
    OctetsStream& Marshal(const char*) = delete;
    OctetsStream& Compact_uint32(uint32_t x);

    // A length goes in front of what it covers: keep the place, write, then fill it in. It counts its own four bytes.
    uint32_t BeginLength();
    void EndLength(uint32_t place);

    void Unmarshal(bool& x) { x = Unmarshal_byte() == 1; }
    void Unmarshal(uint8_t& x) { x = Unmarshal_byte(); }
    void Unmarshal(int16_t& x) { x = UnmarshalNumber<int16_t>(); }
    void Unmarshal(int32_t& x) { x = UnmarshalNumber<int32_t>(); }
    void Unmarshal(int64_t& x) { x = UnmarshalNumber<int64_t>(); }
    void Unmarshal(float& x) { x = std::bit_cast<float>(UnmarshalNumber<int32_t>()); }
    void Unmarshal(double& x) { x = std::bit_cast<double>(UnmarshalNumber<int64_t>()); }
    void Unmarshal(std::string& text);
    void Unmarshal(Octets& bytes) { bytes.Replace(Unmarshal_bytes()); }

    uint8_t Unmarshal_byte() { return position < end ? *position++ : 0; }
    int32_t Unmarshal_int() { return UnmarshalNumber<int32_t>(); }
    int64_t Unmarshal_long() { return UnmarshalNumber<int64_t>(); }
    std::string Unmarshal_string();
    ByteView Unmarshal_bytes(); // behind their length, where they stand
    int32_t Uncompact_uint32();

    // The number of elements that follow. One that the remaining bytes can't hold is an error, and so is one that makes
    // far more of them than any honest sender needs: a few packed bytes must not fill the device.
    uint32_t UnmarshalCount(uint32_t leastBytesEach, uint32_t memoryEach);

    uint32_t Remain() const { return static_cast<uint32_t>(end - position); }
    bool Eos() const { return position == end; }

    // A part of the stream with its own length: [BeginBody, stop). Fields are read while Inside, then EndBody skips
    // those that this client doesn't know yet.
    const uint8_t* BeginBody();
    bool Inside(const uint8_t* stop) const { return position < stop; }
    void EndBody(const uint8_t* stop)
    {
        if (position < stop) position = stop;
    }

    // The next `size` bytes when the body holds them all, for fields of fixed size in a row.
    const uint8_t* Run(const uint8_t* stop, uint32_t size)
    {
        if (size > stop - position) return nullptr;
        const uint8_t* run = position;
        position += size;
        return run;
    }

    // The body ended before this field. What is read into a reused object must not show its former values.
    void Missing(const Type& type, void* object, uint32_t firstField) const;

    // While true, objects are taken from the pools of their types.
    bool pooled = false;

private:
    // Most texts are names in ASCII: written in one go. False, and nothing is written, when it isn't.
    bool MarshalShort(std::string_view ascii);

    template <class T>
    OctetsStream& MarshalNumber(T x)
    {
        StoreBigEndian(Append(sizeof x), x);
        return *this;
    }

    template <class T>
    T UnmarshalNumber()
    {
        if (end - position < static_cast<ptrdiff_t>(sizeof(T))) return 0;
        const T value = LoadBigEndian<T>(position);
        position += sizeof(T);
        return value;
    }

    class Output : public Octets {
    public:
        uint8_t* Append(uint32_t size)
        {
            if (size > capacity - count) Enlarge(Grown(size));
            uint8_t* place = buffer.get() + count;
            count += size;
            return place;
        }
        void TakeBack(uint32_t size) { count -= size; }
        uint8_t* At(uint32_t place) { return buffer.get() + place; }

    private:
        uint32_t Grown(uint32_t size) const;
    };

    Output out;
    const uint8_t* position = nullptr;
    const uint8_t* end = nullptr;
    uint64_t memoryLeft = 0; // for what is made of the bytes
};

inline uint8_t* OctetsStream::Append(uint32_t size)
{
    return out.Append(size);
}

inline OctetsStream& OctetsStream::Marshal(uint8_t x)
{
    *Append(1) = x;
    return *this;
}

}
