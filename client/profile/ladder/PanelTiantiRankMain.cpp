/*
 * Draws the season ranking with a countdown to the end of its present state, the ranked rows, and
 * the player's own place, score and reward tier. Start reads the reward tiers and the state from
 * config tables and then asks the server for the ranks; the reply fills the fields, and UpdateView
 * draws from them. A claim reply changes only the claim state, so it redraws just the player's own
 * part through ShowOwn.
 */
#include "client/profile/ladder/PanelTiantiRankMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/profile/ladder/PanelMoreRewardsDialog.h"
#include "client/profile/ladder/PanelTiantiRankItem.h"
#include "client/ui/Countdown.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/ranking.h"
#include "toolkit/design/Format.h"

PANEL(PanelTiantiRankMain, nodes(GItemList, GTimeText, GScoreText, GRankingText, GRewardItemList),
      clicks(OnDescClick, OnReceiveRewardClick, OnMoreRewardsClick),
      controllers(Empty, Rewards, ClaimBTN_State, MMR_Ranking_State));

static constexpr int32_t Ladder = RankActiveStateItem::SeaSonRank;

void PanelTiantiRankMain::Start()
{
    // Loaded before the request goes out, because ShowOwn looks the player's tier up in these rows
    // when the reply is drawn.
    _rewards = RankRewardItem::Load(Ladder);
    ShowState();
    AskToShow<LobbyRoleScoreIncreaseRanklistReq, LobbyRoleScoreIncreaseRanklistRep>(
        this, {.type = Ladder}, &PanelTiantiRankMain::OnLobbyRoleScoreIncreaseRanklistRep);
    SetStart();
}

void PanelTiantiRankMain::OnLobbyRoleScoreIncreaseRanklistRep(const LobbyRoleScoreIncreaseRanklistRep::Data& reply)
{
    _places = Places(reply.roleRankListMap);
    _selfRankPosition = reply.selfRankPosition;
    _selfScore = reply.selfRankInfo.score;
    _claimState = reply.state;
    SetData();
}

void PanelTiantiRankMain::UpdateView()
{
    SetPage("Empty", _places.empty() ? "empty" : "filled");
    // Rows are numbered by their order in the list, so index 0 shows as 1.
    SetGListRows<PanelTiantiRankItem>(
        GItemList, _places.size(), [this](auto& item, int32_t index) { item.SetData(index + 1, _places[index].bean); });
    ShowOwn();
}

// Goes on to the next state by itself when its time has come.
void PanelTiantiRankMain::ShowState()
{
    _activity.UpData();
    SetPage("MMR_Ranking_State", _activity.CurrState());
    // A closed ranking has no end to count down to, so the chain of countdowns that call ShowState
    // again stops here.
    if (_activity.CurrState() == RankActiveStateItem::CloseState) return;
    Countdown::Show(
        GTimeText, _activity.End(), [this] { ShowState(); },
        [text = GTimeText->GetDesigned()](int64_t seconds) {
            return ui::Format(text, {UtilityTools::SetTimeText(seconds)});
        });
}

void PanelTiantiRankMain::ShowOwn()
{
    GRankingText->SetText(_selfRankPosition < 1
                              ? Localization::Get("Rebirth_NoInRank")
                              : ui::Format(Localization::Get("RANK_MONTH_RANKINFO"), {_selfRankPosition}));
    GScoreText->SetText(std::to_string(_selfScore));
    // Null when no tier covers the position; the reward list is then filled with nothing instead
    // of keeping older icons.
    const RankRewardItem* tier = RankRewardItem::Find(_rewards, _selfRankPosition);
    SetPage("Rewards", tier ? "some" : "none");
    ShowRewards(GRewardItemList, tier ? tier->_rewards : std::vector<config::GoodsCount>());
    // Only 0 to 2 are pages of this controller. With another value the button stays on the page it
    // had.
    if (_claimState >= 0 && _claimState <= 2) SetPage("ClaimBTN_State", _claimState);
}

// --- What the player does

void PanelTiantiRankMain::OnReceiveRewardClick(ui::Event&)
{
    Ask<LobbyRoleActivityRankRewardReq, LobbyRoleActivityRankRewardRep>(
        this, {.rankType = Ladder}, &PanelTiantiRankMain::OnLobbyRoleActivityRankRewardRep);
}

void PanelTiantiRankMain::OnLobbyRoleActivityRankRewardRep(const LobbyRoleActivityRankRewardRep::Data& reply)
{
    constexpr int32_t Taken = 2;
    _claimState = reply.state;
    // The new claim state has to be stored first, since ShowOwn picks the button's page from it.
    ShowOwn();
    const RankRewardItem* tier = RankRewardItem::Find(_rewards, _selfRankPosition);
    // The goods shown as received come from the local tier, not from the reply, so without a tier
    // or goods there is nothing to show.
    if (reply.state != Taken || !tier || tier->_rewards.empty()) return;
    UIManager::Instance()->ShowGoodsResultShowDialog(ToRewards(tier->_rewards));
}

void PanelTiantiRankMain::OnMoreRewardsClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelMoreRewardsDialog>()->SetData(_rewards);
}

void PanelTiantiRankMain::OnDescClick(ui::Event&)
{
    if (const RankType* type = Config<TRankType>().Get(Ladder)) UIManager::Instance()->ShowTextDialog(type->desc());
}
