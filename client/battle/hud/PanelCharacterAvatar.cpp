/*
 * Shows the player's level, experience and head icon, and draws them again through TryUpdateView
 * whenever PlayerManager raises OnSynMainPlayer.
 */
#include "client/battle/hud/PanelCharacterAvatar.h"

#include "client/core/Session.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelCharacterAvatar, nodes(Icon, LbRank, LevelBar));

void PanelCharacterAvatar::Start()
{
    PlayerManager::Instance()->OnSynMainPlayer.Add(this, &PanelCharacterAvatar::TryUpdateView);
    SetStart();
    SetData();
}

void PanelCharacterAvatar::UpdateView()
{
    const PlayerInfo& player = PlayerManager::MainPlayer();
    LbRank->SetText(std::to_string(player._level));
    LevelBar->SetMax(player._maxXp);
    LevelBar->SetValue(player._curXp);
    // Role data may be absent; level and bar are filled all the same, and the icon stays as it
    // was.
    if (Session::RoleData)
        SkeinTools::LoadCharacterIcon(Icon, Session::RoleData->_headId, Session::RoleData->headFrame);
}
