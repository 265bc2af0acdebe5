#pragma once

#include "client/ui/boxes/PanelErrMsgZone.h"

#include <set>
#include <string>
#include <vector>

// What has floated over the screen for a moment, until a step names it.
class Notices {
public:
    // In each frame, with the step that they may come from.
    void Read(const std::string& step);
    // Whether one of them said one of these texts. It counts as named then.
    bool Take(const std::set<std::string>& texts);
    // From now on, or before, one of them may say one of these.
    void Allow(const std::set<std::string>& texts) { allowed.insert(texts.begin(), texts.end()); }
    // All that nobody has named.
    std::vector<std::string> Texts() const;
    // The same as a failure; empty when there is nothing.
    std::string Unexpected() const;

private:
    struct Notice {
        std::string text, step;
    };
    std::vector<Notice> notices;
    std::set<std::string> allowed;
    Ref<PanelErrMsgZone> zone;
    std::vector<std::string> known; // its lines
};
