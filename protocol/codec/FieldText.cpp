#include "protocol/codec/FieldText.h"

#include <charconv>

namespace qvio {

namespace {

template <class T>
void SetNumber(const std::string& text, void* to)
{
    T& number = *static_cast<T*>(to);
    const char* end = text.data() + text.size();
    const auto [stop, failure] = std::from_chars(text.data(), end, number);
    if (failure != std::errc() || stop != end) throw std::runtime_error("no number of that size: " + text);
}

}

void SetFromText(Kind kind, const std::string& text, void* to)
{
    switch (kind) {
    case Kind::Bool:
        *static_cast<bool*>(to) = text == "true" || text == "1";
        return;
    case Kind::Byte:
        return SetNumber<uint8_t>(text, to);
    case Kind::Short:
        return SetNumber<int16_t>(text, to);
    case Kind::Int:
        return SetNumber<int32_t>(text, to);
    case Kind::Long:
        return SetNumber<int64_t>(text, to);
    case Kind::Float:
        return SetNumber<float>(text, to);
    case Kind::Double:
        return SetNumber<double>(text, to);
    case Kind::Text:
        *static_cast<std::string*>(to) = text;
        return;
    default:
        throw std::runtime_error("records can't stand in a cell");
    }
}

}
