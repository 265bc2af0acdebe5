/*
 * Turns the short elements of a design into simpler ones with children and default attributes.
 * Furnish first builds the window's frame, then FurnishElement goes from the top down, rewriting
 * each node before its children, and at last Number gives out ids. The order matters: nodes added
 * on the way have to be furnished and numbered too. Defaults never replace what the design says
 * itself.
 */
#include "toolkit/design/Furnish.h"

#include "toolkit/design/Values.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>

namespace ui {

namespace {

using Attributes = std::vector<std::pair<std::string, std::string>>;

// Takes the line of the element it is made for, as it has none of its own in the file.
Design Element(std::string kind, int line, Attributes attributes, std::vector<Design> children = {})
{
    return {std::move(kind), std::move(attributes), std::move(children), line};
}

void SetDefaults(Design& element, const Attributes& defaults)
{
    for (const auto& [name, value] : defaults)
        element.SetDefault(name, value);
}

bool HasNodes(const Design& element)
{
    return std::ranges::any_of(element.children, IsNodeKind);
}

// Icon and title in a row.
void FurnishLabel(Design& label, std::string_view textStyle)
{
    const std::string style = label.Has("style") ? label.Take("style") : std::string(textStyle);
    if (HasNodes(label)) return;
    // A label with neither icon nor text still gets a title. The text and the icon's address stay
    // on the label; the children only carry names and looks.
    const bool icon = label.Has("icon"), title = label.Has("text") || !icon;
    SetDefaults(label, {{"flow", "row"}, {"gap", "12"}, {"across", "centre"}});
    if (icon) {
        Attributes attributes{{"name", "icon"}, {"size", label.Has("iconsize") ? label.Take("iconsize") : "40"}};
        if (label.Has("colour")) attributes.emplace_back("colour", label.Get("colour"));
        label.children.push_back(Element("loader", label.line, std::move(attributes)));
    }
    if (title) {
        Attributes attributes{{"name", "title"}, {"style", style}, {"lines", "1"}, {"shrink", "true"}};
        if (label.Has("align")) attributes.emplace_back("align", label.Get("align"));
        label.children.push_back(Element("text", label.line, std::move(attributes)));
    }
}

void FurnishCombo(Design& combo)
{
    SetDefaults(combo, {{"look", "combo"}, {"flow", "row"}, {"padding", "24 0"}, {"gap", "12"}, {"across", "centre"}});
    if (HasNodes(combo)) return;
    combo.children.push_back(
        Element("text", combo.line, {{"name", "title"}, {"lines", "1"}, {"shrink", "true"}, {"grow", "1"}}));
    // The title before it grows, which pushes this arrow to the far end.
    combo.children.push_back(Element("loader", combo.line, {{"icon", "down"}, {"size", "32"}, {"colour", "dim"}}));
}

void FurnishButton(Design& button)
{
    // Another name for the text, and the stronger one when both are given.
    if (button.Has("title")) button.Set("text", button.Take("title"));
    // Returns before the kind is changed below, so a combo stays a combo while check and radio
    // become buttons.
    if (button.kind == "combo") return FurnishCombo(button);
    const std::string look = button.Has("look")        ? button.Get("look")
                             : button.kind == "button" ? "secondary"
                                                       : button.kind;
    button.SetDefault("look", look);
    if (button.kind == "check" || button.kind == "radio") {
        // Has to be read from the kind before that is overwritten at the end.
        button.SetDefault("mode", button.kind);
        SetDefaults(button, {{"padding", "64 0 8 0"}});
        FurnishLabel(button, "body");
    } else if (!HasNodes(button)) {
        const bool iconAlone = button.Has("icon") && !button.Has("text");
        // What stands in the middle of a given width needs no more than a thin edge.
        const bool isGiven = button.Has("width") || button.Has("size") || button.Has("grow");
        // An icon alone goes before a given width: with both, the padding is "20 0".
        SetDefaults(button, {{"align", "centre"}, {"padding", iconAlone ? "20 0" : isGiven ? "16 0" : "32 0"}});
        // Taken off for the moment, or FurnishLabel would copy it to the title as well; the button
        // gets it back afterwards.
        const std::string align = button.Take("align");
        FurnishLabel(button, "button");
        button.SetDefault("align", align);
    }
    button.kind = "button";
}

// A button for every page of a controller: <tabs controller="Tab" titles="FRIENDS REQUESTS"/>
void FurnishTabs(Design& tabs)
{
    // The titles decide how many buttons there are: two titles for "Tab" give the pages "Tab:0"
    // and "Tab:1". Buttons beyond the last icon have none. They are only roughed out here;
    // FurnishElement completes them when it goes on to the children.
    const std::string controller = tabs.Take("controller"), titles = tabs.Take("titles"), icons = tabs.Take("icons");
    const std::string look = tabs.Has("look") ? tabs.Take("look") : "tab";
    const auto iconNames = Split(icons);
    size_t page = 0;
    for (std::string_view title : Split(titles)) {
        Design button = Element("button", tabs.line,
                                {{"look", look},
                                 {"mode", "radio"},
                                 {"text", std::string(title)},
                                 {"page", controller + ":" + std::to_string(page)}});
        if (page < iconNames.size()) button.Set("icon", std::string(iconNames[page]));
        tabs.children.push_back(std::move(button));
        page++;
    }
    // Only the presence of "down" counts, not its value.
    tabs.kind = tabs.Has("down") ? "column" : "row";
    tabs.Take("down");
    tabs.SetDefault("gap", "8");
}

// A number or nothing in a red point. Who taps it means what it stands on.
void FurnishBadge(Design& badge)
{
    SetDefaults(badge, {{"look", "badge"},
                        {"at", "centre"},
                        {"align", "centre"},
                        {"padding", "10 0"},
                        {"min", "36 36"},
                        {"touchable", "false"}});
    // Even an empty text makes FurnishLabel add a title, also beside an icon.
    badge.SetDefault("text", "");
    badge.kind = "label";
    FurnishLabel(badge, "badge");
}

// Title bar, close button and content around what the design holds.
void FurnishWindow(Design& panel)
{
    const std::string title = panel.Take("window"), close = panel.Take("close");
    // Controllers, transitions and the like stay directly under the panel; only nodes move into
    // the content, in their old order.
    std::vector<Design> content, rest;
    for (Design& child : panel.children)
        (IsNodeKind(child) ? content : rest).push_back(std::move(child));

    Design bar = Element(
        "row", panel.line, {{"look", "titlebar"}, {"height", "92"}, {"padding", "32 0 4 0"}, {"across", "centre"}},
        {Element("text", panel.line,
                 {{"name", "WindowTitle"}, {"style", "title"}, {"text", title}, {"grow", "1"}, {"lines", "1"}})});
    // The value of "close" becomes what the button's click says; without it there is no button.
    if (!close.empty())
        bar.children.push_back(Element(
            "button", panel.line, {{"name", "CloseButton"}, {"look", "quiet"}, {"icon", "close"}, {"click", close}}));
    Design inside =
        Element("column", panel.line, {{"grow", "1"}, {"padding", "28 24"}, {"gap", "20"}}, std::move(content));
    // These were meant for the content, which now stands two levels deeper, so they move there and
    // replace the values set above.
    for (const char* attribute : {"padding", "gap", "across", "align"})
        if (panel.Has(attribute)) inside.Set(attribute, panel.Take(attribute));

    panel.SetDefault("look", "window");
    // Within the frame's line.
    rest.push_back(Element("column", panel.line, {{"padding", "2"}}));
    rest.back().children.push_back(std::move(bar));
    rest.back().children.push_back(std::move(inside));
    panel.children = std::move(rest);
}

void FurnishElement(Design& element)
{
    // A reference, so it follows when the kind changes. The chain takes a single branch, so a
    // badge that has become a label isn't furnished twice.
    const std::string& kind = element.kind;
    if (kind == "button" || kind == "check" || kind == "radio" || kind == "combo")
        FurnishButton(element);
    else if (kind == "label")
        FurnishLabel(element, "body");
    else if (kind == "tabs")
        FurnishTabs(element);
    else if (kind == "badge")
        FurnishBadge(element);
    else if (kind == "list" || kind == "tree")
        SetDefaults(element, {{"flow", "column"}, {"scroll", "down"}});
    else if (kind == "space")
        element.kind = "stack", element.SetDefault("grow", "1");
    // Comes after the element's own changes, so that children just added are reached too.
    for (Design& child : element.children)
        if (IsNodeKind(child)) FurnishElement(child);
}

void Number(Design& element, int& last)
{
    for (Design& child : element.children) {
        if (!IsNodeKind(child)) continue;
        // Counts on even when the child has an id of its own, so naming one node leaves the ids of
        // the others alone.
        child.SetDefault("id", "n" + std::to_string(++last));
        int inside = 0;
        // Groups share the count of what holds them, other nodes start a new one. A row with two
        // texts, followed by a button, gives n1, n2, n3 and n4; inside the button it begins at n1
        // again.
        Number(child, IsGroupKind(child) ? last : inside);
    }
}

}

// Any kind not listed counts as a node. A new kind that is none has to be added here, or it is
// furnished, numbered and moved into a window's content.
bool IsNodeKind(const Design& element)
{
    return element.kind != "controller" && element.kind != "transition" && element.kind != "on" &&
           element.kind != "item";
}

bool IsGroupKind(const Design& element)
{
    return element.kind == "row" || element.kind == "column" || element.kind == "stack" || element.kind == "grid";
}

void Furnish(Design& component)
{
    // Looked at only for the component itself, not for elements inside it.
    if (component.Has("window")) FurnishWindow(component);
    FurnishElement(component);
    int last = 0;
    Number(component, last);
}

}
