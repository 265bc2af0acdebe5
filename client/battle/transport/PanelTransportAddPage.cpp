/*
 * Builds a new transport line step by step and sends it off. SetData resets the rate and the
 * cargo, and UpdateView then asks for the cities; their reply settles which end of the line the
 * window's city is, and RequestLine fetches travel time, free teams, weight limit and goods for
 * it. _cargo holds what is available and loaded: ShowGoods draws what can still be added and ends
 * in ShowLoad, which draws what is loaded and decides whether the line can be created. Changing
 * the source empties the cargo, changing the destination does not.
 */
#include "client/battle/transport/PanelTransportAddPage.h"

#include "client/battle/nuclear/NuclearAnnouncementManager.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/transport/PanelTransportAddItem.h"
#include "client/battle/transport/PanelTransportAddResItem.h"
#include "client/battle/transport/PanelTransportListPageItem.h"
#include "client/battle/transport/PanelTransportMain.h"
#include "client/battle/transport/PanelTransportRateDialog.h"
#include "client/battle/troops/TroopWndManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/common.h"

#include <algorithm>
#include <tuple>

PANEL(PanelTransportAddPage,
      nodes(GOriginBtn, GTargetBtn, GTypeBtn, GCreateBtn, GResList, GAddList, GTransTeam, GCostText, GWeightText,
            GTimeText, GPromptLabel),
      clicks(OnSelectSrcCityClick, OnSelectDistCityClick, OnSelectRateClick, OnConfirmClick),
      controllers(state, tabType, isTransport, OnlyResources, DestinationBTN_grayed));

static constexpr int32_t Once = PanelTransportRateDialog::Once;

// --- Opening

void PanelTransportAddPage::OnCreate()
{
    // Replies to RequestLine arrive here, as it passes no handler of its own.
    Listen<TransportGetLineInfoRes>(&PanelTransportAddPage::OnTransportGetLineInfoRes);
}

void PanelTransportAddPage::Start()
{
    Panel->GetController("tabType")->onChange.Add(this, [this](ui::Event&) { ShowGoods(); });
    SetStart();
}

// The window's city is taken as the source for now; OnPlayerCityListRes may turn it into the
// destination.
void PanelTransportAddPage::SetData(const Ref<PanelTransportMain>& csMain, int32_t transType)
{
    _csMain = csMain;
    _transType = transType;
    _srcCityId = csMain->City();
    _rate = Once;
    _cargo.Begin({});
    SkeinPanel::SetData();
}

bool PanelTransportAddPage::IsNuclear() const
{
    return _transType == TransType::NuclearTrade;
}

bool PanelTransportAddPage::IsFromGangCity() const
{
    return _transType == TransType::Assign || _transType == TransType::GangTrade;
}

// Full either by its stock, from 100 on, or while restTime is at least 1. For other line types, or
// without the manager, the answer is false.
bool PanelTransportAddPage::IsNuclearCityFull() const
{
    constexpr int32_t Full = 100;
    const auto nuclear = NuclearAnnouncementManager::Instance();
    if (!IsNuclear() || !nuclear) return false;
    return nuclear->NuclearCityInfo().resource >= Full || nuclear->NuclearCityInfo().restTime >= 1;
}

void PanelTransportAddPage::UpdateView()
{
    enum { Open, Locked, NuclearCityFull };
    // A locked page shows only the prompt and returns before any request is made.
    if (_csMain->LockCode() != 0) {
        SetPage("state", Locked);
        return GPromptLabel->SetText(
            ui::Format(Localization::Get("PanelTransportList_Nodate"), {PanelTransportMain::GetValueLimit()}));
    }
    SetPage("state", IsNuclearCityFull() ? NuclearCityFull : Open);
    SetPage("isTransport", _transType == TransType::MyselfCity || _transType == TransType::GangTrade);
    SetPage("OnlyResources", IsNuclear());
    SetPage("DestinationBTN_grayed", IsNuclear());
    GTargetBtn->SetText(Localization::Get("TRANSPORT_CITYLIST_LABEL_DIST"));
    ShowRate();
    ShowGoods();
    RequestCities();
}

