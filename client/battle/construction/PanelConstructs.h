#pragma once

#include "client/battle/construction/PanelConstructsItem.h"
#include "protocol/messages/ls/army_building.h"
#include "toolkit/List.h"

#include <functional>

// What can be built, what it costs, and why something can't be built yet.
class PanelConstructs : public SkeinPanel {
public:
    Ref<ui::List> ConstructsList, ConsumeList;
    Ref<ui::Text> NameText, PointText;
    Ref<ui::RichText> DescText, ConditionText;
    void OnCommitClick(ui::Event& event);
    void OnReturnClick(ui::Event& event);

    // Told once: a row of the combat weapons, or -1 when the player leaves without a choice.
    using Answer = std::function<void(int32_t weapon)>;
    // The buildings around a city; what engineers build anywhere.
    void Init(const MapObjId& centerBuilding, Answer answer);
    void InitFacilities(const MapObjId& engineers, Answer answer);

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
    bool _isFacility = false;
    Answer _answer;
    Shared<BuildingListRes::Data> _buildingData;
    Ref<PanelConstructsItem> _selected;
};
