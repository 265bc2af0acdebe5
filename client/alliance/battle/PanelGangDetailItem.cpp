/*
 * Draws one member of the alliance shown and opens a menu when the row is tapped. What the player
 * picks is not sent from here but handed to the owning PanelGangDetail, which makes the request.
 * Members of the player's own alliance show more than those of others.
 */
#include "client/alliance/battle/PanelGangDetailItem.h"

#include "client/alliance/GangMemberMenu.h"
#include "client/alliance/battle/PanelGangDetail.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/design/Format.h"

PANEL(PanelGangDetailItem, nodes(Head, Rank, RoleName, BattleLevel, Kill, BattleScore, State), clicks(),
      controllers(rank, IsSelected, tech, IsOffline, IsStaff));

// The order carries meaning: a menu index plus one is the duty that is sent, and UpdateView counts
// positions back from the end of this list.
static const std::vector<std::string> Duties{"GANG_DUTY_COMMOD", "GANG_DUTY_ADVICER", "GANG_DUTY_SOLIDER"};

void PanelGangDetailItem::Start()
{
    Panel->onClick.Add(this, &PanelGangDetailItem::ClickItem);
    SetStart();
}

void PanelGangDetailItem::SetData(int32_t place, const Shared<LogicMemnberRankInfo>& data, Ref<PanelGangDetail> owner)
{
    _index = place;
    _member = data;
    _page = owner;
    SkeinPanel::SetData();
}

void PanelGangDetailItem::UpdateView()
{
    constexpr int32_t Medals = 3, HiddenTech = 3;
    const bool isMate = _member->gangId == GameUtils::GangId();
    // Places count from 0, so 0, 1 and 2 have a page each and everyone from 3 on shares page 3.
    SetPage("rank", std::min(_index, Medals));
    // For the player's own alliance, treeType 1 gives page 0 and 2 gives page 1, while 0 is held
    // at page 0. Other alliances get the hidden page.
    SetPage("tech", isMate ? std::max(_member->treeType - 1, 0) : HiddenTech);
    SetPage("IsOffline", isMate && !_member->isOnline);
    // Positions run against the pages: 1 gives page 2, 2 gives page 1 and 3 gives page 0. Position
    // 0 would give 3 and is clamped to 2.
    SetPage("IsStaff", std::clamp<int32_t>(std::ssize(Duties) - _member->position, 0, std::ssize(Duties) - 1));
    SetPage("IsSelected", _member->roleId == PlayerManager::MainPlayer()._id);
    SkeinTools::LoadCharacterIcon(Head, _member->roleIcon(), _member->headFrame);
    Rank->SetText(std::to_string(_index + 1));
    RoleName->SetText(_member->name());
    BattleLevel->SetText(std::to_string(_member->battleLevel));
    BattleScore->SetText(std::to_string(_member->battleScore));
    Kill->SetText(ui::Format("{0}/{1}", {_member->kill, _member->dead}));
    State->SetText(Localization::Get(_member->isQuit ? "GANG_MENBER_OUT_BATTLE" : "GANG_MENBER_IN_BATTLE"));
}

static void Kick(const Ref<PanelGangDetail>& page, const LogicMemnberRankInfo& member)
{
    const ui::Marked question = Localization::Rich("Kick_Gang_Member_Tip", {member.name()});
    // The id is copied, as the question may stay open for a while. The report follows the request
    // at once, without waiting for its reply.
    Confirm(page.Get(), "WARNING", question, [page, id = member.roleId] {
        page->Kick(id);
        const auto& own = *Session::EnterBattleData;
        Monitor::context.gangContext = {own.gangId, own.gangName()};
        Monitor::KickGangMember(id, own.gangId, own.gangName(), "PanelGangDetailItem");
    });
}

void PanelGangDetailItem::ClickItem(ui::Event& event)
{
    // A negative index is no choice and is dropped. The first entry, index 0, sends duty 1.
    const auto changeDuty = [page = _page, id = _member->roleId](int32_t index) {
        if (index >= 0 && page) page->ChangeDuty(id, index + 1);
    };
    // Who leads nobody can still claim the command.
    if (_member->roleId == PlayerManager::MainPlayer()._id) {
        // On the player's own row only the first duty is offered, so the index can only lead to
        // duty 1.
        UIManager::Instance()->ShowCommonPopUpMenu(
            event.place, {Duties.front()}, [changeDuty](int32_t index, const std::string&) { changeDuty(index); });
        return;
    }
    // The callbacks hold the page and the member, not the row, because SetData may give the row
    // another member while the menu is open.
    GangMemberMenu::Show(event.place, {RoleMenu::PrivateChat, RoleMenu::Details, RoleMenu::AddFriend},
                         {.role = {_member->roleId, _member->name(), true},
                          .duties = Duties,
                          .changeDuty = changeDuty,
                          .kick = [page = _page, member = _member] {
                              if (page) Kick(page, *member);
                          }});
}
