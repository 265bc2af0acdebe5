#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace standin {

struct Word {
    std::string text;
    int line = 0;
    bool startsLine = false; // without room before it
    bool isQuoted = false;

    bool Is(std::string_view sign) const { return !isQuoted && text == sign; }
};

// A text word by word. Commas are room between words, and a # begins a remark.
class Words {
public:
    // The name is for messages.
    Words(std::string name, std::string_view text);

    bool AtEnd() const { return at + 1 == words.size(); }
    // Empty at the end.
    const Word& Next() const { return words[at]; }
    std::string Take();
    bool TakeIf(std::string_view sign);
    void Expect(std::string_view sign);

    // To read something once more.
    size_t Place() const { return at; }
    void Return(size_t place) { at = place; }

    // "PanelFriends.txt:7: ..."
    std::string Say(std::string_view what) const;
    // Throws that, with the line of the word that was taken last.
    [[noreturn]] void Fail(std::string_view what) const;

private:
    void Read(std::string_view text);

    std::string name;
    std::vector<Word> words; // and an empty one
    size_t at = 0;
};

}
