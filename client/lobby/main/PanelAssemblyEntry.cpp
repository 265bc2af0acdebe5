/*
 * Shows the role's place in the assembly battles and opens what fits it. Two kinds of lobby
 * messages feed it: the registration reply sets _registerId and _hasFailed, and the list of
 * running battles sets _lobbyBattlecopyBean. FindState derives the state from these and the clock
 * each time it is needed, so nothing has to be kept in step. UpdateView draws that state, and
 * OnEntryClick uses it to choose between compensation, battle, result and match list.
 */
#include "client/lobby/main/PanelAssemblyEntry.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/lobby/main/PanelAssemblyBattleList.h"
#include "client/lobby/main/PanelFailureCompensation.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/scenes/BattleEntry.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "config/tables/season.h"

PANEL(PanelAssemblyEntry, nodes(BattleNameText, LeftTimeText), clicks(OnPlayInstructionsClick),
      controllers(sign, NearEnd));

using enum E_AssemblyEntryState;

// Both ends are inclusive, and a match with an unreadable date can't be registered for.
static bool CanRegister(const LeagueMatchTime& match)
{
    const auto from = UtilityTools::ReadDate(match.registerStartTime()),
               to = UtilityTools::ReadDate(match.registerEndTime());
    const int64_t now = ServerClock::Calendar();
    return from && to && *from <= now && now <= *to;
}

void PanelAssemblyEntry::OnCreate()
{
    Listen<LobbyFreeFightRegisterRes>(&PanelAssemblyEntry::OnLobbyFreeFightRegisterRes);
    Listen<RoleDoingBattlecopyListRep>(&PanelAssemblyEntry::OnRoleDoingBattlecopyListRep);
    // What it shows also changes by itself, and it may hide or come back.
    Every(1, 1, [this] { TryUpdateView(); });
}

void PanelAssemblyEntry::Start()
{
    // The whole panel is the button, so its click is attached here and not through the clicks of
    // PANEL.
    Panel->onClick.Add(this, &PanelAssemblyEntry::OnEntryClick);
    Request();
    SkeinPanel::SetData();
    SetStart();
}

void PanelAssemblyEntry::Request()
{
    // No handler is passed: the reply reaches OnLobbyFreeFightRegisterRes through the listener set
    // in OnCreate.
    AskQuietly<LobbyFreeFightSelectReq, LobbyFreeFightRegisterRes>(this);
}

void PanelAssemblyEntry::OnLobbyFreeFightRegisterRes(const LobbyFreeFightRegisterRes::Data& reply)
{
    // A live registration outweighs a failed one. An empty battleList with defeatList {7} gives
    // failed and id 7; battleList {3} with defeatList {7} gives not failed and id 3; two empty
    // lists give id 0.
    _hasFailed = reply.battleList.empty() && !reply.defeatList.empty();
    const std::vector<int32_t>& matches = _hasFailed ? reply.defeatList : reply.battleList;
    _registerId = matches.empty() ? 0 : matches.front();
    // Reads _registerId, so it has to follow the assignment above.
    AskWhenItBegins();
    TryUpdateView();
}

// By then the lobby knows for whom no place was left, and doesn't tell it by itself.
void PanelAssemblyEntry::AskWhenItBegins()
{
    constexpr double UntilTheLobbyKnows = 1;
    // Each reply replaces the timer, so an earlier match can't trigger a request later.
    _begins.Stop();
    const LeagueMatchTime* match = Config<TLeagueMatchTime>().Get(_registerId);
    const auto begin = match ? UtilityTools::ReadDate(match->startBattleTime()) : std::nullopt;
    const int64_t left = begin.value_or(0) - ServerClock::Calendar();
    // Dates are in milliseconds and the timer in seconds: 90000 ms left means asking after 91 s. A
    // missing match or date counts as 0, which makes left negative and sets no timer.
    if (left > 0) _begins = After(static_cast<double>(left) / 1000 + UntilTheLobbyKnows, [this] { Request(); });
}

void PanelAssemblyEntry::OnRoleDoingBattlecopyListRep(const RoleDoingBattlecopyListRep::Data& reply)
{
    // Cleared first, so that a battle absent from the new list disappears here too.
    _lobbyBattlecopyBean = nullptr;
    for (const Shared<LobbyBattlecopyBean>& battle : reply.battlecopyList)
        if (BattleKinds::TabOf(battle->battleId) == BattleTab::Assembly) _lobbyBattlecopyBean = battle;
    TryUpdateView();
}

