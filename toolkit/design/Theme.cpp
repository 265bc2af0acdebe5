/*
 * Holds the built-in look as fixed tables of colours, text styles, boxes, buttons and icon shapes,
 * and draws skins and the parts of bars and marks. A lookup scans one table for an exact name and
 * hands out a pointer into it, or null, so results stay valid while the program runs and nobody
 * owns them. Only icons answer with an empty view instead of null. Skins are plain data until
 * Skin::Draw puts them on a canvas, whereas tracks and marks are drawn by code of their own.
 * Nothing here changes after startup.
 */
#include "toolkit/design/Theme.h"

#include <algorithm>
#include <span>
#include <string>

namespace ui {

using engine::Canvas;
using engine::Colour;
using engine::Paint;
using engine::Rect;
using engine::TextStyle;

namespace {

// The shift binds tighter than the mask, so each channel is cut out as one byte. 0xe2ad48 gives
// 226, 173 and 72, or about 0.89, 0.68 and 0.28. Alpha comes only from the second argument; bits
// above the lowest 24 are dropped.
constexpr Colour Hex(uint32_t rgb, float alpha = 1)
{
    return {(rgb >> 16 & 255) / 255.f, (rgb >> 8 & 255) / 255.f, (rgb & 255) / 255.f, alpha};
}

// Alpha 0 makes Skin::Draw skip a fill or an edge. An outline is skipped by its width instead, so
// None as a line goes with a width of 0.
constexpr Colour None = Hex(0, 0);
constexpr Colour Ground = Hex(0x0f1417), Panel = Hex(0x1a2126), Raised = Hex(0x263037), Line = Hex(0x3b4851);
constexpr Colour Bright = Hex(0xf1f4f2), Dim = Hex(0xa4b0b5), Faint = Hex(0x6d7a80);
constexpr Colour Accent = Hex(0xe2ad48), Green = Hex(0x7fb24d), Red = Hex(0xd8574a), Blue = Hex(0x5c9fd6);

template <class T>
struct Named {
    std::string_view name;
    T value;
};

// Taking the array by reference keeps its length N, so tables can grow without a count to
// maintain. Of two entries with the same name the first wins.
template <class T, size_t N>
const T* Find(const Named<T> (&all)[N], std::string_view name)
{
    const auto* found = std::ranges::find(all, name, &Named<T>::name);
    return found == std::end(all) ? nullptr : &found->value;
}

// "none" is a real entry: looking it up gives a transparent colour, while an unknown name gives
// null. ReadColour relies on this to accept the one and refuse the other.
constexpr Named<Colour> Colours[] = {
    {"text", Bright}, {"dim", Dim},       {"faint", Faint}, {"accent", Accent}, {"good", Green},
    {"danger", Red},  {"info", Blue},     {"white", {}},    {"black", Hex(0)},  {"ground", Ground},
    {"panel", Panel}, {"raised", Raised}, {"line", Line},   {"none", None},     {"shade", Hex(0, 0.6f)},
};

TextStyle Style(float size, Colour colour, bool bold = false)
{
    TextStyle style;
    style.size = size;
    style.colour = colour;
    style.bold = bold;
    return style;
}

// This table and the skins below are not constexpr and may be filled while the program starts, so
// static initialisers in other files must not look them up. Colours and icons are constexpr and
// ready before that. Theme::Readable is the smallest size here, and new styles should not go below
// it.
const Named<TextStyle> Texts[] = {
    {"body", Style(30, Bright)},
    {"small", Style(Theme::Readable, Dim)},
    {"title", Style(40, Bright, true)},
    {"heading", Style(34, Bright, true)},
    {"number", Style(32, Accent, true)},
    {"button", Style(32, Bright, true)},
    {"badge", Style(Theme::Readable, Bright, true)},
    {"dim", Style(30, Dim)},
    {"huge", Style(64, Bright, true)},
};

const Named<Skin> Boxes[] = {
    {"window", {Paint(Hex(0x20292f), Hex(0x161c20)), Line, 2, 14, 40}},
    {"titlebar", {Paint(Hex(0x34423f), Hex(0x263030)), None, 0, engine::Corners(12, 12, 0, 0)}},
    {"card", {Paint(Raised), None, 0, 10}},
    {"inset", {Paint(Ground), Hex(0x2b353b), 2, 10}},
    {"row", {Paint(Hex(0x232c32)), None, 0, 8}},
    {"input", {Paint(Ground), Line, 2, 10}},
    {"input focus", {Paint(Ground), Accent, 3, 10}},
    {"badge", {Paint(Red), Hex(0x161c20), 2, 100}},
    {"tooltip", {Paint(Hex(0x0b0f11)), Line, 2, 10, 24}},
    {"shade", {Paint(Hex(0x05080a, 0.72f))}},
    {"bar", {Paint(Hex(0x10161a, 0.86f)), None, 0, 0}},
    {"ground", {Paint(Hex(0x1b2327), Ground), None, 0, 0}},
    // Over a picture.
    {"chip", {Paint(Hex(0x0a0f12, 0.94f)), Hex(0xffffff, 0.12f), 2, 100}},
    {"portrait", {Paint(Hex(0x2c3a3c), Hex(0x141b1e)), Accent, 3, 16, 20}},
};

// A button in the order of Theme::State.
struct ButtonSkin {
    // FindSkin uses the number of the state as the index: Up 0, Down 1, Selected 2, Disabled 3.
    // Reordering the enum would swap the looks of all buttons, and a new state needs a longer
    // array and a skin in each entry.
    Skin states[4];
};

// Shared look of disabled buttons. It must stand above Buttons, which copies it, since variables
// of one file are initialised in the order they are written.
const Skin Off{Paint(Hex(0x252c30)), Hex(0x323b40), 2, 10};

// An empty skin draws nothing, as for "quiet" and "tab" when they are up. "bare", "check" and
// "radio" are empty in each state but still listed, so that FindSkin answers with a skin rather
// than null. The chosen "tab" is the one that uses the edge, for its bright bar.
const Named<ButtonSkin> Buttons[] = {
    {"primary",
     {{{Paint(Hex(0x6d8f45), Hex(0x587737)), Hex(0x8fb562), 2, 10},
       {Paint(Hex(0x4a652e)), Hex(0x8fb562), 2, 10},
       {Paint(Hex(0x587737)), Accent, 3, 10},
       Off}}},
    {"secondary",
     {{{Paint(Hex(0x37444c), Hex(0x2d383f)), Hex(0x50606a), 2, 10},
       {Paint(Hex(0x222b30)), Hex(0x50606a), 2, 10},
       {Paint(Hex(0x37444c)), Accent, 3, 10},
       Off}}},
    {"danger",
     {{{Paint(Hex(0xa8443a), Hex(0x8c362e)), Hex(0xd0695d), 2, 10},
       {Paint(Hex(0x6e2a24)), Hex(0xd0695d), 2, 10},
       {Paint(Hex(0x8c362e)), Accent, 3, 10},
       Off}}},
    // Over a picture: small ones, and those that tell what to do next.
    {"glass",
     {{{Paint(Hex(0x0a0f12, 0.94f)), Hex(0xffffff, 0.12f), 2, 14},
       {Paint(Hex(0x0a0f12, 0.94f)), Accent, 2, 14},
       {Paint(Hex(0x2a2718, 0.94f)), Accent, 2, 14},
       {Paint(Hex(0x0a0f12, 0.5f)), None, 0, 14}}}},
    {"tile",
     {{{Paint(Hex(0x24312f, 0.9f), Hex(0x0b1012, 0.95f)), Hex(0xffffff, 0.16f), 2, 16, 32},
       {Paint(Hex(0x1b2524, 0.95f), Hex(0x0b1012, 0.98f)), Accent, 3, 16, 12},
       {Paint(Hex(0x34352a, 0.92f), Hex(0x0b1012, 0.95f)), Accent, 3, 16, 32},
       {Paint(Hex(0x151b1d, 0.88f)), Hex(0xffffff, 0.06f), 2, 16}}}},
    {"quiet", {{{}, {Paint(Hex(0xffffff, 0.1f)), None, 0, 10}, {Paint(Hex(0xe2ad48, 0.16f)), None, 0, 10}, {}}}},
    {"tab",
     {{{},
       {Paint(Hex(0xffffff, 0.07f)), None, 0, 10},
       {Paint(Hex(0xe2ad48, 0.02f), Hex(0xe2ad48, 0.2f)), None, 0, 0, 0, Accent},
       {}}}},
    {"row",
     {{{Paint(Hex(0x232c32)), None, 0, 8},
       {Paint(Hex(0x2e3940)), None, 0, 8},
       {Paint(Hex(0x38403a)), Accent, 2, 8},
       {Paint(Hex(0x1d2428)), None, 0, 8}}}},
    {"combo", {{{Paint(Ground), Line, 2, 10}, {Paint(Raised), Line, 2, 10}, {Paint(Ground), Accent, 3, 10}, Off}}},
    {"bare", {}},
    {"check", {}},
    {"radio", {}},
};

// A ring with a seam at its top, so that its outline does not cross itself.
#define RING                                                                                                           \
    "M12 2C17.52 2 22 6.48 22 12C22 17.52 17.52 22 12 22C6.48 22 2 17.52 2 12C2 6.48 6.48 2 12 2L12 4"                 \
    "C7.58 4 4 7.58 4 12C4 16.42 7.58 20 12 20C16.42 20 20 16.42 20 12C20 7.58 16.42 4 12 4Z"

// Paths use absolute commands in a square from 0 to 24 with y pointing down. "minus" starts at 4,
// 10.5, runs to x 20, down to y 13.5 and back to x 4: a bar 16 wide and 3 high. RING joins the
// literal after it into one path. The inner outlines of the ring, "search" and "lock" run against
// the outer ones, which leaves a hole under the non-zero winding rule. The views point at
// literals, so they need no owner.
constexpr Named<std::string_view> Icons[] = {
    {"close",
     "M6.4 4.3L12 9.9L17.6 4.3L19.7 6.4L14.1 12L19.7 17.6L17.6 19.7L12 14.1L6.4 19.7L4.3 17.6L9.9 12L4.3 6.4Z"},
    {"add", "M10.5 4H13.5V10.5H20V13.5H13.5V20H10.5V13.5H4V10.5H10.5Z"},
    {"minus", "M4 10.5H20V13.5H4Z"},
    {"check", "M9.5 19L2.8 12.3L5 10.1L9.5 14.6L19 5.1L21.2 7.3Z"},
    {"left", "M15.5 4L17.6 6.1L11.7 12L17.6 17.9L15.5 20L7.5 12Z"},
    {"right", "M8.5 4L6.4 6.1L12.3 12L6.4 17.9L8.5 20L16.5 12Z"},
    {"up", "M4 15.5L6.1 17.6L12 11.7L17.9 17.6L20 15.5L12 7.5Z"},
    {"down", "M4 8.5L6.1 6.4L12 12.3L17.9 6.4L20 8.5L12 16.5Z"},
    {"back", "M11 4L13 6L8.4 10.6H21V13.4H8.4L13 18L11 20L3 12Z"},
    {"menu", "M3 5H21V8H3ZM3 10.5H21V13.5H3ZM3 16H21V19H3Z"},
    {"more", "M3 10H7V14H3ZM10 10H14V14H10ZM17 10H21V14H17Z"},
    {"search", "M10 2C14.4 2 18 5.6 18 10C18 11.8 17.4 13.5 16.4 14.8L22 20.4L20.4 22L14.8 16.4C13.5 17.4 11.8 18 10 18"
               "C5.6 18 2 14.4 2 10C2 5.6 5.6 2 10 2L10 4.4C6.9 4.4 4.4 6.9 4.4 10C4.4 13.1 6.9 15.6 10 15.6"
               "C13.1 15.6 15.6 13.1 15.6 10C15.6 6.9 13.1 4.4 10 4.4Z"},
    {"settings", "M3 6H13V4H16V10H13V8H3ZM18 6H21V8H18ZM3 16H6V14H9V20H6V18H3ZM11 16H21V18H11Z"},
    {"user",
     "M12 2.5C14.5 2.5 16.5 4.5 16.5 7C16.5 9.5 14.5 11.5 12 11.5C9.5 11.5 7.5 9.5 7.5 7C7.5 4.5 9.5 2.5 12 2.5Z"
     "M3.5 21.5C3.5 16 7 13.5 12 13.5C17 13.5 20.5 16 20.5 21.5Z"},
    {"users", "M8.5 4C10.7 4 12.5 5.8 12.5 8C12.5 10.2 10.7 12 8.5 12C6.3 12 4.5 10.2 4.5 8C4.5 5.8 6.3 4 8.5 4Z"
              "M1 20.5C1 15.8 4 13.5 8.5 13.5C13 13.5 16 15.8 16 20.5Z"
              "M16.5 5C18.4 5 20 6.6 20 8.5C20 10.4 18.4 12 16.5 12C15.6 12 14.7 11.6 14.1 11C14.7 10.1 15 9.1 15 8"
              "C15 7 14.7 6.1 14.2 5.8C14.9 5.3 15.7 5 16.5 5Z"
              "M15.8 13.6C20.2 13.4 23 15.6 23 20H18.4C18.4 17.3 17.5 15.1 15.8 13.6Z"},
    {"mail", "M2 5H22L12 13ZM2 7.6L12 15.6L22 7.6V19H2Z"},
    {"chat", "M3 3.5H21V17H12.5L7 21.5V17H3Z"},
    {"flag", "M4 2.5H6.5V3.5H20L17 8.5L20 13.5H6.5V21.5H4Z"},
    {"star", "M12 2L15 8.6L22 9.4L16.8 14.2L18.2 21.2L12 17.7L5.8 21.2L7.2 14.2L2 9.4L9 8.6Z"},
    {"shield", "M12 2L20.5 5V11.5C20.5 16.5 17 20.3 12 22C7 20.3 3.5 16.5 3.5 11.5V5Z"},
    {"sword",
     "M21.5 2.5L20.5 7L11.3 16.2L13 17.9L11.4 19.5L8.8 16.9L5 20.7L3.3 19L7.1 15.2L4.5 12.6L6.1 11L7.8 12.7L17 3.5Z"},
    {"target", RING "M11 0.5H13V7H11ZM11 17H13V23.5H11ZM0.5 11H7V13H0.5ZM17 11H23.5V13H17Z"},
    {"home", "M12 2.5L22.5 11.5H19.5V21H14V14.5H10V21H4.5V11.5H1.5Z"},
    {"factory", "M2 21V9L8 13V9L14 13V3H18.5V13H22V21Z"},
    {"coin", RING "M12 7L17 12L12 17L7 12Z"},
    {"drop", "M12 2C15.5 6.8 18.5 10.3 18.5 14.5C18.5 18.4 15.6 21.5 12 21.5C8.4 21.5 5.5 18.4 5.5 14.5C5.5 10.3 8.5 "
             "6.8 12 2Z"},
    {"steel", "M7.5 5H16.5L18.5 11H5.5ZM3.5 13H11L12.5 19.5H1.5ZM13 13H20.5L22.5 19.5H14.5Z"},
    {"gem", "M6.5 3.5H17.5L22 9.5L12 21.5L2 9.5Z"},
    {"lock", "M5 10.5H6.5V8C6.5 4.7 9 2.5 12 2.5C15 2.5 17.5 4.7 17.5 8V10.5H19V21.5H5ZM9 10.5H15V8"
             "C15 6.2 13.6 5 12 5C10.4 5 9 6.2 9 8Z"},
    {"clock", RING "M11 6.5H13V11.6L16.6 15.2L15.2 16.6L11 12.4Z"},
    {"info", RING "M10.8 10.5H13.2V17.5H10.8ZM10.8 6.5H13.2V9H10.8Z"},
    {"help",
     RING "M8.3 9.6C8.3 7.4 9.9 6.2 12 6.2C14.1 6.2 15.8 7.4 15.8 9.4C15.8 11.8 13.2 12 13.2 14H10.9"
          "C10.9 11.4 13.4 11 13.4 9.5C13.4 8.7 12.8 8.2 12 8.2C11.2 8.2 10.6 8.7 10.6 9.6ZM10.9 15.4H13.2V17.7H10.9Z"},
    {"warning", "M12 2.5L23 21.5H1Z"},
    {"bell",
     "M12 2C13 2 13.7 2.7 13.7 3.7C16.7 4.5 18.5 7 18.5 10.5V15.5L20.5 18.5H3.5L5.5 15.5V10.5"
     "C5.5 7 7.3 4.5 10.3 3.7C10.3 2.7 11 2 12 2ZM9.5 20H14.5C14.5 21.4 13.4 22.3 12 22.3C10.6 22.3 9.5 21.4 9.5 20Z"},
    {"gift", "M3 11.5H11V21.5H3ZM13 11.5H21V21.5H13ZM2 6H22V10H2ZM12 6L6.5 2L5 4.5L7.5 6ZM12 6L17.5 2L19 4.5L16.5 6Z"},
    {"cart", "M1.5 3H5.5L6.3 6H22L19.5 15H8.5L8 17.5H20V19.5H5.5L6.5 14.5L4 5H1.5ZM7 20.5H10V23H7ZM16 20.5H19V23H16Z"},
    {"map", "M2.5 5L8 3V18.5L2.5 20.5ZM9.5 3L14.5 5.5V21L9.5 18.5ZM16 5.5L21.5 3.5V19L16 21Z"},
    {"trophy", "M6.5 2.5H17.5V4.5H21.5C21.5 9 19.8 11.3 16.8 11.8C16 13.5 14.8 14.6 13.2 15V18.5H17V21.5H7V18.5H10.8V15"
               "C9.2 14.6 8 13.5 7.2 11.8C4.2 11.3 2.5 9 2.5 4.5H6.5Z"},
    {"crown", "M2.5 6L7.5 10.5L12 4L16.5 10.5L21.5 6L19.5 19H4.5Z"},
    {"refresh", "M12 4C15 4 17.6 5.6 19 8L21.5 5.5V13H14L17 10C16 8.1 14.1 7 12 7C9.2 7 7 9.2 7 12C7 14.8 9.2 17 12 17"
                "C13.7 17 15.2 16.2 16.1 14.9H19.5C18.3 17.9 15.4 20 12 20C7.6 20 4 16.4 4 12C4 7.6 7.6 4 12 4Z"},
    {"play", "M6 3.5L20.5 12L6 20.5Z"},
    {"pause", "M5 4H10V20H5ZM14 4H19V20H14Z"},
    {"copy", "M8 2H21.5V16.5H8ZM2.5 7.5H6V18.5H16V22H2.5Z"},
    {"edit", "M3 21L4 16.5L15.5 5L19 8.5L7.5 20ZM17 3.5L18.5 2L22 5.5L20.5 7Z"},
    {"trash", "M9 2.5H15V4.5H20V7H4V4.5H9ZM5.5 8.5H18.5L17.5 21.5H6.5Z"},
    {"share", "M13 4L22 11.5L13 19V14.5C8 14.5 4.5 16 2 19.5C3 13.5 6.5 9.5 13 8.5Z"},
    {"book", "M2.5 4C6 3.2 9 3.6 11.2 5V20.5C9 19.1 6 18.8 2.5 19.5ZM12.8 5C15 3.6 18 3.2 21.5 4V19.5C18 18.8 15 19.1 "
             "12.8 20.5Z"},
    {"filter", "M2.5 4H21.5L14.5 12.5V20L9.5 17.5V12.5Z"},
    {"sound", "M3 9H7L12.5 4V20L7 15H3ZM15 8C17 9.5 17 14.5 15 16ZM17.5 5C22 8.5 22 15.5 17.5 19L16.5 17.5C20 14.5 20 "
              "9.5 16.5 6.5Z"},
    {"heart", "M12 21L3.6 12.4C1.4 10 1.5 6.5 3.8 4.6C6.2 2.6 9.8 3.1 12 6C14.2 3.1 17.8 2.6 20.2 4.6C22.5 6.5 22.6 10 "
              "20.4 12.4Z"},
    {"tank", "M6 6H14V8H23V10H14V12H6ZM2.5 13H21.5L23 16L20.5 20H3.5L1 16Z"},
    {"plane",
     "M12 1.5C13.2 1.5 13.7 3 13.7 4.5V9L22.5 14.5V17L13.7 14.5V19L16.5 21V22.5L12 21.5L7.5 22.5V21L10.3 19V14.5"
     "L1.5 17V14.5L10.3 9V4.5C10.3 3 10.8 1.5 12 1.5Z"},
    {"ship", "M10.5 3H13.5V6.5H17V11H20.5V13H23L20 20H4L1 13H6V8.5H10.5Z"},
    {"radar",
     "M12 12L12 2C17.5 2 22 6.5 22 12ZM12 22C6.5 22 2 17.5 2 12C2 8.6 3.7 5.6 6.3 3.8L7.7 5.7C5.7 7.1 4.4 9.4 4.4 12"
     "C4.4 16.2 7.8 19.6 12 19.6C15.4 19.6 18.3 17.3 19.2 14.2H21.8C20.7 18.7 16.8 22 12 22Z"},
    {"circle", "M12 2C17.52 2 22 6.48 22 12C22 17.52 17.52 22 12 22C6.48 22 2 17.52 2 12C2 6.48 6.48 2 12 2Z"},
};

#undef RING

}

const Colour* Theme::FindColour(std::string_view name)
{
    return Find(Colours, name);
}

const TextStyle* Theme::FindText(std::string_view name)
{
    return Find(Texts, name);
}

// Buttons are searched first, so a name in both tables, such as "row", gets the button's states.
// For a box the state has no effect: a focused input must be asked for as "input focus".
const Skin* Theme::FindSkin(std::string_view name, State state)
{
    if (const ButtonSkin* button = Find(Buttons, name)) return &button->states[static_cast<int>(state)];
    return Find(Boxes, name);
}

std::string_view Theme::FindIcon(std::string_view name)
{
    const std::string_view* icon = Find(Icons, name);
    return icon ? *icon : std::string_view();
}

void Skin::Draw(Canvas& canvas, const Rect& rect) const
{
    // No corner may exceed half the shorter side, or neighbouring arcs would overlap. A box of 200
    // by 60 allows 30, so corners of 10 stay and corners of 100 become 30.
    const float most = std::min(rect.width, rect.height) / 2;
    const engine::Corners round{std::min(corners.topLeft, most), std::min(corners.topRight, most),
                                std::min(corners.bottomRight, most), std::min(corners.bottomLeft, most)};
    // Each step paints over the one before, so the shadow has to come first. It sinks by a quarter
    // of its size: 10 for a shadow of 40.
    if (shadow > 0) canvas.Shadow(rect.Moved({0, shadow / 4}), shadow, Hex(0, 0.5f), round);
    // One visible end of the gradient is enough, so a fill that fades in from nothing is still
    // drawn.
    if (fill.from.a > 0 || fill.to.a > 0) canvas.Fill(rect, fill, round);
    if (lineWidth > 0) canvas.Outline(rect, lineWidth, line, round);
    // The bar lies inside the box, on its last 5 units, and covers the outline there. It gets no
    // round corners, so it suits skins with square ones.
    if (edge.a > 0) canvas.Fill({rect.x, rect.Bottom() - 5, rect.width, 5}, edge);
}

// Draws the empty groove with fully round ends. DrawReached goes on top afterwards with the same
// rect, and leaves a rim of the groove visible.
void Theme::DrawTrack(Canvas& canvas, const Rect& rect)
{
    const float round = std::min(rect.width, rect.height) / 2;
    canvas.Fill(rect, Hex(0x0b0f11), round);
    canvas.Outline(rect, 2, Line, round);
}

void Theme::DrawReached(Canvas& canvas, const Rect& rect, float share, Colour colour)
{
    // The rim is a fifth of the thickness but at most 4: a track 10 thick gets 2, one of 40 gets
    // 4.
    const float thickness = std::min(rect.width, rect.height), frame = std::min(4.f, thickness / 5);
    const Rect inside = rect.Inset(frame);
    // Without this, the minimum width below would show a dot even for a share of 0.
    if (share <= 0 || inside.IsEmpty()) return;
    // The filled part is at least as long as it is high, so that its round ends keep their shape.
    // In a track of 300 by 20 the inside is 292 by 12: half gives 146, while 0.01 would give 2.92
    // and is raised to 12. The inner min keeps a narrow track from overflowing. The share is not
    // capped here, so callers pass at most 1.
    const float width = std::max(inside.width * share, std::min(inside.height, inside.width));
    // The gradient ends in the same colour at 78 percent brightness with its alpha kept. Taking
    // the rim off the radius, 10 - 4 = 6 in that track, keeps the ends parallel to the groove's.
    canvas.Fill({inside.x, inside.y, width, inside.height},
                Paint(colour, {colour.r * 0.78f, colour.g * 0.78f, colour.b * 0.78f, colour.a}), thickness / 2 - frame);
}

void Theme::DrawMark(Canvas& canvas, const Rect& rect, bool round, bool selected)
{
    // Half the width makes a circle only when the rect is square, so round marks need a square
    // one.
    const float corners = round ? rect.width / 2 : 8;
    // A chosen square mark turns green as a whole and carries a dark tick; a round one keeps its
    // dark ground and gets a green dot.
    canvas.Fill(rect, selected && !round ? Green : Ground, corners);
    canvas.Outline(rect, 3, selected ? Green : Hex(0x61727c), corners);
    if (!selected) return;
    // The insets scale with the mark: at a width of 40 the dot is inset by 10 and 20 wide, the
    // tick inset by 5.6 and 28.8 wide.
    if (round)
        canvas.Ellipse(rect.Inset(rect.width * 0.25f), Green);
    else
        canvas.Icon(FindIcon("check"), rect.Inset(rect.width * 0.14f), Ground);
}

}
