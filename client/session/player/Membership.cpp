/*
 * Writes the player's alliance into the session's records and tells the listeners when it has
 * changed. Set updates the lobby's role and the data for entering battle, while SetInBattle
 * updates the main player on the battlefield. Both end in TellChange, after the new values are in
 * place.
 */
#include "client/session/player/Membership.h"

#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/player/RoleProgress.h"
#include "client/ui/boxes/Confirm.h"

#include <tuple>

Signal<>& Membership::Changed()
{
    static Signal<> changed;
    return changed;
}

static void TellChange()
{
    const auto& role = Session::RoleData;
    // Asked for only while the role's record still says 0, that is, before a first joining is
    // known.
    if (GameUtils::HaveGang() && role && role->firstJoinGang == 0) RoleProgress::RefreshFirstJoinGangState();
    Membership::Changed().Raise();
    if (const auto player = PlayerManager::Instance()) player->SynMainPlayer();
}

void Membership::Set(int64_t gangId)
{
    const auto& known = *Session::EnterBattleData;
    gangId < 1 ? Set(gangId, "", "") : Set(gangId, known._gangName, known._badgeId);
}

void Membership::Set(int64_t gangId, const std::string& name, const std::string& badge)
{
    // Compares before it writes and returns whether one of the three values differed.
    const auto write = [&](auto& record) {
        const bool isNew = std::tie(record.gangId, record._gangName, record._badgeId) != std::tie(gangId, name, badge);
        record.gangId = gangId;
        record._gangName = name;
        record._badgeId = badge;
        return isNew;
    };
    const bool isNewToLobby = Session::RoleData && write(*Session::RoleData);
    // The write stands first in the condition. Behind isNewToLobby it would be skipped whenever
    // the lobby's record had changed.
    if (write(*Session::EnterBattleData) || isNewToLobby) TellChange();
}

// Who plays for none enters again without one.
void Membership::SetInBattle(int64_t gangId)
{
    if (gangId < 1) Session::EnterBattleData->gangId = -1;
    // Only a different id is told. A new name or badge under the same id is stored without a
    // signal.
    if (std::exchange(PlayerManager::MainPlayer()._ganId, gangId) != gangId) TellChange();
}

void Membership::SetInBattle(int64_t gangId, const std::string& name, const std::string& badge)
{
    Session::EnterBattleData->_gangName = name;
    Session::EnterBattleData->_badgeId = badge;
    SetInBattle(gangId);
}

void Membership::TellDecision(bool isMember)
{
    Tell("MsgBox_OnNotifyBattlefieldClose_Title", Localization::Get(isMember ? "100116" : "100171"), "MESSAGEBOX_YES",
         [isMember] {
             if (isMember) GameUtils::OpenGangManagePanel();
         });
}
