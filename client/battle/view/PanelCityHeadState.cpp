/*
 * Offers one command over a building and carries it out on a tap. The panel keeps the building's
 * id instead of the actor, so each tap looks it up anew and does nothing once it is gone.
 */
#include "client/battle/view/PanelCityHeadState.h"

#include "client/battle/camera/TouchManager.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/select/TapTaker.h"

PANEL(PanelCityHeadState, clicks(OnClickPanel), controllers(type));

void PanelCityHeadState::SetData(const MapObjId& id, int32_t command)
{
    _actorId = id;
    _CommandType = command;
    SkeinPanel::SetData();
}

void PanelCityHeadState::Start()
{
    TouchManager::Instance()->TakeSwipes(Panel);
    TapTaker::LetThrough(Panel);
    SetStart();
}

void PanelCityHeadState::UpdateView()
{
    // Whatever is neither of these two shows as pacifying.
    const char* page = _CommandType == CommandId::Capture   ? "capture"
                       : _CommandType == CommandId::Rebuild ? "rebuild"
                                                            : "pacify";
    Panel->GetController("type")->SetSelectedPage(page);
}

void PanelCityHeadState::OnClickPanel(ui::Event&)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(_actorId);
    if (!actor) return;
    // Comes before the command, which is invoked without naming a target.
    Selector::Instance()->TurnTo(PickInfo::Of(*actor));
    // The chance may have passed since the panel was filled; the building is selected even so.
    if (_CommandType == CommandId::Capture && !Actor::CanActorBeCaptured(actor)) return;
    CommandManager::Instance()->InvokeCmd(_CommandType);
}
