#pragma once

#include <string>
#include <string_view>
#include <vector>

struct BindDataItem {
    // From the panel's root: ids of nodes, each behind a "/". "@Index2" is the third child.
    std::string path;
    // Names a node of the class or one of its clicks. Empty or "None" binds nothing.
    std::string parmaName;

    bool IsBound() const { return !parmaName.empty() && parmaName != "None"; }
};

// Which design a panel class has, and which of the design's nodes the class uses.
struct BindData {
    std::string scriptName;
    std::string packageName;
    std::string componentName;
    std::vector<BindDataItem> EventBindData;
    std::vector<BindDataItem> PropertyBindData;

    // Throws when the text is no JSON object.
    static BindData Parse(std::string_view json);
    // Of the design: "ui://package/component".
    std::string Url() const { return "ui://" + packageName + "/" + componentName; }
};
