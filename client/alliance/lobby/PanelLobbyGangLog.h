#pragma once

#include "client/chat/logs/PanelLogDetail.h"
#include "protocol/messages/lobby/log.h"

#include <vector>

class PanelLobbyGangLogItem;

// What has happened in the player's alliance. The last tab shows what all others do. The chief can delete entries.
class PanelLobbyGangLog : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    Ref<ui::Container> TabCom, LogDetail;
    void OnBtSelectAllClick(ui::Event& event);
    void OnBtDeleteSelectClick(ui::Event& event);

    void SetData(bool isLeader);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    using Logs = std::vector<Shared<LobbyLog>>;

    void Request(int32_t type);
    // From 1 on, as the lobby numbers them.
    int32_t ShownType() const { return TabCom->GetController("Tab_Change")->GetSelectedIndex() + 1; }
    bool ShowsAll() const { return ShownType() == TabCom->GetController("Tab_Change")->CountPages(); }
    bool Shows(int32_t type) const;
    Logs ShownLogs() const;
    void OnItemClick(const Shared<LobbyLog>& log);
    void OnItemToggleClick();
    void Remove(const std::vector<int32_t>& deleted);

    Map<int32_t, Logs> _allData; // by type
    std::vector<Ref<PanelLobbyGangLogItem>> _items;
    Ref<PanelLogDetail> _panelLogDetail;
    bool _isLeader = false;
    bool _isSelectAll = false;
};
