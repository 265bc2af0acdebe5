/*
 * Finds texts that leave their place, cover something else, break inside a word or can't be read.
 * The constructor walks a design and the component built from it side by side and lists what it
 * finds as spots, where the content of a spot follows right behind it; the later steps use indexes
 * into that list. Run measures the pages with the designed texts, then again with long ones, and
 * compares the two. Read keeps the texts of the language that is set and judges how large they
 * came out. Both change texts in the component and don't restore them all, so it should be thrown
 * away afterwards.
 */
#include "tools/content/Trial.h"

#include "toolkit/design/Furnish.h"
#include "toolkit/design/Package.h"
#include "toolkit/design/Theme.h"
#include "toolkit/design/Values.h"
#include "toolkit/stage/Group.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/TextInput.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <set>
#include <vector>

namespace content {

using engine::Rect;
using engine::Vector2;
using ui::Design;
using ui::Ref;

namespace {

// Smaller steps over an edge nobody sees.
constexpr float Tolerance = 3;
// Rows that a list gets when its design doesn't say how many are the most.
constexpr int FullList = 8;

// The advice at the end of several faults.
constexpr std::string_view MoreWidth = R"(give it more width (grow="1", min="...") or lines="1" shrink="true")";

// Where a text's letters stand is nobody else's business.
struct Written : ui::Text {
    // A pointer to a protected member may be taken through a derived class and then used on any
    // ui::Text. That is all this type is for; no object of it is made.
    static const engine::TextLayout& LayoutOf(const ui::Text& text) { return (text.*&Written::GetLayout)(); }
    static Vector2 PlaceOf(const ui::Text& text) { return (text.*&Written::GetTextPlace)(); }
};

bool IsLetter(char each)
{
    // The bit 0x20 turns a capital into its small letter. Only plain letters count, not the bytes
    // of other scripts.
    return (each | 0x20) >= 'a' && (each | 0x20) <= 'z';
}

bool IsDigit(char each)
{
    return each >= '0' && each <= '9';
}

// Other languages need more room, short words most of all: "Level {0}" becomes "Level 1234567 Level Level". Times of
// day and marks of rich texts stay as they are.
std::string Lengthen(const std::string& text)
{
    // Two strings grow together: `filled` is the whole text with its numbers made long, `words`
    // only what is neither placeholder, mark nor number. "Level {0}" gives "Level 1234567" and
    // "Level ", and as six signs are few, the words are added twice.
    constexpr std::string_view Number = "1234567";
    std::string words, filled;
    for (size_t i = 0; i < text.size(); i++) {
        size_t end = i + 1;
        if (text[i] == '{' && text.find('}', i) != text.npos) {
            end = text.find('}', i) + 1;
            filled += Number;
        } else if (text[i] == '[' && text.find(']', i) != text.npos) {
            end = text.find(']', i) + 1;
            filled += text.substr(i, end - i);
        } else if (IsDigit(text[i])) {
            // Takes digits and colons together: "12:30" is a time and stays, "50" becomes
            // "1234567".
            while (end < text.size() && (IsDigit(text[end]) || text[end] == ':'))
                end++;
            const std::string_view number = std::string_view(text).substr(i, end - i);
            filled += number.find(':') == number.npos ? Number : number;
        } else {
            words += text[i];
            filled += text[i];
        }
        // `end` is one behind what was taken, and the loop adds one again.
        i = end - 1;
    }
    // Without letters there is nothing to translate: "{0}/{1}" ends as "1234567/1234567".
    // Otherwise more than 20 bytes of words grow by half, 11 to 20 are doubled, and fewer are
    // tripled.
    if (std::ranges::none_of(words, IsLetter)) return filled;
    if (words.size() > 20) return filled + " " + words.substr(0, words.size() / 2);
    return words.size() > 10 ? fmt::format("{} {}", filled, words) : fmt::format("{} {} {}", filled, words, words);
}

// What code will write into an empty text.
std::string Unwritten(const Design& design)
{
    // Only a guess by style, for texts whose design doesn't give a longest one in "most".
    const std::string& style = design.Get("style");
    if (style == "badge") return "99";
    return style == "number" ? "1234567" : "Somebody with a name";
}

// A node with the element that it was made from. Spot 0 is the root. `around` is always a smaller
// index than the spot's own, and the content of spot i is i + 1 up to, but not including, its
// `end`.
struct Spot {
    Ref<ui::Node> node;
    const Design* design;
    // Of the tried design, also for what stands in other designs within it.
    int line;
    // The component or group around it, and the end of what stands in it.
    int around = -1, end = 0;
    bool isWithinOther = false;
    // A row of a list that only a full one has.
    bool isSpare = false;
    // Code will write its text.
    bool isUnwritten = false;
};

// Where something shows, and where it may show. Empty when it is hidden.
struct Seen {
    // Counted from the corner of the root. A View has one of these for each spot, at the same
    // index.
    Rect covers{};
    bool isShown = false, hasInk = false, breaksWord = false;
};
using View = std::vector<Seen>;

bool Meet(const Rect& one, const Rect& other)
{
    // It takes more than 3 in both directions: two boxes that share a strip 3 wide don't meet.
    const Rect common = one.Common(other);
    return common.width > Tolerance && common.height > Tolerance;
}

// Made for one component and one call, either Run or Read.
class Trial {
public:
    using Tell = std::function<void(int line, const std::string& fault)>;
    Trial(const Design& design, Ref<ui::Container> root, Tell tell) : root(root), tell(std::move(tell))
    {
        // Leaves the list of spots empty, which Run and Read take as a sign to do nothing.
        if (design.Has("untried")) return;
        spots.push_back({root, &design, design.line});
        Collect(*root, design, 0, 0);
        spots[0].end = static_cast<int>(spots.size());
    }

