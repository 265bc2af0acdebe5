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
    void OnEnable() override;
    void Start() override;
    void UpdateView() override;

private:
    using Logs = std::vector<Shared<LobbyLog>>;

    void OnTabChange();
    void Request();
    // From 1 on, as the lobby numbers them.
    int32_t ShownType() const { return TabCom->GetController("Tab_Change")->GetSelectedIndex() + 1; }
    int32_t AllTypes() const { return TabCom->GetController("Tab_Change")->CountPages(); }
    bool ShowsAll() const { return ShownType() == AllTypes(); }
    void Take(int32_t type, const Logs& logs);
    Logs ShownLogs() const;
    void OnItemClick(const Shared<LobbyLog>& log);
    Logs Ticked() const;
    void OnItemToggleClick();
    void Delete(const Logs& ticked);
    void Remove(const std::vector<int32_t>& deleted);

    Map<int32_t, Logs> _allData; // by type
    std::vector<Ref<PanelLobbyGangLogItem>> _items;
    Ref<PanelLogDetail> _panelLogDetail;
    bool _isLeader = false;
    bool _isSelectAll = false;
};
