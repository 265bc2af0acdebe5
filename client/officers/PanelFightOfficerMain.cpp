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
    RequestPlan(std::max(_curSelectedPage, 1));
    RequestBattleOfficers();
}

void PanelFightOfficerMain::RequestPlan(int32_t plan)
{
    AskToShow<LobbyAlternativePlanReq, LobbyAlternativePlanRep>(
        this, {.num = plan}, [this, plan](const auto& reply) { OnPlan(plan, reply); });
}

void PanelFightOfficerMain::RequestBattleOfficers()
{
    UploadingOfficerList();
    AskToShow<LogicOfficerReq, LogicOfficerRep>(this, {.roleId = RoleId()}, &PanelFightOfficerMain::OnBattleOfficers);
}

// Whom the player has chosen since he came to those who fight stays chosen. The list keeps its order meanwhile: his own
// choice comes back with this, and would move it under his finger.
void PanelFightOfficerMain::OnBattleOfficers(const LogicOfficerRep::Data& reply)
{
    const bool isChanged =
        !IsPlan() && _isLoaded && (_battleList != _sourceFightConfig || _lastSent != _sourceFightConfig);
    std::vector<int32_t> fighting;
    for (const Shared<OfficerInfo>& officer : reply.officerList) {
        if (officer->use) fighting.push_back(officer->id);
        if (isChanged) officer->use = _sourceFightConfig.contains(officer->id);
    }
    _officerServerData = reply;
    if (!IsPlan() && !isChanged) Load(fighting);
    if (_fightConfigServerData) SkeinPanel::SetData();
    Filter(reply.officerList, reply.gangOfficerId);
}

// What the player has changed and not saved stays when he comes back to this page.
void PanelFightOfficerMain::OnPlan(int32_t plan, const LobbyAlternativePlanRep::Data& reply)
{
    if (plan == _curSelectedPage && !IsShowChangeConfigBox()) Load(reply.officerList);
    OnPlans(reply);
}

// What all plans have in common. The officers in the player's hand stay.
void PanelFightOfficerMain::OnPlans(const LobbyAlternativePlanRep::Data& reply)
{
    _fightConfigServerData = reply;
    if (_officerServerData) SkeinPanel::SetData();
}

