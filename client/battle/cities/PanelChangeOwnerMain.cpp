/*
 * Shows which city owns a village and lets the player choose another. SetData stores the village,
 * the request asks for its owner and the candidates, and the reply is kept and drawn as a list of
 * rows. A click on a row only records the choice; nothing is sent until submit, and the window
 * closes when that request is answered.
 */
#include "client/battle/cities/PanelChangeOwnerMain.h"

#include "client/battle/cities/PanelChangeOwnerItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelChangeOwnerMain, nodes(GCityList, GCurOwnerText), clicks(OnSubmitClick, OnCloseClick),
      controllers(Btn_Gray, Tips, HaveOwner));

void PanelChangeOwnerMain::SetData(MapObjId village)
{
    _selectedBuildMapObjId = village;
    SkeinPanel::SetData();
}

void PanelChangeOwnerMain::Start()
{
    SetProtocol();
    SetStart();
}

void PanelChangeOwnerMain::SendProtocol()
{
    // Reads the village stored by SetData, which must therefore have run before the request goes
    // out.
    AskToShow<VillageOwnerInfoReq, VillageOwnerInfoRes>(this, {.id = _selectedBuildMapObjId},
                                                        &PanelChangeOwnerMain::OnVillageOwnerInfoRes);
}

void PanelChangeOwnerMain::OnVillageOwnerInfoRes(const Shared<VillageOwnerInfoRes::Data>& reply)
{
    _ownerInfoRes = reply;
    UpdateAfterProtocol();
}

void PanelChangeOwnerMain::UpdateView()
{
    const MapObjId& owner = _ownerInfoRes->curCityId;
    // A default MapObjId stands for no owner.
    SetPage("HaveOwner", owner != MapObjId());
    SetPage("Tips", !_ownerInfoRes->cities.empty());
    // The current owner starts out selected, so there is nothing to submit yet.
    SetPage("Btn_Gray", 1);
    SkeinTools::SetGListData<PanelChangeOwnerItem>(
        GCityList, _ownerInfoRes->cities, [&](auto& item, auto& city, int32_t) {
            // The id is copied, because the click comes long after this loop's reference to the
            // city has gone.
            item.SetData(city, [this, id = city->id] { OnSelectedItemCallback(id); });
            item.Panel.template As<ui::Button>()->SetSelected(city->id == owner);
            if (city->id == owner) GCurOwnerText->SetText(city->name());
        });
}

void PanelChangeOwnerMain::OnSelectedItemCallback(const MapObjId& city)
{
    _selectedOwnerMapObjId = city;
    // Page 1 when the player goes back to the present owner, 0 for another city.
    SetPage("Btn_Gray", city == _ownerInfoRes->curCityId);
}

void PanelChangeOwnerMain::OnSubmitClick(ui::Event&)
{
    Ask<VillageOwnerChangeReq, VillageOwnerChangeRes>(
        this, {.id = _ownerInfoRes->id, .oldCityId = _ownerInfoRes->curCityId, .newCityId = _selectedOwnerMapObjId},
        [this](const auto&) { Close(); });
}