    void Run()
    {
        if (spots.empty()) return;
        // Where something short stands is where the design wants it.
        for (Spot& spot : spots) {
            const Ref<ui::Text> text = spot.node.As<ui::Text>();
            // Has to be noted before the "0" goes in, because afterwards the text is no longer
            // empty and Strain couldn't tell.
            spot.isUnwritten = text && !text.As<ui::TextInput>() && text->GetText().empty();
            if (spot.isUnwritten) text->SetText("0");
        }
        // Both calls go through sizes and pages in the same order, so views with the same index
        // belong to the same page.
        const std::vector<View> designed = Look();
        for (const Spot& spot : spots)
            Strain(spot);
        const std::vector<View> strained = Look();
        for (size_t i = 0; i < strained.size(); i++)
            Compare(designed[i], strained[i]);
    }

    // In the language that is set.
    void Read(const TextsOf& textsOf, const std::function<void(const Unreadable&)>& tellOf)
    {
        if (spots.empty()) return;
        OnEachPage([&] {
            // Measured before any text is changed here, so that only what this page really shows
            // is judged.
            const View view = Measure();
            std::vector<const Spot*> shown;
            for (size_t i = 1; i < spots.size(); i++) {
                const auto text = spots[i].node.As<ui::Text>();
                if (!view[i].isShown || !text || text.As<ui::TextInput>()) continue;
                shown.push_back(&spots[i]);
                // Numbers of two digits stand in for what code will fill in: "{0}/{1}" is judged
                // as "30/30".
                if (text->GetText().find('{') != std::string::npos)
                    text->SetText(ui::Format(text->GetText(), {30, 30, 30, 30}));
            }
            for (const Spot* spot : shown) {
                Judge(*spot, tellOf);
                // They are the same wherever the other design stands.
                if (!spot->design->Has("says") || spot->isWithinOther) continue;
                // One after the other in the same node, then it is emptied again. Judge passes
                // over empty texts, so nothing of this is left for the next page.
                for (const std::string& each : textsOf(spot->design->Get("says"))) {
                    spot->node->SetText(each);
                    Judge(*spot, tellOf);
                }
                spot->node->SetText("");
            }
        });
    }

private:
    static void Judge(const Spot& spot, const std::function<void(const Unreadable&)>& tellOf)
    {
        const Ref<ui::Text> text = spot.node.As<ui::Text>();
        // Also keeps the search for the smallest style below from running on a text without any.
        if (text->GetText().empty()) return;
        const engine::TextLayout& layout = Written::LayoutOf(*text);
        // The smallest size in the text decides, even if only one word has it.
        const float size = std::ranges::min(layout.GetStyles(), {}, &engine::TextStyle::size).size;
        // The 0.1 leaves room for rounding. A size is told in proportion, with Readable as 22:
        // half of it is told as 11. A text that was cut off gets 0 instead.
        if (layout.WasCut() || size < ui::Theme::Readable - 0.1f)
            tellOf({spot.design, spot.line, spot.isWithinOther, text->GetText(),
                    layout.WasCut() ? 0 : size / ui::Theme::Readable * 22});
    }

