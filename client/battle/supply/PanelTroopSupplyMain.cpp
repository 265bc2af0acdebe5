/*
 * Lets the player choose troops near a city or ship and supply them from its stock, or hand over
 * to an airdrop. The server's reply, in either of two messages, ends up in _stock, from which
 * UpdateView and ShowList draw the switches, the resources and the troops of the chosen tab. Ticks
 * live in the items themselves: after each change RefreshSelected counts them anew and adds up the
 * cost. SetData takes two callbacks, one for the end of the command and one for the start of an
 * airdrop, and an airdrop cancels the first.
 */
#include "client/battle/supply/PanelTroopSupplyMain.h"

#include "client/battle/affairs/PanelInternalAffaris.h"
#include "client/battle/cities/FunctionOpening.h"
#include "client/core/texts/Localization.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/AudioManager.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelTroopSupplyMain,
      nodes(TitleResourceCom, MainPageCom, TabCom, GSelectedCountText, GFoodText, GBulletText, GFuelText, GLockedText,
            GAutoSupplyAlliedBtn, GAirdropAlliedBtn, GItemList),
      clicks(OnSupplyClick, OnSelectedAllClick, OnAirDropClick, OnCloseClick), controllers(IsLocked));

void PanelTroopSupplyMain::SetData(const MapObjId& id, int32_t centerBuildingLevel, std::function<void()> onCmdEnd,
                                   std::function<void(bool)> onAirDrop)
{
    _id = id;
    _centerBuildLevel = centerBuildingLevel;
    _onCmdEnd = std::move(onCmdEnd);
    _onStartAirDrop = std::move(onAirDrop);
    SkeinPanel::SetData();
}

void PanelTroopSupplyMain::Start()
{
    Listen<SupplyListRes>(&PanelTroopSupplyMain::OnSupplyListRes);
    Listen<GangSupplyListRes>(&PanelTroopSupplyMain::OnGangSupplyListRes);
    // Both lists came with the same reply, so a change of tab redraws from _stock and asks the
    // server nothing.
    TabCom->GetController("tab")->onChange.Add(this, [this](ui::Event&) {
        ShowList();
        GItemList->GetScroll()->ScrollToTop();
    });
    for (const Ref<ui::Button>& button : {GAutoSupplyAlliedBtn, GAirdropAlliedBtn})
        button->onChange.Add(this, &PanelTroopSupplyMain::OnSwitch);
    ShowKind();
    // While supply isn't open yet, no list is asked for.
    if (IsOpen()) SetProtocol();
    SetStart();
}

void PanelTroopSupplyMain::ShowKind()
{
    // The order must match the pages of the controller, since the values serve as its indices. An
    // alliance's place takes precedence over a ship.
    enum { City, AllianceCity, AnyShip };
    const bool isGang = _id.isGang(), isShip = _centerBuildLevel == Ship;
    MainPageCom->GetController("Supply_State")->SetSelectedIndex(isGang ? AllianceCity : isShip ? AnyShip : City);
    TabCom->GetController("TabText_Change")->SetSelectedIndex(isGang);
    SetPage("IsLocked", IsOpen());
    GLockedText->SetText(
        ui::Format(Localization::Get("SUPPLY_NOT_OPEN"), {FunctionOpening::LevelOf(FunctionOpening::Supply)}));
}

bool PanelTroopSupplyMain::IsOpen() const
{
    // Ship is a mark carried in the level's field, not a level, so it is tested apart and needs no
    // building.
    return _centerBuildLevel == Ship || _centerBuildLevel >= FunctionOpening::LevelOf(FunctionOpening::Supply);
}

void PanelTroopSupplyMain::SendProtocol()
{
    // What belongs to an alliance is told in a message of its own.
    if (_id.isGang())
        AskToShow<SupplyListReq, GangSupplyListRes>(this, {.id = _id});
    else
        AskToShow<SupplyListReq, SupplyListRes>(this, {.id = _id});
}

void PanelTroopSupplyMain::UpdateView()
{
    GAutoSupplyAlliedBtn->SetSelected(_stock.aliesAutoSwitch);
    GAirdropAlliedBtn->SetSelected(_stock.airDropSwitch);
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)
        ->SetData({.food = _stock.food, .fuel = _stock.fuel, .bullet = _stock.bullet});
    ShowList();
}

// --- What the server tells

void PanelTroopSupplyMain::OnSupplyListRes(const SupplyListRes::Data& reply)
{
    // Brings the player's own reply into the alliance's form, so that one path handles both. The
    // airdrop switch is taken from the button, which keeps its state when UpdateView sets it
    // again.
    OnGangSupplyListRes({.id = reply.id,
                         .food = reply.food,
                         .bullet = reply.bullet,
                         .fuel = reply.fuel,
                         .aliesAutoSwitch = reply.aliesAutoSwitch,
                         .airDropSwitch = GAirdropAlliedBtn->IsSelected(),
                         .myList = reply.myList,
                         .alliesList = reply.alliesList});
}

void PanelTroopSupplyMain::OnGangSupplyListRes(const GangSupplyListRes::Data& reply)
{
    // A reply about another place must not replace the stock of this one.
    if (reply.id != _id) return;
    _stock = reply;
    UpdateAfterProtocol();
}

