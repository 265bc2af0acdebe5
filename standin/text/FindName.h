#pragma once

#include <algorithm>
#include <string>

namespace standin {

// Where that part of a name begins, in capitals or not; npos without it. Players write names as they remember them.
inline size_t FindName(const std::string& name, const std::string& part)
{
    const auto small = [](char letter) { return 'A' <= letter && letter <= 'Z' ? letter - 'A' + 'a' : letter; };
    const auto found = std::search(name.begin(), name.end(), part.begin(), part.end(),
                                   [small](char a, char b) { return small(a) == small(b); });
    return found == name.end() && !part.empty() ? name.npos : static_cast<size_t>(found - name.begin());
}

inline bool IsNamed(const std::string& name, const std::string& wanted)
{
    return name.size() == wanted.size() && FindName(name, wanted) == 0;
}

}