    // Children in the order of the design: members of groups stand behind their group.
    void Collect(ui::Container& parent, const Design& above, int around, int line)
    {
        for (const Design& element : above.children) {
            // What is untried is left out together with everything in it.
            if (!ui::IsNodeKind(element) || element.Has("untried")) continue;
            const Ref<ui::Node> node = parent.GetChildById(element.Get("id"));
            if (!node) continue;
            const int own = Add(node, element, around, line > 0 ? line : element.line);
            // Members of a group are children of the same parent, but stand around the group in
            // the list. Another design, a list and a plain component each have nodes of their own,
            // so the search by id goes on inside them.
            if (ui::IsGroupKind(element))
                Collect(parent, element, own, line);
            else if (element.Has("design"))
                CollectOther(node, own, DesignAt(element.Get("design"), node->GetPackageName()));
            else if (const auto list = node.As<ui::List>())
                Fill(*list, element, own);
            else if (const auto component = node.As<ui::Container>())
                Collect(*component, element, own, line);
            // By index, because adding the content may have moved the whole list in memory. It can
            // only be set now that the content is complete.
            spots[own].end = static_cast<int>(spots.size());
        }
    }

    // Gives back the index of the new spot. The caller sets its `end` after adding what stands in
    // it.
    int Add(const Ref<ui::Node>& node, const Design& design, int around, int line)
    {
        spots.push_back({node, &design, line, around});
        spots.back().isWithinOther = line != design.line;
        return static_cast<int>(spots.size()) - 1;
    }

    // Another design in this place: its faults are told with the line that put it here.
    void CollectOther(const Ref<ui::Node>& node, int own, const Design* design)
    {
        if (design && !design->Has("untried")) Collect(*node.As<ui::Container>(), *design, own, spots[own].line);
    }

    // It may stand in another package.
    static const Design* DesignAt(const std::string& name, const std::string& package)
    {
        const std::string address = ui::Package::Resolve(name, package);
        const auto [other, resource] = ui::Package::Follow(address);
        return other ? other->GetDesign(resource) : nullptr;
    }

    void Fill(ui::List& list, const Design& design, int own)
    {
        // A list without a design for its items has nothing to be filled with.
        if (list.GetItemUrl().empty()) return;
        const int most = design.Has("most") ? ui::ReadWhole(design.Get("most")) : FullList;
        for (int i = 0; i < most; i++) {
            const Ref<ui::Container> item = list.AddItem();
            if (!item) return;
            const Design* itemDesign = DesignAt(list.GetItemUrl(), item->GetPackageName());
            // If the item's design can't be found, the row counts with the list's own. Each row
            // has the line of the list, where a change has to be made.
            const int row = Add(item, itemDesign ? *itemDesign : design, own, spots[own].line);
            // The first row is there from the start; the others stay hidden until Strain shows
            // them. So the designed view has a list with one row and the strained one a full list,
            // for instance five rows with most="5".
            spots[row].isSpare = i > 0;
            CollectOther(item, row, itemDesign);
            spots[row].end = static_cast<int>(spots.size());
            item->SetVisible(i == 0);
        }
    }

