/*
 * Runs the window of officer tabs and keeps the lobby's last answer about the player's own
 * officers and fragments. Start adds the tabs, the reply to SendProtocol fills _data, and the red
 * mark and the unlock checks are worked out from it. Refresh can be called from anywhere: it asks
 * the lobby again and, in a battle, has the battle synchronise before the pages ask for their
 * officers. The fight and alliance pages exist only for the player's own officers in a battle, so
 * their references are tested before use.
 */
#include "client/officers/PanelOfficerMain.h"

#include "client/core/ConfigSets.h"
#include "client/officers/PanelFightOfficerMain.h"
#include "client/officers/PanelGangOfficerMain.h"
#include "client/officers/PanelOwnerOfficerMain.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/officer.h"

#include <algorithm>

PANEL(PanelOfficerMain, nodes(TabCom, Tab0, TitleResourceCom, GOfficerListTagBtn),
      clicks(OnCloseClick, OnGangDescClick), controllers(exclamation));

void PanelOfficerMain::SetData(int32_t showTab, int64_t targetId)
{
    _showTab = showTab;
    _targetId = targetId;
    // Only the player's own officers are asked for here, so _data stays empty in a window for
    // another role.
    if (_targetId == 0) SetProtocol();
    SkeinPanel::SetData();
}

void PanelOfficerMain::Start()
{
    const bool isFighting = _targetId == 0 && GameUtils::IsInBattle();
    TabCom->GetController("enterType")->SetSelectedIndex(isFighting);
    _csOwnerOfficerMain = AddTab<PanelOwnerOfficerMain>(e_ownerOfficer);
    if (isFighting) {
        _csFightOfficerMain = AddTab<PanelFightOfficerMain>(e_fightOfficer);
        _csGangOfficerMain = AddTab<PanelGangOfficerMain>(e_gangOfficer);
    }
    InitTabs();
    SetStart();
}

// The player's own. Another role's officers are the page's business.
void PanelOfficerMain::SendProtocol()
{
    constexpr auto StaysOpen = [] {};
    AskToShow<LobbyOfficerReq, LobbyOfficerRep>(this, {}, &PanelOfficerMain::OnOfficers, StaysOpen, Asking::Quietly);
}

void PanelOfficerMain::OnOfficers(const LobbyOfficerRep::Data& reply)
{
    // This has to be read before _data is overwritten. The first answer completes the opening of
    // the window; later ones only renew the red mark and the page of owned officers.
    const bool isFirst = !_data;
    _data = reply;
    if (isFirst) return UpdateAfterProtocol();
    RefreshPoint();
    _csOwnerOfficerMain->OnLobbyOfficers(reply);
}

// The battle first hears from the lobby what is new.
void PanelOfficerMain::Refresh()
{
    if (Instance) Instance->SendProtocol();
    if (!GameUtils::IsInBattle()) return;
    const LogicSycOfficerReq::Data sync{.roleId = PlayerManager::MainPlayer()._id};
    // Without a window that has the fight page nobody waits for the answer, so the request is sent
    // on its own.
    if (!Instance || !Instance->_csFightOfficerMain)
        return SocketWorker::Instance()->SendProtocol<LogicSycOfficerReq>(sync);
    // The window is captured because Instance may point to a newer one when the answer comes.
    // Asking for battle officers waits for that answer, and pages that haven't started are passed
    // over.
    AskToShow<LogicSycOfficerReq, LogicSycOfficerRep>(Instance.Get(), sync, [window = Instance](const auto&) {
        if (window->_csOwnerOfficerMain->IsStart()) window->_csOwnerOfficerMain->RequestBattleOfficers();
        if (window->_csFightOfficerMain->IsStart()) window->_csFightOfficerMain->RequestBattleOfficers();
    });
}

void PanelOfficerMain::UpdateView()
{
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    TabCom->GetController("isHaveGang")->SetSelectedIndex(GameUtils::HaveGang());
    _tabController->SetSelectedIndex(_showTab);
    RefreshPoint();
}

// The page that comes to the front is brought up to date each time; the owned page is also told
// whose officers to show.
void PanelOfficerMain::OnTabChanged()
{
    const int32_t tab = _tabController->GetSelectedIndex();
    SetPage("exclamation", tab == e_gangOfficer);
    if (tab == e_fightOfficer && _csFightOfficerMain) _csFightOfficerMain->Refresh();
    if (tab == e_ownerOfficer) _csOwnerOfficerMain->SetData(_targetId);
    if (tab == e_gangOfficer && _csGangOfficerMain) _csGangOfficerMain->Refresh();
}

// --- What can be unlocked

void PanelOfficerMain::RefreshPoint()
{
    GOfficerListTagBtn->GetController("red")->SetSelectedIndex(IsHaveUnlockedOfficer());
}

bool PanelOfficerMain::CanBeUnlockedOfficer(int32_t id) const
{
    // Before the lobby has answered nothing counts as unlockable, and neither does an officer who
    // is already owned.
    if (!_data || std::ranges::any_of(_data->officerList, [id](const auto& owned) { return owned->id == id; }))
        return false;
    const OfficerStarLv* first = Config<TOfficerStarLv>().Get({.officerId = id, .starLevel = 0});
    const int32_t* fragments = _data->fragmentMap.Get(id);
    // A cost of 0 means no unlocking by fragments. With a cost of 20, holding 20 is enough, while
    // 19 or no entry in the map is not.
    return first && first->num > 0 && fragments && *fragments >= first->num;
}

bool PanelOfficerMain::IsHaveUnlockedOfficer() const
{
    return std::ranges::any_of(Config<TOfficerInfoNew>()._data,
                               [this](const OfficerInfoNew& officer) { return CanBeUnlockedOfficer(officer.id); });
}

// Goes through the whole level table, so the rows may stand in any order. Levels 1, 3 and 2 of one
// type give 3, and a type without rows gives 0.
int32_t PanelOfficerMain::GetMaxLevel(int32_t expType)
{
    int32_t highest = 0;
    for (const OfficerLevelNew& each : Config<TOfficerLevelNew>()._data)
        if (each.expType == expType) highest = std::max(highest, each.level);
    return highest;
}

// --- Leaving

void PanelOfficerMain::Leave()
{
    // Only the fight page can hold up the closing, and only while it is in front; there Close is
    // left to the callback.
    if (!_csFightOfficerMain || _tabController->GetSelectedIndex() != e_fightOfficer) return Close();
    _csFightOfficerMain->OnCloseCheckConfig([this] { Close(); });
}

void PanelOfficerMain::OnGangDescClick(ui::Event&)
{
    if (_csGangOfficerMain) _csGangOfficerMain->ShowDescDialog();
}
