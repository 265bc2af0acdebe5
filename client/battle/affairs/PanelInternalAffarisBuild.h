#pragma once

#include "client/battle/affairs/AffairsCommands.h"
#include "client/battle/affairs/CentreBuildings.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/common.h"
#include "toolkit/widgets/ComboBox.h"
#include "toolkit/widgets/Tree.h"

class AffairsNews;
class CentreTree;

// What the cities build: all centres with what is idle there, the buildings of the selected one, the work on them, and
// what can be done with a building.
class PanelInternalAffarisBuild : public SkeinPanel {
public:
    Ref<ui::Text> BuildingNum, QueueNum, WaitNum, WaitTime;
    Ref<ui::List> CmdList, WaitList, BuildingList, ConsumeList;
    Ref<ui::Tree> TabTree;
    Ref<ui::ComboBox> SortOption;
    Ref<ui::Container> ProductItem;
    void OnBuyQueueClick(ui::Event& event);

    // None while the page isn't shown.
    static Ref<PanelInternalAffarisBuild> Instance() { return _instance; }
    // None before the server has told.
    const CentreBuildings* Buildings() const { return _list ? &_buildings : nullptr; }
    // The kind of building that the player has chosen to build; 0 when he has chosen one that stands.
    int32_t ChosenToBuild() const { return _curSelectBuild.offer ? _curSelectBuild.weaponType : 0; }
    void ClearBuildSelect() { Choose({}); }
    // What the page that is shown knows of a building; none when it doesn't.
    static const CurrBuildInfo* Find(const MapObjId& id);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void Start() override;

private:
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& news);
    void AskAgain();
    void OnCentreSelected();
    void AskForBuildings();
    void OnBuildingListRes(const Shared<BuildListInfoRes::Data>& reply);

    void OnSortTypeChangeClick(ui::Event& event);
    void UpdateBuildingList();
    void Choose(const BuildRow& row);
    void UpdateOperation();

    void UpdateQueues();
    void UpdateWaitQueue();
    void DeleteWaiting(int32_t index);

    static Ref<PanelInternalAffarisBuild> _instance;
    Ref<AffairsNews> _news;
    Ref<CentreTree> _centres;
    Timer _nextEnd; // of work

    Shared<BuildListInfoRes::Data> _list;
    bool _isStale = true; // it is of the centre that was selected before
    CentreBuildings _buildings;
    CentreBuildings::OrderType _curOrderType = CentreBuildings::Common;
    BuildRow _curSelectBuild;
    AffairsCommands _commands;
};
