#pragma once

#include <set>
#include <string>

// Steps are written in English. In another language a text is looked for as that says it, each way if there are
// several; what is filled into it, as a name, is translated too.
std::set<std::string> InOwnLanguage(const std::string& english);
// Without the invisible marks around what was filled in.
std::string AsRead(std::string text);
