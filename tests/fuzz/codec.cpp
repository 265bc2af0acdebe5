/*
 * Tries the reading and writing of the registered protocol types. Seeds fills one body per type
 * and writes it behind the type's id; TryInput finds the type by that id, reads the rest and
 * writes the result again. The filling follows the types' own descriptions, so a new type needs
 * nothing here.
 */
#include "tests/fuzz/Fuzz.h"

#include "protocol/codec/Registry.h"

#include <random>

using namespace qvio;

// A type id, then the bytes that are read as its body.

namespace {

void Fill(const Type& type, void* object, int depth);

// Every collection with one element, so that damage reaches what elements hold.
void FillField(const Field& field, void* object, int depth)
{
    void* value = field.In(object);
    if (field.kind == Kind::Text) *static_cast<std::string*>(value) = "text";
    if (field.kind == Kind::Record) Fill(*field.record, value, depth);
    if (!field.collection) return;
    // Zeros serve as a key or element of other kinds, but text needs a real std::string.
    alignas(16) static const char zero[256] = {};
    static const std::string text = "key";
    const bool texts = (field.kind == Kind::Map ? field.collection->key : field.collection->element) == Kind::Text;
    void* element = field.collection->add(value, texts ? static_cast<const void*>(&text) : zero);
    // An element of a set is left alone, since a change could make the set lose it.
    if (element && field.collection->record && field.kind != Kind::Set)
        Fill(*field.collection->record, element, depth + 1);
}

void Fill(const Type& type, void* object, int depth)
{
    // Elements may hold their own type again and would never end. A record within a record keeps
    // the depth, as it can't contain itself by value.
    if (depth > 3) return;
    for (const Field& field : type.fields)
        FillField(field, object, depth);
}

}

std::vector<FuzzInput> Seeds()
{
    std::vector<FuzzInput> seeds;
    for (const ProtocolItem& item : ProtocolConfig::LoadPrococols()) {
        const Body body(*item._p, item._p->make(false));
        Fill(*item._p, body.Get(), 0);
        OctetsStream os;
        os.Marshal(item._id);
        item._p->marshal(body.Get(), os);
        seeds.emplace_back(os.Written().begin(), os.Written().end());
    }
    return seeds;
}

void TryInput(std::span<const uint8_t> input)
{
    OctetsStream os(input);
    const ProtocolItem* item = ProtocolConfig::Find(os.Unmarshal_int());
    // The id takes four bytes, and subspan(4) requires that many.
    if (!item || input.size() < 4) return;
    try {
        const Body body = item->Unmarshal(input.subspan(4));
        item->Marshal(body);
    } catch (const MarshalException&) {
    }
}
