/*
 * Shows over a ruin which command applies to it and acts on a tap. SetData stores the building and
 * the command, UpdateView picks the page, and OnClickPanel selects the building before it acts.
 * Pacifying is sent to the server at once, while rebuilding first shows its cost; both end in the
 * same request from StartPacify.
 */
#include "client/battle/hud/PanelCityHeadState.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/Localization.h"
#include "client/core/ResourceLoader.h"
#include "client/core/Session.h"
#include "client/session/PlayerManager.h"
#include "client/ui/ConsumeData.h"
#include "client/ui/NotOpenYet.h"
#include "client/ui/UIManager.h"
#include "config/GoodType.h"
#include "config/tables/building.h"
#include "protocol/messages/ls/army_order.h"
#include "toolkit/Format.h"

PANEL(PanelCityHeadState, clicks(OnClickPanel), controllers(type));

void PanelCityHeadState::SetData(const MapObjId& id, Command command)
{
    _actorId = id;
    _CommandType = command;
    SkeinPanel::SetData();
}

void PanelCityHeadState::UpdateView()
{
    const char* page = _CommandType == CMD_CAPTURE ? "capture" : _CommandType == CMD_Rebuild ? "rebuild" : "pacify";
    Panel->GetController("type")->SetSelectedPage(page);
}

void PanelCityHeadState::OnClickPanel(ui::Event&)
{
    // Only the ID is kept, so the building is looked up at each tap. If it is gone by then,
    // nothing happens.
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(_actorId);
    if (!actor) return;
    Selector::Instance()->SetSingleSelection(PickInfo::Of(*actor, false));
    if (_CommandType == CMD_CAPTURE)
        ShowNotOpenYet();
    else if (_CommandType == CMD_Pacify)
        StartPacify(_actorId);
    else
        AskWhetherToRebuild(*actor);
}

void PanelCityHeadState::StartPacify(const MapObjId& id)
{
    SocketWorker::Instance()->SendProtocol<StartPacifyReq>({.targetId = id});
}

void PanelCityHeadState::AskWhetherToRebuild(const Actor& actor)
{
    // The cost is found by battle, type of building and level. Without an entry for these three,
    // no dialog opens.
    const BuildingCost* cost = ResourceLoader::GetConfig<TBuildingCost>().Get(
        {Session::EnterBattleData->battleId, actor.WeaponType(), actor.InstLevel()});
    if (!cost) return;
    constexpr int32_t Minute = 60;
    // The time is turned from minutes into seconds, so 5 in the table becomes 300. The callback
    // holds a copy of the ID and not the actor, which may be gone before the player agrees.
    UIManager::Instance()->ShowConsumeDialog(
        Localization::Get("GAMEUNITFUNC_REBUILD"), ui::Format(Localization::Get("Rebild_Tip"), {actor.InstName()}),
        {{GT_MONEY, cost->rebuildCost, PlayerManager::MainPlayer()._money}, {0, cost->rebuildTime * Minute, -1}},
        EShowStyle::e_confirmAndCancel, Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"),
        [id = actor.Id()] { StartPacify(id); });
}