// --- Cities

void PanelTransportAddPage::RequestCities()
{
    // The buttons stay off until the reply has come: the city dialog is filled from _cities, and
    // the reply may still change both ends of the line.
    for (const Ref<ui::Button>& button : {GOriginBtn, GTargetBtn, GTypeBtn})
        button->SetEnabled(false);
    const auto isOneOf = [this](std::initializer_list<int32_t> types) {
        return std::ranges::count(types, _transType) > 0;
    };
    // Each type asks only for the lists it offers. MyselfCity gets the player's and the allies'
    // cities, Assign the gang's and all cities, NuclearTrade the player's and the gang's.
    AskToShow<PlayerCityListReq, PlayerCityListRes>(
        this,
        {.isMyCity = isOneOf({TransType::MyselfCity, TransType::Donate, TransType::NuclearTrade}),
         .isGangCity = !isOneOf({TransType::MyselfCity}),
         .isAllCity = isOneOf({TransType::Assign}),
         .isAllies = isOneOf({TransType::MyselfCity}),
         .tradeId = *_srcCityId},
        &PanelTransportAddPage::OnPlayerCityListRes);
}

void PanelTransportAddPage::OnPlayerCityListRes(const PlayerCityListRes::Data& reply)
{
    _cities = reply;
    for (const Ref<ui::Button>& button : {GOriginBtn, GTargetBtn, GTypeBtn})
        button->SetEnabled(true);
    // A nuclear line has its destination set here, not by the player. This must come before the
    // test below, which compares the window's city with it.
    if (IsNuclear() && !_cities.nuclearCities.empty()) _distCityId = _cities.nuclearCities.front()->cityId;
    // The window of somebody else's city, or of the destination itself: something is to be sent there.
    const int64_t owner = reply.cityId.owner;
    // A city of the player or of his gang is the source, unless it is the destination already. If
    // the window belongs to the nuclear city itself, the test fails even when the player owns it.
    const bool isSource = (ActorKind::IsMyId(owner) || ActorKind::IsMyGangId(owner)) && _distCityId != reply.cityId;
    // The window's city becomes the destination below, and the source is left for the player to
    // choose.
    if (!isSource) _srcCityId.reset();
    (isSource ? _srcCityId : _distCityId) = reply.cityId;
    GOriginBtn->SetText(_srcCityId ? NameOf(*_srcCityId) : Localization::Get("TRANSPORT_CITYLIST_LABEL_SRC"));
    if (_distCityId) GTargetBtn->SetText(NameOf(*_distCityId));
    // Only with a source: RequestLine dereferences it.
    if (isSource) RequestLine(true);
    ShowLoad();
}

// The capital first, then the player's own, then the others, each in the order of their numbers.
static PanelPlayerCityDialog::Cities Sorted(PanelPlayerCityDialog::Cities cities)
{
    // False sorts before true, hence the negations: the capital gives (false, false, n), another
    // own city (true, false, n), somebody else's (true, true, n). The last part orders cities
    // within a group.
    std::ranges::stable_sort(cities, {}, [](const auto& city) {
        return std::tuple(!PlayerManager::Instance()->IsCapital(city->cityId), !ActorKind::IsMyId(city->cityId.owner),
                          city->cityId.instance);
    });
    return cities;
}

