#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/login_log.h"

#include <deque>
#include <vector>

class PanelBubbleItem;

// The latest events of the battle, as a row of icons. There is room for four: later ones wait until one has left. One
// comes or leaves at a time, while the others make room.
class PanelBubbleMain : public SkeinPanel {
public:
    Ref<ui::Container> GDefaultItem; // as wide as each

    // Nobody may be removed while the row moves.
    bool IsMoving() const { return _step.IsRunning(); }
    void Remove(Ref<PanelBubbleItem> bubble);

protected:
    void Start() override;

private:
    void TakeNews();
    void MoveNext();
    void MakeRoom();
    float PlaceOf(size_t index) const;

    std::deque<qv::Log> _waiting;
    std::deque<Ref<PanelBubbleItem>> _leaving;
    std::vector<Ref<PanelBubbleItem>> _csBubbleItemList; // the newest first
    Timer _step;
};
