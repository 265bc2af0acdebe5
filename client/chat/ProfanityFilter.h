#pragma once

#include <functional>
#include <string>
#include <vector>

// Finds phrases in a text: whole words, in any case of letters. In a phrase "*" stands for any run of characters and
// "?" for any one. An empty text throws.
class ProfanityFilter {
public:
    explicit ProfanityFilter(std::vector<std::string> blackListWords);
    const std::vector<std::string>& BlackListWords() const { return blackListWords; }

    bool HasProfanity(const std::string& text) const;
    bool ValidateTextContainsProfanity(const std::string& text) const { return HasProfanity(text); }
    // With a star for each of its characters in place of what was found; without it.
    std::string CleanTextProfanity(const std::string& text) const;
    std::string CleanTextProfanityEmpty(const std::string& text) const;

    static std::string ToRegexPattern(const std::string& wildcardSearch);

private:
    std::string Replace(const std::string& text, bool stars) const;

    std::vector<std::string> blackListWords;
};
