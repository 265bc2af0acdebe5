/*
 * Shows a dialogue whose rows choose their own background; the base class moves from line to line
 * and closes the panel after the last.
 */
#include "client/session/guide/PanelStoryDialogueMain.h"

#include "config/tables/guide.h"

PANEL(PanelStoryDialogueMain, nodes(LeftIcon, RoleNameText, ContentText), clicks(OnNextClick), controllers(bg_change));

void PanelStoryDialogueMain::SetData(int32_t id, std::function<void()> closed)
{
    _showDialogueList = FindLines<TGuideEffectDialogue>(id);
    _closeCallback = std::move(closed);
    SkeinPanel::SetData();
}

bool PanelStoryDialogueMain::ShowDialogue(size_t line)
{
    // Past the end it changes nothing and returns false, on which OnNextClick closes the panel and
    // calls back.
    if (line >= _showDialogueList.size()) return false;
    const GuideEffectDialogue& row = *_showDialogueList[line];
    Panel->GetController("bg_change")->SetSelectedIndex(row.background);
    ShowSpeaker(row.roleOneImg(), row.roleOneName(), row.dialogue());
    return true;
}
