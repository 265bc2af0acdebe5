/*
 * Draws a finished battle's result for the player and his alliance and lets him collect the goods
 * it brought. SetData keeps the shared BattlefieldResult before it calls the base; UpdateView
 * writes the personal figures and hands over to ShowGang and ShowReward. They read _data without a
 * check, so nothing may be drawn before SetData. OnReceiveClick marks that same result as
 * collected and has the view drawn again.
 */
#include "client/profile/results/PanelBattlefieldResultOverView.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/NumberText.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/PanelPartFlagGoods.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/goods.h"

PANEL(PanelBattlefieldResultOverView,
      nodes(PersonalRankLabel, PersonalPointsLabel, PersonalExpLabel, PersonalMoneyLabel, PersonalScoreLabel,
            GangInfoCom, GangRankLabel, GangScoreLabel, GangExpLabel, GangRecordLabel, GangCupLabel, RewardItemList,
            FirstWinText),
      clicks(OnReceiveClick), controllers(personalRank, ItemRewards_Change, grade, rewardTimes_show));

// Pages of ItemRewards_Change.
enum { Waits, None, Received };

void PanelBattlefieldResultOverView::SetData(const Shared<BattlefieldResult>& result)
{
    _data = result;
    SkeinPanel::SetData();
}

// The first three have a medal.
static void SetRank(int32_t rank, const Ref<ui::Controller>& medals, const Ref<ui::Text>& label)
{
    // The page is the rank less one: rank 1 gives page 0 and rank 3 page 2, both with an empty
    // label. From 4 on all ranks share page 3 and the label tells them apart, so rank 12 needs its
    // text. Rank 0 gives the index -1 and an empty label.
    constexpr int32_t NoMedal = 4;
    medals->SetSelectedIndex(std::clamp(rank, 0, NoMedal) - 1);
    label->SetText(rank >= NoMedal ? PlaceText(rank) : "");
}

void PanelBattlefieldResultOverView::UpdateView()
{
    const auto& income = _data->privateIncome;
    SetRank(_data->personalRank, Panel->GetController("personalRank"), PersonalRankLabel);
    PersonalPointsLabel->SetText(std::to_string(_data->privateScore));
    PersonalExpLabel->SetText(std::to_string(income.exp.totalIncome));
    PersonalMoneyLabel->SetText(std::to_string(income.money.totalIncome));
    PersonalScoreLabel->SetText(std::to_string(income.battleScore.totalIncome));
    Panel->GetController("grade")->SetSelectedIndex(_data->reward.grade);
    // Without a row for firstWinId there is no bonus: the page is switched off and the text left
    // unfilled.
    const auto* bonus = Config<TBattlefieldFirstWin>().Get(_data->firstWinId);
    SetPage("rewardTimes_show", bonus != nullptr);
    if (bonus) FirstWinText->Fill({bonus->multiple});
    ShowGang();
    ShowReward();
}

void PanelBattlefieldResultOverView::ShowGang()
{
    const LobbyGangVPointDetail& gang = _data->selfGangVPointDetail;
    GangInfoCom->GetController("Contr_NotJoined")->SetSelectedIndex(gang._gangName.empty());
    SetRank(gang.rank, GangInfoCom->GetController("gangRank"), GangRankLabel);
    GangScoreLabel->SetText(std::to_string(gang.gangScore));
    GangExpLabel->SetText(std::to_string(_data->gangIncome.exp.totalIncome));
    GangRecordLabel->SetText(std::to_string(_data->gangIncome.battleScore.totalIncome));
    // The best kind alone.
    const int32_t cups = _data->goldCup > 0     ? _data->goldCup
                         : _data->silverCup > 0 ? _data->silverCup
                                                : _data->copperCup;
    // With 0 gold, 2 silver and 5 copper cups this says 2; the page below tells only whether there
    // is a cup at all.
    GangCupLabel->SetText(std::to_string(cups));
    GangInfoCom->GetController("cup")->SetSelectedIndex(cups > 0);
}

void PanelBattlefieldResultOverView::ShowReward()
{
    std::vector<std::pair<int32_t, int32_t>> goods;
    // Goods that the table doesn't know are left out, so a reward made up of nothing else ends on
    // the page None.
    for (const auto& [id, count] : _data->reward.goods)
        if (Config<TGoods>().Get(id)) goods.emplace_back(id, count);
    SkeinTools::SetGListData<PanelPartFlagGoods>(RewardItemList, goods, [&](auto& item, auto& each, int32_t) {
        item.SetData(each.first, each.second, _data->firstWinId);
    });
    // The collected state is looked at first, so it wins even when no goods are listed.
    SetPage("ItemRewards_Change", _data->reward.state ? Received : goods.empty() ? None : Waits);
}

void PanelBattlefieldResultOverView::OnReceiveClick(ui::Event&)
{
    Monitor::GetBattleResultRewards(_data->originalType, static_cast<BattleResult>(_data->result), _data->duration);
    // A teaching battle sends no request; the page alone changes.
    if (Session::IsTeachBattle) return SetPage("ItemRewards_Change", Received);
    Ask<LobbyCollectBattlefiledRewardReq, LobbyCollectBattlefiledRewardRes>(
        this, {.instanceId = _data->id, .battlefieldPrototypeId = _data->originalType}, [this](const auto&) {
            // The flag has to be set before the redraw, as ShowReward picks the page by it.
            _data->reward.state = true;
            GameUtils::SynPlayerGem();
            TryUpdateView();
        });
}
