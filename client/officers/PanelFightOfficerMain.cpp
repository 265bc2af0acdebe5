/*
 * Lets the player choose who fights in the current battle, which is page 0, and in his plans,
 * which are the pages from 1 on. Two replies feed it, the officers and the plans, and the first
 * drawing waits until both are there. Taps on officers change only _battleList, the choice on the
 * open page. For the battle that choice is sent when the page is left, hidden or asked for anew;
 * for a plan it is sent by Save, and a difference from _sourceFightConfig means that something is
 * unsaved.
 */
#include "client/officers/PanelFightOfficerMain.h"

#include "client/chat/ForbidenPhaseManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/officers/PanelEditorNameDialog.h"
#include "client/officers/PanelFightConfigTabItem.h"
#include "client/officers/PanelFightOfficerItem.h"
#include "client/officers/PanelFightSelectedOfficerItem.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/officer.h"
#include "config/tables/settings.h"
#include "engine/text/Trim.h"

#include <algorithm>
#include <ranges>

PANEL(PanelFightOfficerMain,
      nodes(GTabList, GItemList, GOwnerList, GTitleNameText, GSelectConditionButton, GPanelSelectCondition),
      clicks(OnSelectConditionClick, OnEditorNameClick, OnClearClick, OnSaveClick, OnUsePlanClick),
      controllers(tab_state, no_officer, showSelectCondition));

// A missing or unreadable setting counts as 0.
static int32_t Setting(const char* name)
{
    const ClientConfig* setting = Config<TClientConfig>().Get(name);
    return setting ? config::ReadInt(setting->value()).value_or(0) : 0;
}

static int64_t RoleId()
{
    return PlayerManager::MainPlayer()._id;
}

void PanelFightOfficerMain::Start()
{
    StartFilter(false);
    SetStart();
}

// --- What the servers know

void PanelFightOfficerMain::SendProtocol()
{
    RequestPlan();
    RequestBattleOfficers();
}

void PanelFightOfficerMain::RequestPlan()
{
    // Page 0 has no plan of its own but needs the number of open plans for its tabs, so it asks
    // for plan 1. OnPlan then leaves that plan's officers alone.
    AskToShow<LobbyAlternativePlanReq, LobbyAlternativePlanRep>(this, {.num = std::max(_curSelectedPage, 1)},
                                                                &PanelFightOfficerMain::OnPlan);
}

void PanelFightOfficerMain::RequestBattleOfficers()
{
    // The reply replaces _battleList on page 0, so changes have to be sent before asking or they
    // would be lost. Before the first reply both sets are empty and nothing is sent.
    UploadingOfficerList();
    AskToShow<LogicOfficerReq, LogicOfficerRep>(this, {.roleId = RoleId()}, &PanelFightOfficerMain::OnBattleOfficers);
}

void PanelFightOfficerMain::OnBattleOfficers(const LogicOfficerRep::Data& reply)
{
    _officerServerData = reply;
    // Fighting reads the data stored just above. On a plan's page the choice is left as it is.
    if (!IsPlan()) _battleList = Fighting();
    if (_fightConfigServerData) SkeinPanel::SetData();
    Filter(reply.officerList, reply.gangOfficerId);
}

// What the player has changed and not saved stays when he comes back to this page.
void PanelFightOfficerMain::OnPlan(const LobbyAlternativePlanRep::Data& reply)
{
    if (IsPlan() && !IsShowChangeConfigBox()) Load(reply.officerList);
    OnPlans(reply);
}

// What all plans have in common. The officers in the player's hand stay.
void PanelFightOfficerMain::OnPlans(const LobbyAlternativePlanRep::Data& reply)
{
    _fightConfigServerData = reply;
    if (_officerServerData) SkeinPanel::SetData();
}

// Needs the officers' reply. That holds on a plan's page, since the tabs that lead there are drawn
// only after both replies.
void PanelFightOfficerMain::Load(const std::vector<int32_t>& officers)
{
    _battleList.clear();
    // Ids that the player doesn't own are dropped from both sets, so they don't count as a change.
    // With 3, 8 and 9 in the plan and only 3 and 9 owned, both sets become 3 and 9.
    for (const int32_t id : officers)
        if (FindOfficer(_officerServerData->officerList, id)) _battleList.insert(id);
    _sourceFightConfig = _battleList;
}

PanelFightOfficerMain::Officers PanelFightOfficerMain::Fighting() const
{
    Officers fighting;
    if (_officerServerData)
        for (const Shared<OfficerInfo>& officer : _officerServerData->officerList)
            if (officer->use) fighting.insert(officer->id);
    return fighting;
}

// --- What the player sees

void PanelFightOfficerMain::UpdateView()
{
    SetPage("no_officer", !_officerServerData->officerList.empty());
    SetPage("tab_state", IsPlan());
    ShowTabs();
    ShowTitle();
    ShowOfficers();
}