    // Makes a spot as large as it may get. The root has no spot around it, but as a container it
    // is no text, so the function returns before that index is used.
    void Strain(const Spot& spot) const
    {
        if (spot.isSpare) spot.node->SetVisible(true);
        // Full, and with seven digits on both sides if it shows numbers. A text inside a bar is
        // therefore not changed itself, see below.
        if (const auto bar = spot.node.As<ui::ProgressBar>()) {
            bar->SetMax(1234567);
            bar->SetValue(1234567);
            return;
        }
        const Ref<ui::Text> text = spot.node.As<ui::Text>();
        if (!text || text.As<ui::TextInput>() || spots[spot.around].node.As<ui::ProgressBar>()) return;
        const std::string now = text->GetText();
        // A sign such as "x" or "/" that has neither name nor bind is not expected to change.
        if (!spot.isUnwritten && !spot.design->Has("name") && !spot.design->Has("bind") && now.size() < 3) return;
        // A label's text has what its label says.
        const Design& label = *spots[spot.around].design;
        // For a label, "most" is its longest text and goes into the title within it. For a list it
        // is a number of rows, so lists are excluded.
        const bool isTitle =
            spot.node->GetName() == "title" && label.Has("most") && !spots[spot.around].node.As<ui::List>();
        // Somebody else looks at the longest text of these.
        if (spot.design->Has("says")) return;
        if (spot.design->Has("most") || isTitle)
            text->SetText(isTitle ? label.Get("most") : spot.design->Get("most"));
        else
            text->SetText(spot.isUnwritten ? Unwritten(*spot.design) : Lengthen(now));
    }

    std::vector<View> Look()
    {
        std::vector<View> views;
        // One view for each page at each size, in the order of the visits.
        OnEachPage([&] { views.push_back(Measure()); });
        return views;
    }

    // At each size.
    void OnEachPage(const std::function<void()>& look)
    {
        const ui::Placing placing = root->GetPlacing();
        // Only a panel without a fixed width or height takes the size of the screen. Anything else
        // is measured once, and the loop over the screens ends after its first round.
        const bool fills = spots[0].design->kind == "panel" && (placing.size.x < 0 || placing.size.y < 0);
        // Pages and rows share out the width that they get where they are used.
        if (!fills && placing.size.x < 0 && SharesRoom(*spots[0].design)) root->Set("width", "1600");
        for (const Vector2 screen : {Vector2(1920, 1080), Vector2(2400, 1080)}) {
            if (fills) root->SetSize(screen);
            look();
            // One controller at a time, while the others stay on their page. With controllers of 3
            // and 2 pages there are 1 + 2 + 1 = 4 looks for a size, not all 6 combinations. The
            // page it is on has been seen already and is skipped.
            for (int i = 0; const Ref<ui::Controller> controller = root->GetController(i); i++) {
                const int first = controller->GetSelectedIndex();
                for (int page = 0; page < controller->CountPages(); page++) {
                    if (page == first) continue;
                    controller->SetSelectedIndex(page);
                    look();
                }
                controller->SetSelectedIndex(first);
            }
            if (!fills) break;
        }
    }

    static bool SharesRoom(const Design& design)
    {
        // At any depth: a single element that grows is enough.
        return design.Has("grow") || std::ranges::any_of(design.children, SharesRoom);
    }

    View Measure() const
    {
        // A spot comes after the one around it, so that one is already measured when it is needed.
        // What is hidden keeps an empty entry, and so does everything in it.
        View view(spots.size());
        view[0] = {{0, 0, root->GetWidth(), root->GetHeight()}, true, false};
        for (size_t i = 1; i < spots.size(); i++) {
            const Spot& spot = spots[i];
            const ui::Node& node = *spot.node;
            if (!view[spot.around].isShown || !node.IsVisible() || node.GetAlpha() == 0 || node.IsHiddenByPage())
                continue;
            // Places count from the component, not from the group.
            int parent = spot.around;
            // Climbs past nested groups to the component whose corner the place is counted from.
            while (spots[parent].node.As<ui::Group>())
                parent = spots[parent].around;
            const Rect& outer = view[parent].covers;
            const Vector2 place = node.GetPlace() + Vector2(outer.x, outer.y);
            view[i] = {{place.x, place.y, node.GetWidth(), node.GetHeight()}, true, HasInk(node)};
            const auto text = spot.node.As<ui::Text>();
            if (!text || text.As<ui::TextInput>()) continue;
            // For a text only its letters count, not its box, which may be much wider.
            view[i].covers = CoveredBy(*text, place);
            view[i].breaksWord = BreaksWord(*text);
        }
        return view;
    }

