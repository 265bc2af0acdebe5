/*
 * Lets the player pick a facility for an army of engineers to build and hands its type to a
 * callback. SendProtocol asks for the list; OnBuildingListRes stores the reply and the points used
 * per kind, and only then has the view updated, since the rows and details are read from them.
 * UpdateView fills the list in the order that InOrder gives and selects a row, and
 * ClickItemCllaback refreshes the details on the right. The callback gets one answer in all, from
 * the commit or from the destruction of the window.
 */
#include "client/battle/construction/PanelMilitaryFacilityMain.h"

#include "client/battle/construction/FacilityPoints.h"
#include "client/battle/objects/ActorKind.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "config/tables/building.h"
#include "config/tables/weapon.h"
#include "protocol/messages/ls/facilities.h"
#include "toolkit/widgets/Button.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelMilitaryFacilityMain,
      nodes(TitleResourceCom, GItemList, GFacilityIconLoader, GFacilityPointText, GAllFacilityPointText, GNameText,
            GTimeText, GMoneyText, GSteelText, GRubberText, GOilText, GDescText, GConditionText),
      clicks(OnCommitClick, OnCloseClick, OnDescClick),
      controllers(Contr_ConstructState, Contr_MoneyState, Contr_SteelState, Contr_Rubber, Contr_Oil, is_Rubber,
                  is_Oil));

using Obstacle = PanelMilitaryFacilityItem::UnBuildType;

void PanelMilitaryFacilityMain::SetData(const MapObjId& engineers, BuildAnswer build)
{
    _army = engineers;
    _buildCallback = std::move(build);
    SkeinPanel::SetData();
}

void PanelMilitaryFacilityMain::Start()
{
    Listen<BuildingListRes>(&PanelMilitaryFacilityMain::OnBuildingListRes);
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetProtocol();
    SetStart();
}

void PanelMilitaryFacilityMain::SendProtocol()
{
    AskToShow<FacilitiesListReq, BuildingListRes>(this, {.armyId = _army, .type = FacilitiesListReq::Build});
}

static const FacilitiesClassifiedLabels* KindOf(const CreateUnitInfo& facility)
{
    return Config<TFacilitiesClassifiedLabels>().ClassOf(facility.type);
}

void PanelMilitaryFacilityMain::OnBuildingListRes(const Shared<BuildingListRes::Data>& reply)
{
    _data = reply;
    _usedPoints.clear();
    // Each facility carries the points used by its whole kind, so entries of one kind write to the
    // same key and are not added up.
    for (const auto& facility : _data->createUnitInfoList)
        if (const auto* kind = KindOf(*facility)) _usedPoints[kind->id] = facility->costKind;
    UpdateAfterProtocol();
}

// --- The list

enum Group { Can, Cannot, Locked, Full };

// With 2 of 3 built the state decides between Can and Cannot; 3 of 3 is Full. What fits none of
// these is Locked, also 0 of 0, which is why Full asks for a count other than 0.
static Group GroupOf(const CreateUnitInfo& facility)
{
    const bool hasRoom = facility.currnum < facility.maxnum;
    if (hasRoom && facility.state.value == ToBuildState::can) return Can;
    if (hasRoom && facility.state.value == ToBuildState::cannot) return Cannot;
    return facility.currnum != 0 && facility.currnum == facility.maxnum ? Full : Locked;
}

// What can be built comes first, then as the battlefield has it. It may leave some out.
std::vector<Shared<CreateUnitInfo>> PanelMilitaryFacilityMain::InOrder() const
{
    const auto* battlefield = CurrentBattle::Row();
    const auto types = config::ReadInts(battlefield ? battlefield->facilityesCreateList() : "", ';');
    std::vector<Shared<CreateUnitInfo>> shown;
    // One pass per group keeps the battlefield's order within each. If the battlefield lists 5, 3
    // and 8, and 5 is in Cannot while the others are in Can, the result is 3, 8, 5.
    for (const Group group : {Can, Cannot, Locked, Full})
        for (const int32_t type : types) {
            const auto found = std::ranges::find_if(_data->createUnitInfoList, [&](const auto& facility) {
                return facility->type == type && GroupOf(*facility) == group;
            });
            if (found != _data->createUnitInfoList.end()) shown.push_back(*found);
        }
    return shown;
}

PanelMilitaryFacilityItem::Points PanelMilitaryFacilityMain::PointsLeft(int32_t kind) const
{
    // A kind with no used points on record gets 0, so a facility of that kind that costs points is
    // held back.
    const auto used = _usedPoints.find(kind);
    return {used == _usedPoints.end() ? 0 : FacilityPoints::MostOf(kind) - used->second,
            _data->maxPoint - _data->usedPoint};
}

