/*
 * Shows, for the special product of a battlefield, the cities that bring it, the player's stock,
 * and the rewards of a rank. Three sources feed the panel and may come in any order: the answer to
 * its own request fills _data, a DeclareWinInfoRep message fills _selfRank, and a timer copies
 * stock and time left from PanelSpecialProduct. The two messages lead to UpdateView, which draws
 * the rank once it is known, then the cities and the notes. The list of cities is built from the
 * map's territories, and _data adds how many of each the player has.
 */
#include "client/battle/situation/PanelSituationSpecialProduct.h"

#include "client/battle/map/SpecialCities.h"
#include "client/battle/map/Territory.h"
#include "client/battle/situation/PanelSituationMapMain.h"
#include "client/battle/situation/PanelSituationSpecialProductInfo.h"
#include "client/battle/situation/PanelSpecialProduct.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/Places.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/map.h"
#include "config/tables/territory.h"

#include <algorithm>
#include <numeric>

PANEL(PanelSituationSpecialProduct,
      nodes(TotalProductNum, CityProductNum, ProductUpdateTime, ProductIcon, MapMainCom, CityInfoList, RankLabel,
            DayProductReward, RankProductReward, GCurGangLeaderPointText, GMaxGangLeaderPointText, GNpcProductText),
      clicks(OnGangLeadPointClick), controllers(leagueLeadership_show, npcText_show));

void PanelSituationSpecialProduct::OnCreate()
{
    Listen<DeclareWinInfoRep>(&PanelSituationSpecialProduct::OnVoteDetail);
}

void PanelSituationSpecialProduct::Start()
{
    // The map beside the figures is a panel of its own, put into this container.
    SkeinManager::AddComponentScript<PanelSituationMapMain>(MapMainCom);
    // Stock and time left belong to PanelSpecialProduct and aren't in this panel's own reply, so a
    // timer fetches them again and again.
    _holding = Every(0, 1, [this] { ShowHeld(); });
    SetData();
    SetProtocol();
    SetStart();
}

void PanelSituationSpecialProduct::SendProtocol()
{
    AskToShow<LogicSpecialProductInfoReq, LogicSpecialProductInfoRes>(
        this, {}, &PanelSituationSpecialProduct::OnLogicSpecialProductInfoRes);
}

void PanelSituationSpecialProduct::OnLogicSpecialProductInfoRes(const LogicSpecialProductInfoRes::Data& reply)
{
    _data = reply;
    UpdateAfterProtocol();
}

void PanelSituationSpecialProduct::OnVoteDetail(const DeclareWinInfoRep::Data& reply)
{
    // A rank below 1 is stored too: it means that there is none, while an empty optional means
    // that nobody has told yet.
    _selfRank = reply.selfRank;
    TryUpdateView();
}

// What the player holds changes while he looks.
void PanelSituationSpecialProduct::ShowHeld()
{
    ProductUpdateTime->SetText(PanelSpecialProduct::TimeLeft());
    // Does nothing until PanelSpecialProduct has data, so number and icon stay as they were.
    PanelSpecialProduct::ShowHeld(ProductIcon, TotalProductNum, true);
}

void PanelSituationSpecialProduct::UpdateView()
{
    if (_selfRank) ShowRank();
    ShowCities();
    ShowNotes();
}

// --- The rank and its rewards

template <class Table>
static auto FindReward(int32_t rank)
{
    // Finds the first row of this battle whose range of ranks holds the given one; null if there
    // is no such row.
    const auto& rows = Config<Table>()._data;
    const auto found = std::ranges::find_if(rows, [rank](const auto& row) {
        return row.id == CurrentBattle::Id() && config::Places::Read(row.rank()).Has(rank);
    });
    return found == rows.end() ? nullptr : &*found;
}

void PanelSituationSpecialProduct::ShowRank()
{
    constexpr const char* None = "--";
    const int32_t rank = *_selfRank;
    RankLabel->Fill({rank < 1 ? None : std::to_string(rank)});
    // Without a rank there is no row to look for, so both rewards get the dashes as well.
    if (rank < 1) {
        DayProductReward->SetText(None);
        RankProductReward->SetText(None);
        return;
    }
    if (const auto* daily = FindReward<TBattlefieldDayReward>(rank)) {
        // The day's reward may list several goods. Their counts are added up whatever the good:
        // 100 of one and 50 of another show as "+150".
        const auto goods = config::ReadGoods(daily->goods(), ';', '|');
        const int64_t count = std::accumulate(goods.begin(), goods.end(), int64_t{0},
                                              [](int64_t sum, const auto& each) { return sum + each.count; });
        DayProductReward->SetText("+" + std::to_string(count));
    }
    if (const auto* final = FindReward<TBattlefieldReward>(rank))
        RankProductReward->SetText(std::to_string(final->num1));
}

// --- The cities

namespace {

// The rules are borrowed from the config table, and their address also serves to tell kinds apart.
struct Kind {
    const SpecialCityRules* rules;
    int32_t output; // of one city
};

// Of the special cities on this map, those that bring most first.
std::vector<Kind> KindsOnMap()
{
    std::vector<Kind> kinds;
    for (const auto& [territory, cut] : SitutationManager::SubAreaCuts()) {
        if (!IsCityLand(territory)) continue;
        const auto* rules = Config<TSpecialCityRules>().Get(GameUtils::GetCityRuleId(territory));
        // Many territories can share one rule, so a kind that is already in the list is passed
        // over; each gets one row.
        if (!rules || rules->id < 1 || std::ranges::count(kinds, rules, &Kind::rules)) continue;
        const auto product = ProductOf(rules);
        // A kind without a product stays in the list with 0, which the sort puts last.
        kinds.push_back({rules, product ? product->count : 0});
    }
    // Kinds with equal output keep the order in which the map gave them: 10, 30, 30 becomes 30,
    // 30, 10.
    std::ranges::stable_sort(kinds, std::greater(), &Kind::output);
    return kinds;
}

}

void PanelSituationSpecialProduct::ShowCities()
{
    // The rows add to this sum as they are filled, so it must be read after the list is done. Two
    // cities at 30 and one at 10 give "+70".
    int64_t total = 0;
    SkeinTools::SetGListData<PanelSituationSpecialProductInfo>(
        CityInfoList, KindsOnMap(), [&](auto& item, const Kind& kind, int32_t) {
            // A kind that the reply doesn't mention counts as 0 cities, and so do they all before
            // the reply is there.
            const int32_t* held = _data.cityMap.Get(kind.rules->id);
            const int32_t count = held ? *held : 0;
            total += int64_t{count} * kind.output;
            item.SetData(kind.rules->cityName(), count, std::to_string(kind.output), kind.rules->thumbnailIcon());
        });
    CityProductNum->SetText("+" + std::to_string(total));
}

void PanelSituationSpecialProduct::ShowNotes()
{
    const int32_t points = GameUtils::GetGangTotalLeaderPoint();
    SetPage("leagueLeadership_show", points > 0);
    GCurGangLeaderPointText->SetText(std::to_string(PlayerManager::MainPlayer()._curGangLeaderPoint));
    GMaxGangLeaderPointText->SetText(std::to_string(points));

    const InitGConfig* settings = Config<TInitGConfig>().Get(CurrentBattle::Id());
    // A battle without a settings row is treated like one with an empty note: the page for it is
    // switched off.
    const std::string note = settings ? settings->nPCProductionDesc() : "";
    SetPage("npcText_show", !note.empty());
    GNpcProductText->SetText(ui::Marked{note});
}

void PanelSituationSpecialProduct::OnGangLeadPointClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelGangLeaderPointMain");
}
