#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/log.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// An entry of the alliance's log. The chief can tick it; a tap beside that tells more.
class PanelLobbyGangLogItem : public SkeinPanel {
public:
    Ref<ui::Text> Index, Title, Time, Param;
    Ref<ui::Button> Toggle;
    void OnSelectedClick(ui::Event& event);

    using Tapped = std::function<void(const Shared<LobbyLog>& log)>;
    void SetData(int32_t index, const Shared<LobbyLog>& log, bool isLeader,
                 std::function<void()> itemToggleClickCallback, Tapped tapped);
    int32_t GetId() const { return _log->id; }

protected:
    void Start() override;
    void UpdateView() override;

private:
    int32_t _index = 0;
    Shared<LobbyLog> _log;
    bool _isLeader = false;
    std::function<void()> _itemToggleClickCallback;
    Tapped _tapped;
};
