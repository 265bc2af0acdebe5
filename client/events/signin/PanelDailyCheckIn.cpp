/*
 * Shows one month of sign-in rewards in order and lets the player take the next one. Opening the
 * page asks the lobby for the state without signing in, and a tap on the open reward sends the
 * same request with sign set. Both answers pass through OnRecvShowCheckIn, which stores the count
 * and today's flag and then redraws from them.
 */
#include "client/events/signin/PanelDailyCheckIn.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerDate.h"
#include "client/events/PanelEvents.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/events/signin/PanelDailyCheckInItem.h"
#include "client/session/player/RoleProgress.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelDailyCheckIn, nodes(LblResetTime, LblSignedTimes, ItemList));

void PanelDailyCheckIn::Start()
{
    SetProtocol();
    SetData();
    SetStart();
}

void PanelDailyCheckIn::SendProtocol()
{
    AskToShow<LobbyDailySignReq, LobbyDailySignRes>(this, {.sign = false}, &PanelDailyCheckIn::OnRecvShowCheckIn);
}

void PanelDailyCheckIn::OnRecvShowCheckIn(const LobbyDailySignRes::Data& reply)
{
    // Stored before UpdateAfterProtocol, since UpdateView works out the state of each place from
    // these two fields.
    _signedToday = reply.isSign;
    _signedNum = reply.signNum;
    RoleProgress::CheckedIn = reply.isSign;
    UpdateAfterProtocol();
    constexpr int32_t Page = static_cast<int32_t>(PanelEvents::Tab2Type::DailyCheckIn);
    ActiviteButtonManager::Instance()->RefreshView(Page, !_signedToday);
}

void PanelDailyCheckIn::Claim()
{
    Ask<LobbyDailySignReq, LobbyDailySignRes>(this, {.sign = true}, &PanelDailyCheckIn::OnClaimed);
}

// The reply says nothing of a refusal: what counts is whether there is one day more.
void PanelDailyCheckIn::OnClaimed(const LobbyDailySignRes::Data& reply)
{
    // Compared before OnRecvShowCheckIn overwrites _signedNum. With 4 days stored, a signed reply
    // of 5 brings a reward, while a reply of 4 only refreshes the page.
    const bool isOneMore = reply.isSign && reply.signNum != _signedNum;
    OnRecvShowCheckIn(reply);
    GameUtils::SynPlayerGem();
    const DailySign* row = Config<TDailySign>().Get({ServerDate::Today().month, reply.signNum});
    if (isOneMore && row)
        UIManager::Instance()->ShowGoodsResultShowDialog({{.id = row->goodsId, .num = row->goodsNum}});
}

// Those that were taken come first, whatever days they were: who misses a day takes the next reward in line.
void PanelDailyCheckIn::UpdateView()
{
    // With _signedNum at 4, places 1 to 4 are Taken. Place 5 is CanTake until today is signed,
    // then NotYet like the later ones.
    const auto stateOf = [this](int32_t number) {
        if (number <= _signedNum) return PanelDailyCheckInItem::Taken;
        return number == _signedNum + 1 && !_signedToday ? PanelDailyCheckInItem::CanTake
                                                         : PanelDailyCheckInItem::NotYet;
    };
    const ServerDate today = ServerDate::Today();
    ItemList->ReturnItems();
    for (int32_t number = 1; number <= today.DaysInMonth(); number++)
        SkeinManager::GListAddItemFromPool<PanelDailyCheckInItem>(ItemList)->SetData(
            Config<TDailySign>().Get({today.month, number}), stateOf(number), [this] { Claim(); });
    LblSignedTimes->SetText(std::to_string(_signedNum));
    // Counts the days after today: 1 on the 30th of a month of 31 days, and 0 on its last day.
    LblResetTime->SetText(
        ui::Format(Localization::Get("PanelDailyCheckIn_ResetTime"), {today.DaysInMonth() - today.day}));
}
