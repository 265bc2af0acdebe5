/*
 * Shows the battle pass that is running and lets the player claim its rewards or buy its tracks.
 * Request picks the pass from the config by date and then asks for the role's progress; the reply
 * becomes a new _pass, from which UpdateView draws everything. A claim or a purchase changes
 * nothing in _pass itself but leads back to RequestPass. Prices come from the shared Catalogue,
 * whose changes redraw the page on their own.
 */
#include "client/profile/seasons/PanelSeasonReward.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/ServerDate.h"
#include "client/core/time/UtilityTools.h"
#include "client/profile/seasons/PanelSeasonRewardItem.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/PayManager.h"
#include "client/technology/ShowLargeIcon.h"
#include "client/ui/Countdown.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/season.h"
#include "config/tables/skin.h"

#include <algorithm>

PANEL(PanelSeasonReward,
      nodes(GShowIconLoader, GShowNameText, GLeftTimeText, GLevelText, GPointsProgressBar, GNormalBtn, GEpicBtn,
            GRewardItemList),
      clicks(OnGetPointsClick, OnNormalBuyClick, OnEpicBuyClick), controllers(isNull, isBuy));

// Keeps the callback and draws nothing; the page is filled by the reply to RequestPass.
void PanelSeasonReward::SetData(std::function<void()> toMissions)
{
    _toMissions = std::move(toMissions);
}

void PanelSeasonReward::Start()
{
    // The catalogue can change after the page is drawn, so prices and buttons are drawn again
    // then.
    Catalogue::Changed().Add(this, [this] { TryUpdateView(); });
    SetStart();
}

// Each time the page is shown.
void PanelSeasonReward::OnEnable()
{
    Request();
}

// Gives the first row whose dates enclose the present, both ends included, or null between passes.
// Rows with an unreadable date are passed over.
static const Battlepass* CurrentPass()
{
    const int64_t now = ServerClock::Calendar();
    for (const Battlepass& row : Config<TBattlepass>()._data) {
        const auto start = UtilityTools::ReadDate(row.startTime()), end = UtilityTools::ReadDate(row.endTime());
        if (start && end && *start <= now && now <= *end) return &row;
    }
    return nullptr;
}

void PanelSeasonReward::Request()
{
    if (const Battlepass* pass = CurrentPass()) _current = pass; // else the last one stays
    const auto& sold = Catalogue::MapGemItemBean;
    // The shop is asked when neither track is in the catalogue; one known item is enough to skip
    // this. No handler is given, as the redraw hangs on Catalogue::Changed.
    if (_current && !sold.Get(_current->payIdPay) && !sold.Get(_current->payIdEpic))
        AskQuietly<GetGemShopReq, GetGemShopRep>(this);
    RequestPass();
}

void PanelSeasonReward::RequestPass()
{
    // The base must be named for SetData, since this class's own SetData with a parameter hides
    // it.
    AskToShow<SeasonRewardListReq, SeasonRewardListRep>(this, {}, [this](const SeasonRewardListRep::Data& reply) {
        _pass = SeasonPass(reply);
        SkeinPanel::SetData();
    });
}

// --- The view

void PanelSeasonReward::UpdateView()
{
    // This is true when there is a pass. The functions called below read _current without a check,
    // so they must stay behind the return.
    SetPage("isNull", _current != nullptr);
    if (!_current) return;
    ShowPass();
    GLevelText->SetText(Localization::Rich("SEASON_REWARD_LEVELCOLOR", {_pass.Level()}));
    // The bar counts from zero, not from the level before: 120 points with the next level at 250
    // give 120 of 250.
    GPointsProgressBar->SetMax(_pass.NextPoints());
    GPointsProgressBar->SetValue(_pass.Points());
    ShowPrices();
    ShowRewards();
}

