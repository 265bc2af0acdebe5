/*
 * Shows the stock and output of one city at a time and opens the windows that move resources. A
 * single request brings the cities, their outputs and the gang log; the reply is kept in _data
 * and, sorted, in _cityinfoList, and a click on a tab only redraws from these. Windows for
 * protection, transport and exchange get a callback that sends the request again when they close.
 * Apart from donating, the click handlers read _curSelected, so they need a reply with at least
 * one city of the player.
 */
#include "client/battle/affairs/PanelInternalAffarisCity.h"

#include "client/battle/affairs/PanelInternalAffaris.h"
#include "client/battle/affairs/PanelInternalAffarisCityTab.h"
#include "client/battle/affairs/PanelInternalAffarisGanglogItem.h"
#include "client/battle/affairs/PanelInternalOutputItem.h"
#include "client/battle/cities/PanelCityProtectMain.h"
#include "client/battle/hud/status/BubbleEventManager.h"
#include "client/battle/market/PanelTradeExchangeMain.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/transport/PanelTransportMain.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/battlefield/Centres.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/GoodType.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelInternalAffarisCity,
      nodes(GTabList, GCityItemList, GGanglogList, GNameText, GLevelText, GPosText, GMoneyNumText, GSteelNumText,
            GRubberNumText, GOilNumText, GPeopleNumText, GCapitalBtn),
      clicks(OnSetCapitalClick, OnBuyProtectClick, OnTransportResourceClick, OnConvertResourceClick,
             OnDonateResourceClick, OnAllotResourceClick),
      controllers(Captial_State, RelocateBTN_Grayed, HaveCity));

static bool IsGangCity(const CityBean& city)
{
    return city.type == Centre::GangCity || city.type == Centre::GangMiracle;
}

void PanelInternalAffarisCity::Start()
{
    // This listener stays while the page is hidden, hence the test; OnEnable asks again anyway
    // when the page comes back.
    SocketWorker::Listeners(BubbleEventOprateRes::PROTOCOL_TYPE).Add(this, [this](const auto&) {
        if (IsActive()) SendCityAndResReq();
    });
    SetStart();
}

void PanelInternalAffarisCity::OnEnable()
{
    SendCityAndResReq();
}

void PanelInternalAffarisCity::SendCityAndResReq()
{
    AskToShow<CityAndResReq, CityAndResRep>(this, {}, &PanelInternalAffarisCity::OnCityAndResRep);
}

std::function<void()> PanelInternalAffarisCity::WhenClosed()
{
    // The page may be gone by the time the window closes, so the reference is tested before use.
    return [self = Ref(this)] {
        if (self) self->SendCityAndResReq();
    };
}

// The capital, the player's other cities, and then all others. Of two in one place the first counts.
static std::vector<Shared<CityBean>> InOrder(const std::vector<Shared<CityBean>>& cities)
{
    enum Group { Capital, Own, Others };
    std::vector<std::pair<Group, Shared<CityBean>>> groups;
    std::vector<Vector2D> seen;
    for (const auto& city : cities) {
        // A capital counts only if it is the player's own; that of someone else is sorted with the
        // others.
        const bool isOwn = ActorKind::IsMyId(city->id.owner), isCapital = isOwn && city->isCapital == 1;
        // The capital skips the test for places, so a record of the same place that came earlier
        // can't push it out.
        if (!isCapital) {
            if (std::ranges::count(seen, city->pos)) continue;
            seen.push_back(city->pos);
        }
        groups.emplace_back(isCapital ? Capital : isOwn ? Own : Others, city);
    }
    // By group, then by instance: a capital 9, own cities 7 and 3 and another's city 1 come out as
    // 9, 3, 7, 1.
    std::ranges::stable_sort(groups, {},
                             [](const auto& each) { return std::pair(each.first, each.second->id.instance); });
    std::vector<Shared<CityBean>> sorted;
    for (const auto& [group, city] : groups)
        sorted.push_back(city);
    return sorted;
}

void PanelInternalAffarisCity::OnCityAndResRep(const CityAndResRep::Data& reply)
{
    // Both members are filled before SetData because the view is drawn from them together.
    _data = reply;
    _cityinfoList = InOrder(reply.cityList);
    SetData();
}

void PanelInternalAffarisCity::UpdateView()
{
    // Cities of others alone don't count: the page then shows its state without a city and no tabs
    // are filled.
    const bool hasOwn =
        std::ranges::any_of(_cityinfoList, [](const auto& city) { return ActorKind::IsMyId(city->id.owner); });
    SetPage("HaveCity", hasOwn);
    if (!hasOwn) return;
    // An own city exists, so the list isn't empty, and the order puts the capital or an own city
    // in front. Each new reply thus returns to the first tab.
    _curSelected = _cityinfoList.front();
    SkeinTools::SetGListData<PanelInternalAffarisCityTab>(
        GTabList, _cityinfoList, [this](PanelInternalAffarisCityTab& tab, const Shared<CityBean>& city, int32_t) {
            // The city is captured as a shared pointer, so it stays valid for the click even after
            // _data is replaced.
            tab.SetData(city, city == _curSelected, [this, city] {
                _curSelected = city;
                SetRightData();
            });
        });
    SetRightData();
}

