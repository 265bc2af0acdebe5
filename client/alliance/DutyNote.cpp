/*
 * Asks the lobby for the alliance's record and then for the privileges of its duties, and uses
 * both to fill a note or to decide whether a change may go ahead. The shorter Show fetches the
 * record and hands it to the longer one, which fetches the privileges. IfAllowed chains the same
 * two requests and runs the change at the end, or earlier where there is nothing to check.
 */
#include "client/alliance/DutyNote.h"

#include "client/alliance/DutyNames.h"
#include "client/core/GameSwitches.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/gang_duty.h"

#include <algorithm>

// Nothing when it allows everything.
static std::string Describe(int32_t duty, const LobbyGangPrivilegeRep::Data& privileges)
{
    const auto* known = privileges.jobPrivilege.Get(duty);
    if (!known) return Localization::Get("GANG_DUTY_DECIDES_LOBBY");
    std::string allowed;
    bool isLimited = false;
    // One closed privilege makes the duty limited. The open ones are joined, so with A and B open
    // and C closed the text names "A · B".
    for (const auto& [groupId, group] : (*known)->groupPrivilege)
        for (const auto& [id, privilege] : group->usablePrivilege)
            if (privilege->isOpen != 1)
                isLimited = true;
            else
                allowed += (allowed.empty() ? "" : " · ") + privilege->privilegeName();
    if (!isLimited) return "";
    return ui::Format(Localization::Get(allowed.empty() ? "GANG_DUTY_ALLOWS_NOTHING" : "GANG_DUTY_ALLOWS"),
                      {DutyNames::GetDutyName(duty), allowed});
}

static auto FindOwn(const LobbySelfGangInfoRep::Data& gang)
{
    // The iterator points into the given record, so it must not outlive it.
    return std::ranges::find(gang.memberList, Session::RoleId(), [](const auto& each) { return each->id; });
}

void DutyNote::Show(SkeinPanel& page, const Ref<ui::Text>& note, const LobbySelfGangInfoRep::Data& gang)
{
    const auto own = FindOwn(gang);
    // The leader is recognized by name, not by duty.
    const bool isBound = own != gang.memberList.end() && gang._leaderName != Session::RoleData->_roleName;
    note->SetVisible(isBound && !note->GetText().empty());
    if (!isBound) return;
    // The duty is copied, because the answer may come when the record is gone.
    const auto tell = [note, duty = (*own)->duty.value](const LobbyGangPrivilegeRep::Data& privileges) {
        note->SetText(Describe(duty, privileges));
        note->SetVisible(!note->GetText().empty());
    };
    AskQuietly<LobbyGangPrivilegeReq, LobbyGangPrivilegeRep>(&page, {}, tell);
}

void DutyNote::Show(SkeinPanel& page, const Ref<ui::Text>& note)
{
    AskQuietly<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(&page, {},
                                                           [&page, note](const auto& own) { Show(page, note, own); });
}

// What the lobby doesn't describe, it may allow.
static bool Refuses(const LobbyGangPrivilegeRep::Data& privileges, int32_t duty, int32_t id)
{
    const auto* known = privileges.jobPrivilege.Get(duty);
    if (!known) return false;
    return std::ranges::any_of((*known)->groupPrivilege, [id](const auto& group) {
        const auto* privilege = group.second->usablePrivilege.Get(id);
        // A group that does not list the privilege refuses nothing, while one closed entry in any
        // group is enough.
        return privilege && (*privilege)->isOpen != 1;
    });
}

void DutyNote::IfAllowed(SkeinPanel& page, const char* privilege, std::function<void()> change)
{
    const int32_t id = GameUtils::Switch(privilege, int32_t{0});
    // Without a privilege in the switch nothing is asked, and the change runs at once.
    if (id == 0) return change();
    AskFirst<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(&page, {}, [&page, id, change](const auto& gang) {
        const auto own = FindOwn(gang);
        if (own == gang.memberList.end()) return change();
        const auto decide = [id, change, duty = (*own)->duty.value](const LobbyGangPrivilegeRep::Data& privileges) {
            Refuses(privileges, duty, id) ? Tell("GANG_DUTY_REFUSES") : change();
        };
        AskFirst<LobbyGangPrivilegeReq, LobbyGangPrivilegeRep>(&page, {}, decide);
    });
}
