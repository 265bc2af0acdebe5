/*
 * Lists the matches that haven't started yet, and registers the role for one or cancels its
 * registration. SetData brings the role's state and the match it is registered for; UpdateView
 * passes them to the items, and OnRegisterClick chooses by the same state what to ask for. Both
 * requests go through Send, which closes the panel once the lobby has answered.
 */
#include "client/lobby/main/PanelAssemblyBattleList.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/lobby/main/PanelAssemblyBattleListItem.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/season.h"

#include <algorithm>

PANEL(PanelAssemblyBattleList, nodes(GItemList), clicks(OnCloseClick));

void PanelAssemblyBattleList::SetData(E_AssemblyEntryState state, int32_t registerId)
{
    _assemblyEntryState = state;
    _registerId = registerId;
    SkeinPanel::SetData();
}

void PanelAssemblyBattleList::UpdateView()
{
    std::vector<const LeagueMatchTime*> matches;
    for (const LeagueMatchTime& match : Config<TLeagueMatchTime>()._data)
        if (UtilityTools::ReadDate(match.startBattleTime()) >= ServerClock::Calendar()) matches.push_back(&match);
    // Sorted by the start of registration, then by id, so matches that open together have a fixed
    // order: ids 9 and 4 on one date come as 4, 9.
    std::ranges::sort(matches, {}, [](const LeagueMatchTime* match) {
        return std::pair(UtilityTools::ReadDate(match->registerStartTime()), match->id);
    });
    SkeinTools::SetGListData<PanelAssemblyBattleListItem>(
        GItemList, matches, [&](auto& item, const LeagueMatchTime* match, int32_t) {
            item.SetData(this, _assemblyEntryState, match->id == _registerId, *match);
        });
}

void PanelAssemblyBattleList::OnRegisterClick(int32_t match)
{
    // Registering is sent at once. In the other states the click means cancelling, which the role
    // has to confirm first.
    if (_assemblyEntryState == E_AssemblyEntryState::e_notRegistered) return Send(RegisterType::Register, match);
    Confirm(
        this, "ASSEMBLYPLAY_CANCEL_REGISTER_TITLE", Localization::Get("ASSEMBLYPLAY_CANCEL_REGISTER_CONTENT"),
        [this, match] { Send(RegisterType::Cancel, match); }, OkOrNo);
}

void PanelAssemblyBattleList::Send(RegisterType type, int32_t match)
{
    // The entry on the lobby's screen shows what has come of it.
    Ask<LobbyFreeFightRegisterReq, LobbyFreeFightRegisterRes>(
        this, {.registerType = static_cast<int32_t>(type), .registerId = match}, [this](const auto&) { Close(); });
}
