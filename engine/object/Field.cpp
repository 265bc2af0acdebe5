/*
 * Turns texts from files into field values, and finds the copy that belongs to something copied.
 * Field::Read reaches the ReadValue overload that fits the member's type, and lists are cut by
 * TakePart before their parts are read one by one. The result tells whether the text fitted, but a
 * failed read may already have changed the value.
 */
#include "engine/object/Field.h"

#include "engine/object/Object.h"

#include <charconv>

namespace engine {

namespace {

template <class Number>
bool ReadNumber(std::string_view text, Number& value)
{
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Text left over is a failure: "12px" gives false, though value is 12 by then.
    return error == std::errc() && end == text.data() + text.size();
}

// Numbers divided by blanks.
template <class Vector>
bool ReadVector(std::string_view text, Vector& value)
{
    for (int i = 0; i < Vector::length(); i++) {
        // With nothing but blanks left, min cuts npos down to the size. The number is then empty
        // and fails, so "1 2" is no Vector3.
        text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
        const size_t end = std::min(text.find(' '), text.size());
        if (!ReadNumber(text.substr(0, end), value[i])) return false;
        text.remove_prefix(end);
    }
    // Blanks may follow, but a fourth number in a Vector3 fails.
    return text.find_first_not_of(' ') == text.npos;
}

template <class T>
T* FindIn(const std::unordered_map<uint32_t, T*>& copies, const Life& from)
{
    const auto found = copies.find(from.place);
    return found == copies.end() || !from.HasMemory() ? nullptr : found->second;
}

}

Object* Copies::FindObject(const Life& from) const
{
    return FindIn(objects, from);
}

Component* Copies::FindComponent(const Life& from) const
{
    return FindIn(components, from);
}

bool ReadValue(std::string_view text, Object&, bool& value)
{
    value = text == "true";
    return value || text == "false";
}

bool ReadValue(std::string_view text, Object&, int32_t& value)
{
    return ReadNumber(text, value);
}

bool ReadValue(std::string_view text, Object&, int64_t& value)
{
    return ReadNumber(text, value);
}

bool ReadValue(std::string_view text, Object&, float& value)
{
    return ReadNumber(text, value);
}

bool ReadValue(std::string_view text, Object&, double& value)
{
    return ReadNumber(text, value);
}

bool ReadValue(std::string_view text, Object&, std::string& value)
{
    value = text;
    return true;
}

bool ReadValue(std::string_view text, Object&, Vector2& value)
{
    return ReadVector(text, value);
}

bool ReadValue(std::string_view text, Object&, Vector3& value)
{
    return ReadVector(text, value);
}

bool ReadValue(std::string_view text, Object&, Colour& value)
{
    const auto colour = Colour::FromText(text);
    if (colour) value = *colour;
    return colour.has_value();
}

bool ReadValue(std::string_view text, Object& top, Ref<Object>& value)
{
    // A path that leads nowhere leaves value as none.
    value = text == "." ? Ref<Object>(&top) : top.Find(text);
    return bool(value);
}

std::string_view TakePart(std::string_view& text)
{
    const std::string_view part = text.substr(0, text.find(','));
    // The extra one takes the comma along; the last part has none, hence the min.
    text.remove_prefix(std::min(part.size() + 1, text.size()));
    const size_t begin = std::min(part.find_first_not_of(' '), part.size());
    // In a part of blanks only, begin is its size and the count wraps around to a huge number,
    // which substr cuts to an empty part.
    return part.substr(begin, part.find_last_not_of(' ') + 1 - begin);
}

}
