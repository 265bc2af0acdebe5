#pragma once

#include <set>
#include <string>
#include <vector>

// What a player sees and owns: the texts of each open window, and his purse. A line each: "PanelShopMain: Buy".
class Seen {
public:
    static Seen Now();
    // Texts that were seen before.
    void Add(const Seen& other) { lines.insert(other.lines.begin(), other.lines.end()); }
    // Numbers that went on by themselves since then don't count any more.
    void Compare(const Seen& earlier);

    // What boxes and notices have told him on the way here.
    std::set<std::string> told;

    // What is wrong here, where a request was lost, and where it was refused: a line each.
    std::vector<std::string> FaultsAfterSilence(const Seen& usual) const;
    std::vector<std::string> FaultsAfterRefusal(const Seen& usual, const Seen& road) const;

    std::string Write() const;
    static Seen Read(const std::string& text);

private:
    bool Shows(const std::string& window) const;

    std::multiset<std::string> lines;
    std::set<std::string> moving; // lines without their numbers
};
