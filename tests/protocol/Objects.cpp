/*
 * Makes, fills and finds objects of types known only by their descriptions. FillAtRandom gives
 * each field to RandomValue, which returns to FillAtRandom for a record and goes to
 * RandomCollection for a collection, so one call fills the whole tree. The numbers come from the
 * caller's generator, whose state moves on with each draw. FindType walks the same descriptions to
 * gather the types by name.
 */
#include "tests/protocol/Objects.h"

#include "protocol/codec/FieldText.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/common/map.h"
#include "protocol/messages/ls/test.h"

#include <map>

using namespace qvio;

namespace {

// A name that is already in the map ends the walk, so a type that holds itself doesn't recurse
// forever. Null is accepted because a field without a record passes it.
void Collect(const Type* type, std::map<std::string_view, const Type*>& found)
{
    if (!type || !found.emplace(type->name, type).second) return;
    for (const Field& field : type->fields) {
        Collect(field.record, found);
        if (field.collection) Collect(field.collection->record, found);
    }
}

void RandomValue(Kind kind, const Type* record, const Collection* collection, void* value, std::mt19937& random);

void RandomCollection(const Collection& collection, Kind kind, void* value, std::mt19937& random)
{
    // Zero to three elements are drawn, so empty collections occur too.
    for (uint32_t count = random() % 4; count > 0; --count) {
        int64_t number = 0;
        std::string text;
        Body record;
        const Kind keyKind = kind == Kind::Map ? collection.key : collection.element;
        // Eight bytes are room for a key of any number kind, up to Long and Double. Text and
        // records need objects of their own.
        void* key = &number;
        if (keyKind == Kind::Text) key = &text;
        if (keyKind == Kind::Record) {
            // Value records of ids and positions are the only record keys.
            static const Type* const keys[] = {&qv::MapObjId::TYPE, &qv::Item::TYPE};
            const Type* type = kind == Kind::Set ? collection.record : keys[0];
            record = New(*type);
            key = record.Get();
            FillAtRandom(*type, key, random);
        } else {
            // Number and text keys use neither description. A key that was itself a collection
            // would dereference the null pointer.
            RandomValue(keyKind, nullptr, nullptr, key, random);
        }
        void* element = collection.add(value, key);
        // No collection is passed on, so an element can't be a collection itself.
        if (element && kind != Kind::Set) RandomValue(collection.element, collection.record, nullptr, element, random);
    }
}

void RandomValue(Kind kind, const Type* record, const Collection* collection, void* value, std::mt19937& random)
{
    // Besides the empty text there are characters of two, three and four bytes in UTF-8, where the
    // length in bytes differs from the number of characters.
    static const char* const texts[] = {"", "abc", "Größe", "командир", "جيش", "第一军", "🚀 to the front", "##KEY"};
    // The generator gives 32 bits at a time, so two draws make one number of 64. Shorter kinds
    // keep its low bits.
    const int64_t number = static_cast<int64_t>(random()) << 32 | random();
    switch (kind) {
    case Kind::Bool:
        *static_cast<bool*>(value) = number & 1;
        return;
    case Kind::Byte:
        *static_cast<uint8_t*>(value) = static_cast<uint8_t>(number);
        return;
    case Kind::Short:
        *static_cast<int16_t*>(value) = static_cast<int16_t>(number);
        return;
    case Kind::Int:
    // A float gets random bits rather than a random number and may be a NaN, which isn't equal to
    // itself. Compare such objects by their bytes or text, not by their values.
    case Kind::Float:
        *static_cast<int32_t*>(value) = static_cast<int32_t>(number);
        return;
    case Kind::Long:
    case Kind::Double:
        *static_cast<int64_t*>(value) = number;
        return;
    case Kind::Text:
        *static_cast<std::string*>(value) = texts[random() % std::size(texts)];
        return;
    case Kind::Bytes: {
        const std::vector<uint8_t> bytes(random() % 200, static_cast<uint8_t>(number));
        static_cast<Octets*>(value)->Replace(bytes);
        return;
    }
    case Kind::Record:
        FillAtRandom(*record, value, random);
        return;
    default:
        RandomCollection(*collection, kind, value, random);
    }
}

}

const Type* FindType(std::string_view name)
{
    // Built at the first call and kept. The map's keys are views of the names in the types, which
    // must therefore live as long as it does.
    static const std::map<std::string_view, const Type*> types = [] {
        std::map<std::string_view, const Type*> found;
        for (const ProtocolItem& item : ProtocolConfig::LoadPrococols())
            Collect(item._p, found);
        for (const Type* type :
             {&qv::TestBean::TYPE, &qv::RelationType::TYPE, &qv::GoodsType::TYPE, &qv::EFacilityAvailable::TYPE})
            Collect(type, found);
        return found;
    }();
    const auto type = types.find(name);
    return type == types.end() ? nullptr : type->second;
}

Body New(const Type& type)
{
    return Body(type, type.make(false));
}

void SetField(const Type& type, void* object, std::string_view path, std::string_view value)
{
    // For "curpos.x" the dot is at 6: "curpos" is found here, and the call for its record gets
    // "x". Each step before the last must be a record.
    const size_t dot = path.find('.');
    const Field* field = type.Find(path.substr(0, dot));
    if (!field) throw std::invalid_argument(std::string(type.name) + " has no field " + std::string(path));
    void* target = field->In(object);
    if (dot != std::string_view::npos) return SetField(*field->record, target, path.substr(dot + 1), value);
    SetFromText(field->kind, std::string(value), target);
}

void FillAtRandom(const Type& type, void* object, std::mt19937& random)
{
    for (const Field& field : type.fields)
        RandomValue(field.kind, field.record, field.collection, field.In(object), random);
}

Octets Encoded(const Type& type, const void* object)
{
    OctetsStream os;
    type.marshal(object, os);
    return os.TakeWritten();
}