// The cities for one end of the line, sorted. A source must have isTrade set, except for
// GangTrade, which offers the same unfiltered list at both ends. An unknown type gives an empty
// list.
PanelTransportAddPage::Cities PanelTransportAddPage::CitiesOf(SelectSide side) const
{
    const auto trading = [](Cities all) {
        std::erase_if(all, [](const City& city) { return !city->isTrade; });
        return all;
    };
    const bool isSource = side == SelectSide::Src;
    switch (_transType) {
    case TransType::MyselfCity:
        return Sorted(isSource ? trading(_cities.myCities) : _cities.myCities);
    case TransType::Donate:
        return Sorted(isSource ? trading(_cities.myCities) : _cities.gangCities);
    case TransType::Assign:
        return Sorted(isSource ? trading(_cities.gangCities) : _cities.allCities);
    case TransType::GangTrade:
        return Sorted(_cities.gangCities);
    case TransType::NuclearTrade:
        return Sorted(isSource ? trading(_cities.myCities) : _cities.nuclearCities);
    default:
        return {};
    }
}

// Searches every list of the last reply, since the window's city can be in any of them. A city in
// none is shown as "--".
std::string PanelTransportAddPage::NameOf(const MapObjId& id) const
{
    for (const Cities* list : {&_cities.myCities, &_cities.gangCities, &_cities.nuclearCities, &_cities.alliesCities,
                               &_cities.allCities, &_cities.gangSpecialCities})
        for (const City& city : *list)
            if (city->cityId == id) return city->name();
    return "--";
}

void PanelTransportAddPage::ChooseCity(SelectSide side, Cities others)
{
    const bool isSource = side == SelectSide::Src;
    Cities special = _cities.gangSpecialCities;
    // Destinations also include the nuclear cities under the special tab. One that is already in
    // the list is skipped, so that it does not appear twice.
    if (!isSource)
        for (const City& city : Sorted(_cities.nuclearCities))
            if (std::ranges::find(special, city->cityId, [](const City& each) { return each->cityId; }) ==
                special.end())
                special.push_back(city);
    UIManager::Instance()->AddPopupPanel<PanelPlayerCityDialog>()->SetData(
        {.side = side,
         .transType = _transType,
         .cities = CitiesOf(side),
         .others = std::move(others),
         .special = std::move(special),
         .chosen = isSource ? _srcCityId : _distCityId,
         .other = isSource ? _distCityId : _srcCityId},
        [self = Ref(this), isSource](const City& city) {
            // The dialog calls back later, so the page is checked first and nothing happens if it
            // is gone.
            if (self) isSource ? self->OnSelectSrcCityCallBack(city) : self->OnSelectDistCityCallBack(city);
        });
}

void PanelTransportAddPage::OnSelectSrcCityClick(ui::Event&)
{
    ChooseCity(SelectSide::Src, {});
}

void PanelTransportAddPage::OnSelectDistCityClick(ui::Event&)
{
    // For a nuclear line the destination is fixed and no dialog opens; the click only gives a
    // message when there is no nuclear city.
    if (!IsNuclear()) return ChooseCity(SelectSide::Dist, _cities.alliesCities);
    if (_cities.nuclearCities.empty()) Tell("BATTLE_NUCLEAR_BUILD_NOOCPTURE");
}

// The goods of the old city stay there.
void PanelTransportAddPage::OnSelectSrcCityCallBack(const City& city)
{
    // Picking the same source again must not empty the cargo.
    if (city->cityId == _srcCityId) return;
    _srcCityId = city->cityId;
    GOriginBtn->SetText(city->name());
    // The new source may be the old destination. The destination is then cleared, as a line needs
    // two different cities.
    if (_distCityId == _srcCityId) {
        _distCityId.reset();
        GTargetBtn->SetText(Localization::Get("TRANSPORT_CITYLIST_LABEL_DIST"));
    }
    _cargo.Begin({});
    ShowGoods();
    // Asks for the goods as well, to refill the cargo emptied above with those of the new city.
    RequestLine(true);
}

void PanelTransportAddPage::OnSelectDistCityCallBack(const City& city)
{
    // Without a source the pick is ignored, because the request below needs one.
    if (city->cityId == _distCityId || !_srcCityId) return;
    _distCityId = city->cityId;
    GTargetBtn->SetText(city->name());
    // The goods depend on the source alone, so they are not asked for again and the load stays.
    RequestLine(false);
    ShowLoad();
}

