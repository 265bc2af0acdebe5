#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/ls/gang.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/TextInput.h"

#include <optional>
#include <vector>

class PanelJoinGangMain;

// The alliances that the player could join: some with room, those to which he has applied, and in a battle also all.
// What he searches by name takes the place of the list shown.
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

    // No more than these are recommended.
    static constexpr size_t SEARCH_MAX_NUM = 30;

protected:
    void Start() override;
    void UpdateView() override;

private:
    enum EState { e_recommended, e_applied, e_all };
    using Known = std::optional<std::vector<Shared<LogicGangRecommendBean>>>;

    void OnToggleChange();
    void ShowLobbyGangs();
    void ShowBattlefieldGangs();
    void Recommend(int32_t page);
    void Search(const std::string& name);
    void Show(Known& known, const std::vector<Shared<LogicGangRecommendBean>>& gangs);
    template <class Item, class Gangs>
    void CreateList(const Gangs& gangs);

    EState _tabType = e_recommended;
    Ref<PanelJoinGangMain> _panelJoinGangMain;
    LobbyGangs _allData;
    // Of the battlefield, as soon as they were told.
    Known _recommendData, _applyGangData, _allGangData;
    int32_t _pageNum = 0;
};