E_AssemblyEntryState PanelAssemblyEntry::FindState() const
{
    // An existing battle decides before any registration. Only this branch yields e_getReward and
    // e_battlefieldOpen, which lets OnEntryClick dereference the battle in those states.
    if (const LobbyBattlecopyBean* battle = _lobbyBattlecopyBean.get())
        return battle->state == LobbyBattlecopyBean::Ended     ? e_getReward
               : battle->state == LobbyBattlecopyBean::Playing ? e_battlefieldOpen
                                                               : e_waittingOpen;
    if (_hasFailed) return e_registrationFailed;
    if (_registerId < 1) return e_notRegistered;
    const LeagueMatchTime* match = Config<TLeagueMatchTime>().Get(_registerId);
    const auto end = match ? UtilityTools::ReadDate(match->registerEndTime()) : std::nullopt;
    // Strictly after the end, so at the last moment the role still counts as e_registered,
    // matching the inclusive end in CanRegister.
    return end && *end < ServerClock::Calendar() ? e_waittingOpen : e_registered;
}

void PanelAssemblyEntry::UpdateView()
{
    const E_AssemblyEntryState state = FindState();
    const auto& matches = Config<TLeagueMatchTime>();
    Panel->SetVisible(state != e_notRegistered || std::ranges::any_of(matches._data, CanRegister));
    // The pages of "sign" follow the order of E_AssemblyEntryState; reordering the enum changes
    // the picture.
    Panel->GetController("sign")->SetSelectedIndex(static_cast<int>(state));

    const LeagueMatchTime* match = matches.Get(_registerId);
    // The battle's own id comes first, then the registered match's, then 0.
    const int32_t battle = _lobbyBattlecopyBean ? _lobbyBattlecopyBean->battleId : match ? match->battleId : 0;
    const Battlefield* battlefield = Config<TBattlefield>().Get(battle);
    BattleNameText->SetText(battlefield ? battlefield->name() : "");
    if (match && state == e_registered)
        ShowTime("ASSEMBLY_CLOSES_IN", match->registerEndTime());
    else if (match && state == e_waittingOpen)
        ShowTime("ASSEMBLY_BEGINS_IN", match->startBattleTime());
    else
        ShowTime("", "");
}

void PanelAssemblyEntry::ShowTime(const char* text, const std::string& until)
{
    constexpr int64_t Near = 3600;
    const auto end = UtilityTools::ReadDate(until);
    const int64_t left = end ? (*end - ServerClock::Calendar()) / 1000 : 0;
    LeftTimeText->SetText(end ? ui::Format(Localization::Get(text), {UtilityTools::SetTimeText(left)}) : "");
    // Under an hour left selects page 1: 3599 seconds do, 3600 don't. A time already past counts
    // as near too.
    Panel->GetController("NearEnd")->SetSelectedIndex(end && left < Near);
}

void PanelAssemblyEntry::OnEntryClick(ui::Event&)
{
    const E_AssemblyEntryState state = FindState();
    if (state == e_registrationFailed)
        ShowFailureCompensation();
    else if (state == e_battlefieldOpen)
        BattleEntry::Instance()->EnterBattleScene(*_lobbyBattlecopyBean);
    else if (state == e_getReward)
        UIManager::Instance()->OpenPanel("PanelBattlefieldResultMain", _lobbyBattlecopyBean->id);
    else
        UIManager::Instance()->AddPopupPanel<PanelAssemblyBattleList>()->SetData(state, _registerId);
}

void PanelAssemblyEntry::ShowFailureCompensation()
{
    UIManager::Instance()->AddPopupPanel<PanelFailureCompensation>()->SetData(_registerId, [self = Ref(this)] {
        // The popup calls this later, so self is checked before its fields are touched. Clearing
        // both fields brings FindState back to e_notRegistered without another request, unless a
        // battle exists.
        if (!self) return;
        self->_hasFailed = false;
        self->_registerId = 0;
        self->TryUpdateView();
    });
}

void PanelAssemblyEntry::OnPlayInstructionsClick(ui::Event& event)
{
    // Keeps the click from also reaching the panel's own handler, OnEntryClick.
    event.Stop();
    UIManager::Instance()->ShowTextDialog("ASSEMBLYPLAY_INSTRUCTIONS_CONTENT",
                                          Localization::Get("ASSEMBLYPLAY_INSTRUCTIONS_TITLE"));
}
