/*
 * Shows the title and text of an activity and leads from there to choosing a battle of the kind
 * its row names.
 */
#include "client/events/PanelBattleTestActivite.h"

#include "client/core/ConfigSets.h"
#include "client/events/PanelEvents.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/boxes/Confirm.h"
#include "config/tables/activity.h"
#include "config/tables/battlefield.h"

PANEL(PanelBattleTestActivite, nodes(Title, InfoContent), clicks(OnJumpClick));

void PanelBattleTestActivite::UpdateView()
{
    Title->SetText(ui::Marked{_info->GetTitle()});
    InfoContent->SetText(ui::Marked{_info->GetContent()});
}

void PanelBattleTestActivite::OnJumpClick(ui::Event& event)
{
    // One id is the key to two tables: the first gives the battle's type, the second its label,
    // and EnterSelectBattle needs both.
    const int32_t id = _info->active_info ? _info->active_info->jumpId : 0;
    const Battlefield* battlefield = Config<TBattlefield>().Get(id);
    const InitGConfig* kind = Config<TInitGConfig>().Get(id);
    const Ref<LobbyScreen> screen = LobbyScreen::Current();
    // A missing row or lobby screen is answered like a locked battle, and the events stay open.
    if (!battlefield || !kind || !screen || screen->IsBattleLock(LobbyScreen::BattleButton{battlefield->type}))
        return Tell("Battle_Lock_Tip1");
    if (const auto events = PanelEvents::Instance()) events->OnBtnCloseClick(event);
    GameLobbyManager::Instance()->EnterSelectBattle(battlefield->type, kind->lable);
}