    // Decides what can cover or be covered. A component counts only if it shows something itself;
    // its children have spots of their own.
    static bool HasInk(const ui::Node& node)
    {
        if (const auto* text = dynamic_cast<const ui::Text*>(&node)) return !text->GetText().empty();
        if (const auto* loader = dynamic_cast<const ui::Loader*>(&node)) return !loader->GetIcon().empty();
        const auto* component = dynamic_cast<const ui::Container*>(&node);
        return component && !component->ShowsNothing();
    }

    static Rect CoveredBy(const ui::Text& text, Vector2 place)
    {
        const engine::TextLayout& layout = Written::LayoutOf(text);
        const Vector2 begin = place + Written::PlaceOf(text);
        // Lines that stand at the right of a wider room count from its left edge.
        float left = std::numeric_limits<float>::max(), right = 0;
        // Across all lines: one from 40 to 100 and one from 20 to 90 give a left of 20 and a width
        // of 80.
        for (const auto& line : layout.GetLines()) {
            left = std::min(left, line.left);
            right = std::max(right, line.left + line.width);
        }
        return {begin.x + left, begin.y, std::max(right - left, 0.f), layout.GetSize().y};
    }

    void Compare(const View& designed, const View& strained)
    {
        std::vector<int> inked;
        for (size_t i = 1; i < spots.size(); i++) {
            if (!strained[i].isShown) continue;
            const int own = static_cast<int>(i);
            // Told first and alone: as long as a word breaks, the size of the text says little
            // about the rest.
            if (strained[i].breaksWord) {
                Say(own, "with long texts", "breaks inside a word: " + std::string(MoreWidth));
                continue;
            }
            // What stands in it is out of place along with it, so the whole content is skipped.
            // The loop adds one to i, hence the 1 taken off.
            if (Leaves(own, designed, strained)) {
                i = spots[i].end - 1;
                continue;
            }
            if (strained[i].hasInk) inked.push_back(own);
            // What stands in the first row stands in all.
            if (spots[i].isSpare) i = spots[i].end - 1;
        }
        // Each pair once. What begins before the `end` of the first stands within it, and is meant
        // to lie on top of it.
        for (size_t i = 0; i < inked.size(); i++)
            for (size_t j = i + 1; j < inked.size(); j++)
                if (inked[j] >= spots[inked[i]].end) Covers(inked[i], inked[j], designed, strained);
    }

    // How far it is outside of what is around it, across and down.
    Vector2 Outside(int own, const View& view) const
    {
        // The larger of both sides, and negative while there is room: inside 0 to 100, something
        // from 90 to 130 gives max(-90, 30) = 30.
        const Rect &inner = view[own].covers, &outer = view[spots[own].around].covers;
        return {std::max(outer.x - inner.x, inner.Right() - outer.Right()),
                std::max(outer.y - inner.y, inner.Bottom() - outer.Bottom())};
    }

    bool Leaves(int own, const View& designed, const View& strained)
    {
        const Spot& around = spots[spots[own].around];
        Vector2 outside = Outside(own, strained);
        bool isTooFull = false;
        // A spare row was hidden before, so it has nothing to compare with.
        if (designed[own].isShown) {
            const Vector2 before = Outside(own, designed);
            for (int axis : {0, 1}) {
                // Goes on only for what was outside from the start and has hardly moved. If it
                // stood out by 10, then 12 is taken as intended, while 20 is kept as a fault of
                // the long texts.
                if (before[axis] <= Tolerance || outside[axis] > before[axis] + Tolerance) continue;
                // What others push out has no place that somebody chose for it.
                if (around.design->kind == (axis == 0 ? "row" : "column"))
                    isTooFull = true;
                else
                    outside[axis] = 0;
            }
        }
        // In a direction that scrolls, content may be longer than its frame.
        const std::string& scroll = around.design->Get("scroll");
        if (scroll == "down" || scroll == "both") outside.y = 0;
        if (scroll == "across" || scroll == "both") outside.x = 0;
        if (outside.x <= Tolerance && outside.y <= Tolerance) return false;
        // The worse direction decides the advice.
        const bool isWide = outside.x > outside.y;
        Say(own, isTooFull ? "even with short texts" : "with long texts",
            fmt::format(
                "leaves its {} by {:.0f} {}: {}", around.design->kind, std::max(outside.x, outside.y),
                isWide ? "across" : "down",
                isWide ? MoreWidth
                       : R"(its texts may need lines="1" shrink="true"; or give it more height or scroll="down")"));
        return true;
    }

