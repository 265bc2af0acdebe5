#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/ls/gang.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/TextInput.h"

#include <optional>
#include <vector>

class PanelJoinGangMain;

// The alliances that the player could join: some with room, those to which he has applied, in a battle also all, and
// those with a name. What was found shows until the player turns to another list.
class PanelJoinGangPage : public SkeinPanel {
public:
    Ref<ui::Container> TabCon;
    Ref<ui::TextInput> GangNameInput;
    Ref<ui::List> ItemList, ApplyList, AllList;
    void OnRefreshClick(ui::Event& event);
    void OnSearchClick(ui::Event& event);

    // Of the lobby. In a battle the page asks for its own.
    using LobbyGangs = std::vector<Shared<LobbyGangRank>>;
    void SetData(const LobbyGangs& gangs, Ref<PanelJoinGangMain> panelJoinGangMain);
    void ShowFound(const LobbyGangs& gangs);

    // No more than these are recommended.
    static constexpr size_t SEARCH_MAX_NUM = 30;

protected:
    void Start() override;
    void UpdateView() override;

private:
    enum EState { e_recommended, e_applied, e_all };
    using BattlefieldGangs = std::vector<Shared<LogicGangRecommendBean>>;
    using Known = std::optional<BattlefieldGangs>;

    void Select(EState type);
    void OnToggleChange();
    void ShowGangs();
    void ShowLobbyGangs();
    const Known& Shown() const;
    void ShowBattlefieldGangs();
    void Recommend(int32_t page);
    template <class Request, class Reply>
    void AskFor(Known& known, typename Request::Data body = {});
    void Show(Known& known, const BattlefieldGangs& gangs);
    template <class Item, class Gangs>
    void CreateList(const Gangs& gangs);

    EState _tabType = e_recommended;
    Ref<PanelJoinGangMain> _panelJoinGangMain;
    LobbyGangs _allData;
    std::optional<LobbyGangs> _foundInLobby;
    // Of the battlefield, as soon as they were told.
    Known _recommendData, _applyGangData, _allGangData, _foundInBattle;
    int32_t _pageNum = 0;
};
