#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"
#include "engine/object/Signal.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/globallist_affairs.h"

#include <set>

// Says when something may have changed in what the player's cities build, so that a page asks the server again: at most
// once a second, not while a box is open, and only while the page is shown.
class AffairsNews : public Component {
public:
    Signal<> OnNews;
    void RefreshSoon();

protected:
    void OnCreate() override;

private:
    Routine Refresh();
    void OnRequestRes(const RequestRes::Data& result);
    void OnAffairsDone(const InternalAffairsRequestRes::Data& result);

    Routine _refresh;
    double _lastRefresh = -1;
    std::set<int32_t> _lastErrCode; // that have caused one
};
