/*
 * Shows rank and score of a day, how both have changed and what goods they bring, and asks the
 * server for the reward on a tap. SetData keeps the reply, from which UpdateView draws. Closing,
 * with or without the reward, goes through CloseReward, which then lets the battle screen offer
 * the tech tree.
 */
#include "client/battle/hud/PanelDailyRewardMain.h"

#include "client/battle/situation/SitutationManager.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"

#include <fmt/chrono.h>

#include <cstdlib>

PANEL(PanelDailyRewardMain,
      nodes(GTimeText, GRankValueText, GRankChangedText, GScoreValueText, GScoreChangedText, GRewardList),
      clicks(OnGetRewardClick, OnRankClick, OnCloseClick), controllers(Ranking, Score));

void PanelDailyRewardMain::SetData(const BattlefiledDayRewardRes::Data& data)
{
    _data = data;
    SkeinPanel::SetData();
}

void PanelDailyRewardMain::Start()
{
    SetStart();
}

void PanelDailyRewardMain::UpdateView()
{
    // The division turns milliseconds into seconds. The time is already shifted to that of the
    // server, so it is formatted with gmtime; localtime would shift it once more.
    const std::time_t day = UtilityTools::UtcToServerTime(_data.data) / 1000;
    GTimeText->SetText(fmt::format("{:%Y-%m-%d}", fmt::gmtime(day)));
    GRankValueText->SetText(std::to_string(_data.rank));
    ShowChange("Ranking", GRankChangedText, _data.rankChange);
    GScoreValueText->SetText(std::to_string(_data.integral));
    ShowChange("Score", GScoreChangedText, _data.integralChange);

    const std::string goods = _data.goods();
    std::vector<std::pair<int32_t, int32_t>> rewards{
        {GT_CRYSTAL, _data.crystal}, {GT_GOLD, _data.gold}, {GT_CHARACTEREXP, _data.exp}};
    // The list follows the three fixed goods. From "5|20;7|3" come 20 of item 5 and 3 of item 7;
    // an entry without exactly two numbers, or with 0 as its item, is passed over.
    for (const std::string_view entry : config::Split(goods, ';'))
        if (const auto parts = config::ReadInts(entry, '|'); parts.size() == 2 && parts[0] != 0)
            rewards.emplace_back(parts[0], parts[1]);
    SkeinTools::SetGListData<PanelPartGoods>(GRewardList, rewards, [](auto& item, const auto& reward, int32_t) {
        item.SetData(reward.first, reward.second);
    });
}

void PanelDailyRewardMain::ShowChange(const char* controller, const Ref<ui::Text>& text, int32_t change) const
{
    // The page alone tells the direction, so the text drops the sign: -3 gives "3" and "down", 0
    // gives "--" and "same".
    text->SetText(change == 0 ? "--" : std::to_string(std::abs(change)));
    Panel->GetController(controller)->SetSelectedPage(change == 0 ? "same" : change > 0 ? "up" : "down");
}

void PanelDailyRewardMain::OnGetRewardClick(ui::Event&)
{
    const auto received = [this](const auto&) {
        Monitor::Reward(_data.diamond, RewardType::DayResult);
        CloseReward();
    };
    // A refusal with a number other than 0 closes the window just as success does. With 0 it stays
    // open, and the player can tap again.
    Ask<BattlefieldDayRewardReceiveReq, BattlefieldDayRewardReceiveRes>(this, {}, received, [this](int32_t refusal) {
        if (refusal != 0) CloseReward();
    });
    Monitor::GetDayResultRewards();
}

void PanelDailyRewardMain::OnRankClick(ui::Event&)
{
    SitutationManager::Instance()->ShowPanel(PanelSituationMain::TabName::PanelBattleRank);
}

void PanelDailyRewardMain::OnCloseClick(ui::Event&)
{
    CloseReward();
}

void PanelDailyRewardMain::CloseReward()
{
    Close();
    // There may be no battle screen at this moment; then the window just closes.
    if (const auto screen = BattleScreen::Current()) screen->OfferTechTree();
}
