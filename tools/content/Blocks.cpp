/*
 * Replaces each use of a block in a design by a filled copy of what the block holds. Add has to be
 * given the blocks first; WriteOut then walks the design, has Make fill a copy for each use, and
 * walks that copy again, since blocks may use blocks. Controllers that come along are gathered on
 * the way and end up directly below the design's root. ToXml turns a design into text.
 */
#include "tools/content/Blocks.h"

#include "toolkit/design/Furnish.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

namespace content {

using ui::Design;

namespace {

void FillChildren(Design& element, const Design& block, const Design& use);

// "$icon" gives way to what the use says about it, or to what the block says.
std::string Fill(const std::string& text, const Design& block, const Design& use)
{
    std::string filled;
    for (size_t i = 0; i < text.size(); i++) {
        size_t end = i + 1;
        // The name is the longest run of small letters: "$icons" asks for "icons", never for
        // "icon". A name that the block doesn't declare leaves the "$" and what follows as they
        // stand.
        while (text[i] == '$' && end < text.size() && text[end] >= 'a' && text[end] <= 'z')
            end++;
        const std::string name = text.substr(i + 1, end - i - 1);
        if (name.empty() || !block.Has(name)) {
            filled += text[i];
            continue;
        }
        filled += use.Has(name) ? use.Get(name) : block.Get(name);
        // The loop's own step then goes on right behind the name. What was put in isn't searched
        // for "$" again.
        i = end - 1;
    }
    return filled;
}

// What asks for something that isn't there is left out: an attribute by itself, an element with its "if".
bool Fill(Design& element, const Design& block, const Design& use)
{
    // Faults found later so point to the place of use, not into the block.
    element.line = use.line;
    std::vector<std::pair<std::string, std::string>> attributes;
    for (auto& [name, value] : element.attributes) {
        const bool asks = value.find('$') != value.npos;
        if (asks) value = Fill(value, block, use);
        // With bind="$bind" and no value from either side, the attribute goes; one written as
        // empty in the block stays. An "if" is kept even when empty, because the check below needs
        // to see it.
        if (!asks || !value.empty() || name == "if") attributes.emplace_back(name, std::move(value));
    }
    element.attributes = std::move(attributes);
    if (element.Has("if") && element.Take("if").empty()) return false;
    FillChildren(element, block, use);
    return true;
}

void FillChildren(Design& element, const Design& block, const Design& use)
{
    std::vector<Design> children;
    for (Design& child : element.children)
        if (Fill(child, block, use)) children.push_back(std::move(child));
    element.children = std::move(children);
}

// Where the block says <slot/>.
bool PutIntoSlot(Design& element, const std::vector<Design>& content)
{
    for (auto child = element.children.begin(); child != element.children.end(); ++child) {
        if (child->kind == "slot") {
            // Inserting invalidates the iterator, so the search has to end here. The first slot,
            // depth first, takes everything.
            element.children.insert(element.children.erase(child), content.begin(), content.end());
            return true;
        }
        if (PutIntoSlot(*child, content)) return true;
    }
    return false;
}

bool HasController(const Design& element, const std::string& name)
{
    return std::ranges::any_of(element.children, [&](const Design& child) {
        return (child.kind == "controller" && child.Get("name") == name) || HasController(child, name);
    });
}

}

void Blocks::Add(const Design& block)
{
    const std::string& name = block.Get("name");
    Design kept = block;
    // Were the name kept, it would count as declared by the block, and Make would not pass a use's
    // own "name" on to the top node.
    kept.Take("name");
    if (!blocks.emplace(name, std::move(kept)).second) throw std::runtime_error("there is another block " + name);
}

void Blocks::WriteOut(Design& design) const
{
    const int line = design.line;
    std::vector<Design> controllers;
    Design around;
    // Wrapped, so that the root can be a block's use too and be replaced like any child.
    around.children.push_back(std::move(design));
    WriteOut(around, controllers, 0);
    if (around.children.empty()) throw std::runtime_error(fmt::format("{}: there is nothing in the block", line));
    design = std::move(around.children[0]);
    // Asked anew after each insertion: two uses of a block leave one controller of a name, and one
    // that the design has itself wins. Each goes to the front, so a and b end up as b, a.
    for (Design& each : controllers)
        if (!HasController(design, each.Get("name"))) design.children.insert(design.children.begin(), std::move(each));
}

void Blocks::WriteOut(Design& element, std::vector<Design>& controllers, int depth) const
{
    constexpr int Deepest = 20;
    // Gathered apart, as one use may give no node, one or several.
    std::vector<Design> written;
    for (Design& child : element.children) {
        const auto block = blocks.find(child.kind);
        if (block == blocks.end()) {
            WriteOut(child, controllers, depth);
            written.push_back(std::move(child));
            continue;
        }
        // Depth counts blocks within blocks, not elements within elements. A block that uses
        // itself would go on without end but for this.
        if (depth == Deepest) throw std::runtime_error(fmt::format("{}: <{}> contains itself", child.line, child.kind));
        Design made = Make(block->second, child);
        WriteOut(made, controllers, depth + 1);
        // Only controllers directly in the block move to the root; those further inside stay where
        // they are.
        for (Design& each : made.children)
            (each.kind == "controller" ? controllers : written).push_back(std::move(each));
    }
    element.children = std::move(written);
}

Design Blocks::Make(const Design& block, const Design& use)
{
    Design made = block;
    // Done before the use's attributes and children come in, so a "$" in those isn't filled from
    // this block.
    FillChildren(made, block, use);
    const auto top = std::ranges::find_if(made.children, ui::IsNodeKind);
    // Without a node there is nothing to carry the use's attributes and children, and they are
    // dropped.
    if (top == made.children.end()) return made;
    // What the block doesn't ask for is meant for its top.
    for (const auto& [name, value] : use.attributes) {
        if (block.Has(name)) continue;
        // Two conditions are joined, "a" and "b" to "a b", instead of the use's replacing the
        // block's. Other attributes of the use win.
        top->Set(name, name == "show" && top->Has("show") ? top->Get("show") + " " + value : value);
    }
    std::vector<Design> nodes;
    for (const Design& child : use.children)
        (ui::IsNodeKind(child) ? nodes : top->children).push_back(child);
    // Without a slot the nodes go behind the top's own children.
    if (!PutIntoSlot(*top, nodes)) top->children.insert(top->children.end(), nodes.begin(), nodes.end());
    return made;
}

static std::string Escape(std::string_view text)
{
    std::string escaped;
    for (char each : text) {
        const char* sign = each == '&' ? "&amp;" : each == '<' ? "&lt;" : each == '"' ? "&quot;" : nullptr;
        // An XML reader turns a plain line break in an attribute into a space; the character
        // reference survives.
        if (each == '\n') sign = "&#10;";
        if (sign)
            escaped += sign;
        else
            escaped += each;
    }
    return escaped;
}

std::string ToXml(const Design& design)
{
    std::string xml = "<" + design.kind;
    for (const auto& [name, value] : design.attributes)
        xml += fmt::format(" {}=\"{}\"", name, Escape(value));
    xml += ">" + Escape(design.text);
    for (const Design& child : design.children)
        xml += ToXml(child);
    return xml + "</" + design.kind + ">\n";
}

}