void PanelFightOfficerMain::ShowTabs()
{
    // With 1 plan opened, 2 open from the start and 5 at most, there are tabs 0 to 5: 0 to 3 are
    // open, 4 and 5 are locked.
    const int32_t open = _fightConfigServerData->openNum + Setting("eInitAlternativePlanNum");
    SkeinTools::SetGListData<PanelFightConfigTabItem>(
        GTabList, std::views::iota(0, Setting("eMaxAlternativePlanNum") + 1), [&](auto& item, int32_t tab, int32_t) {
            item.SetData(
                tab, tab > open, tab == _curSelectedPage, _fightConfigServerData->itemNum,
                [this](int32_t chosen) { OnTabChangeCallback(chosen); }, [this] { OpenPlan(); });
        });
}

void PanelFightOfficerMain::ShowTitle()
{
    const std::string* name = _fightConfigServerData->planName.Get(_curSelectedPage);
    GTitleNameText->SetText(!IsPlan()                ? Localization::Get("FIGHTOFFICER_TITLENAME_FIGHT")
                            : name && !name->empty() ? *name
                                                     : Localization::Get("PanelOfficerConfig_Default"));
}

void PanelFightOfficerMain::ShowOfficers()
{
    RefreshFightOfficerList();
    RefreshOwnerOfficerList();
}

void PanelFightOfficerMain::RefreshFightOfficerList()
{
    // The set is sorted, so officers stand in the order of their ids, not in the order of
    // choosing. The list is then filled up with empty places to ALLGROOVE. With two officers and
    // one place unlocked, places 0 and 1 are taken, 2 to 5 are empty and 6 to 9 are locked.
    std::vector<Shared<OfficerInfo>> places;
    for (const int32_t id : _battleList)
        if (const auto owned = FindOfficer(_officerServerData->officerList, id)) places.push_back(owned);
    places.resize(ALLGROOVE);
    SkeinTools::SetGListData<PanelFightOfficerItem>(
        GItemList, places, [this](auto& item, const Shared<OfficerInfo>& officer, int32_t index) {
            item.SetData(
                officer, index >= CountOpenPlaces(), IsPlan(), [this] { OfferPlace(); },
                [this](int32_t id) { OnAddAndDelSelectedCallback(false, id); });
        });
}

void PanelFightOfficerMain::RefreshOwnerOfficerList()
{
    // Plans ignore the locks of the battle and can use all places.
    const int32_t places = IsPlan() ? ALLGROOVE : std::min(ALLGROOVE, CountOpenPlaces());
    const bool isFull = static_cast<int32_t>(_battleList.size()) >= places;
    SkeinTools::SetGListData<PanelFightSelectedOfficerItem>(
        GOwnerList, OwnedInList(), [&](auto& item, const Shared<OfficerInfo>& officer, int32_t) {
            // The officer sent to the alliance can't be chosen for this battle. A plan may include
            // him; OnRealUse takes him out.
            const bool isLent = !IsPlan() && officer->id == _officerServerData->gangOfficerId;
            item.SetData(officer, isLent || _battleList.contains(officer->id), isFull,
                         [this](int32_t id) { OnAddAndDelSelectedCallback(true, id); });
        });
}

// --- The officers in the player's hand

void PanelFightOfficerMain::OnAddAndDelSelectedCallback(bool isAdd, int32_t officerId)
{
    if (isAdd)
        _battleList.insert(officerId);
    else
        _battleList.erase(officerId);
    ShowOfficers();
}

void PanelFightOfficerMain::OnClearClick(ui::Event&)
{
    _battleList.clear();
    ShowOfficers();
}

// Those who fight in this battle need no button to be saved.
void PanelFightOfficerMain::UploadingOfficerList()
{
    // On page 0 only, and only if the choice differs from the marks in _officerServerData, so
    // calling it often costs no extra requests.
    if (!IsPlan() && _battleList != Fighting()) SendFighting(_battleList);
}

void PanelFightOfficerMain::SendFighting(const Officers& officers)
{
    // The marks are changed here without waiting for a reply. Fighting then returns the new choice
    // at once, and UploadingOfficerList has nothing more to send.
    for (const Shared<OfficerInfo>& officer : _officerServerData->officerList)
        officer->use = officers.contains(officer->id);
    SocketWorker::Instance()->SendProtocol<LogicOfficerModifyReq>(
        {.roleId = RoleId(), .officerList = {officers.begin(), officers.end()}});
}

void PanelFightOfficerMain::OfferPlace()
{
    const auto& prices = _officerServerData->officerLock;
    // The number of places unlocked so far is also the index of the next price: after two,
    // prices[2] is shown. Past the end of the list the price is 0.
    const size_t next = _officerServerData->officerLockSize;
    UIManager::Instance()->ShowCrystalCostBox(Localization::Get("PanelOfficer_UnlockDescribe"),
                                              next < prices.size() ? prices[next]->num : 0, [self = Ref(this)] {
                                                  if (self) self->OnUnlockOfficerSlotCallback();
                                              });
}

