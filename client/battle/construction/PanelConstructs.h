#pragma once

#include "client/battle/construction/PanelConstructsItem.h"
#include "protocol/messages/ls/army_building.h"
#include "toolkit/widgets/List.h"

#include <functional>

// What can be built around a city, what it costs, and why something can't be built yet.
class PanelConstructs : public SkeinPanel {
public:
    Ref<ui::Component> TitleResourceCom;
    Ref<ui::List> ConstructsList, ConsumeList;
    Ref<ui::Text> NameText;
    Ref<ui::RichText> DescText, ConditionText;
    void OnCommitClick(ui::Event& event);
    void OnReturnClick(ui::Event& event);

    // Told once: a row of the combat weapons, or -1 when the player leaves without a choice.
    using Answer = std::function<void(int32_t weapon)>;
    void Init(const MapObjId& centerBuilding, Answer answer);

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
    Answer _answer;
    Shared<BuildingListRes::Data> _buildingData;
    Ref<PanelConstructsItem> _selected;
};
