/*
 * Puts the managers of a battle on one object, so that they share its lifetime. Battlefield::Build
 * calls this after it has made the terrain, the actors and the selection. Two panels are also tied
 * to the player's level here, with the battle's object given as the subscriber.
 */
#include "client/battle/BattleManagers.h"

#include "client/battle/construction/BuildingWork.h"
#include "client/battle/construction/EngineersQueue.h"
#include "client/battle/emotes/ActorExpressionManager.h"
#include "client/battle/hud/PanelBattleLevelUpMain.h"
#include "client/battle/hud/status/BubbleEventManager.h"
#include "client/battle/marks/PointMarks.h"
#include "client/battle/missions/BattleMissionManager.h"
#include "client/battle/nuclear/NuclearAnnouncementManager.h"
#include "client/battle/nuclear/NuclearStrike.h"
#include "client/battle/objects/MapObjInfo.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/battle/trips/CameraTripManage.h"
#include "client/battle/view/BattleBuffManager.h"
#include "client/battle/view/RefreshPoints.h"
#include "client/chat/logs/LogManager.h"
#include "client/events/sevendays/PanelSevendaysLoginMain.h"

void AddBattleManagers(Object& battle)
{
    // Both panels hear of the same rise in level, this one being added first.
    PlayerManager::Instance()->OnLevelUp.Add(&battle, &PanelBattleLevelUpMain::AutoShowPanel);
    PlayerManager::Instance()->OnLevelUp.Add(&battle, &PanelSevendaysLoginMain::AutoShowPanel);
    // From here on each manager is a component of the battle's object. One that has to last beyond
    // the battle doesn't belong in this list.
    battle.Add<MapObjInfo>();
    battle.Add<BuildingWork>();
    battle.Add<EngineersQueue>();
    battle.Add<PointMarks>();
    battle.Add<BubbleEventManager>();
    battle.Add<LogManager>();
    battle.Add<CameraTripManage>();
    battle.Add<BattleMissionManager>();
    battle.Add<NuclearAnnouncementManager>();
    battle.Add<NuclearStrike>();
    battle.Add<RefreshPoints>();
    battle.Add<SitutationManager>();
    battle.Add<BattleBuffManager>();
    battle.Add<ActorExpressionManager>();
}