void PanelSeasonReward::ShowPass()
{
    // The value holds two numbers, and the second is the first key: "3|7" looks up Get(7, 3). With
    // any other count the icon and name stay blank.
    const std::vector<int32_t> shown = config::ReadInts(_current->showIconValue(), '|');
    const TechSkinInfo* skin = shown.size() == 2 ? Config<TTechSkinInfo>().Get(shown[1], shown[0]) : nullptr;
    ShowLargeIcon(GShowIconLoader, skin ? skin->icon() : "");
    GShowNameText->SetText(skin ? skin->name() : "");
    const int64_t end = ReadServerDate(_current->endTime()).value_or(0);
    std::function<void()> over;
    // A callback is given just for an end still to come. Request keeps the old pass when no other
    // runs, so one for a past end could go round from redraw to request without stopping.
    if (end > ServerClock::Now()) over = [this] { Request(); };
    Countdown::Show(GLeftTimeText, end, std::move(over));
}

void PanelSeasonReward::ShowRewards()
{
    // Every item gets the same claim, so a click on one reward takes those of all levels.
    SkeinTools::SetGListData<PanelSeasonRewardItem>(
        GRewardItemList, _pass.Levels(),
        [this](auto& item, const BattlepassReward* at, int32_t) { item.SetData(*at, _pass, [this] { Claim(); }); });
}

// Everything that can be claimed, at once.
void PanelSeasonReward::Claim()
{
    Ask<SeasonGetRewardReq, SeasonGetRewardRep>(
        this, {.rewardId = _pass.GetClaimable()}, [this](const SeasonGetRewardRep::Data& reply) {
            std::vector<ShowInfo> received;
            for (const auto& [id, number] : reply.rewards)
                received.push_back({.id = id, .num = number});
            if (!received.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(std::move(received));
            // Progress is asked for again even if no goods came, so that the items show what the
            // server now holds as received.
            RequestPass();
        });
}

// --- The two tracks that are bought

void PanelSeasonReward::ShowPrices()
{
    SetPage("isBuy", _pass.BuyState());
    const auto show = [](const Ref<ui::Button>& button, int32_t gemItem) {
        const auto* item = Catalogue::MapGemItemBean.Get(gemItem);
        // A button works if its item is in the catalogue and not yet paid for. An unknown item
        // shows "--" as its price.
        button->SetEnabled(item && !Catalogue::Instance()->IsPaid(gemItem));
        button->SetText(item ? Catalogue::PriceText(**item) : "--");
    };
    show(GNormalBtn, _current->payIdPay);
    show(GEpicBtn, _current->payIdEpic);
}

// Reads _current unchecked, so callers test it first.
void PanelSeasonReward::Buy(int32_t gemItem)
{
    const auto* item = Catalogue::MapGemItemBean.Get(gemItem);
    if (!item) return;
    const auto isOver = [](const std::string& time) {
        const auto end = UtilityTools::ReadDate(time);
        return end && ServerClock::Calendar() > *end;
    };
    // Sales can close before the pass itself does, so both ends are tested. An end that cannot be
    // read counts as not over.
    if (isOver(_current->payEndTime()) || isOver(_current->endTime())) return Tell("SEASON_REWARD_PAYEND");
    PayManager::Instance()->CheckPay(*item, 1, Ref(this), [this](const PayFinishedEventArgs& paid) {
        constexpr double UntilTheLobbyKnows = 0.5;
        if (paid.code != PayCode::Success) return;
        TryUpdateView(); // it is sold once
        // The redraw above uses the catalogue at once, but BuyState changes only with a new reply,
        // which is asked for after half a second.
        After(UntilTheLobbyKnows, [this] { RequestPass(); });
    });
}

void PanelSeasonReward::OnNormalBuyClick(ui::Event&)
{
    if (_current) Buy(_current->payIdPay);
}

void PanelSeasonReward::OnEpicBuyClick(ui::Event&)
{
    if (_current) Buy(_current->payIdEpic);
}

void PanelSeasonReward::OnGetPointsClick(ui::Event&)
{
    if (_toMissions) _toMissions();
}
