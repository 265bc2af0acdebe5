/*
 * A panel that owes its caller one answer: the type to build, or NoChoice if it is destroyed
 * without a commit.
 */
#pragma once

#include "client/battle/construction/BuildAnswer.h"
#include "client/battle/construction/PanelConstructsItem.h"
#include "protocol/messages/ls/army_building.h"
#include "toolkit/widgets/List.h"

// What can be built around a city, what it costs, and why something can't be built yet.
class PanelConstructs : public SkeinPanel {
public:
    Ref<ui::Container> TitleResourceCom;
    Ref<ui::List> ConstructsList, ConsumeList;
    Ref<ui::Text> NameText;
    Ref<ui::RichText> DescText, ConditionText;
    void OnCommitClick(ui::Event& event);
    void OnReturnClick(ui::Event& event);

    void Init(const MapObjId& centerBuilding, BuildAnswer answer);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    void OnDestroy() override;

private:
    void OnBuildingListRes(const Shared<BuildingListRes::Data>& reply);
    void SelectItem(const Ref<PanelConstructsItem>& item);
    void ShowCost(const CreateUnitInfo& building);

    MapObjId _builder;
    // Emptied just before it is called, so a commit and the destruction that follows don't both
    // answer.
    BuildAnswer _answer;
    Shared<BuildingListRes::Data> _buildingData;
    // Null until a list with at least one row has been shown; rows are replaced on each update,
    // and this with them.
    Ref<PanelConstructsItem> _selected;
};