    // What a rich text writes is not its text.
    static bool BreaksWord(const ui::Text& text)
    {
        if (dynamic_cast<const ui::RichText*>(&text)) return false;
        const std::string written = text.GetText();
        return std::ranges::any_of(Written::LayoutOf(text).GetLines(), [&](const auto& line) {
            // A new line may begin behind a blank, but not between two letters or two digits:
            // "Lev" and "el" is a fault, "Level" and "2" is not. The first line has nothing before
            // it.
            if (line.begin == 0 || line.begin >= written.size()) return false;
            const char before = written[line.begin - 1], first = written[line.begin];
            return (IsLetter(before) && IsLetter(first)) || (IsDigit(before) && IsDigit(first));
        });
    }

    void Covers(int one, int other, const View& designed, const View& strained)
    {
        // Only what can be seen counts: rows that are scrolled out of sight cover nothing.
        if (!Meet(Visible(one, strained), Visible(other, strained))) return;
        if (IsHiddenBehind(one, other, strained)) return;
        // Further rows stand where their list stands.
        const int place = spots[other].isSpare ? spots[other].around : other;
        const bool wereThere = designed[one].isShown && designed[place].isShown;
        // What overlaps with short texts already was put there on purpose.
        if (wereThere && Meet(designed[one].covers, designed[place].covers)) return;
        Say(other, "with long texts",
            fmt::format("covers {} (line {}): put both into a row or column, or limit one with width or lines",
                        NameOf(one), spots[one].line));
    }

    // A tooltip or a page with a ground of its own covers what is behind it on purpose.
    bool IsHiddenBehind(int own, int other, const View& view) const
    {
        const Rect& behind = view[own].covers;
        // Climbs from the upper one and stops as soon as the index is no longer above `own`, which
        // is where both stand in the same thing. Each component on the way that shows something
        // itself and covers the lower one, but for the tolerance, hides it.
        for (int above = spots[other].around; above > own; above = spots[above].around) {
            const auto component = spots[above].node.As<ui::Container>();
            const Rect& ground = view[above].covers;
            const Rect common = ground.Common(behind);
            if (component && !component->ShowsNothing() && common.width >= behind.width - Tolerance &&
                common.height >= behind.height - Tolerance)
                return true;
        }
        return false;
    }

    // Without what scrolling components cut off.
    Rect Visible(int own, const View& view) const
    {
        Rect rect = view[own].covers;
        // Each frame on the way up cuts off a bit more; the root itself is not asked.
        for (int above = spots[own].around; above > 0; above = spots[above].around)
            if (spots[above].design->Has("scroll") || spots[above].design->Has("clip"))
                rect = rect.Common(view[above].covers);
        return rect;
    }

    std::string NameOf(int own) const
    {
        const Design& design = *spots[own].design;
        // The first of these that the element has, so that whoever reads the fault can find it in
        // the design.
        for (const char* attribute : {"bind", "name", "text", "click", "icon"})
            if (design.Has(attribute)) return fmt::format("<{}> {}", design.kind, design.Get(attribute));
        return fmt::format("<{}>", design.kind);
    }

    // Once for each line, whatever the page and the size.
    void Say(int own, std::string_view when, const std::string& fault)
    {
        const int line = spots[own].line;
        // The first fault of a line wins; later ones are dropped even if they are of another kind.
        // Rows of a list share its line and so give one fault together.
        if (told.insert(line).second) tell(line, fmt::format("{}, {} {}", when, NameOf(own), fault));
    }

    const Ref<ui::Container> root;
    const Tell tell;
    std::vector<Spot> spots;
    std::set<int> told;
};

}

void TryLongTexts(const Design& design, const Ref<ui::Container>& made,
                  const std::function<void(int line, const std::string& fault)>& tell)
{
    Trial(design, made, tell).Run();
}

void TryToRead(const Design& design, const Ref<ui::Container>& made, const TextsOf& textsOf,
               const std::function<void(const Unreadable&)>& tell)
{
    // Read reports through its own function and never calls Say, so the one for the constructor
    // may be empty.
    Trial(design, made, {}).Read(textsOf, tell);
}

}
