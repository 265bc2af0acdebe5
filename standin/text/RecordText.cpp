/*
 * Fills message records from the words of an answer, led by the field tables in Type. Read takes a
 * field's name and ReadField its value: a copy from the request, the elements of a collection, or
 * a single value, where a nested record leads back to Read. Numbers go through Reckon and texts
 * through FillIn, and both look names up with Named, in the request and the facts. The methods
 * share the cursor and `count`, which is what $n stands for while elements are repeated.
 */
#include "standin/text/RecordText.h"

#include "protocol/messages/common/map_object.h"
#include "standin/text/Sum.h"

#include <algorithm>
#include <limits>

using qvio::Field;
using qvio::Kind;
using qvio::Type;

namespace standin {

// The bound holds for one "*" alone. Nested ones multiply: 1000 records with 1000 elements each
// are a million.
static constexpr size_t MostRepeated = 100'000;

static bool IsCollection(const Field& field)
{
    return field.collection != nullptr;
}

// Record and collection are compared by address. Equal kinds alone wouldn't do: CopyValue casts
// both sides to one type, so two different records must not pass.
static bool HaveOneKind(const Field& a, const Field& b)
{
    return a.kind == b.kind && a.record == b.record && a.collection == b.collection;
}

template <class T>
static void Assign(void* to, const void* from)
{
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}

static void CopyValue(const Field& field, void* to, const void* from)
{
    // Bits are moved, not converted, so a float can share the four bytes of an int and a double
    // the eight of a long. What is left for the default is a collection, which brings its own
    // assign.
    switch (field.kind) {
    case Kind::Bool:
    case Kind::Byte:
        return Assign<uint8_t>(to, from);
    case Kind::Short:
        return Assign<int16_t>(to, from);
    case Kind::Int:
    case Kind::Float:
        return Assign<int32_t>(to, from);
    case Kind::Long:
    case Kind::Double:
        return Assign<int64_t>(to, from);
    case Kind::Text:
        return Assign<std::string>(to, from);
    case Kind::Bytes:
        return Assign<qvio::Octets>(to, from);
    case Kind::Record:
        return qvio::CopyFrom(*field.record, to, from);
    default:
        return field.collection->assign(to, from);
    }
}

RecordText::RecordText(Words& words, const Type& request, const void* asked, const Facts& facts)
    : words(words), request(request), asked(asked), facts(facts)
{
}

// Fills the named fields and leaves the others as they were. It stops before a word that starts a
// line, a "}" or an arrow and doesn't take it: that word belongs to the caller.
std::vector<const Field*> RecordText::Read(const Type& type, void* to)
{
    std::vector<const Field*> set;
    while (!words.AtEnd() && !words.Next().startsLine && !words.Next().Is("}") && !words.Next().Is("->")) {
        const std::string name = words.Take();
        const Field* field = type.Find(name);
        if (!field) words.Fail(std::string(type.name) + " has no field " + name);
        if (std::ranges::find(set, field) != set.end()) words.Fail(name + " is there twice");
        ReadField(*field, to);
        set.push_back(field);
    }
    return set;
}

// Gives the reply those fields of the request that have the same name and kind and weren't
// written. If the request has id 7 and the text is silent about id, the reply gets 7; a written
// "id 0" stays 0, since the set decides and not the value.
void RecordText::Echo(const Type& type, void* to, const std::vector<const Field*>& set) const
{
    for (const Field& field : type.fields) {
        const Field* same = request.Find(field.name);
        if (same && HaveOneKind(field, *same) && std::ranges::find(set, &field) == set.end())
            CopyValue(field, field.In(to), same->In(asked));
    }
}

void RecordText::ReadField(const Field& field, void* object)
{
    void* value = field.In(object);
    const Word& next = words.Next();
    // A $ word that is exactly a field of the request is copied as a whole, which also works for
    // lists and records. With another kind, or as part of a sum, it goes on as text to the readers
    // below.
    const Field* same = next.text.starts_with('$') ? request.Find(next.text.substr(1)) : nullptr;
    if (same && HaveOneKind(field, *same)) {
        words.Take();
        CopyValue(field, value, same->In(asked));
    } else if (IsCollection(field)) {
        ReadElements(field, value);
    } else {
        ReadValue(field.kind, field.record, value);
    }
}

double RecordText::ReadNumber()
{
    return Reckon<double>();
}

template <class Number>
Number RecordText::Reckon()
{
    // The word stands before the sum and divides its result: with now at 1'700'000'000'000,
    // "seconds now" gives 1'700'000'000. For whole numbers the rest is dropped.
    const bool isInSeconds = words.TakeIf("seconds");
    const std::string text = words.Take();
    try {
        const Number number =
            Sum(text, [this](std::string_view name) { return Named(name); }).template Reckon<Number>();
        return isInSeconds ? number / 1000 : number;
    } catch (const std::invalid_argument&) {
        words.Fail(text + " is no number");
    }
}

template <class Number>
void RecordText::SetNumber(void* to)
{
    // The number is read at full width and then compared with the field's limits. Cast at once,
    // 300 in a byte would silently become 44.
    const int64_t number = Reckon<int64_t>();
    using Limits = std::numeric_limits<Number>;
    if (number < Limits::min() || number > Limits::max())
        words.Fail(std::to_string(number) + " is too large for this field; a time in seconds is: seconds now+1h");
    *static_cast<Number*>(to) = static_cast<Number>(number);
}

void RecordText::ReadValue(Kind kind, const Type* record, void* to)
{
    switch (kind) {
    case Kind::Bool: {
        // Filling in comes first, so a text such as $name may stand for true or false as well.
        const std::string text = FillIn(words.Take());
        if (text != "true" && text != "false") words.Fail(text + " is neither true nor false");
        *static_cast<bool*>(to) = text == "true";
        return;
    }
    case Kind::Byte:
        return SetNumber<uint8_t>(to);
    case Kind::Short:
        return SetNumber<int16_t>(to);
    case Kind::Int:
        return SetNumber<int32_t>(to);
    case Kind::Long:
        return SetNumber<int64_t>(to);
    case Kind::Float:
        *static_cast<float*>(to) = static_cast<float>(Reckon<double>());
        return;
    case Kind::Double:
        *static_cast<double*>(to) = Reckon<double>();
        return;
    case Kind::Text:
        *static_cast<std::string*>(to) = FillIn(words.Take());
        return;
    case Kind::Bytes: {
        const std::string text = FillIn(words.Take());
        static_cast<qvio::Octets*>(to)->Replace({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
        return;
    }
    // A record needs its braces: Read stops at the "}" and the last Expect takes it. AddHead is
    // called only here, so it serves nested records and not the message itself.
    default:
        words.Expect("{");
        Read(*record, to);
        words.Expect("}");
        AddHead(*record, to);
    }
}

void RecordText::AddHead(const Type& record, void* to) const
{
    const Field *role = record.Find("roleId"), *head = record.Find("head");
    // Works on records that have both fields, and the casts below need roleId to be an int64_t and
    // head a std::string in each of them.
    if (!facts.headOf || !role || !head) return;
    std::string& written = *static_cast<std::string*>(head->In(to));
    // The whole record has been read by now, so the order of the two fields in the text doesn't
    // matter. A head written as "" counts as not written.
    if (written.empty()) written = facts.headOf(*static_cast<const int64_t*>(role->In(to)));
}

// Whether another element follows, or the next field.
bool RecordText::HasElement(Kind kind) const
{
    const Word& next = words.Next();
    if (words.AtEnd() || next.startsLine) return false;
    if (kind == Kind::Record) return next.Is("{");
    // Text elements must be quoted, as a bare word would look just like the next field's name.
    if (next.isQuoted || kind == Kind::Text) return next.isQuoted;
    if (kind == Kind::Bool) return next.text == "true" || next.text == "false";
    // The arrow begins with "-" and would pass for a negative number in the test below.
    if (next.text == "->") return false;
    // The first character tells a number from a name: in "ids 1 2 title" the list ends at title.
    // Sums may also begin with a $ name, now or seconds.
    return std::string_view("0123456789$-").find(next.text[0]) != std::string_view::npos ||
           next.text.starts_with("now") || next.text == "seconds";
}

void RecordText::ReadElements(const Field& field, void* collection)
{
    // A map's element starts with its key, so the key's kind decides whether another one follows.
    const Kind first = field.kind == Kind::Map ? field.collection->key : field.collection->element;
    while (HasElement(first)) {
        // Elements are repeated by reading their words again, not by copying, so that $n differs
        // in each. For this the cursor's place before the element is kept.
        const size_t place = words.Place();
        ReadElement(field, collection);
        if (!words.TakeIf("*")) continue;
        // An element may hold a repeated list of its own. The outer count is put back afterwards,
        // so $n is right again for what follows.
        const int64_t outer = count;
        const double times = ReadNumber();
        // Each repetition moves the cursor back, so the place behind the number is needed to go on
        // from there.
        const size_t end = words.Place();
        if (times < 1 || times > MostRepeated) words.Fail("that can't be repeated so often");
        // The first element was read before the "*" was seen, so counting starts at 2: "{ id $n }
        // * 3" is read again with 2 and 3. A fraction is cut, and 2.9 makes two elements.
        for (count = 2; count <= static_cast<int64_t>(times); ++count) {
            words.Return(place);
            ReadElement(field, collection);
        }
        count = outer;
        words.Return(end);
    }
}

void RecordText::ReadElement(const Field& field, void* collection)
{
    const qvio::Collection& all = *field.collection;
    // A list needs no key: add gives the place of a new element, and the value is written straight
    // into it.
    if (field.kind != Kind::Map && field.kind != Kind::Set)
        return ReadValue(all.element, all.record, all.add(collection, nullptr));

    // What a map or a set finds it by. No other record is a key.
    int64_t number = 0;
    std::string text;
    qv::MapObjId id;
    const bool isMap = field.kind == Kind::Map;
    const Kind kind = isMap ? all.key : all.element;
    // The eight bytes of number have room for a key of any number kind; a smaller one is written
    // at their start.
    void* key = &number;
    if (kind == Kind::Text) key = &text;
    if (kind == Kind::Record) key = &id;
    if (kind == Kind::Record && !isMap && all.record != &qv::MapObjId::TYPE) words.Fail("such a set needs code");
    ReadValue(kind, &qv::MapObjId::TYPE, key);
    // The key must be complete before add, which looks it up and gives null if it is already
    // there. Thus "5 * 2" fails in a set, while "$n * 2" can give two different keys.
    void* value = all.add(collection, key);
    if (!value) words.Fail("this is there twice");
    if (!isMap) return;
    words.Expect(":");
    ReadValue(all.element, all.record, value);
}

// "Soldier $n of $roleName"
std::string RecordText::FillIn(const std::string& text) const
{
    constexpr std::string_view letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    std::string filled;
    for (size_t at = 0; at < text.size();) {
        // For a plain character, end is at itself; for a lone $ it is one further, and both are
        // copied as they are. In "Soldier $n of" the $ is at 8 and end is 10, so "$n" is looked up
        // and reading goes on at the space.
        const size_t end = text[at] == '$' ? std::min(text.find_first_not_of(letters, at + 1), text.size()) : at;
        if (end <= at + 1) {
            filled += text[at++];
            continue;
        }
        filled += Named(std::string_view(text).substr(at, end - at));
        at = end;
    }
    return filled;
}

std::string RecordText::Named(std::string_view name) const
{
    // These two come before the request's fields, and the next line cuts the $ that the other
    // names begin with.
    if (name == "now") return std::to_string(facts.now);
    if (name == "$n") return std::to_string(count);
    name.remove_prefix(1);
    // The request goes before the facts: if it has a field named level, $level is that field and
    // not the player's level.
    if (const Field* field = request.Find(name)) {
        Type alone = request;
        alone.fields = {field, 1};
        // The field is printed through a type that has no other, and the first and last character,
        // the brackets, are cut off.
        const std::string inBrackets = qvio::ToString(alone, asked);
        return inBrackets.substr(1, inBrackets.size() - 2);
    }
    if (name == "roleId") return std::to_string(facts.roleId);
    if (name == "roleName") return facts.roleName;
    if (name == "gold") return std::to_string(facts.gold);
    if (name == "gem") return std::to_string(facts.gem);
    if (name == "crystal") return std::to_string(facts.crystal);
    if (name == "level") return std::to_string(facts.level);
    if (name == "exp") return std::to_string(facts.experience);
    if (name == "score") return std::to_string(facts.score);
    if (name == "scoreLevel") return std::to_string(facts.scoreLevel);
    if (name == "gangName") return facts.gangName;
    if (name == "head") return facts.head;
    if (name == "headFrame") return std::to_string(facts.headFrame);
    words.Fail("nothing has the name $" + std::string(name));
}

}
