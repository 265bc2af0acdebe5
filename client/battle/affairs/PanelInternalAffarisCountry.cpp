/*
 * Shows the country's totals and splits its producing buildings into two lists with one summed
 * output. Each time the panel is enabled it asks the server for the national info and keeps the
 * reply. The counts mix that reply with the local main player's data, so a sync of the main player
 * triggers an update too, which draws on the reply kept last.
 */
#include "client/battle/affairs/PanelInternalAffarisCountry.h"

#include "client/battle/affairs/PanelInternalAffaris.h"
#include "client/battle/affairs/PanelInternalOutputItem.h"
#include "client/battle/troops/PanelTroopsLimitDialog.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

PANEL(PanelInternalAffarisCountry,
      nodes(GCityNumText, GDistrictNumText, GLeaderNumText, GGangCityNumText, GTroopsNumText, GMoneyText,
            GAllProductionText, GHighfarmList, GFarmList),
      clicks(OnBtnTroopLimitClick, OnBtnBuildingLimitClick, OnFAQClick), controllers(HaveCity, HasHighFarms));

void PanelInternalAffarisCountry::Start()
{
    PlayerManager::Instance()->OnSynMainPlayer.Add(this, &PanelInternalAffarisCountry::TryUpdateView);
    SetStart();
}

void PanelInternalAffarisCountry::OnEnable()
{
    // Asks anew on each enabling, so that figures kept from an earlier showing are replaced.
    AskToShow<NationalInfoReq, NationalInfoRes>(this, {}, &PanelInternalAffarisCountry::OnNationalInfoRes);
}

void PanelInternalAffarisCountry::OnNationalInfoRes(const NationalInfoRes::Data& reply)
{
    _nationData = reply;
    SetData();
}

void PanelInternalAffarisCountry::UpdateView()
{
    DrawCounts();
    DrawOutput();
}

void PanelInternalAffarisCountry::DrawCounts()
{
    // The limit of alliance cities is fixed here, while the number held comes from the reply. The
    // limits for troops and leadership come from the player's data.
    constexpr int32_t MAXGANGNUM = 5, Longest = 7;
    const PlayerInfo& player = PlayerManager::MainPlayer();
    GCityNumText->SetText(std::to_string(player.CitiesMine().size()));
    GDistrictNumText->SetText(std::to_string(_nationData.areaNum));
    GTroopsNumText->SetText(fmt::format("{}/{}", player._curArmyNum, player._maxArmyNum));
    GLeaderNumText->SetText(fmt::format("{}/{}", player._curLeaderPower, player._maxLeaderPower));
    GGangCityNumText->SetText(fmt::format("{}/{}", _nationData.gangCityNum, MAXGANGNUM));
    GMoneyText->SetText(UIManager::ChangeNumToFormatText(player._money, Longest));
}

void PanelInternalAffarisCountry::DrawOutput()
{
    constexpr int32_t HighFarm = 2038;
    std::vector<Shared<OutputBuildingInfo>> highFarms, farms;
    int64_t sum = 0;
    for (const auto& building : _nationData.outputBuildingList) {
        // A building that makes nothing appears in neither list. One with a negative value is
        // listed but adds 0 to the sum: values of 100, 0 and -20 give two rows and a sum of 100.
        if (building->value == 0) continue;
        (building->weapType == HighFarm ? highFarms : farms).push_back(building);
        sum += std::max(building->value, 0);
    }
    const auto fill = [](PanelInternalOutputItem& item, const Shared<OutputBuildingInfo>& building, int32_t) {
        // The callback holds its own share of the building, so a jump still works after a newer
        // reply has replaced _nationData.
        item.SetData(building->key(), building->value, building->pos, [building] {
            PanelInternalAffaris::ShowOnMap(PickInfo::OfRecord(building->buildingId, building->key(),
                                                               building->weapType, building->state, building->pos));
        });
    };
    SkeinTools::SetGListData<PanelInternalOutputItem>(GHighfarmList, highFarms, fill);
    SkeinTools::SetGListData<PanelInternalOutputItem>(GFarmList, farms, fill);
    SetPage("HasHighFarms", !highFarms.empty());
    // Looks at the unfiltered list, so buildings that all make nothing still count here, though
    // both lists are empty and the total reads "--".
    SetPage("HaveCity", !_nationData.outputBuildingList.empty());
    // The sum is kept in 64 bits because many values can exceed 32, but RateText takes 32. It is
    // capped rather than wrapped: two buildings of 1,500,000,000 each show as 2,147,483,647.
    const auto shown = static_cast<int32_t>(std::min<int64_t>(sum, std::numeric_limits<int32_t>::max()));
    GAllProductionText->SetText(sum < 1 ? "--" : PanelInternalOutputItem::RateText(shown));
}

void PanelInternalAffarisCountry::OnBtnTroopLimitClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelTroopsLimitDialog>()->SetData(&PanelInternalAffaris::ClosePanel);
}

void PanelInternalAffarisCountry::OnBtnBuildingLimitClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelLeaderImprovementMain");
}

void PanelInternalAffarisCountry::OnFAQClick(ui::Event&)
{
    Monitor::ClickFAQ();
}
