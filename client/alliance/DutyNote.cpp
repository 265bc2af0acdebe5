#include "client/alliance/DutyNote.h"

#include "client/alliance/DutyNames.h"
#include "client/core/texts/Localization.h"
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

void DutyNote::Show(SkeinPanel& page, const Ref<ui::Text>& note, const LobbySelfGangInfoRep::Data& gang)
{
    const auto own = std::ranges::find(gang.memberList, Session::RoleId(), [](const auto& each) { return each->id; });
    const bool isBound = own != gang.memberList.end() && gang._leaderName != Session::RoleData->_roleName;
    note->SetVisible(isBound && !note->GetText().empty());
    if (!isBound) return;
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
