/*
 * Draws a member of an alliance and opens a menu when the row is tapped. The menu offers the usual
 * dealings with another player, and in the player's own alliance also a change of duty and a kick.
 * What was tapped is copied into a Target, which the menu's callbacks carry with them, so they
 * don't depend on what the row shows later. The requests themselves are sent by the page that
 * holds the list.
 */
#include "client/alliance/lobby/PanelLobbyGangMemberItem.h"

#include "client/alliance/DutyNames.h"
#include "client/alliance/GangMemberMenu.h"
#include "client/alliance/lobby/PanelLobbyGangMember.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelLobbyGangMemberItem, nodes(Index, Name, Duty, Level, BattleScoreLevel, Head), clicks(),
      controllers(rank, state, isOnLine, isMyself));

void PanelLobbyGangMemberItem::Start()
{
    Panel->onClick.Add(this, &PanelLobbyGangMemberItem::OnMyGangItemClick);
    SetStart();
}

void PanelLobbyGangMemberItem::SetData(int32_t index, int64_t gangId, const Shared<LobbyGangMember>& member,
                                       Ref<PanelLobbyGangMember> owner)
{
    _index = index;
    _gangId = gangId;
    _lobbyGangMember = member;
    _page = owner;
    // Comes last, since UpdateView reads the fields set above.
    SkeinPanel::SetData();
}

void PanelLobbyGangMemberItem::UpdateView()
{
    constexpr int32_t Medals = 3;
    const LobbyGangMember& member = *_lobbyGangMember;
    // Indexes 0, 1 and 2 get a page each, and from 3 on the rows share page 3. The eighth member
    // has index 7, so min(7, 3) gives 3.
    SetPage("rank", std::min(_index, Medals));
    SetPage("state", member.state);
    SetPage("isOnLine", member.isOnline);
    // The player is recognised here by name, but by role id when the row is tapped.
    SetPage("isMyself", member._name == Session::RoleData->_roleName);
    Index->SetText(std::to_string(_index + 1));
    Name->SetText(member.name());
    Duty->SetText(DutyNames::GetDutyName(member.duty.value));
    SkeinTools::SetRoleLevelData(Level, member.level);
    SkeinTools::SetRoleBattleLevelData(BattleScoreLevel, member.battleScorelevel);
    SkeinTools::LoadCharacterIcon(Head, member.head(), member.headFrame);
}

namespace {

// Whom the player has tapped, and where.
struct Target {
    int64_t gangId;
    Shared<LobbyGangMember> member;
    Ref<PanelLobbyGangMember> page;
};

// Without a page nothing can be sent, so the call ends there. Handing over the chief's place has
// to be confirmed first; other duties are changed at once and then reported.
void ChangeDuty(const Target& target, int32_t duty)
{
    if (!target.page) return;
    // Copies the target and the duty, because the confirmation may be answered long after this
    // function has returned.
    const auto change = [target, duty] { target.page->ChangeDuty(target.gangId, target.member->id, duty); };
    if (duty == GangDuty::Chief)
        return Confirm(target.page.Get(), "GANG_CHANGE_CHIEF",
                       Localization::Rich("GANG_TURN_CHIEF_MESSAGE", {target.member->name()}), change, OkOrNo);
    change();
    // The request leaves the member's record as it is, so this still reads the duty he had before.
    Monitor::SetGangPosition(DutyNames::GetDutyName(target.member->duty.value), DutyNames::GetDutyName(duty));
}

void Kick(const Target& target)
{
    // Runs once the player has confirmed. The request goes out first, then the report, whose
    // context is filled with the player's own alliance.
    const auto kick = [target] {
        target.page->Kick(target.gangId, target.member->id);
        const auto& own = *Session::EnterBattleData;
        Monitor::context.gangContext = {own.gangId, own.gangName()};
        Monitor::KickGangMember(target.member->id, own.gangId, own.gangName(), "PanelLobbyGangMemberItem");
    };
    Confirm(target.page.Get(), "GANG_KICK", Localization::Rich("GANG_KICK_MESSAGE", {target.member->name()}), kick,
            OkOrNo);
}

}

void PanelLobbyGangMemberItem::OnMyGangItemClick(ui::Event& event)
{
    const auto& own = *Session::EnterBattleData;
    const Target target{_gangId, _lobbyGangMember, _page};
    // There is no menu for the player's own row.
    if (target.member->id == own.roleId) return;
    GangMemberMenu::Member menu{.role = {target.member->id, target.member->name()}};
    if (_gangId == own.gangId) {
        std::vector<int32_t> duties;
        // Collects the duties from Chief to Member in rising order, leaves out the one the member
        // has and stops at four.
        for (int32_t duty = GangDuty::Chief; duty <= GangDuty::Member && duties.size() < 4; duty++)
            if (duty != target.member->duty.value) duties.push_back(duty);
        for (const int32_t duty : duties)
            menu.duties.emplace_back(DutyNames::GetDutyKey(duty));
        // The menu answers with a position in its list. The keys were added in the order of
        // duties, so the same position finds the duty: index 0 is duties[0].
        menu.changeDuty = [target, duties](int32_t index) { ChangeDuty(target, duties[index]); };
        menu.kick = [target] { Kick(target); };
    }
    GangMemberMenu::Show(
        event.place, {RoleMenu::PrivateChat, RoleMenu::Mail, RoleMenu::Details, RoleMenu::AddFriend, RoleMenu::Block},
        std::move(menu));
}
