#pragma once

#include "client/battle/situation/PanelBattleRank.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A player's or an alliance's place in one of the battle's rankings.
class PanelBattleRankItem : public SkeinPanel {
public:
    Ref<ui::Node> GBgGraph;
    Ref<ui::Text> Rank, RankChange, NameUp, NameDown, Value1, Value2, Value3, Value4;
    Ref<ui::Loader> Icon, GoodsIcon;

    // The index counts from 0.
    void SetData(PanelBattleRank::TabName tab, int32_t index, const Shared<LogicMemnberRankInfo>& bean);
    void SetData(int32_t index, const Shared<LogicGangRankInfo>& bean);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowMember();
    void ShowGang();
    void ShowProduct();
    void ShowRank(int32_t change);
    void OnItemClick(ui::Event& event);

    PanelBattleRank::TabName _tabName = PanelBattleRank::Rank_Commander;
    int32_t _index = 0;
    // One of both.
    Shared<LogicMemnberRankInfo> _bean;
    Shared<LogicGangRankInfo> _gangBean;
};
