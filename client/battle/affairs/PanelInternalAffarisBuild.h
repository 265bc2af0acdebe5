#pragma once

#include "client/battle/affairs/CentreBuildings.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/globallist_affairs.h"
#include "protocol/messages/ls/globallist_city.h"
#include "toolkit/widgets/ComboBox.h"
#include "toolkit/widgets/Tree.h"

#include <set>

struct PickInfo;
namespace qv {
struct CommandType;
}

// What the cities build: all centres with what is idle there, the buildings of the selected one, the work on them, and
// what can be done with a building. Whatever may have changed something is followed by a new question to the server, at
// most once a second and not while a box is open.
class PanelInternalAffarisBuild : public SkeinPanel {
public:
    Ref<ui::Text> BuildingNum, QueueNum, WaitNum, WaitTime;
    Ref<ui::List> CmdList, WaitList, BuildingList, ConsumeList;
    Ref<ui::Tree> TabTree;
    Ref<ui::ComboBox> SortOption;
    Ref<ui::Component> ProductItem;
    void OnBuyQueueClick(ui::Event& event);

    // None while the page isn't shown.
    static Ref<PanelInternalAffarisBuild> Instance() { return _instance; }
    // None before the server has told.
    const CentreBuildings* Buildings() const { return _list ? &_buildings : nullptr; }
    // The kind of building that the player has chosen to build; 0 when he has chosen one that stands.
    int32_t ChosenToBuild() const;
    // What the page that is shown knows of a building; none when it doesn't.
    static const CurrBuildInfo* Find(const MapObjId& id);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void Start() override;

private:
    struct Centre {
        Shared<CityAreaCenter> info;
        bool isSpecial;
        Vector2D land; // of its area
    };

    void RefreshSoon();
    Routine Refresh();
    void OnRequestRes(const RequestRes::Data& result);
    void OnAffairsDone(const InternalAffairsRequestRes::Data& result);
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& news);

    void OnCityList(const Shared<BuildCityListRep::Data>& reply);
    void UpdateTab();
    void RenderTabTreeNode(const ui::Tree::Branch& branch, ui::Component& row);
    void OnTabClick(ui::Event& event);
    void Select(const Centre& centre);

    void AskForBuildings();
    void OnBuildingListRes(const Shared<BuildListInfoRes::Data>& reply);
    void OnSortTypeChangeClick(ui::Event& event);
    void UpdateBuildingList();
    std::string GetQueueState(const CurrBuildInfo& building) const;
    void OnBuildingItemClick(const BuildId& row);
    void UpdateOperation();
    void ShowCommands(const std::vector<const CommandType*>& commands);

    void UpdateQueues();
    void UpdateWaitQueue();
    void DeleteWaiting(int32_t index);

    static Ref<PanelInternalAffarisBuild> _instance;
    Routine refresh;
    double lastRefresh = -1;
    Timer nextEnd;                  // of the work in the list
    std::set<int32_t> _lastErrCode; // that have caused one

    Shared<BuildCityListRep::Data> _cityData;
    Map<MapObjId, uint8_t> _treeExpandedStateDic; // by an area's first centre
    Centre _selectTab2{};
    Shared<BuildListInfoRes::Data> _list;
    bool isStale = true; // the next one is shown in any case
    CentreBuildings _buildings;
    CentreBuildings::OrderType _curOrderType = CentreBuildings::Common;
    BuildId _curSelectBuild;
    std::vector<const CommandType*> _commands;
};
