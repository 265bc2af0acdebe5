/*
 * Runs the window in which policies are viewed, learned and reset. Start splits the table into
 * general and timed policies and asks the lobby for the tree of what the player has; the reply
 * replaces _policyTreeData and the view is drawn from it. Each choice goes through Select, which
 * marks the items and fills in the details. Learning adds to the tree at hand, while a reset asks
 * for a new one, and in a battlefield both are passed on to its server.
 */
#include "client/technology/policies/PanelPolicyMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/reports/Monitor.h"
#include "client/technology/policies/GameLobbyPolicyManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/BuyForGems.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/policy.h"
#include "config/tables/role.h"
#include "config/tables/skill.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelPolicyMain,
      nodes(TabCom, TitleResourceCom, GenernalPolicyList, TimePolicyList, GNameLabel, DescText, AreaText, DurationText,
            CoolddownText, CostText, LockedText, TimeText, PolicyPointsDesc, LevelIconLoader, RestBtn),
      clicks(OnReturnBtnClick, OnLearnBtnClick, OnRestBtnClick),
      controllers(Contr_Tactic_Main, Contr_GeneralTactic_State, Contr_SpecialTactic_State));

void PanelPolicyMain::SetData(bool isInBattleField)
{
    _bInBattleField = isInBattleField;
    SkeinPanel::SetData();
}

void PanelPolicyMain::Start()
{
    TabCom->GetController("Contr_Tactic_Tab")->onChange.Add(this, &PanelPolicyMain::OnToggleCatalog);
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    // Only rows with flag 0 are shown. The lists point into the table, and the timed one keeps the
    // table's order.
    for (const Policy& policy : Config<TPolicy>()._data)
        if (policy.flag == 0)
            (policy.limiteTime == 1 ? _timePolicyDataList : _genernalPolicyDataList).push_back(&policy);
    // ShowGeneral cuts this list into threes by position alone, so the order decides which
    // policies share a group. Rows with equal level and idX keep the table's order.
    std::ranges::stable_sort(_genernalPolicyDataList, {},
                             [](const Policy* policy) { return std::pair(policy->level, policy->idX); });
    if (!_genernalPolicyDataList.empty()) _selectPolicyId = _genernalPolicyDataList.front()->id;
    // An empty tree lets the view be drawn before the lobby has answered, since UpdateView reads
    // it unchecked.
    _policyTreeData = Share(LobbyShowPolicyTreeRep::Data());
    SetProtocol();
    SetStart();
}

void PanelPolicyMain::SendProtocol()
{
    AskToShow<LobbyShowPolicyTreeReq, LobbyShowPolicyTreeRep>(this, {.battleId = CurrentBattle::Id()},
                                                              &PanelPolicyMain::OnLobbyShowPolicyTreeRep);
}

void PanelPolicyMain::OnLobbyShowPolicyTreeRep(const Shared<LobbyShowPolicyTreeRep::Data>& reply)
{
    // The groups hold on to the old tree until ShowGeneral hands them this one.
    _policyTreeData = reply;
    UpdateAfterProtocol();
}

int32_t PanelPolicyMain::RoleLevel() const
{
    // In a battlefield the level comes from the data received on entering it, which must be there.
    // Elsewhere a missing role gives 0, which locks each policy of a higher level.
    if (_bInBattleField) return Session::EnterBattleData->lobbyRoleLevel;
    return Session::RoleData ? Session::RoleData->level : 0;
}

bool PanelPolicyMain::IsOnTimeTab() const
{
    return TabCom->GetController("Contr_Tactic_Tab")->GetSelectedIndex() == 1;
}

void PanelPolicyMain::OnToggleCatalog(ui::Event&)
{
    const auto& policies = IsOnTimeTab() ? _timePolicyDataList : _genernalPolicyDataList;
    // Moves the selection to the tab now shown, so that the details belong to a policy in view. An
    // empty tab leaves it as it was.
    if (!policies.empty()) _selectPolicyId = policies.front()->id;
    TryUpdateView();
}

// --- The lists

void PanelPolicyMain::UpdateView()
{
    SetPage("Contr_Tactic_Main", IsOnTimeTab());
    PolicyPointsDesc->SetText(ui::Format(Localization::Get("POLICY_TREE_POINTS"), {_policyTreeData->initPolicyPoint}));
    if (IsOnTimeTab())
        ShowTimed();
    else
        ShowGeneral();
    // Must come last: it marks the items just set up, and ShowLearning searches the groups that
    // ShowGeneral has filled.
    Select(_selectPolicyId);
}

void PanelPolicyMain::ShowGeneral()
{
    // With nothing learned there is nothing to reset.
    RestBtn->SetEnabled(!_policyTreeData->knownPolicies.empty());
    constexpr size_t GroupSize = 3;
    std::vector<std::vector<const Policy*>> groups;
    for (size_t i = 0; i < _genernalPolicyDataList.size(); i++) {
        // Seven policies make groups of 3, 3 and 1. The first pass opens a group, so back() below
        // has one to return.
        if (i % GroupSize == 0) groups.emplace_back();
        groups.back().push_back(_genernalPolicyDataList[i]);
    }
    _csGenernalPolicyGroupList.clear();
    SkeinTools::SetGListData<PanelGenernalPolicyListItem>(
        GenernalPolicyList, groups, [this](auto& item, const auto& group, int32_t) {
            // Each group shares the panel's tree, so a policy added on learning is seen there
            // without a new request.
            item.SetData(RoleLevel(), group, _policyTreeData, [this](int32_t policy) { Select(policy); });
            _csGenernalPolicyGroupList.push_back(Ref(&item));
        });
}

