#include "client/battle/construction/PanelConstructs.h"

#include "client/battle/objects/ActorKind.h"
#include "client/core/ResourceLoader.h"
#include "client/ui/ConsumeData.h"
#include "client/ui/PanelConsumeDialog.h"
#include "client/ui/SkeinManager.h"
#include "config/GoodType.h"
#include "config/tables/weapon.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/facilities.h"

#include <algorithm>
#include <cmath>
#include <map>

PANEL(PanelConstructs, nodes(ConstructsList, ConsumeList, NameText, PointText, DescText, ConditionText),
      clicks(OnCommitClick, OnReturnClick), controllers(Contr_ConstructState, hasPoints));

static constexpr int32_t NoChoice = -1;

void PanelConstructs::Init(const MapObjId& centerBuilding, Answer answer)
{
    _builder = centerBuilding;
    _answer = std::move(answer);
    SkeinPanel::SetData();
}

void PanelConstructs::InitFacilities(const MapObjId& engineers, Answer answer)
{
    _isFacility = true;
    Init(engineers, std::move(answer));
}

void PanelConstructs::Start()
{
    Listen<BuildingListRes>(&PanelConstructs::OnBuildingListRes);
    SetProtocol();
    SetStart();
}

void PanelConstructs::SendProtocol()
{
    SkeinPanel::SendProtocol();
    if (_isFacility)
        SocketWorker::Instance()->SendProtocol<FacilitiesListReq>(
            {.armyId = _builder, .type = FacilitiesListReq::Build});
    else
        SocketWorker::Instance()->SendProtocol<BuildBuildingListReq>({.id = _builder});
}

// What can be built comes first, what there is enough of last.
void PanelConstructs::OnBuildingListRes(const Shared<BuildingListRes::Data>& reply)
{
    _buildingData = reply;
    std::ranges::stable_sort(_buildingData->createUnitInfoList, {}, [](const Shared<CreateUnitInfo>& building) {
        constexpr int order[] = {2, 1, 3, 0}; // by the state's page
        return order[PanelConstructsItem::StateOf(*building)];
    });
    UpdateAfterProtocol();
}

void PanelConstructs::UpdateView()
{
    PointText->Fill({_buildingData->usedPoint, _buildingData->maxPoint});
    Panel->GetController("hasPoints")->SetSelectedIndex(_isFacility);
    _selected = nullptr;
    ConstructsList->ReturnItems();
    for (const Shared<CreateUnitInfo>& building : _buildingData->createUnitInfoList) {
        const auto item = SkeinManager::GListAddItemFromPool<PanelConstructsItem>(ConstructsList);
        item->SetData(building, [this, item] { SelectItem(item); });
        if (!_selected) SelectItem(item);
    }
}

void PanelConstructs::SelectItem(const Ref<PanelConstructsItem>& item)
{
    _selected = item;
    const CreateUnitInfo& building = item->Data();
    item->Panel.As<ui::Button>()->SetSelected(true);
    const auto* weapon = ResourceLoader::GetConfig<TCombatWeaponInfo>().Get(building.type);
    NameText->SetText(ActorKind::GetArmyTypeString(building.type));
    DescText->SetText(weapon ? weapon->explain() : "");
    ConditionText->SetText(PanelConstructsItem::GetConditionDesc(building.conditions));
    Panel->GetController("Contr_ConstructState")->SetSelectedIndex(PanelConstructsItem::StateOf(building));
    ShowCost(building);
}

void PanelConstructs::ShowCost(const CreateUnitInfo& building)
{
    // What comes on top counts for facilities alone.
    std::map<int32_t, float> needs;
    const float money = static_cast<float>(building.money) + (_isFacility ? building.extMoney : 0);
    if (money > 0) needs[GT_MONEY] = money;
    for (const auto& [good, count] : building.ress)
        needs[good] = static_cast<float>(count);
    if (_isFacility)
        for (const auto& [good, count] : building.extRess)
            needs[good] += count;

    std::vector<ConsumeData> costs;
    if (std::isfinite(building.time) && building.time >= 1)
        costs.push_back({0, static_cast<int32_t>(building.time), 0});
    for (const auto& [good, count] : needs) {
        const int32_t* stock = _buildingData->ress.Get(good);
        const int32_t owned = good == GT_MONEY ? _buildingData->money : stock ? *stock : 0;
        costs.push_back({good, static_cast<int32_t>(std::ceil(count)), owned});
    }
    ConsumeList->ReturnItems();
    for (const ConsumeData& cost : costs)
        PanelConsumeDialog::ShowCost(*ConsumeList->AddItem().As<ui::Label>(), cost);
}

void PanelConstructs::OnCommitClick(ui::Event&)
{
    if (!_selected) return;
    const Answer answer = std::exchange(_answer, nullptr);
    const int32_t weapon = _selected->Data().type;
    Close();
    if (answer) answer(weapon);
}

void PanelConstructs::OnReturnClick(ui::Event&)
{
    Close();
}

void PanelConstructs::OnDestroy()
{
    if (const Answer answer = std::exchange(_answer, nullptr)) answer(NoChoice);
}