void PanelMilitaryFacilityMain::UpdateView()
{
    GAllFacilityPointText->Fill({_data->usedPoint, _data->maxPoint});
    // Dropped before the rows go back to the pool, so that the selection does not refer to a row
    // that may be reused.
    _selected = nullptr;
    GItemList->ReturnItems();
    for (const Shared<CreateUnitInfo>& facility : InOrder()) {
        const auto* kind = KindOf(*facility);
        const auto item = SkeinManager::GListAddItemFromPool<PanelMilitaryFacilityItem>(GItemList);
        item->SetData(facility, _data, PointsLeft(kind ? kind->id : 0), [this, item] { ClickItemCllaback(item); });
        // The first row is taken, so each update moves the selection back to the top.
        if (!_selected) _selected = item;
    }
    if (_selected) ClickItemCllaback(_selected);
}

void PanelMilitaryFacilityMain::ClickItemCllaback(const Ref<PanelMilitaryFacilityItem>& item)
{
    _selected = item;
    // Needed when the call comes from UpdateView, where nobody has tapped the row's button.
    item->Panel.As<ui::Button>()->SetSelected(true);
    RefreshRightPart();
}

// --- The selected one

void PanelMilitaryFacilityMain::RefreshRightPart()
{
    const CreateUnitInfo& facility = _selected->unitInfo();
    const auto* weapon = Config<TCombatWeaponInfo>().Get(facility.type);
    GNameText->SetText(ActorKind::GetArmyTypeString(facility.type));
    GDescText->SetText(ui::Marked{weapon ? weapon->explain() : ""});
    GConditionText->SetText(ui::Marked{_selected->GetUnlockedDesc()});
    GTimeText->SetText(UtilityTools::SetTimeText(engine::ToInt(facility.time + 0.5f)));
    // In the order of UnBuildType. Missing goods and missing points share a page here, while the
    // rows show them apart.
    constexpr const char* pages[] = {"can", "cannot", "locked", "cannot", "full"}; // by the obstacle
    SetPage("Contr_ConstructState", pages[static_cast<int>(_selected->unBuildType())]);
    OnShowTypePoint();
    ShowCosts();
}

void PanelMilitaryFacilityMain::OnShowTypePoint()
{
    const auto* kind = KindOf(_selected->unitInfo());
    // The selected facility comes from the reply, so its kind has an entry already and the
    // brackets add none.
    GFacilityPointText->SetText(kind ? fmt::format("{}/{}", _usedPoints[kind->id], FacilityPoints::MostOf(kind->id))
                                     : "");
    ShowIcon(GFacilityIconLoader, kind ? kind->facilityPointIcon() : "", "基础包");
}

void PanelMilitaryFacilityMain::ShowCosts()
{
    const auto costs = PanelMilitaryFacilityItem::CostsOf(_selected->unitInfo());
    const struct {
        int32_t goods;
        const char *state, *isShown;
        Ref<ui::Text> text;
    } rows[] = {{GT_MONEY, "Contr_MoneyState", nullptr, GMoneyText},
                {GT_STEEL, "Contr_SteelState", nullptr, GSteelText},
                {GT_RUBBER, "Contr_Rubber", "is_Rubber", GRubberText},
                {GT_OIL, "Contr_Oil", "is_Oil", GOilText}};
    // Goods absent from the costs count as 0, which even an empty stock covers. Rubber and oil
    // have a further page for whether they occur in the costs at all; money and steel have none
    // and show 0.
    for (const auto& [goods, state, isShown, text] : rows) {
        const auto cost = costs.find(goods);
        const float count = cost == costs.end() ? 0 : cost->second;
        text->SetText(fmt::format("{}", count));
        SetPage(state, count <= static_cast<float>(PanelMilitaryFacilityItem::CountOf(*_data, goods)));
        if (isShown) SetPage(isShown, cost != costs.end());
    }
}

// --- The answer

void PanelMilitaryFacilityMain::OnCommitClick(ui::Event&)
{
    if (!_selected) return;
    // Taken out before Close, so that OnDestroy finds no callback and can't answer NoChoice as
    // well. The type is read before Close too, while the selected row is still at hand.
    const BuildAnswer answer = std::exchange(_buildCallback, nullptr);
    const int32_t facility = _selected->unitInfo().type;
    Close();
    if (answer) answer(facility);
}

void PanelMilitaryFacilityMain::OnDestroy()
{
    // Covers closing without a commit, so the one who asked still gets an answer.
    if (const BuildAnswer answer = std::exchange(_buildCallback, nullptr)) answer(NoChoice);
}

void PanelMilitaryFacilityMain::OnDescClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog(Localization::Get("PanelMilitaryInstallations_HelpDes"));
}
