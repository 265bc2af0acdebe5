#pragma once

#include "client/lobby/battles/PanelBattleListItemData.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

class PanelBattleList;

// What the cards in the list of battles have in common: name, picture and plain facts of a battlefield.
class BattleCard : public SkeinPanel {
public:
    Ref<ui::Loader> BattleIcon;
    Ref<ui::Text> NameLabel, BattleTime, VoteTime, MaxPlayerNum, GangNumRange;
    void OnBattleInfoClick(ui::Event& event);
    void OnJoinRoomClick(ui::Event& event);

    void SetData(Ref<PanelBattleList> list, const Shared<PanelBattleListItemData>& data);

protected:
    void UpdateView() override;
    // What the way into a room is called now, with the number of those who are in it.
    std::string RoomText() const;

    Ref<PanelBattleList> _list;
    Shared<PanelBattleListItemData> _data;
};
