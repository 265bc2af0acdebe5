/*
 * Fills one row of the match list and decides what its button offers. SetData stores the list, the
 * role's overall state, whether this match is the registered one, and the match's config row, and
 * then refreshes the view. UpdateView reads that row, so SetData has to come first. A click on the
 * button only passes the match id back to the list, which talks to the lobby.
 */
#include "client/lobby/main/PanelAssemblyBattleListItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/lobby/battles/BattleFacts.h"
#include "client/lobby/battles/PanelBattleInfoMain.h"
#include "client/lobby/main/PanelAssemblyBattleList.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/season.h"

PANEL(PanelAssemblyBattleListItem,
      nodes(BattleIcon, GNameText, GBattleTimeText, GVoteTimeText, GMaxPlayerNumText, GGangNumRangeText,
            GRegisterStartText, GRegisterEndText, GBattleStartText, RankIcon1, RankIcon2, RegisterBtn),
      clicks(OnBattleInfoClick, OnRegisterClick), controllers(Tips_State));

using enum E_AssemblyEntryState;

void PanelAssemblyBattleListItem::SetData(Ref<PanelAssemblyBattleList> list, E_AssemblyEntryState state,
                                          bool registered, const LeagueMatchTime& match)
{
    _list = list;
    _assemblyEntryState = state;
    _isRegistered = registered;
    // Keeps the address, not a copy: the row has to outlive this item.
    _matchTimeConfig = &match;
    SkeinPanel::SetData();
}

void PanelAssemblyBattleListItem::UpdateView()
{
    GRegisterStartText->SetText(_matchTimeConfig->registerStartTime());
    GRegisterEndText->SetText(_matchTimeConfig->registerEndTime());
    GBattleStartText->SetText(_matchTimeConfig->startBattleTime());
    const Battlefield* battlefield = Config<TBattlefield>().Get(_matchTimeConfig->battleId);
    // Without a battlefield row there are no levels to compare, so the button is disabled and
    // ShowButton is not reached. The three times above come from the match itself and are already
    // set.
    if (!battlefield) return RegisterBtn->SetEnabled(false);
    GNameText->SetText(battlefield->name());
    BattleIcon->SetUrl(BattleFacts::Picture(*battlefield));
    GBattleTimeText->SetText(BattleFacts::Minutes(battlefield->timeLimit));
    GVoteTimeText->SetText(BattleFacts::Minutes(battlefield->canVoteTime));
    GMaxPlayerNumText->SetText(std::to_string(battlefield->playerLimit));
    GGangNumRangeText->SetText(BattleFacts::Range(*battlefield));
    const BattleFacts::Levels levels = BattleFacts::LevelsOf(*battlefield);
    BattleFacts::ShowLevels(levels, RankIcon1, RankIcon2);
    ShowButton(levels.lowest);
}

// A role is registered for one match at most.
void PanelAssemblyBattleListItem::ShowButton(int32_t lowestLevel)
{
    // With a lowest level of 5, a role of rank level 4 gets the page "rank" and can't register,
    // while level 5 fits.
    const bool fits = Session::RoleData->rankLevel >= lowestLevel;
    SetPage("Tips_State", fits ? "none" : "rank");
    const char* text = !_isRegistered                          ? "ASSEMBLY_REGISTER"
                       : _assemblyEntryState == e_waittingOpen ? "ASSEMBLY_REGISTERED"
                                                               : "ASSEMBLY_CANCEL";
    RegisterBtn->SetText(Localization::Get(text));
    const int64_t now = ServerClock::Calendar();
    const auto from = UtilityTools::ReadDate(_matchTimeConfig->registerStartTime());
    const auto to = UtilityTools::ReadDate(_matchTimeConfig->registerEndTime());
    // Both ends count as open, and a date that can't be read keeps the match closed.
    const bool isOpen = from && to && *from <= now && now <= *to;
    // Registering needs the level and an open period. Cancelling needs only that this is the
    // registered match and the state is still e_registered, so a row for another match keeps its
    // register text but is disabled.
    RegisterBtn->SetEnabled(
        _assemblyEntryState == e_notRegistered ? fits && isOpen : _assemblyEntryState == e_registered && _isRegistered);
}

void PanelAssemblyBattleListItem::OnBattleInfoClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelBattleInfoMain>()->SetData(_matchTimeConfig->battleId, 0);
}

void PanelAssemblyBattleListItem::OnRegisterClick(ui::Event&)
{
    _list->OnRegisterClick(_matchTimeConfig->id);
}