static bool IsShort(const Shared<ArmySupplyBean>& troop)
{
    constexpr float MIN_SUPPLY_FAT = 0.2f;
    const auto lacks = [](int32_t most, int32_t left) {
        // Less than a fifth left counts as short: of 100, 19 is short and 20 is not. A maximum of
        // 0 is not short. One of the three resources is enough to move a troop to the front.
        return static_cast<float>(most) * MIN_SUPPLY_FAT > static_cast<float>(left);
    };
    return lacks(troop->maxbullet, troop->bullet) || lacks(troop->maxfood, troop->food) ||
           lacks(troop->maxfuel, troop->fuel);
}

// Those that run out of something come first.
void PanelTroopSupplyMain::ShowList()
{
    enum { Some, NoneOwn, NoneAllied };
    const bool isAllied = TabCom->GetController("tab")->GetSelectedIndex() == e_allied;
    // A copy, so the reordering leaves _stock as the server sent it. Within the short ones and the
    // others, the server's order stays.
    auto troops = isAllied ? _stock.alliesList : _stock.myList;
    std::ranges::stable_partition(troops, IsShort);
    MainPageCom->GetController("Troops_IsExist")
        ->SetSelectedIndex(!troops.empty() ? Some
                           : isAllied      ? NoneAllied
                                           : NoneOwn);
    // The items are collected again below; old entries left here would be counted and supplied
    // along with the new.
    _csItemList.clear();
    SkeinTools::SetGListData<PanelTroopSupplyItem>(
        GItemList, troops, [this](PanelTroopSupplyItem& item, const Shared<ArmySupplyBean>& troop, int32_t) {
            // SetData unticks the item, so a new reply or a change of tab starts with nothing
            // chosen.
            item.SetData(troop, [this] { RefreshSelected(); });
            _csItemList.emplace_back(&item);
        });
    // Brings the count and the costs in line with the fresh, unticked items.
    RefreshSelected();
}

// --- What is chosen, and what it takes

std::vector<MapObjId> PanelTroopSupplyMain::Selected() const
{
    std::vector<MapObjId> ids;
    for (const auto& item : _csItemList)
        if (item->IsSelected()) ids.push_back(item->Id());
    return ids;
}

void PanelTroopSupplyMain::RefreshSelected()
{
    const size_t count = Selected().size();
    MainPageCom->GetController("Troops_IsSelect")->SetSelectedIndex(count > 0);
    // The test for more than 0 matters with an empty list, where 0 of 0 would pass as all chosen.
    MainPageCom->GetController("SelectAll_State")->SetSelectedIndex(count > 0 && count == _csItemList.size());
    GSelectedCountText->Fill({count, _csItemList.size()});

    // Adds up one resource over the ticked troops, with the getter passed in as a member pointer.
    // The cost shown is capped by the stock: a need of 500 with 300 owned reads "-300", and no
    // need reads "0". The sum is 64 bits wide, as many troops may add up.
    const auto show = [this](const Ref<ui::Text>& text, int32_t owned, int32_t (PanelTroopSupplyItem::*cost)() const) {
        int64_t need = 0;
        for (const auto& item : _csItemList)
            if (item->IsSelected()) need += ((*item).*cost)();
        text->SetText(need < 1 ? "0" : "-" + std::to_string(std::min<int64_t>(need, owned)));
    };
    show(GFoodText, _stock.food, &PanelTroopSupplyItem::GetCostFood);
    show(GBulletText, _stock.bullet, &PanelTroopSupplyItem::GetCostBullet);
    show(GFuelText, _stock.fuel, &PanelTroopSupplyItem::GetCostFuel);
}

void PanelTroopSupplyMain::OnSelectedAllClick(ui::Event&)
{
    // With 3 of 5 ticked, a click ticks all 5; with 5 of 5 it clears them. SetSelected doesn't
    // call the items' callback, so one refresh after the loop is both needed and enough.
    const bool areAll = Selected().size() == _csItemList.size();
    for (const auto& item : _csItemList)
        item->SetSelected(!areAll);
    RefreshSelected();
}

// --- What the player does

void PanelTroopSupplyMain::OnSupplyClick(ui::Event&)
{
    const std::vector<MapObjId> troops = Selected();
    // With nothing chosen the window stays open and no order is sent.
    if (troops.empty()) return;
    // The window closes without waiting for an answer.
    SocketWorker::Instance()->SendProtocol<MultiSupplyReq>({.srcId = _id, .armyList = troops});
    Monitor::Supply();
    AudioManager::Instance()->PlayEffect("action_success");
    Close();
}

void PanelTroopSupplyMain::OnSwitch(ui::Event&)
{
    // Whichever button changed, the message carries the state of both, so the other one is sent as
    // it stands.
    SocketWorker::Instance()->SendProtocol<SupplySwitchReq>({.id = _id,
                                                             .autotoggle = GAutoSupplyAlliedBtn->IsSelected(),
                                                             .airdropToggle = GAirdropAlliedBtn->IsSelected()});
}

// The order goes on: the player says where.
void PanelTroopSupplyMain::OnAirDropClick(ui::Event&)
{
    // Moved out of the member, so a second click finds nothing to start; the local copy also lasts
    // through the closing below.
    const auto start = std::exchange(_onStartAirDrop, nullptr);
    if (!start) return;
    // Must be dropped before Close, or OnDestroy would report the command as ended while the
    // airdrop is just beginning.
    _onCmdEnd = nullptr;
    PanelInternalAffaris::ClosePanel();
    start(GAirdropAlliedBtn->IsSelected());
    Close();
}

void PanelTroopSupplyMain::OnDestroy()
{
    // Tells the caller that the command is over, however the window came to be closed, unless an
    // airdrop took over. The exchange empties the member first, so the callback runs once at most.
    if (const auto end = std::exchange(_onCmdEnd, nullptr)) end();
}
