#pragma once

#include <string>

// What the console's buttons do to the line that a developer types.
class CommandLine {
public:
    // "(12,34)" of several numbers.
    static std::string VerifyCustomQueryKey(const std::string& key);
    // Puts the word in the place of the line's command.
    static std::string CustomCommandModifyCommand(const std::string& line, const std::string& word);
    // "op=set" takes the place of the line's "op"; "child" alone makes room for a value.
    static std::string CustomCommandModifyParam(const std::string& line, const std::string& param);
    // What a window can show of a long answer.
    static std::string GetShowText(const std::string& text);
};
