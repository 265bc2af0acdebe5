#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace content {

// What is wrong with content/: "panels/PanelFriends.xml:12: there is no text FRIEND_ADD".
class Faults {
public:
    void Add(std::string_view file, int line, std::string_view what);
    // For what names its line itself: "12: <button> has no ...".
    void Add(std::string_view file, std::string_view what);

    // What works, but won't look well with every text.
    void Warn(std::string_view file, int line, std::string_view what);

    const std::vector<std::string>& All() const { return faults; }
    const std::vector<std::string>& Warnings() const { return warnings; }

private:
    std::vector<std::string> faults, warnings;
};

}
