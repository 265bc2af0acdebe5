/*
 * Asks the server for the alliance's special cities and shows them as a tree, with the points used
 * and the total. The reply is grouped by points into _cityDataDic, UpdateView builds the tree from
 * that, and the draw handler fills each row from the data its branch carries. A folder carries an
 * int32_t and a city row a Shared<PlayerCityListItem>, and the readers must cast to exactly these
 * types. A click on a city moves the camera there and closes the panel.
 */
#include "client/battle/hud/status/PanelGangLeaderPointMain.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/map/SpecialCities.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/territory.h"

#include <fmt/format.h>

PANEL(PanelGangLeaderPointMain, nodes(GCurPointText, GMaxPointText, GTreeList), clicks(OnCloseClick),
      controllers(isNull, alliance));

static const SpecialCityRules* RulesOf(const PlayerCityListItem& city)
{
    return Config<TSpecialCityRules>().Get(GameUtils::GetCityRuleId(city.terId));
}

void PanelGangLeaderPointMain::Start()
{
    // Set before the data arrives, so that the first rows built can be drawn.
    GTreeList->draw = [this](const ui::Tree::Branch& branch, const ui::Container& row) {
        RenderTabTreeNode(branch, row);
    };
    GTreeList->onItemClick.Add(this, &PanelGangLeaderPointMain::OnItemClick);
    SetProtocol();
    SetStart();
    SetData();
}

void PanelGangLeaderPointMain::SendProtocol()
{
    AskToShow<PlayerCityListReq, PlayerCityListRes>(this, {}, &PanelGangLeaderPointMain::OnPlayerCityListRes);
}

void PanelGangLeaderPointMain::OnPlayerCityListRes(const PlayerCityListRes::Data& reply)
{
    _cityDataDic.clear();
    // A city without rules is left out, which lets RenderTabTreeNode use the rules without a
    // check.
    for (const auto& city : reply.gangSpecialCitiesLeader)
        if (const SpecialCityRules* rules = RulesOf(*city)) _cityDataDic[rules->gangLeaderPoint].push_back(city);
    UpdateAfterProtocol();
}

void PanelGangLeaderPointMain::UpdateView()
{
    int32_t used = 0;
    GTreeList->Clear();
    for (const auto& [points, cities] : _cityDataDic) {
        // Two cities at 30 and one at 10 make 2 * 30 + 10 = 70.
        used += points * static_cast<int32_t>(cities.size());
        ui::Tree::Branch& folder =
            GTreeList->Add(nullptr, true, points, "ui://战场主界面/PanelGangLeaderPointItemFolder");
        for (const auto& city : cities)
            GTreeList->Add(&folder, false, city);
        GTreeList->SetOpen(folder, true);
    }
    SetPage("isNull", _cityDataDic.empty() ? "none" : "some");
    SetPage("alliance", GameUtils::HaveGang());
    GCurPointText->SetText(std::to_string(used));
    GMaxPointText->SetText(std::to_string(GameUtils::GetGangTotalLeaderPoint()));
}

void PanelGangLeaderPointMain::RenderTabTreeNode(const ui::Tree::Branch& branch, const ui::Container& row) const
{
    const auto write = [&row](const char* node, const std::string& text) { row.GetChild(node)->SetText(text); };
    if (!branch.IsFolder()) {
        const auto& city = std::any_cast<const Shared<PlayerCityListItem>&>(branch.data);
        write("GNameText", city->name());
        return write("GElementPointText", std::to_string(RulesOf(*city)->gangLeaderPoint));
    }
    const auto points = std::any_cast<int32_t>(branch.data);
    // The tree is built from the same dictionary, so the key is there and its list holds at least
    // one city.
    const Cities& cities = _cityDataDic.at(points);
    write("GNameText", RulesOf(*cities.front())->cityName());
    write("GCountText", fmt::format("{} × {}", cities.size(), points));
    write("GSumPointText", std::to_string(points * static_cast<int32_t>(cities.size())));
}

void PanelGangLeaderPointMain::OnItemClick(ui::Event& event)
{
    const ui::Tree::Branch* branch = GTreeList->GetBranch(event.origin);
    if (!branch || branch->IsFolder()) return;
    const int32_t territory = std::any_cast<const Shared<PlayerCityListItem>&>(branch->data)->terId;
    // PlaceOf counts in blocks; the product is in logic units, and its y becomes the z of the
    // ground.
    const Vector2 place = TerrainDatabase::PlaceOf(territory) * TerrainDatabase::BlockSide;
    TerrainCamera::Instance()->LookAtLogicPos({place.x, 0, place.y});
    Close();
}
