#pragma once

#include "client/names.h"

#include <cstdint>
#include <string>

// What players may write: the phrases of the config table, and the rules for names. Lengths and widths count UTF-16
// units, as players see limits.
class ForbidenPhaseManager {
public:
    static constexpr int32_t LIMIT_LEN = 16; // of names
    static constexpr int32_t CITY_LIMIT_LEN = 10;

    // The text without the phrases that it holds; with stars in their place.
    static std::string RemoveForbidenPhase(const std::string& msg);
    static std::string ReplaceForbidenPhase(const std::string& msg);
    // Not for an empty text.
    static bool HasBlockWords(const std::string& msg);
    // True when it can't be taken: the player has been told why.
    static bool CheckHasForbidenPhase(const std::string& msg, bool isRoleName);

    // Ideographs are as wide as two letters, and so is what stands beside them.
    static int32_t LenStr(const std::string& str);
    // The beginning of the text, as wide as the limit at most.
    static std::string GetRightString(const std::string& text, int32_t limitNum);

    // A second check, without wildcards: empty when the text holds a phrase.
    static std::string RemoveForbidenPhaseByReplace(const std::string& msg);
    // The piece of the text in which the phrase stands, or empty.
    static std::string CheckString(const std::string& msg, const std::string& phrase);
};
