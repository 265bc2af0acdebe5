/*
 * Draws one enemy alliance of the ranking with its flag, leader, members and count. A tap anywhere
 * on the row opens the alliance's window.
 */
#include "client/chat/messages/PanelGangEnemyItem.h"

#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelGangFlag.h"

PANEL(PanelGangEnemyItem, nodes(BadgeLoader, RankText, GangNameText, LeaderNameText, GMemberText, GCountText), clicks(),
      controllers(rank));

void PanelGangEnemyItem::Start()
{
    Panel->onClick.Add(this, &PanelGangEnemyItem::OnGangItemClick);
    SetStart();
}

void PanelGangEnemyItem::SetData(int32_t index, const Shared<EnemyRankListBean>& bean)
{
    _index = index;
    _bean = bean;
    SkeinPanel::SetData();
}

void PanelGangEnemyItem::UpdateView()
{
    constexpr int32_t Medals = 3;
    // Places 0, 1 and 2 have a page each and the rest share page 3: index 7 gives page 3 and the
    // text "8".
    SetPage("rank", std::min(_index, Medals));
    RankText->SetText(std::to_string(_index + 1));
    // Without a flag object the badge is skipped and the rest of the row is still filled.
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(BadgeLoader))
        flag->SetData(_bean->gangFlagBean);
    GangNameText->SetText(_bean->gangName());
    LeaderNameText->SetText(_bean->leaderName());
    GMemberText->Fill({_bean->curMemberCnt, _bean->maxMemberCnt});
    GCountText->SetText(std::to_string(_bean->count));
}

void PanelGangEnemyItem::OnGangItemClick(ui::Event&)
{
    // Set before the window opens, so that the context already names this alliance.
    Monitor::context.gangContext = {_bean->gangId, _bean->gangName()};
    const bool withBattlefield = true;
    UIManager::Instance()->OpenPanel("PanelGangInfo", _bean->gangId, withBattlefield);
}
