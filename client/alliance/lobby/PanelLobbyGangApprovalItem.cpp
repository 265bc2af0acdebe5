#include "client/alliance/lobby/PanelLobbyGangApprovalItem.h"

#include "client/chat/friends/RoleMenu.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelLobbyGangApprovalItem, nodes(Name, Rank, Level, BattleScoreLevel, Head),
      clicks(OnItemBtYesClick, OnItemBtNoClick));

void PanelLobbyGangApprovalItem::Start()
{
    Panel->onClick.Add(this, &PanelLobbyGangApprovalItem::OnClickItem);
    SetStart();
}

void PanelLobbyGangApprovalItem::SetData(const Shared<LobbyMemberApply>& apply, Decided callback)
{
    _lobbyMemberApply = apply;
    decided = std::move(callback);
    SkeinPanel::SetData();
}

void PanelLobbyGangApprovalItem::UpdateView()
{
    const LobbyMemberApply& role = *_lobbyMemberApply;
    Name->SetText(role.name());
    SkeinTools::SetRoleLevelData(Level, role.level);
    SkeinTools::SetRoleBattleLevelData(BattleScoreLevel, role.battleScoreLevel);
    SkeinTools::LoadCharacterIcon(Head, role.roleIcon(), role.headFrame);
    Rank->SetText(role.gameLevel < 1 ? "--" : std::to_string(role.gameLevel));
}

void PanelLobbyGangApprovalItem::OnClickItem(ui::Event&)
{
    RoleMenu::Choose(RoleMenu::Details, {.id = _lobbyMemberApply->id});
}

void PanelLobbyGangApprovalItem::Answer(ui::Event& event, bool isAgree)
{
    event.Stop();
    decided(isAgree, _lobbyMemberApply->id);
}