// --- What the line would be like

void PanelTransportAddPage::RequestLine(bool showGoods)
{
    // The destination may still be open. destValid tells so, and the default id then only fills
    // the field.
    AskQuietly<TransportGetLineInfoReq, TransportGetLineInfoRes>(this, {.srcCityId = *_srcCityId,
                                                                        .destCityId = _distCityId.value_or(MapObjId()),
                                                                        .destValid = _distCityId.has_value(),
                                                                        .showGoods = showGoods});
}

void PanelTransportAddPage::OnTransportGetLineInfoRes(const TransportGetLineInfoRes::Data& reply)
{
    // The reply may come after the player has left this page.
    if (!IsActive()) return;
    // A negative distance leaves the time as it was; an empty time text is shown as "--".
    if (reply.distence >= 0) {
        const std::string time = TroopWndManager::GetHoursStr(reply.distence);
        GTimeText->SetText(time.empty() ? "--" : time);
    }
    const int32_t total = reply.totalTransLineCount;
    // Shows the teams still free: with 5 in total and 2 under way it reads "3/5". Without any
    // teams the text is empty.
    GTransTeam->SetText(total < 1 ? "" : ui::Format("{0}/{1}", {total - reply.currTransLineCount, total}));
    _cargo.SetLimit(reply.weightMax);
    // A reply without goods, as after a change of destination, leaves the cargo alone; Begin would
    // start it anew.
    if (!reply.goodsList.empty()) {
        _cargo.Begin(reply.goodsList);
        SetPage("tabType", 0);
        // Called directly, so that the goods are drawn even if the first tab was already open.
        ShowGoods();
    }
    ShowLoad();
}

// --- Goods

// The nuclear city takes only some.
static std::set<int32_t> GoodsForNuclearCity()
{
    std::set<int32_t> allowed;
    const std::string setting = Config<TClientConfig>().Text("eNuclearBombResources", "");
    // Only the ids matter here; the counts in the setting are not used.
    for (const config::GoodsCount& each : config::ReadGoods(setting, ',', '|'))
        allowed.insert(each.goodsId);
    return allowed;
}

void PanelTransportAddPage::ShowGoods()
{
    constexpr int32_t types[] = {GoodsType::Resource, GoodsType::Supply, GoodsType::Armament}; // by tab
    // The clamp keeps the index inside the array: -1, for no tab selected, becomes 0.
    const int32_t type = types[std::clamp(Panel->GetController("tabType")->GetSelectedIndex(), 0, 2)];
    const std::set<int32_t> allowed = IsNuclear() ? GoodsForNuclearCity() : std::set<int32_t>();
    TransportCargo::Goods shown = _cargo.Available();
    // Goods stay on offer only if they belong to the open tab, have some amount not yet loaded
    // and, for a nuclear line, are on the allowed list.
    std::erase_if(shown, [&](const Shared<TransportGoodsInfo>& goods) {
        return goods->goodsType != type || _cargo.Free(goods->goodsId) < 1 ||
               (IsNuclear() && !allowed.contains(goods->goodsId));
    });
    // What the player has set for the others stays.
    std::map<int32_t, int32_t> set;
    // Has to be read before _offered is cleared and the rows are filled again, as the counts exist
    // only in the rows.
    for (const Ref<PanelTransportAddResItem>& item : _offered)
        if (item) set[item->GoodsId()] = item->Count();
    _offered.clear();
    SkeinTools::SetGListData<PanelTransportAddResItem>(
        GResList, shown, [&](PanelTransportAddResItem& item, const Shared<TransportGoodsInfo>& goods, int32_t) {
            const int32_t id = goods->goodsId;
            // set[id] is 0 for goods that were not among the last rows. The upper bound is what is
            // still free, not the whole stock.
            item.SetData(id, set[id], _cargo.Free(id), [this, id](int32_t count) { return Load(id, count); });
            _offered.emplace_back(&item);
        });
    // Both lists depend on the cargo, so a redraw of the offer ends with a redraw of the load.
    ShowLoad();
}

