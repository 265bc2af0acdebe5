/*
 * Records what a player has before him as sorted lines, each with its window's name in front, and
 * finds what differs between two such records. Now gathers the lines, and Compare collects in
 * moving the forms of those that change by themselves. Both Faults methods use these forms so that
 * such changes don't count as faults. Write and Read turn a record into text and back.
 */
#include "trial/Seen.h"

#include "client/ui/PlayerState.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "engine/Scene.h"
#include "toolkit/stage/PanelClass.h"
#include "toolkit/widgets/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <iterator>
#include <map>
#include <sstream>

static std::string WithoutNumbers(const std::string& line)
{
    // One # stands for a whole run of digits: "Money: 1500" and "Money: 20" both become "Money:
    // #", but "1,500" becomes "#,#".
    std::string form;
    for (const char c : line)
        if (c < '0' || c > '9')
            form += c;
        else if (!form.ends_with('#'))
            form += '#';
    return form;
}

static std::string WindowOf(const std::string& line)
{
    return line.substr(0, line.find(':'));
}

Seen Seen::Now()
{
    std::map<const ui::Node*, std::string> panels;
    for (const Ref<ISkeinPanel>& panel : Scene::GetAll<ISkeinPanel>())
        if (const ui::PanelClass* known = ui::PanelClass::Of(typeid(*panel)); known && panel->Panel)
            panels[&*panel->Panel] = known->name;
    Seen seen;
    for (const Ref<ui::Text>& text : Scene::GetAll<ui::Text>()) {
        if (!text->IsShown() || text->GetText().empty()) continue;
        std::string window; // the outermost: not its page or its row
        // Doesn't stop at a match, so each panel further out overwrites the one before. A text
        // under no known panel keeps an empty window and is left out.
        for (Ref<ui::Node> node = text; node; node = node->GetParent())
            if (const auto panel = panels.find(&*node); panel != panels.end()) window = panel->second;
        std::string line = window + ": " + text->GetText();
        // Write gives each entry one line and Read splits at newlines, so a text must not bring
        // its own.
        std::ranges::replace(line, '\n', ' ');
        if (!window.empty()) seen.lines.insert(std::move(line));
    }
    const PlayerState::Purse purse = PlayerState::Current().GetPurse();
    seen.lines.insert(fmt::format("Purse: {} gems, {} gold, {} crystals", purse.diamond, purse.gold, purse.crystal));
    if (Session::Battle) seen.lines.insert(fmt::format("Money: {}", purse.money));
    return seen;
}

void Seen::Compare(const Seen& earlier)
{
    // Holds the lines that only one side has. If "Shop: 5 left" becomes "Shop: 4 left", both are
    // in it and add the one form "Shop: # left". Forms add up over several calls.
    std::vector<std::string> changed;
    std::ranges::set_symmetric_difference(lines, earlier.lines, std::back_inserter(changed));
    for (const std::string& line : changed)
        moving.insert(WithoutNumbers(line));
}

bool Seen::Shows(const std::string& window) const
{
    // Lines of a window share this beginning and so stand together in the order; the first one not
    // before it settles the matter.
    const auto first = lines.lower_bound(window + ":");
    return first != lines.end() && WindowOf(*first) == window;
}

// Everything is as if nothing had been lost. A player who was told of it decides himself which windows come next; what
// he then has before him is still right.
std::vector<std::string> Seen::FaultsAfterSilence(const Seen& usual) const
{
    // True if this player was told at least one sentence that the usual one was not. Then only
    // windows that both show are compared.
    const bool isTold = !std::ranges::includes(usual.told, told);
    const auto select = [&](const Seen& seen) {
        std::multiset<std::string> selected;
        for (const std::string& line : seen.lines) {
            const std::string form = WithoutNumbers(line), window = WindowOf(line);
            if (isTold && !(Shows(window) && usual.Shows(window))) continue;
            // With "Money: #" in usual.moving, 1500 and 1480 count as equal. The multiset still
            // keeps the number of such lines, so two against one is a fault.
            selected.insert(usual.moving.contains(form) ? form : line);
        }
        return selected;
    };
    const auto own = select(*this), others = select(usual);
    std::vector<std::string> more, less, faults;
    std::ranges::set_difference(own, others, std::back_inserter(more));
    std::ranges::set_difference(others, own, std::back_inserter(less));
    for (const std::string& line : more)
        faults.push_back("+ " + line);
    for (const std::string& line : less)
        faults.push_back("- " + line);
    return faults;
}

static bool HasWords(const std::string& line)
{
    // Starts behind the window's name, whose letters would otherwise count. Bytes above 127, as in
    // UTF-8 letters outside ASCII, count as words, while "Shop: 3/5" has none.
    return std::any_of(line.begin() + static_cast<ptrdiff_t>(WindowOf(line).size()), line.end(),
                       [](unsigned char c) { return c > 127 || std::isalpha(c); });
}

// Nothing has happened, and no sentence stands there that the player sees neither otherwise nor on the road so far,
// unless it came later, by itself.
std::vector<std::string> Seen::FaultsAfterRefusal(const Seen& usual, const Seen& road) const
{
    std::set<std::string> known;
    for (const Seen* seen : {&usual, &road})
        for (const std::string& line : seen->lines)
            known.insert(WithoutNumbers(line));
    std::vector<std::string> faults;
    // Only lines that were added are reported; one that has gone is no fault here.
    for (const std::string& line : lines)
        if (HasWords(line) && !known.contains(WithoutNumbers(line)) && !moving.contains(WithoutNumbers(line)))
            faults.push_back("+ " + line);
    return faults;
}

std::string Seen::Write() const
{
    std::string text;
    for (const std::string& line : lines)
        text += " " + line + "\n";
    for (const std::string& form : moving)
        text += "#" + form + "\n";
    for (const std::string& sentence : told)
        text += "!" + sentence + "\n";
    return text;
}

Seen Seen::Read(const std::string& text)
{
    Seen seen;
    std::istringstream in(text);
    for (std::string line; std::getline(in, line);) {
        // The first character tells the kind, as Write has put it there. Each line needs one: on
        // an empty line substr throws.
        const std::string rest = line.substr(1);
        if (line[0] == ' ') seen.lines.insert(rest);
        if (line[0] == '#') seen.moving.insert(rest);
        if (line[0] == '!') seen.told.insert(rest);
    }
    return seen;
}
