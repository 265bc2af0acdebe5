/*
 * Parses XML into a tree of designs and reads or changes their attributes. Read hands the text to
 * pugixml, then Copy walks the elements depth first and copies all that is kept, so the parser's
 * document can go at the end. Attributes stay a plain list in order, searched from the front.
 */
#include "toolkit/design/Design.h"

#include <fmt/format.h>
#include <pugixml.hpp>

#include <algorithm>
#include <stdexcept>

namespace ui {

namespace {

// Counts lines on the way through a text.
struct Lines {
    std::string_view text;
    size_t place = 0;
    int line = 1;

    int At(ptrdiff_t offset)
    {
        for (; place < text.size() && static_cast<ptrdiff_t>(place) < offset; place++)
            line += text[place] == '\n';
        return line;
    }
};

Design Copy(const pugi::xml_node& element, Lines& lines, int depth)
{
    if (depth > 50) throw std::runtime_error("elements stand too deep in each other");
    Design design;
    design.kind = element.name();
    design.line = lines.At(element.offset_debug());
    // Takes the first piece of text directly inside the element; a piece after a child element is
    // not kept.
    design.text = element.text().get();
    for (const auto& attribute : element.attributes())
        design.attributes.emplace_back(attribute.name(), attribute.value());
    for (const auto& child : element.children())
        if (child.type() == pugi::node_element) design.children.push_back(Copy(child, lines, depth + 1));
    return design;
}

}

Design Design::Read(std::string_view xml, std::string_view file)
{
    pugi::xml_document document;
    const auto result = document.load_buffer(xml.data(), xml.size());
    if (!result)
        throw std::runtime_error(fmt::format("{}:{}: {}", file, Lines{xml}.At(result.offset), result.description()));
    Lines lines{xml};
    return Copy(document.document_element(), lines, 0);
}

const std::string& Design::Get(std::string_view attribute) const
{
    static const std::string empty;
    for (const auto& [name, value] : attributes)
        if (name == attribute) return value;
    return empty;
}

void Design::Set(std::string_view attribute, std::string value)
{
    for (auto& [name, old] : attributes) {
        if (name != attribute) continue;
        old = std::move(value);
        return;
    }
    attributes.emplace_back(attribute, std::move(value));
}

// Each goes to the very front, so defaults set one after another end up reversed: flow, then gap,
// leaves gap first.
void Design::SetDefault(std::string_view attribute, std::string_view value)
{
    // Before what the design says itself, which may build on it.
    if (!Has(attribute)) attributes.emplace(attributes.begin(), attribute, value);
}

// A missing attribute and an empty one both give an empty text; ask Has first where that matters.
std::string Design::Take(std::string_view attribute)
{
    for (auto each = attributes.begin(); each != attributes.end(); ++each) {
        if (each->first != attribute) continue;
        std::string value = std::move(each->second);
        attributes.erase(each);
        return value;
    }
    return {};
}

bool Design::Has(std::string_view attribute) const
{
    return std::ranges::any_of(attributes, [&](const auto& each) { return each.first == attribute; });
}

}
