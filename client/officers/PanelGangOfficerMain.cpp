/*
 * Lets the player send one of his officers to a city of the alliance. The cities and the officers
 * come in separate replies, in either order, and the page is drawn once both are there. _curCityId
 * holds the chosen city and decides, with the officer already sent, whether the list of own
 * officers offers a choice. Sending goes from Dispatch through a question to SendOfficer, and
 * OnSent then asks for the cities again.
 */
#include "client/officers/PanelGangOfficerMain.h"

#include "client/core/texts/Localization.h"
#include "client/officers/PanelFightSelectedOfficerItem.h"
#include "client/officers/PanelGangOfficerGarrisonItem.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelGangOfficerMain, nodes(GItemList, GOwnerList, GSelectConditionButton, GPanelSelectCondition),
      clicks(OnSelectConditionClick), controllers(Legion_City, no_officer, showSelectCondition));

void PanelGangOfficerMain::Start()
{
    StartFilter(false);
    SetStart();
}

void PanelGangOfficerMain::SendProtocol()
{
    RequestCities();
    AskToShow<LogicOfficerReq, LogicOfficerRep>(this, {.roleId = PlayerManager::MainPlayer()._id},
                                                &PanelGangOfficerMain::OnOfficers);
}

void PanelGangOfficerMain::RequestCities()
{
    AskToShow<QueryAllGangOfficerReq, QueryAllGangOfficerRep>(this, {.roleId = PlayerManager::MainPlayer()._id},
                                                              &PanelGangOfficerMain::OnCities);
}

// Cities with rules of their own take no officers.
void PanelGangOfficerMain::OnCities(const QueryAllGangOfficerRep::Data& reply)
{
    _data = reply;
    std::erase_if(_data->gangCityList,
                  [](const auto& city) { return BattleScene::Current().IsSpecialCity(city->pos); });
    // Comes after the special cities are removed, so that none of them stays selected. A city that
    // is still listed keeps the selection; otherwise the first one gets it, or 0 stands for no
    // city.
    if (!SelectedCity()) _curCityId = _data->gangCityList.empty() ? 0 : _data->gangCityList[0]->cityId;
    if (_officerData) SkeinPanel::SetData();
}

void PanelGangOfficerMain::OnOfficers(const LogicOfficerRep::Data& reply)
{
    _officerData = reply;
    if (_data) SkeinPanel::SetData();
    Filter(reply.officerList, reply.gangOfficerId);
}

// Null when the chosen city isn't listed. Needs _data.
const GangOffersList* PanelGangOfficerMain::SelectedCity() const
{
    const auto found = std::ranges::find(_data->gangCityList, _curCityId, &GangOffersList::cityId);
    return found == _data->gangCityList.end() ? nullptr : found->get();
}

void PanelGangOfficerMain::UpdateView()
{
    SetPage("Legion_City", _data->gangCityList.empty() ? "none" : "some");
    SetPage("no_officer", !_officerData->officerList.empty());
    ShowCities();
    RefreshOwnerOfficerList();
}

void PanelGangOfficerMain::ShowCities()
{
    SkeinTools::SetGListData<PanelGangOfficerGarrisonItem>(
        GItemList, _data->gangCityList, [this](auto& item, const Shared<GangOffersList>& city, int32_t) {
            item.SetData(city, city->cityId == _curCityId, _data->isAddGangOffer, [this](int32_t chosen) {
                _curCityId = chosen;
                // Only the mark moves here. The row calls its stored callback without a copy, so
                // giving the rows new data now would replace the callback while it runs.
                for (const auto& row : GItemList->Owner().template GetAllBelow<PanelGangOfficerGarrisonItem>())
                    row->RefreshSelectedState(row->CityId() == chosen);
                RefreshOwnerOfficerList();
            });
        });
}

// One officer a player, and two a city.
void PanelGangOfficerMain::RefreshOwnerOfficerList()
{
    const GangOffersList* city = SelectedCity();
    // Nobody can be chosen if the player has already sent an officer, if there is no city, or if
    // the chosen city has no room. This has to be worked out again whenever the chosen city
    // changes.
    const bool isFull = _officerData->gangOfficerId > 0 || !city || city->officerInfoList.size() >= OFFICERSIZE;
    SkeinTools::SetGListData<PanelFightSelectedOfficerItem>(
        GOwnerList, OwnedInList(), [&](auto& item, const Shared<OfficerInfo>& officer, int32_t) {
            item.SetData(officer, IsSelected(*officer), isFull, [this](int32_t id) { Dispatch(id); });
        });
}

bool PanelGangOfficerMain::IsSelected(const OfficerInfo& officer) const
{
    // An officer who fights in the battle counts as taken too and can't be sent.
    return officer.id == _officerData->gangOfficerId || officer.use;
}

// --- Sending one

void PanelGangOfficerMain::Dispatch(int32_t officer)
{
    Confirm(this, "PanelOfficer_OkSelect", Localization::Rich("PanelOfficer_OkSelectTip"),
            [this, officer, city = _curCityId] { SendOfficer(officer, city); },
            {"PanelOfficer_OkSelectBtn", "MESSAGEBOX_NO"});
}

void PanelGangOfficerMain::SendOfficer(int32_t officer, int32_t city)
{
    // Looks through all listed cities, not just the chosen one, and compares only the officer's
    // id, not who sent him. If he is found, the player is told and no request goes out.
    const bool isThere = std::ranges::any_of(_data->gangCityList, [officer](const Shared<GangOffersList>& each) {
        return std::ranges::count(each->officerInfoList, officer, &GangOfficer::officerId) > 0;
    });
    if (isThere) return Tell("GANGOFFICER_DOFIGHT_PROMPT");
    const PlayerInfo& player = PlayerManager::MainPlayer();
    Ask<AddGangOfficerBattleReq, AddGangOfficerBattleRep>(
        this, {.roleId = player._id, .officerId = officer, .cityId = city, .gangId = player._ganId},
        [this, officer](const auto&) { OnSent(officer); });
}

void PanelGangOfficerMain::OnSent(int32_t officer)
{
    // Only the cities are asked for again, so the officer is noted here. When OnCities draws the
    // page, gangOfficerId is above 0 and the list offers nobody else.
    _officerData->gangOfficerId = officer;
    RequestCities();
}

void PanelGangOfficerMain::ShowDescDialog()
{
    UIManager::Instance()->ShowTextDialog(Localization::Get("PanelOfficer_ITip"));
}