// Loads the goods if they fit within the limit, and tells the caller whether it did. If they
// don't, the cargo stays unchanged and the player gets a message.
bool PanelTransportAddPage::Load(int32_t goodsId, int32_t count)
{
    if (!_cargo.Fits(goodsId, count)) {
        Tell("TRANS_ADD_ERROR_OVERFLOW");
        return false;
    }
    _cargo.Load(goodsId, count);
    ShowGoods();
    return true;
}

void PanelTransportAddPage::ShowLoad()
{
    constexpr int32_t TRANSPORT_COST = 100;
    SkeinTools::SetGListData<PanelTransportAddItem>(GAddList, _cargo.Loaded(),
                                                    [this](auto& item, const Shared<TransportAddItem>& goods, int32_t) {
                                                        // The callback keeps the id, not the entry, because
                                                        // unloading changes the very list the entry comes
                                                        // from. ShowGoods then offers the goods again and
                                                        // redraws the load.
                                                        item.SetData(*goods, [this, id = goods->goodsId] {
                                                            _cargo.Unload(id);
                                                            ShowGoods();
                                                        });
                                                    });
    // A line from a gang city shows a cost of 0, any other one 100, whatever its load or distance.
    GCostText->SetText(std::to_string(IsFromGangCity() ? 0 : TRANSPORT_COST));
    GWeightText->SetText(_cargo.WeightText() + "/" + _cargo.LimitText());
    // Needs goods and both ends, so each method that changes one of them has to end up here.
    GCreateBtn->SetEnabled(!_cargo.Loaded().empty() && _srcCityId && _distCityId);
}

// --- How often, and off it goes

void PanelTransportAddPage::ShowRate()
{
    GTypeBtn->SetText(PanelTransportListPageItem::RateText(_rate));
}

void PanelTransportAddPage::OnSelectRateClick(ui::Event&)
{
    // The rate dialog answers later, too, so the page is checked before its rate is changed.
    UIManager::Instance()->AddPopupPanel<PanelTransportRateDialog>()->SetData(
        [self = Ref(this)](int32_t rate) {
            if (!self) return;
            self->_rate = rate;
            self->ShowRate();
        },
        _rate);
}

void PanelTransportAddPage::OnConfirmClick(ui::Event&)
{
    // The first obstacle in this order is the one reported: a full nuclear city comes before
    // missing goods, and these before a missing city.
    const char* obstacle = IsNuclearCityFull()       ? "BATTLE_NUCLEAR_BUILD_FULL"
                           : _cargo.Loaded().empty() ? "TRANSPORT_ADD_NO_GOODS"
                           : !_srcCityId             ? "TRANSPORT_ADD_NO_SRC_CITY"
                           : !_distCityId            ? "TRANSPORT_ADD_NO_DIST_CITY"
                                                     : nullptr;
    if (obstacle) return Tell(obstacle);
    // Donate is counted as gang transport here, although IsFromGangCity leaves it out and its cost
    // is shown as 100.
    const bool isOfGang = IsFromGangCity() || _transType == TransType::Donate;
    (isOfGang ? Monitor::GangTransport : Monitor::Transport)();
    // Both cities can be dereferenced, since the checks above have returned if either was missing.
    TransportLineAddReq::Data line{
        .srcCityId = *_srcCityId, .destCityId = *_distCityId, .rate = _rate, .goodsList = _cargo.Loaded()};
    if (IsNuclear()) line.transPath = {TransPath::Nuclear};
    // The page changes tab only once the server has answered.
    Ask<TransportLineAddReq, RequestRes>(this, line, [this](const auto&) { _csMain->ChangeTab(); });
}