// --- The selected city

void PanelInternalAffarisCity::SetRightData()
{
    enum { City, Capital, Gang };
    const CityBean& city = *_curSelected;
    GNameText->SetText(city.name());
    GLevelText->Fill({city.level});
    GPosText->SetText(PanelInternalOutputItem::PositionText(city.pos));
    // The values of the enum are the pages of the controller. Gang is tested first, so isCapital
    // has no effect on a gang city.
    SetPage("Captial_State", IsGangCity(city) ? Gang : city.isCapital == 1 ? Capital : City);
    ShowStock(GSteelNumText, GT_STEEL);
    ShowStock(GRubberNumText, GT_RUBBER);
    ShowStock(GOilNumText, GT_OIL);
    // From here the two kinds part: an own city shows people, output and the move of the capital,
    // a gang city shows money and its log.
    if (!IsGangCity(city)) return SetMyCityDetailData();
    ShowStock(GMoneyNumText, GT_MONEY);
    SkeinTools::SetGListData<PanelInternalAffarisGanglogItem>(
        GGanglogList, GangLog::LinesOf(city, _data.gangLogList),
        [](PanelInternalAffarisGanglogItem& item, const GangLog::Line& line, int32_t) { item.SetData(line); });
}

// Money has no limit.
void PanelInternalAffarisCity::ShowStock(const Ref<ui::Text>& text, int32_t goods) const
{
    constexpr int32_t Longest = 7;
    const auto* stock = _curSelected->resMap.Get(goods);
    // No record at all reads as "--", which keeps it apart from a stock of 0.
    if (!stock) return text->SetText("--");
    const std::string number = UIManager::ChangeNumToFormatText((*stock)->num, Longest);
    text->SetText(goods == GT_MONEY
                      ? number
                      : fmt::format("{}/{}", number, UIManager::ChangeNumToFormatText((*stock)->max, Longest)));
}

void PanelInternalAffarisCity::SetMyCityDetailData()
{
    ShowStock(GPeopleNumText, GT_PEOPLE);
    const auto* output = _data.cityOutputs.Get(_curSelected->id);
    // A city without an output record gets an empty one, so the cells of the city shown before are
    // still cleared.
    SetResourceInfo(output ? **output : CityOutputInfo2());
    SetCapitalCD();
}

// A column for each resource.
void PanelInternalAffarisCity::SetResourceInfo(const CityOutputInfo2& output)
{
    // The list is filled line by line, so the columns are gathered first and the longest sets the
    // number of lines. Steel with 3 buildings, rubber with 1, oil with none and people with 2 give
    // 3 lines of 4 cells: 6 filled and 6 empty.
    std::vector<std::vector<Shared<OutputInfo2>>> columns;
    size_t lines = 0;
    for (const int32_t goods : {GT_STEEL, GT_RUBBER, GT_OIL, GT_PEOPLE}) {
        const auto* made = output.resMap.Get(goods);
        columns.push_back(made ? (*made)->outputs : std::vector<Shared<OutputInfo2>>());
        lines = std::max(lines, columns.back().size());
    }
    GCityItemList->ReturnItems();
    for (size_t line = 0; line < lines; line++)
        for (const auto& column : columns) {
            const auto cell = SkeinManager::GListAddItemFromPool<PanelInternalOutputItem>(GCityItemList);
            const Shared<OutputInfo2> building = line < column.size() ? column[line] : nullptr;
            // An empty cell still takes its place. Each line must add four cells, or those that
            // follow would slip into the column of another resource.
            if (!building || building->value == 0) {
                cell->SetEmpty();
                continue;
            }
            // The lambda shares ownership of the building, so a click works even when a newer
            // reply has replaced _data.
            cell->SetData(building->key(), building->value, building->pos, [building] {
                PanelInternalAffaris::ShowOnMap(PickInfo::OfRecord(building->buildingId, building->key(),
                                                                   building->weapType, building->state, building->pos));
            });
        }
}

// --- The capital

