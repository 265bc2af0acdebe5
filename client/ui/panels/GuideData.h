#pragma once

#include <string>

// One step of a tutorial, as a line of its table tells it.
struct GuideData {
    std::string PanelName;
    std::string Messages;
    std::string Url;
    std::string CustomData;
    std::string ChildUrl;
};
