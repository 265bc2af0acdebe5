/*
 * Hashes, prints, compares, copies and resets objects known only by their address, guided by the
 * fields of their Type. The public functions walk the fields and hand each to a helper that
 * switches on its kind; for a nested record the helper calls the public function again, so the
 * work descends through the whole object. Collections are reached through the functions of their
 * Collection. Addresses are cast unchecked, so a field's kind must match what is stored there.
 */
#include "protocol/codec/Type.h"

#include "protocol/codec/Text.h"

#include <fmt/format.h>

namespace qvio {

namespace {

template <class T>
const T& As(const void* value)
{
    return *static_cast<const T*>(value);
}

int32_t Fold(int64_t value)
{
    // Mixes the high half into the low one: 0x100000002 gives 3.
    return static_cast<int32_t>(static_cast<uint64_t>(value) ^ static_cast<uint64_t>(value) >> 32);
}

bool IsCollection(Kind kind)
{
    // Depends on the order of Kind: List and whatever is declared after it count as collections.
    return kind >= Kind::List;
}

int32_t HashValue(const Field& field, const void* value)
{
    switch (field.kind) {
    case Kind::Bool:
        return As<bool>(value) ? 1231 : 1237;
    case Kind::Byte:
        return As<uint8_t>(value);
    case Kind::Short: {
        // The detour through uint16_t stops a negative value from spreading its sign into the
        // upper half. 5 gives 0x00050005.
        const uint32_t bits = static_cast<uint16_t>(As<int16_t>(value));
        return static_cast<int32_t>(bits | bits << 16);
    }
    case Kind::Int:
    case Kind::Float:
        // A float is hashed by its bits, just as SameValue compares it.
        return As<int32_t>(value);
    case Kind::Long:
    case Kind::Double:
        return Fold(As<int64_t>(value));
    case Kind::Text:
        return HashHelper::GetHashCode(As<std::string>(value));
    case Kind::Bytes:
        return As<Octets>(value).GetHashCode();
    case Kind::Record:
        return GetHashCode(*field.record, value);
    default:
        // Only the size counts: lists of equal length hash alike, whatever they hold.
        return static_cast<int32_t>(field.collection->size(value));
    }
}

std::string ValueText(const Field& field, const void* value)
{
    switch (field.kind) {
    case Kind::Bool:
        return As<bool>(value) ? "true" : "false";
    case Kind::Short:
        return std::to_string(As<int16_t>(value));
    case Kind::Long:
        return std::to_string(As<int64_t>(value));
    case Kind::Text:
        return As<std::string>(value);
    case Kind::Bytes:
        return As<Octets>(value).ToString();
    case Kind::Record:
        return ToString(*field.record, value);
    default:
        // For bytes and ints the hash is the value itself. A float shows its bits, so 1.0 prints
        // as 1065353216, a double its folded bits and a collection its size.
        return std::to_string(HashValue(field, value));
    }
}

bool SameValue(const Field& field, const void* a, const void* b)
{
    switch (field.kind) {
    case Kind::Bool:
        return As<bool>(a) == As<bool>(b);
    case Kind::Byte:
        return As<uint8_t>(a) == As<uint8_t>(b);
    case Kind::Short:
        return As<int16_t>(a) == As<int16_t>(b);
    case Kind::Int:
    case Kind::Float:
        // Bits are compared, not numbers: 0.0 differs from -0.0, and a NaN equals one with the
        // same bits.
        return As<int32_t>(a) == As<int32_t>(b);
    case Kind::Long:
    case Kind::Double:
        return As<int64_t>(a) == As<int64_t>(b);
    case Kind::Text:
        return As<std::string>(a) == As<std::string>(b);
    case Kind::Bytes:
        return As<Octets>(a) == As<Octets>(b);
    case Kind::Record:
        return Equals(*field.record, a, b);
    default:
        // Collections are equal only to themselves, so two separate objects with a collection
        // field differ even when the contents match.
        return a == b;
    }
}

void CopyMap(const Collection& map, void* to, void* from)
{
    for (uint32_t i = 0; i < map.size(from); ++i) {
        const void* key = map.keyAt(from, i);
        void* value = map.find(to, key);
        // A value whose key is already there is overwritten in place, so whoever holds it sees the
        // new contents.
        CopyFrom(*map.record, value ? value : map.add(to, key), map.at(from, i));
    }
    // Backwards, so that a removal doesn't shift the entries still to be looked at.
    for (uint32_t i = map.size(to); i-- > 0;)
        if (!map.find(from, map.keyAt(to, i))) map.removeAt(to, i);
}

void CopyList(const Collection& list, void* to, void* from)
{
    // Entries are overwritten by position. Copying two onto three changes the first two and
    // removes the third; copying three onto two adds one.
    const uint32_t count = list.size(from);
    for (uint32_t i = 0; i < count; ++i)
        CopyFrom(*list.record, i < list.size(to) ? list.at(to, i) : list.add(to, nullptr), list.at(from, i));
    while (list.size(to) > count)
        list.removeAt(to, list.size(to) - 1);
}

void CopyValue(const Field& field, void* to, const void* from)
{
    switch (field.kind) {
    case Kind::Bool:
    case Kind::Byte:
        *static_cast<uint8_t*>(to) = As<uint8_t>(from);
        return;
    case Kind::Short:
        *static_cast<int16_t*>(to) = As<int16_t>(from);
        return;
    case Kind::Int:
    case Kind::Float:
        *static_cast<int32_t*>(to) = As<int32_t>(from);
        return;
    case Kind::Long:
    case Kind::Double:
        *static_cast<int64_t*>(to) = As<int64_t>(from);
        return;
    case Kind::Text:
        *static_cast<std::string*>(to) = As<std::string>(from);
        return;
    case Kind::Bytes:
        *static_cast<Octets*>(to) = As<Octets>(from);
        return;
    case Kind::Record:
        CopyFrom(*field.record, to, from);
        return;
    default:
        break;
    }
    // Copying Shared handles would leave both sides holding the same entries, so shared
    // collections are copied entry by entry and the others assigned whole.
    if (!field.collection->shared)
        field.collection->assign(to, from);
    else if (field.kind == Kind::Map)
        CopyMap(*field.collection, to, const_cast<void*>(from));
    else
        CopyList(*field.collection, to, const_cast<void*>(from));
}

// A body's check field stands first in its class and is no field of the definition.
int32_t& CheckField(void* body)
{
    return *static_cast<int32_t*>(body);
}

}

const Field* Type::Find(std::string_view field) const
{
    for (const Field& candidate : fields)
        if (candidate.name == field) return &candidate;
    return nullptr;
}

int32_t GetHashCode(const Type& type, const void* object)
{
    // The order of the fields matters: two ints 1 and 2 give 33, while 2 and 1 give 63.
    uint32_t hash = 0;
    for (const Field& field : type.fields)
        hash = 31 * hash + static_cast<uint32_t>(HashValue(field, field.In(object)));
    return static_cast<int32_t>(hash);
}

std::string ToString(const Type& type, const void* object)
{
    std::string text = "(";
    for (const Field& field : type.fields) {
        if (&field != &type.fields[0]) text += ',';
        text += ValueText(field, field.In(object));
    }
    return text + ')';
}

bool Equals(const Type& type, const void* a, const void* b)
{
    // Also makes an object with collections equal to itself without a walk through its fields.
    if (a == b) return true;
    for (const Field& field : type.fields)
        if (!SameValue(field, field.In(a), field.In(b))) return false;
    return true;
}

void CopyFrom(const Type& type, void* to, const void* from)
{
    if (to == from) return;
    // The walk below doesn't reach the check field, and only the Message layout has one; in other
    // records this would touch the first field.
    if (type.layout == Layout::Message) CheckField(to) = CheckField(const_cast<void*>(from));
    for (const Field& field : type.fields)
        CopyValue(field, field.In(to), field.In(from));
}

void OctetsStream::Missing(const Type& type, void* object, uint32_t firstField) const
{
    // Without pooling there are no former values to hide.
    if (!pooled) return;
    const void* defaults = type.defaults();
    // firstField is an index into the type's fields; those before it keep what was read. If it
    // equals their number, nothing is reset.
    for (const Field& field : type.fields.subspan(firstField)) {
        // Collections are emptied whatever the defaults hold; every other kind gets its default
        // value, nested records field by field.
        if (IsCollection(field.kind))
            field.collection->clear(field.In(object));
        else
            CopyValue(field, field.In(object), field.In(defaults));
    }
}

}
