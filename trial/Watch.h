#pragma once

#include "app/Notices.h"
#include "app/Wealth.h"
#include "client/core/Session.h"
#include "standin/net/Wire.h"
#include "trial/Try.h"

#include <map>
#include <set>
#include <string>
#include <vector>

class PanelConsumeDialog;

// What a player meets while something is tried: he reads what he is told, and does nothing else.
class Watch {
public:
    Watch(Try what, standin::Wire& wire);

    // In each frame, until it is over.
    void Look();
    bool IsOver() const;
    // What is wrong, a line each.
    std::string Judge();

private:
    void OnRequest(int32_t request);
    void JudgeWords();

    const Try what;
    const double began;
    const Wealth before;
    const bool hadPurse = !Session::SessionId.empty();
    const int32_t request;
    std::set<std::string> wrong;
    std::map<std::string, int> asked; // by window and request
    std::vector<Ref<PanelConsumeDialog>> boxes;
    std::vector<std::string> told;
    Notices notices;
    double readAt = 0;
    bool wasSent = false; // the request
    bool isFirst = true;  // before it nothing was asked that may have taken something
    bool hasWaited = false;
};