void PanelFightOfficerMain::OnUnlockOfficerSlotCallback()
{
    // The current choice goes out before the request for the place. The reply then leads to a new
    // officers' request, which brings the new count of places.
    UploadingOfficerList();
    Ask<LogicOfficerClearReq, LogicOfficerClearRep>(this, {.roleId = RoleId()},
                                                    [this](const auto&) { RequestBattleOfficers(); });
}

// --- From plan to plan

void PanelFightOfficerMain::OnTabChangeCallback(int32_t index)
{
    // Choosing the open tab again would otherwise empty a plan and load it anew.
    if (index == _curSelectedPage) return;
    OnCloseCheckConfig([this, index] { SelectPage(index); });
}

void PanelFightOfficerMain::SelectPage(int32_t index)
{
    // Must come before the page changes: UploadingOfficerList looks at _curSelectedPage, and the
    // choice for the battle would be taken for a plan and not sent.
    UploadingOfficerList();
    _curSelectedPage = index;
    // Both sets become equal, so changes given up on the old page don't count on the new one. A
    // plan starts empty, and OnPlan fills it when the reply comes.
    _battleList = _sourceFightConfig = IsPlan() ? Officers() : Fighting();
    UpdateView();
    IsPlan() ? RequestPlan() : RequestBattleOfficers();
}

void PanelFightOfficerMain::OnCloseCheckConfig(std::function<void()> callback)
{
    // On page 0 this is always the case, because changes there are sent without asking.
    if (!IsShowChangeConfigBox()) return callback();
    Confirm(this, "", Localization::Rich("OFFICER_FIGHTCONFIG_PROMPT"), std::move(callback),
            {"MESSAGEBOX_YES", "MESSAGEBOX_NO"});
}

// --- The plan

void PanelFightOfficerMain::OpenPlan()
{
    // Goes to OnPlans, not OnPlan, so unsaved officers of the open plan stay while the tabs are
    // updated.
    Ask<LobbyAlternativePlanOpenReq, LobbyAlternativePlanRep>(this, {}, &PanelFightOfficerMain::OnPlans);
}

void PanelFightOfficerMain::OnEditorNameClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelEditorNameDialog>()->SetData([self = Ref(this)](const std::string& name) {
        if (self) self->ChangeNameCallback(name);
    });
}

void PanelFightOfficerMain::ChangeNameCallback(const std::string& name)
{
    if (name.empty()) return Tell("Chat_Change_Name_Tip");
    // The checks and the request use the trimmed name, so "  Raid " is saved as "Raid". A name of
    // blanks alone ends here without a request.
    const std::string trimmed = Trim(name);
    if (trimmed.empty() || ForbidenPhaseManager::HasBlockWords(trimmed)) return;
    if (ForbidenPhaseManager::CheckHasForbidenPhase(trimmed, true)) return;
    Ask<LobbyAlternativePlanEditNameReq, LobbyAlternativePlanRep>(this, {.num = _curSelectedPage, ._name = trimmed},
                                                                  &PanelFightOfficerMain::OnPlans);
}

void PanelFightOfficerMain::Save()
{
    Ask<LobbyModifyAlternativePlanReq, LobbyAlternativePlanRep>(
        this, {.officerList = {_battleList.begin(), _battleList.end()}, .num = _curSelectedPage},
        [this](const auto& reply) {
            // Load comes first, so that OnPlans draws the saved officers. It also makes both sets
            // equal, which ends the unsaved state.
            Load(reply.officerList);
            OnPlans(reply);
        });
}

void PanelFightOfficerMain::OnUsePlanClick(ui::Event&)
{
    if (!IsShowChangeConfigBox()) return OnRealUse();
    UIManager::Instance()->ShowMessageBox("", Localization::Rich("OFFICER_FIGHTCONFIG_USEPROMPT"),
                                          Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"),
                                          [self = Ref(this)](int32_t button) {
                                              if (!self) return;
                                              // Button 0 saves first; another answer uses the
                                              // changed plan without saving it. OnRealUse doesn't
                                              // wait for the save, as it reads _battleList, which
                                              // still holds the changes.
                                              if (button == 0) self->Save();
                                              self->OnRealUse();
                                          });
}

// The battle has them at once.
void PanelFightOfficerMain::OnRealUse()
{
    // Works on a copy: taking the lent officer out of _battleList itself would make the plan look
    // changed.
    Officers fighting = _battleList;
    fighting.erase(_officerServerData->gangOfficerId);
    if (fighting.empty()) return Tell("OFFICER_PLAN_EMPTY");
    SendFighting(fighting);
    Tell("PanelOfficer_Tip4");
}
