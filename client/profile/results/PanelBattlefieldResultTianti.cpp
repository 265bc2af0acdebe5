/*
 * Shows the winning and the losing alliance of a ladder battle, each with a list of members.
 * UpdateView writes the names and fills both lists through one shared lambda, which has each item
 * draw itself in InitItem.
 */
#include "client/profile/results/PanelBattlefieldResultTianti.h"

#include "client/core/Session.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelBattlefieldResultTianti, nodes(WinGangName, FailGangName, WinList, FailedList));
PANEL(PanelBattlefieldResultTiantiItem, nodes(Name, MMRScore, ScoreChange),
      controllers(Contr_Battlefield_ColorTianti, Contr_Battlefield_IsSelf));

void PanelBattlefieldResultTianti::SetData(const Shared<BattlefieldResult>& result)
{
    _data = result;
    SkeinPanel::SetData();
}

void PanelBattlefieldResultTianti::UpdateView()
{
    const auto fill = [](auto& item, auto& member, int32_t) { item.InitItem(*member); };
    WinGangName->SetText(_data->winGangName());
    FailGangName->SetText(_data->failGangName());
    SkeinTools::SetGListData<PanelBattlefieldResultTiantiItem>(WinList, _data->winSeasonScore, fill);
    SkeinTools::SetGListData<PanelBattlefieldResultTiantiItem>(FailedList, _data->failSeasonScore, fill);
}

void PanelBattlefieldResultTiantiItem::InitItem(const SeasonScoreBean& member)
{
    // The player is recognised by name, and nobody is marked while the session has no role data.
    const bool isSelf = Session::RoleData && Session::RoleData->_roleName == member._roleName;
    Name->SetText(member.roleName());
    MMRScore->SetText(std::to_string(member.seasonScore));
    ScoreChange->SetText(std::to_string(member.changeValue));
    // Only a gain takes page 0: a change of 1 gives page 0, while 0 and -5 give page 1.
    Panel->GetController("Contr_Battlefield_ColorTianti")->SetSelectedIndex(member.changeValue < 1);
    Panel->GetController("Contr_Battlefield_IsSelf")->SetSelectedIndex(!isSelf);
}