void PanelInternalAffarisCity::SetCapitalCD()
{
    const BubbleEvent* move =
        BubbleEventManager::Instance()->GetBubbleEvent(BubbleEvent::Type_MoveCapital, _curSelected->id);
    // Page 1 goes with a known event whose wait is over; a running wait and a missing event both
    // give page 0.
    SetPage("RelocateBTN_Grayed", move && move->cd < 1);
    if (!move || move->cd < 1) {
        // All cities share this button, so a countdown left by the city shown before has to end
        // here.
        Countdown::Stop(GCapitalBtn);
        return GCapitalBtn->SetText(Localization::Get("AFFAIRS_MOVE_CAPITAL"));
    }
    // Puts the button into the same state as a finished wait above, without asking the server.
    const auto over = [this] {
        SetPage("RelocateBTN_Grayed", true);
        GCapitalBtn->SetText(Localization::Get("AFFAIRS_MOVE_CAPITAL"));
    };
    // Less than so many whole minutes.
    Countdown::Show(GCapitalBtn, ServerClock::Now() + move->cd, over, [](int64_t seconds) {
        constexpr int64_t Minute = 60;
        if (seconds < Minute) return Utility::SecondsToTimeLeftMinuteString(static_cast<double>(seconds));
        // Rounds up to whole minutes: 61 seconds become 120 and read as less than two minutes,
        // while 120 stay 120. Below a minute the seconds are passed on as they are.
        const int64_t next = (seconds + Minute - 1) / Minute * Minute;
        return "<" + Utility::SecondsToTimeLeftMinuteString(static_cast<double>(next));
    });
}

void PanelInternalAffarisCity::OnSetCapitalClick(ui::Event&)
{
    const BubbleEvent* known =
        BubbleEventManager::Instance()->GetBubbleEvent(BubbleEvent::Type_MoveCapital, _curSelected->id);
    // Without an event there is no price to show, so the click does nothing.
    if (!known) return;
    // A copy, because the box is answered later, when the manager may hold other events and
    // another city may be selected.
    BubbleEvent move = *known;
    move.id = _curSelected->id;
    UIManager::Instance()->ShowCrystalCostBox(ui::Format(Localization::Get("Goldmine_Tip"), {_curSelected->name()}),
                                              move.price,
                                              [move] { BubbleEventManager::RequestBubbleEventOprate(move); });
}

void PanelInternalAffarisCity::OnBuyProtectClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelCityProtectMain>()->SetData(_curSelected->id, WhenClosed());
}

// --- Where resources can go

void PanelInternalAffarisCity::Check(const MapObjId& building, const char* noBuilding,
                                     std::function<void(int32_t code)> answered)
{
    // An instance of 0 means that the city has no such building; the player is told at once and no
    // request is sent.
    if (building.instance == 0) return Tell(noBuilding);
    // Refusals reach the callback too, so each caller decides what a code other than 0 means;
    // OnConvertResourceClick depends on that.
    Ask<CityAndResCheckReq, CityAndResCheckRep>(
        this, {.buildingId = building},
        EvenRefused([answered = std::move(answered)](const auto& reply) { answered(reply.code); }));
}

void PanelInternalAffarisCity::Transport(const MapObjId& building, const char* noBuilding, int32_t tab)
{
    // The building is captured by value, so the window opens for the one that was checked even if
    // another tab is clicked before the answer.
    Check(building, noBuilding, [this, building, tab](int32_t code) {
        if (code != 0) return ErrCodeManager::ShowServerError(code);
        UIManager::Instance()->AddPopupPanel<PanelTransportMain>()->SetData(building, WhenClosed(), tab);
    });
}

void PanelInternalAffarisCity::OnTransportResourceClick(ui::Event&)
{
    Transport(_curSelected->transportId, "Country_NoBusiness", PanelTransportMain::e_transport);
}

void PanelInternalAffarisCity::OnAllotResourceClick(ui::Event&)
{
    // Uses the same building as transport; only the message for a missing one and the tab that
    // opens differ.
    Transport(_curSelected->transportId, "Country_NoBusinessGang", PanelTransportMain::e_assignAndDonate);
}

// From the first main city that can.
void PanelInternalAffarisCity::OnDonateResourceClick(ui::Event&)
{
    // The selected city plays no part here. The search follows the order of the tabs, so a capital
    // that qualifies comes before the other cities. If none qualifies, an empty id goes on and
    // Check shows the message.
    const auto giver = std::ranges::find_if(
        _cityinfoList, [](const auto& city) { return city->type == Centre::City && city->transportId.instance != 0; });
    Transport(giver == _cityinfoList.end() ? MapObjId() : (*giver)->transportId, "AllCityNotHaveBusiness",
              PanelTransportMain::e_assignAndDonate);
}

void PanelInternalAffarisCity::OnConvertResourceClick(ui::Event&)
{
    const MapObjId building = _curSelected->transportId;
    Check(building, "Country_NoBusiness", [this, building](int32_t code) {
        constexpr int32_t OnlyToConvert = 505;
        // A code of 505 still opens the exchange, whereas Transport treats it as an error like any
        // other code than 0.
        if (code != 0 && code != OnlyToConvert) return ErrCodeManager::ShowServerError(code);
        UIManager::Instance()->AddPopupPanel<PanelTradeExchangeMain>()->SetData(building, WhenClosed());
    });
}
