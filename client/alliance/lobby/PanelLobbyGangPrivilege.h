#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang.h"
#include "protocol/messages/lobby/gang_duty.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

#include <vector>

class PanelLobbyGangPrivilegeItem;

// What each duty in the player's alliance may do. The chief can change it.
class PanelLobbyGangPrivilege : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    Ref<ui::Container> TabCom;
    Ref<ui::Button> ClearBtn;
    void OnBtSaveClick(ui::Event& event);
    void OnBtClearClick(ui::Event& event);

    void SetData(const Shared<LobbySelfGangInfoRep::Data>& gang);
    // The chief has ticked something and not saved it.
    bool IsChanged() const;

protected:
    void Start() override;
    void UpdateView() override;

private:
    int32_t ShownDuty() const { return _tab + 1; }
    void OnTabClick();
    void ShowTab(int32_t tab);
    void Request();
    void ChangeSelectedState();
    void Take(int32_t duty, const Map<int32_t, int32_t>& privileges);
    void RestoreDefaults(int32_t duty);

    Shared<LobbyGangPrivilegeRep::Data> _gangPrivilegeData; // none before the lobby has told
    std::vector<Ref<PanelLobbyGangPrivilegeItem>> _items;
    int32_t _tab = 0;
    bool _isLeader = false;
    int32_t _myDuty = 0;
};