void PanelFightOfficerMain::Load(const std::vector<int32_t>& officers)
{
    _battleList.clear();
    for (const int32_t id : officers)
        if (!_officerServerData || FindOfficer(_officerServerData->officerList, id)) _battleList.insert(id);
    _sourceFightConfig = _lastSent = _battleList;
    _isLoaded = true;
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
    const int32_t open = _fightConfigServerData->openNum + Setting("eInitAlternativePlanNum");
    SkeinTools::SetGListData<PanelFightConfigTabItem>(
        GTabList, std::views::iota(0, Setting("eMaxAlternativePlanNum") + 1), [&](auto& item, int32_t tab, int32_t) {
            const bool isLocked = tab > open;
            item.SetData(
                tab, isLocked, tab == _curSelectedPage, _fightConfigServerData->itemNum,
                [this, isLocked](int32_t chosen) { isLocked ? ShowTabs() : OnTabChangeCallback(chosen); },
                [this] { OpenPlan(); });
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
    const int32_t places = IsPlan() ? ALLGROOVE : std::min(ALLGROOVE, CountOpenPlaces());
    const bool isFull = !_isLoaded || static_cast<int32_t>(_battleList.size()) >= places;
    SkeinTools::SetGListData<PanelFightSelectedOfficerItem>(
        GOwnerList, OwnedInList(), [&](auto& item, const Shared<OfficerInfo>& officer, int32_t) {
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
    SaveSoon();
}

void PanelFightOfficerMain::OnClearClick(ui::Event&)
{
    if (!_isLoaded) return;
    _battleList.clear();
    ShowOfficers();
    SaveSoon();
}

// Those who fight in this battle need no button to be saved. They are sent again when the player leaves:
// the connection may have been lost meanwhile.
void PanelFightOfficerMain::SaveSoon()
{
    _save.Plan(*this, [this] {
        if (IsPlan() || !_isLoaded || _battleList == _lastSent) return;
        _lastSent = _battleList;
        SendFighting(_battleList);
    });
}

void PanelFightOfficerMain::UploadingOfficerList()
{
    if (IsPlan() || !_isLoaded || (_battleList == _sourceFightConfig && _battleList == _lastSent)) return;
    _sourceFightConfig = _lastSent = _battleList;
    SendFighting(_battleList);
}

void PanelFightOfficerMain::SendFighting(const Officers& officers)
{
    SocketWorker::Instance()->SendProtocol<LogicOfficerModifyReq>(
        {.roleId = RoleId(), .officerList = {officers.begin(), officers.end()}});
}

void PanelFightOfficerMain::OfferPlace()
{
    const auto& prices = _officerServerData->officerLock;
    const size_t next = _officerServerData->officerLockSize;
    UIManager::Instance()->ShowCrystalCostBox(Localization::Get("PanelOfficer_UnlockDescribe"),
                                              next < prices.size() ? prices[next]->num : 0, [self = Ref(this)] {
                                                  if (self) self->OnUnlockOfficerSlotCallback();
                                              });
}

void PanelFightOfficerMain::OnUnlockOfficerSlotCallback()
{
    UploadingOfficerList();
    Ask<LogicOfficerClearReq, LogicOfficerClearRep>(this, {.roleId = RoleId()},
                                                    [this](const auto&) { RequestBattleOfficers(); });
}

// --- From plan to plan

void PanelFightOfficerMain::OnTabChangeCallback(int32_t index)
{
    if (index == _curSelectedPage && _isLoaded) return;
    if (!IsShowChangeConfigBox()) return SelectPage(index);
    ShowTabs(); // still the old one
    ShowChangeConfigBox([this, index] { SelectPage(index); });
}

void PanelFightOfficerMain::SelectPage(int32_t index)
{
    UploadingOfficerList();
    _curSelectedPage = index;
    _isLoaded = false;
    _battleList.clear();
    UpdateView();
    if (IsPlan()) RequestPlan(index);
    RequestBattleOfficers(); // those who fight go to the end of the list, and not under the player's finger later on
}

void PanelFightOfficerMain::ShowChangeConfigBox(std::function<void()> leave)
{
    Confirm(this, "WARNING", Localization::Rich("OFFICER_FIGHTCONFIG_PROMPT"), std::move(leave));
}

void PanelFightOfficerMain::OnCloseCheckConfig(std::function<void()> callback)
{
    IsShowChangeConfigBox() ? ShowChangeConfigBox(std::move(callback)) : callback();
}

// --- The plan

void PanelFightOfficerMain::OpenPlan()
{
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
    const std::string trimmed = Trim(name);
    if (trimmed.empty()) return Tell("Chat_Change_Name_Tip");
    if (ForbidenPhaseManager::LenStr(trimmed) > ForbidenPhaseManager::LIMIT_LEN) return Tell("CREATE_CHARACTER_ERROR");
    if (ForbidenPhaseManager::CheckHasForbidenPhase(trimmed, true)) return;
    Ask<LobbyAlternativePlanEditNameReq, LobbyAlternativePlanRep>(this, {.num = _curSelectedPage, ._name = trimmed},
                                                                  &PanelFightOfficerMain::OnPlans);
}

void PanelFightOfficerMain::Save(std::function<void()> saved)
{
    if (!IsPlan() || !_isLoaded) return;
    const int32_t plan = _curSelectedPage;
    Ask<LobbyModifyAlternativePlanReq, LobbyAlternativePlanRep>(
        this, {.officerList = {_battleList.begin(), _battleList.end()}, .num = plan},
        [this, plan, saved = std::move(saved)](const auto& reply) {
            if (plan == _curSelectedPage) Load(reply.officerList);
            OnPlans(reply);
            saved ? saved() : Tell("OFFICER_PLAN_SAVED");
        });
}

void PanelFightOfficerMain::OnUsePlanClick(ui::Event&)
{
    if (!IsShowChangeConfigBox()) return OnRealUse();
    UIManager::Instance()->ShowMessageBox("", Localization::Rich("OFFICER_FIGHTCONFIG_USEPROMPT"),
                                          Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"),
                                          [self = Ref(this)](int32_t button) {
                                              if (!self) return;
                                              if (button == 0) return self->Save([self] { self->OnRealUse(); });
                                              self->OnRealUse();
                                          });
}

// The battle has them at once: as many as it has places for.
void PanelFightOfficerMain::OnRealUse()
{
    if (!_isLoaded) return;
    Officers fighting = _battleList;
    fighting.erase(_officerServerData->gangOfficerId);
    if (fighting.empty()) return Tell("OFFICER_PLAN_EMPTY");
    const auto places = static_cast<size_t>(CountOpenPlaces());
    const bool isFull = fighting.size() > places;
    while (fighting.size() > places)
        fighting.erase(std::prev(fighting.end()));
    const std::string done = isFull ? ui::Format(Localization::Get("OFFICER_PLAN_TOO_LONG"), {CountOpenPlaces()})
                                    : Localization::Get("PanelOfficer_Tip4");
    // The battle doesn't answer the order, which may go with the connection. It says who fights.
    Ask<LogicOfficerModifyReq, LogicOfficerRep>(this,
                                                {.roleId = RoleId(), .officerList = {fighting.begin(), fighting.end()}},
                                                [this, done](const LogicOfficerRep::Data& reply) {
                                                    OnBattleOfficers(reply);
                                                    UIManager::Instance()->ShowErrorMessage(done);
                                                });
    SocketWorker::Instance()->SendProtocol<LogicOfficerReq>({.roleId = RoleId()});
}