void PanelPolicyMain::ShowTimed()
{
    _csTimePolicyItemList.clear();
    SkeinTools::SetGListData<PanelTimePolicyItem>(
        TimePolicyList, _timePolicyDataList, [this](auto& item, const Policy* policy, int32_t) {
            // The first callback lets an item have the tree requested again, the second reports a
            // choice.
            item.SetData(
                *policy, PanelTimePolicyItem::EndOf(*_policyTreeData, policy->id), [this] { SetProtocol(); },
                [this](int32_t chosen) { Select(chosen); });
            _csTimePolicyItemList.push_back(Ref(&item));
        });
}

void PanelPolicyMain::Select(int32_t policy)
{
    _selectPolicyId = policy;
    // Both lists are told, whichever tab is shown, so no mark stays behind in the hidden one.
    for (const auto& group : _csGenernalPolicyGroupList)
        group->OnSelected(policy);
    for (const auto& item : _csTimePolicyItemList)
        item->OnSelected(policy);
    RefreshWnd();
}

// --- The selected one

void PanelPolicyMain::RefreshWnd()
{
    const Policy* policy = Config<TPolicy>().Get(_selectPolicyId);
    // The starting id -1 or an id without a row leaves the details as they are.
    if (!policy) return;
    GNameLabel->SetText(policy->name());
    DescText->SetText(policy->describe());
    AreaText->SetText(policy->range());
    CostText->SetText(std::to_string(policy->battleCostPoint));
    CoolddownText->SetText(Utility::SecondsToTimeLeftString(policy->coolingTime));
    // The policy names its buff as text; if that is no number or the buff is not in the table, the
    // duration shows as "--".
    const Buff* buff = Config<TBuff>().buffMap.Get(config::ReadInt(policy->buff()).value_or(0));
    DurationText->SetText(buff ? Utility::SecondsToTimeLeftString(buff->lifetime) : "--");
    // The two tabs have separate state controllers; what follows is for timed policies only.
    if (!IsOnTimeTab()) return ShowLearning(*policy);

    const int64_t end = PanelTimePolicyItem::EndOf(*_policyTreeData, policy->id);
    SetPage("Contr_SpecialTactic_State", end != PanelTimePolicyItem::NotOwned);
    PanelTimePolicyItem::ShowTime(TimeText, end);
}

void PanelPolicyMain::ShowLearning(const Policy& policy)
{
    // The order is that of the controller's pages.
    enum { Learned, CanLearn, Locked, OtherLearned };
    const auto group =
        std::ranges::find_if(_csGenernalPolicyGroupList, [&](const auto& each) { return each->Holds(policy.id); });
    // A policy found in none of the groups can't be learned from here.
    const bool isFree = group != _csGenernalPolicyGroupList.end() && (*group)->AllFalse();
    // The level is tested first, then the policy itself, then its group. At role level 4, with one
    // of three level 3 policies known, that one is Learned and the other two are OtherLearned.
    SetPage("Contr_GeneralTactic_State", RoleLevel() < policy.level                                          ? Locked
                                         : PanelGenernalPolicyListItem::IsKnown(*_policyTreeData, policy.id) ? Learned
                                         : isFree                                                            ? CanLearn
                                                  : OtherLearned);
    // Filled in for each state, not just for Locked.
    if (const auto* rank = Config<TLobbyRoleLevel>().Get(policy.level)) {
        LockedText->SetText(rank->name());
        ShowIcon(LevelIconLoader, rank->icon());
    }
}

// --- Learning

void PanelPolicyMain::OnLearnBtnClick(ui::Event&)
{
    Ask<LobbyLearnPolicyReq, LobbyLearnPolicyRep>(
        this, {.policyId = _selectPolicyId},
        EvenRefused([this, policy = _selectPolicyId](const auto& reply) { OnLobbyLearnPolicyRep(policy, reply); }));
}

void PanelPolicyMain::OnLobbyLearnPolicyRep(int32_t policy, const LobbyLearnPolicyRep::Data& reply)
{
    if (reply.retCode != LobbyLearnPolicyRep::SUCCESS) {
        // Lack of money has its own text; all other refusals share one.
        const bool isMoneyLacking = reply.retCode == LobbyLearnPolicyRep::MONEY_NOT_ENOUGH;
        return Tell("ERROR", Localization::Get(isMoneyLacking ? "100105" : "100016"));
    }
    // Puts the policy into the shared tree, so the redraw below shows it as learned and its group
    // as taken without another request.
    _policyTreeData->knownPolicies.push_back(Share(LobbyPolicyBean{.policyId = policy, .time = 1}));
    TellBattle();
    TryUpdateView();
}

void PanelPolicyMain::TellBattle() const
{
    if (_bInBattleField) SocketWorker::Instance()->SendProtocol<UpdatePolicyMapReq>({});
}

void PanelPolicyMain::OnRestBtnClick(ui::Event&)
{
    // The price comes from the last tree, and the reset is requested only when the box calls back.
    BuyForGems(this, "POLICY_RESET_MESSAGE_TITLE", Localization::Get("POLICY_RESET_MESSAGE"),
               _policyTreeData->resetMoney, [this] { RequestReset(); });
}

void PanelPolicyMain::RequestReset()
{
    Ask<LobbyResetPolicyReq, LobbyResetPolicyRep>(this, {}, &PanelPolicyMain::OnLobbyResetPolicyRep);
}

void PanelPolicyMain::OnLobbyResetPolicyRep(const LobbyResetPolicyRep::Data&)
{
    GameLobbyPolicyManager::OnReset();
    Monitor::ResetPolicy();
    // The tree is requested anew and not just emptied, because it also carries the points and the
    // price of the next reset.
    SetProtocol();
    TellBattle();
    // The reset was paid for in gems, so the player's count is brought up to date.
    GameUtils::SynPlayerGem();
}
