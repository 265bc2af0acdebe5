/*
 * Lists the player's facilities by kind, with points per kind and the commands for the selected
 * facility. The server's list is kept in _data, and tabs, rows and commands are all derived from
 * it. Enabling the page asks for the list, and so do a change notice and a removal while it is
 * shown. A tab click changes the kind and redraws the rows; a row click changes only the selection
 * and its commands.
 */
#include "client/battle/affairs/PanelInternalAffarisFacility.h"

#include "client/battle/affairs/PanelFacilityInfoDialog.h"
#include "client/battle/affairs/PanelInternalAffarisFacilityItem.h"
#include "client/battle/affairs/PanelInternalAffarisFacilityTabItem.h"
#include "client/battle/construction/FacilityPoints.h"
#include "client/battle/select/PickInfo.h"
#include "client/core/ConfigSets.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/building.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelInternalAffarisFacility, nodes(TabList, ItemList, CmdList, SumFacilityCount), clicks(OnDescClick),
      controllers(Tips));

// The enabled page, set in OnEnable and cleared in OnDisable, so that Find can answer callers who
// have no page at hand.
Ref<PanelInternalAffarisFacility> PanelInternalAffarisFacility::_instance;

void PanelInternalAffarisFacility::OnCreate()
{
    Listen<RequestRes>(&PanelInternalAffarisFacility::OnRequestRes);
    Listen<DelFacility>(&PanelInternalAffarisFacility::OnDelFacility);
}

void PanelInternalAffarisFacility::OnEnable()
{
    _instance = this;
    SetProtocol();
}

void PanelInternalAffarisFacility::OnDisable()
{
    _instance = nullptr;
}

void PanelInternalAffarisFacility::Start()
{
    SetStart();
    SetData();
}

void PanelInternalAffarisFacility::SendProtocol()
{
    AskToShow<FacilitiesListReq, FacilityListInfoRes>(this, {.type = FacilitiesListReq::InternalAffair},
                                                      &PanelInternalAffarisFacility::OnFacilityListInfoRes);
}

void PanelInternalAffarisFacility::OnFacilityListInfoRes(const Shared<FacilityListInfoRes::Data>& reply)
{
    _data = reply;
    UpdateAfterProtocol();
}

// The server says so when something has changed. It names the reply, not the request.
void PanelInternalAffarisFacility::OnRequestRes(const RequestRes::Data& result)
{
    // A page that isn't active can skip this, because OnEnable asks for the list anyway.
    if (IsActive() && result.reqType == FacilityListInfoRes::PROTOCOL_TYPE) SetProtocol();
}

void PanelInternalAffarisFacility::OnDelFacility(const DelFacility::Data& gone)
{
    // Goes on only if the page is active and its list holds the facility, so a removal that
    // doesn't concern the list causes neither a redraw nor a request.
    if (!IsActive() || !_data || !_data->buildInfoMap.Get(gone.id)) return;
    // Taken out locally first, so the redraw shows it gone at once. The request that follows
    // brings the server's own figures, such as the maximum of points.
    _data->buildInfoMap.erase(gone.id);
    UpdateView();
    SetProtocol();
}

const FacilityBuildInfo* PanelInternalAffarisFacility::Find(const MapObjId& id)
{
    // The result points into the page's data and shares no ownership. Use it at once and don't
    // keep it, as the next reply or removal may end its life.
    const Facility* facility = _instance && _instance->_data ? _instance->_data->buildInfoMap.Get(id) : nullptr;
    return facility ? facility->get() : nullptr;
}

// --- Kinds

std::vector<PanelInternalAffarisFacility::Facility> PanelInternalAffarisFacility::OfKind(int32_t kind) const
{
    std::vector<Facility> facilities;
    for (const auto& [id, facility] : _data->buildInfoMap) {
        // The kind comes from the configuration, by weapType. A facility whose type has no class
        // belongs to no kind, so it is neither listed nor counted.
        const auto* label = Config<TFacilitiesClassifiedLabels>().ClassOf(facility->weapType);
        if (label && label->id == kind) facilities.push_back(facility);
    }
    return facilities;
}

void PanelInternalAffarisFacility::UpdateView()
{
    UpdateTab();
    UpdateFacilityList();
}

void PanelInternalAffarisFacility::UpdateTab()
{
    int32_t sum = 0;
    // Gives the old tabs back before new ones are taken from the pool, or each redraw would add
    // another set.
    TabList->ReturnItems();
    for (const auto& label : Config<TFacilitiesClassifiedLabels>()._data) {
        if (label.buildingId().empty()) continue;
        // 0 means that no kind is chosen yet, so the first label with buildings becomes the one
        // shown. Later redraws keep the player's choice.
        if (_kind == 0) _kind = label.id;
        int32_t points = 0;
        for (const Facility& facility : OfKind(label.id))
            points += PanelInternalAffarisFacilityItem::PointsOf(*facility);
        sum += points;
        const auto tab = SkeinManager::GListAddItemFromPool<PanelInternalAffarisFacilityTabItem>(TabList);
        // Each tab captures its own kind by value. Its click redraws only the rows, since the
        // points per kind don't depend on which kind is shown.
        tab->SetData(label.id, points, FacilityPoints::MostOf(label.id), [this, kind = label.id] {
            _kind = kind;
            UpdateFacilityList();
        });
        tab->Panel.As<ui::Button>()->SetSelected(label.id == _kind);
    }
    SumFacilityCount->SetText(fmt::format("{}/{}", sum, _data->maxPoint));
}

// --- Facilities

void PanelInternalAffarisFacility::UpdateFacilityList()
{
    const std::vector<Facility> facilities = OfKind(_kind);
    SetGListRows<PanelInternalAffarisFacilityItem>(
        ItemList, facilities.size(), [this, facilities](auto& item, int32_t index) {
            const Facility& facility = facilities[index];
            item.SetData(facility, [this, facility] { OnFacilityItemClick(facility); });
            item.Panel.template As<ui::Button>()->SetSelected(facility->mapObjId == _curSelectBuild);
        });
    SetPage("Tips", facilities.empty());
    // A selection that isn't among the rows is dropped before the commands are updated. After a
    // switch to another kind, or once the facility is gone, no commands remain for something that
    // can't be seen.
    const bool isListed = std::ranges::any_of(
        facilities, [this](const Facility& facility) { return facility->mapObjId == _curSelectBuild; });
    if (!isListed) _curSelectBuild = {};
    UpdateCommands();
}

void PanelInternalAffarisFacility::OnFacilityItemClick(const Facility& facility)
{
    _curSelectBuild = facility->mapObjId;
    UpdateCommands();
}

// A late reply leaves alone what another page has selected on the map.
void PanelInternalAffarisFacility::UpdateCommands()
{
    if (!IsActive()) return;
    // Looked up by id each time, so the commands use the state from the latest reply and not that
    // of the row that was clicked.
    const Facility* facility = _data->buildInfoMap.Get(_curSelectBuild);
    if (!facility) return _commands.Clear(CmdList);
    const FacilityBuildInfo& info = **facility;
    _commands.Show(CmdList, PickInfo::OfRecord(info.mapObjId, info.name(), info.weapType, info.state, info.pos));
}

void PanelInternalAffarisFacility::OnDescClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelFacilityInfoDialog>();
}
