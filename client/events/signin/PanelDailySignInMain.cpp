/*
 * Runs the calendar page from a single copy of the lobby's state, which holds the signed days and
 * the totals already claimed. Opening, signing and claiming all bring back a whole new state that
 * replaces the old one. After signing or claiming, the old and new states are compared to find
 * which rewards to show. UpdateView derives the states of days and totals from that copy and the
 * date it has just read.
 */
#include "client/events/signin/PanelDailySignInMain.h"

#include "client/core/ConfigSets.h"
#include "client/events/PanelEvents.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/events/signin/PanelMakeUpPop.h"
#include "client/session/player/RoleProgress.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

using enum e_DailySigninState;
using enum e_SumSigninRewardState;

PANEL(PanelDailySignInMain, nodes(GResetPromptText, GSumSignInCountText, GItemList, GSumSignInRewardList));

void PanelDailySignInMain::Start()
{
    SetProtocol();
    SetData();
    SetStart();
}

void PanelDailySignInMain::SendProtocol()
{
    AskToShow<LobbyDailySignNewInfoReq, LobbyDailySignNewRes>(this, {}, &PanelDailySignInMain::OnLobbyDailySignNewRes);
}

void PanelDailySignInMain::OnLobbyDailySignNewRes(const State& reply)
{
    _state = reply;
    UpdateAfterProtocol();
}

// --- Signing and claiming

// What came with the days, or the numbers of days, that are new in the lobby's answer.
template <class Table, class Days>
static void ShowRewards(int32_t month, const Days& before, const Days& now)
{
    std::vector<ShowInfo> rewards;
    // Only keys missing from the earlier map count. If days 1 and 2 were signed and the answer
    // holds 1, 2 and 4, the reward of day 4 alone is listed. A key without a config row is passed
    // over.
    for (const auto& [day, value] : now)
        if (const auto* row = before.contains(day) ? nullptr : Config<Table>().Get({month, day}))
            rewards.push_back({.id = row->goodsId, .num = row->goodsNum});
    UIManager::Instance()->ShowGoodsResultShowDialog(std::move(rewards));
}

void PanelDailySignInMain::OnDayClick(int32_t day)
{
    if (GetSigninStateByDay(day) != e_makeUp) return Sign(day);
    // The popup keeps the callback until the player decides, and this page may be gone by then, so
    // self is tested before signing.
    UIManager::Instance()->AddPopupPanel<PanelMakeUpPop>()->SetData(_state.makeUpGoodNum, [self = Ref(this), day] {
        if (self) self->Sign(day);
    });
}

void PanelDailySignInMain::Sign(int32_t day)
{
    Ask<LobbyDailySignNewReq, LobbyDailySignNewRes>(this, {.day = day}, [this](const State& reply) {
        const State before = std::exchange(_state, reply);
        // Taken before UpdateAfterProtocol, because a redraw reads _today anew. If the month
        // turned in between, the rewards would be looked up in the wrong month.
        const int32_t month = _today.month;
        UpdateAfterProtocol();
        ShowRewards<TDailySign>(month, before.signMap, _state.signMap);
    });
}

void PanelDailySignInMain::ClaimTotal()
{
    // The request names no total. Whatever the lobby adds to totalMap is shown, be it one reward
    // or several.
    Ask<LobbyDailySignNewTotalReq, LobbyDailySignNewRes>(this, {}, [this](const State& reply) {
        const State before = std::exchange(_state, reply);
        const int32_t month = _today.month;
        UpdateAfterProtocol();
        ShowRewards<TDailySignTotal>(month, before.totalMap, _state.totalMap);
    });
}

// --- The view

e_DailySigninState PanelDailySignInMain::GetSigninStateByDay(int32_t day) const
{
    // On the 12th, the 13th can't be signed yet, an unsigned 12th can be signed, and an unsigned
    // 9th can be made up.
    if (day > _today.day) return e_cannotSignIn;
    if (_state.signMap.contains(day)) return e_signedIn;
    return day == _today.day ? e_canSignIn : e_makeUp;
}

e_SumSigninRewardState PanelDailySignInMain::GetSumSiginRewardState(const DailySignTotal& reward) const
{
    if (_state.totalMap.contains(reward.id)) return e_received;
    // The row's id is also the number of days it asks for: id 7 opens with the seventh signed day.
    return SignedDays() >= reward.id ? e_canReceive : e_cannotReceive;
}

void PanelDailySignInMain::UpdateView()
{
    _today = ServerDate::Today();
    // At first this tells only of today's sign-in, which decides the scrolling below. ShowTotals
    // may then raise it for an open total, so the entry button is refreshed after that.
    RoleProgress::SignInPoint = GetSigninStateByDay(_today.day) == e_canSignIn;
    ShowDays();
    if (RoleProgress::SignInPoint) GItemList->ScrollTo(_today.day - 1);
    ShowTotals();
    GResetPromptText->Fill({_today.DaysInMonth() - _today.day});
    constexpr int32_t Page = static_cast<int32_t>(PanelEvents::Tab2Type::DailySignIn);
    ActiviteButtonManager::Instance()->RefreshView(Page, RoleProgress::SignInPoint);
    PanelEvents::RefreshReds();
}

void PanelDailySignInMain::ShowDays()
{
    GItemList->ReturnItems();
    for (int32_t day = 1; day <= _today.DaysInMonth(); day++)
        SkeinManager::GListAddItemFromPool<PanelDailySignInItem>(GItemList)->SetData(
            day, Config<TDailySign>().Get({_today.month, day}), GetSigninStateByDay(day),
            [this](int32_t clicked) { OnDayClick(clicked); });
}

// Each bar begins where the one before it ends.
void PanelDailySignInMain::ShowTotals()
{
    GSumSignInCountText->SetText(std::to_string(SignedDays()));
    std::vector<const DailySignTotal*> rewards;
    for (const DailySignTotal& row : Config<TDailySignTotal>()._data)
        if (row.monthId == _today.month) rewards.push_back(&row);
    // The order matters twice: each bar starts at the id before it, and the last row gets the big
    // item.
    std::ranges::sort(rewards, {}, &DailySignTotal::id);

    GSumSignInRewardList->ReturnItems();
    int32_t begin = 0;
    for (const DailySignTotal* reward : rewards) {
        const e_SumSigninRewardState now = GetSumSiginRewardState(*reward);
        if (now == e_canReceive) RoleProgress::SignInPoint = true;
        const Ref<PanelSumSignInRewardItem> item =
            reward == rewards.back()
                ? SkeinManager::GListAddItemFromPool<PanelSumSignInRewardBigItem>(GSumSignInRewardList)
                : SkeinManager::GListAddItemFromPool<PanelSumSignInRewardItem>(GSumSignInRewardList);
        // With totals at 3 and 7 and 5 signed days, the first bar gets 5 of 3 and the second 2 of
        // 4. The values aren't cut to the bar's range here.
        item->SetData(*reward, SignedDays() - begin, reward->id - begin, now, [this] { ClaimTotal(); });
        begin = reward->id;
    }
}
