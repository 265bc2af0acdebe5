/*
 * Shows what rebuilding a ruined sub-building costs in money and time, and on consent sends the
 * same StartPacifyReq that CmdPacify uses for a city centre.
 */
#include "client/battle/affairs/PanelInternalAffarisBuild.h"
#include "client/battle/commands/BuildingOrder.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/panels/UIManager.h"
#include "config/GoodType.h"
#include "config/tables/building.h"
#include "protocol/messages/ls/army_order.h"
#include "toolkit/design/Format.h"

// Builds a ruined building of a city up again; shows first what that costs.
class CmdRebuild : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* ruin = Selected();
        return ruin && ActorKind::IsSubBuildingTp(ruin->_armyType) && IsQuietRuin(*ruin);
    }
    void Run() override
    {
        if (const PickInfo* ruin = Selected()) Ask(*ruin);
        Finish();
    }

private:
    // Of one that was never in view the window knows it that shows it.
    static int32_t LevelOf(const PickInfo& ruin)
    {
        const CurrBuildInfo* known = PanelInternalAffarisBuild::Find(ruin._id);
        // The level known to the window goes before the one in the selection, which serves as
        // fallback.
        return known ? known->level : ruin._level;
    }
    static void Ask(const PickInfo& ruin)
    {
        const BuildingCost* cost = Config<TBuildingCost>().Get({CurrentBattle::Id(), ruin._weaponType, LevelOf(ruin)});
        // Without a cost entry for this battle, weapon type and level no window opens, and Run
        // just finishes.
        if (!cost) return;
        constexpr int32_t Minute = 60;
        // The configured time is multiplied by 60 for the window: 5 becomes 300. The callback
        // copies the id, because ruin refers to the selection and may not last until the answer.
        UIManager::Instance()->ShowConsumeDialog(
            Localization::Get("GAMEUNITFUNC_REBUILD"), ui::Format(Localization::Get("Rebild_Tip"), {ruin._name}),
            {{GT_MONEY, cost->rebuildCost, PlayerManager::MainPlayer()._money}, {0, cost->rebuildTime * Minute, -1}},
            EShowStyle::e_confirmAndCancel, Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"),
            [id = ruin._id] { Send<StartPacifyReq>({.targetId = id}); });
    }
};
COMPONENT(CmdRebuild);
