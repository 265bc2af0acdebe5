/*
 * Lists the troops around a city and sells two things: more morale for money, or an end to the
 * waiting time for crystals. The reply to the list request fills _cacheMoraleInfo and sets
 * _readyAt, and the view is drawn from these two and the allies switch. Which purchase a click
 * offers depends on TimeLeft. Raising morale closes the window, while ending the wait only redraws
 * its state. Until the first reply has come, both the switch and the raise button do nothing.
 */
#include "client/battle/morale/PanelMoraleMain.h"

#include "client/battle/morale/PanelMoraleItem.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/effects/PlaceEffect.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/AudioManager.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"

#include <fmt/format.h>

#include <utility>

PANEL(PanelMoraleMain, nodes(GItemList, GTotalAddText, GConsumeText, GCDText, GAutoBtn, TitleResourceCom),
      clicks(OnAddMoraleClick, OnAutoFeedAlliesClick, OnCloseClick), controllers(State_IsChange));

static constexpr int32_t CRYSTAL_COST_PER_MINUTE = 5;
static constexpr int64_t Soon = 1000; // milliseconds that don't count

void PanelMoraleMain::SetData(MapObjId city, std::function<void()> onEnd)
{
    _mId = city;
    _onCmdEnd = std::move(onEnd);
    SkeinPanel::SetData();
}

void PanelMoraleMain::Start()
{
    Listen<MoraleListRep>(&PanelMoraleMain::OnTroopListRes);
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetProtocol();
    SetStart();
}

void PanelMoraleMain::SendProtocol()
{
    AskToShow<MoraleListReq, MoraleListRep>(this, {.id = _mId});
}

void PanelMoraleMain::OnTroopListRes(const Shared<MoraleListRep::Data>& reply)
{
    _cacheMoraleInfo = reply;
    _autoFeedAllies = reply->moraleAutoSwitch;
    // The remaining time becomes a moment on the server's clock, so that it can be compared again
    // later without asking anew. A lastTime of 90,000 means ready in 90 seconds; one of 800 is
    // below Soon and means ready now.
    _readyAt = ServerClock::Now() + (reply->lastTime > Soon ? reply->lastTime : 0);
    UpdateAfterProtocol();
}

void PanelMoraleMain::UpdateView()
{
    GAutoBtn->SetSelected(_autoFeedAllies);
    GConsumeText->SetText(std::to_string(Price()));
    RefreshTroopList();
}

int64_t PanelMoraleMain::TimeLeft() const
{
    // Never below 0, even long after _readyAt has passed or when it was set to 0.
    return std::max<int64_t>(_readyAt - ServerClock::Now(), 0);
}

// "goods,amount"
int32_t PanelMoraleMain::Price() const
{
    // The text "7,500" gives a price of 500. With fewer than two numbers the price is 0.
    const auto fields = config::ReadInts(_cacheMoraleInfo->nums(), ',');
    return fields.size() > 1 ? fields[1] : 0;
}

PanelMoraleMain::Troops PanelMoraleMain::Listed() const
{
    // A copy, so that adding the allies leaves the cached reply as it was and the switch can be
    // turned off again without a new request.
    Troops troops = _cacheMoraleInfo->myList;
    if (_autoFeedAllies)
        troops.insert(troops.end(), _cacheMoraleInfo->alliesList.begin(), _cacheMoraleInfo->alliesList.end());
    return troops;
}

void PanelMoraleMain::RefreshTroopList()
{
    // The sum is gathered while the rows are filled, so all of them must be filled before the text
    // below is set. It adds the rounded shares: rows of 12 and 38 percent show 50%.
    int32_t gain = 0;
    SkeinTools::SetGListData<PanelMoraleItem>(GItemList, Listed(), [&](auto& item, auto& troop, int32_t) {
        item.SetData(troop);
        gain += PanelMoraleItem::PercentOf(*troop, troop->morale);
    });
    GTotalAddText->SetText(fmt::format("{}%", gain));
    ShowState();
}

