#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace ui {

// One element of a design: its kind, attributes in order, and what stands in it.
struct Design {
    std::string kind;
    std::vector<std::pair<std::string, std::string>> attributes;
    std::vector<Design> children;
    int line = 0;
    // What stands between its marks.
    std::string text;

    // Throws with the file's name and the line when the text is no XML.
    static Design Read(std::string_view xml, std::string_view file = {});

    // Empty when it isn't there.
    const std::string& Get(std::string_view attribute) const;
    bool Has(std::string_view attribute) const;
    void Set(std::string_view attribute, std::string value);
    void SetDefault(std::string_view attribute, std::string_view value);
    std::string Take(std::string_view attribute);
};

}
