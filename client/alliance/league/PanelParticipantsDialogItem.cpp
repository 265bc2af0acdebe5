/*
 * Shows one member in the list of a battle. SetData stores its arguments before it calls the base
 * class, as UpdateView reads them from the fields.
 */
#include "client/alliance/league/PanelParticipantsDialogItem.h"

#include "client/alliance/DutyNames.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelParticipantsDialogItem,
      nodes(RankText, MemberNameText, PositionText, ScoreText, HeadIconLoader, LevelIconLabel), clicks(),
      controllers(Contro_Rank));

void PanelParticipantsDialogItem::SetData(int32_t index, const Shared<GangBattleMember>& memberData)
{
    _index = index;
    _memberData = memberData;
    SkeinPanel::SetData();
}

void PanelParticipantsDialogItem::UpdateView()
{
    constexpr int32_t Medals = 3;
    // Places 1 to 3 take the pages 0 to 2, and the later ones share page 3: place 2 gives min(1,
    // 3) = 1, place 10 gives min(9, 3) = 3.
    SetPage("Contro_Rank", std::min(_index - 1, Medals));
    RankText->SetText(std::to_string(_index));
    SkeinTools::LoadCharacterIcon(HeadIconLoader, _memberData->avatar(), _memberData->headFrame);
    MemberNameText->SetText(_memberData->roleName());
    PositionText->SetText(DutyNames::GetDutyName(_memberData->position));
    SkeinTools::SetRoleLevelData(LevelIconLabel, _memberData->level);
    ScoreText->SetText(std::to_string(_memberData->battlePoint));
}