void PanelMoraleMain::ShowState()
{
    const bool waits = TimeLeft() > 0;
    // The page number joins two facts: 0 is no troops and ready, 1 no troops and waiting, 2 troops
    // and ready, 3 troops and waiting.
    SetPage("State_IsChange", (Listed().empty() ? 0 : 2) + waits);
    if (!waits) return Countdown::Stop(GCDText);
    // When the countdown ends it calls ShowState again, which then finds no time left, stops it
    // and shows the ready page. The seconds are turned back into milliseconds for TimeParseToHms.
    Countdown::Show(
        GCDText, _readyAt, [this] { ShowState(); },
        [](int64_t seconds) { return UtilityTools::TimeParseToHms(seconds * 1000); });
}

void PanelMoraleMain::OnAutoFeedAlliesClick(ui::Event&)
{
    if (!_cacheMoraleInfo) return;
    // The list and the total change at once, without waiting for an answer; the servers are then
    // told the new value.
    _autoFeedAllies = !_autoFeedAllies;
    GAutoBtn->SetSelected(_autoFeedAllies);
    RefreshTroopList();
    SocketWorker::Instance()->SendProtocol<MoraleSwitchReq>({.id = _mId, .autotoggle = _autoFeedAllies});
}

// --- What costs something

void PanelMoraleMain::OnAddMoraleClick(ui::Event&)
{
    if (!_cacheMoraleInfo) return;
    if (TimeLeft() > 0)
        ShowConfirmResetMorale();
    else
        ShowConfirmAddMorale();
}

void PanelMoraleMain::ShowConfirmAddMorale()
{
    UIManager::Instance()->ShowConsumeDialog(
        Localization::Get("PanelMorale_AddMorale"), Localization::Get("PanelMorale_ConfirmAddTip"),
        {{GT_MONEY, Price(), GameUtils::Money()}}, EShowStyle::e_confirmAndCancel, {}, {},
        [self = Ref(this), list = _cacheMoraleInfo] {
            // The dialog may still be answered after this window has gone, hence the counted
            // reference and this check. The list is captured too, so the request names the troops
            // known when the dialog opened, even if a newer reply has replaced the cache.
            if (!self) return;
            Ask<AddMoraleReq, MoraleListRep>(
                self.Get(), {.id = self->_mId, .armyList = list->myList, .alliesList = list->alliesList},
                [self](const auto&) { self->OnRaised(); });
        });
}

void PanelMoraleMain::OnRaised()
{
    AudioManager::Instance()->PlayEffect("crowd_cheers");
    // The city may no longer be among the actors; then there is the sound but no effect.
    if (const Ref<Actor> city = ActorManager::Instance()->TryGetActor(_mId))
        PlaceEffect("Effect", "Effect_07", city->TransformPos());
    Close();
}

void PanelMoraleMain::ShowConfirmResetMorale()
{
    // Only whole minutes are charged: 150,000 milliseconds left make 2 minutes and a price of 10
    // crystals.
    const auto minutes = static_cast<int32_t>(TimeLeft() / 60'000);
    UIManager::Instance()->ShowCrystalCostBox(
        Localization::Get("PanelMorale_ConfirmResetState"), minutes * CRYSTAL_COST_PER_MINUTE, [self = Ref(this)] {
            if (!self) return;
            Ask<RemoveMoraleTimeReq, RemoveMoraleTimeRep>(self.Get(), {.id = self->_mId}, [self](const auto&) {
                // Zero lies in the past for the servers' clock, so TimeLeft becomes 0 and the next
                // click on the raise button offers to raise morale.
                self->_readyAt = 0;
                self->ShowState();
            });
        });
}

void PanelMoraleMain::OnDestroy()
{
    // The callback is taken out of the member before it runs, so it can't run a second time, and
    // an empty one is skipped.
    if (const auto end = std::exchange(_onCmdEnd, {})) end();
}
