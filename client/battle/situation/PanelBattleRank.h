/*
 * Declares the battle's ranking panel, which keeps the replies for its tabs and builds the view
 * from them.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlearrange.h"
#include "toolkit/widgets/List.h"

#include <map>
#include <optional>

class PanelBattleRankItem;

// Who leads on the battlefield: a ranking for each thing that counts there.
class PanelBattleRank : public SkeinPanel {
public:
    // The values are used as page numbers of the tab controller and cast back from them, so the
    // order must match its pages.
    enum TabName : int32_t {
        Rank_Commander,
        PanelWarNews_Rank_City,
        PanelWarNews_Rank_Fight,
        PanelWarNews_Rank_Gang,
        Special_Product_Rank,
    };

    Ref<ui::List> ItemList;
    Ref<ui::Container> TabComponent, MyRankComponent;
    void OnBtnInfo(ui::Event& event);
    void OnBtnJoinGangClick(ui::Event& event);

    // Can be called before the start as well as after it.
    void SetData(TabName tab);

protected:
    void Start() override;
    void UpdateView() override;

private:
    using Members = std::vector<Shared<LogicMemnberRankInfo>>;
    using Gangs = std::vector<Shared<LogicGangRankInfo>>;

    void OnTabChanged();
    void RequestMissing();
    void Request(TabName tab);
    // Its body is in the .cpp, so it can be used there alone. The reply must have an
    // allMemberList.
    template <class Request, class Reply>
    void RequestMembers(TabName tab);
    void RequestGangs();
    void ShowMembers(const Members& members);
    void ShowGangs(const Gangs& gangs);

    TabName _tabName = Rank_Commander;
    // What has been told. Each ranking is asked for once.
    std::map<TabName, Members> _members;
    // Without a value nothing has been told; an empty list means that the server named no
    // alliance.
    std::optional<Gangs> _data_gang;
    Ref<PanelBattleRankItem> _myPanelBattleRank;
};
