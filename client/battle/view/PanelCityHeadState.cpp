#include "client/battle/view/PanelCityHeadState.h"

#include "client/battle/camera/TouchManager.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/select/TapTaker.h"
#include "client/ui/panels/UIManager.h"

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
    SetStart();
}

void PanelCityHeadState::UpdateView()
{
    const char* page = _CommandType == CommandId::Capture   ? "capture"
                       : _CommandType == CommandId::Rebuild ? "rebuild"
                                                            : "pacify";
    Panel->GetController("type")->SetSelectedPage(page);
}

// An order that waits for its target may mean the ruins themselves.
void PanelCityHeadState::Update()
{
    Panel->SetTouchable(!TapTaker::Current());
}

void PanelCityHeadState::OnClickPanel(ui::Event&)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(_actorId);
    if (!actor) return;
    Selector::Instance()->TurnTo(PickInfo::Of(*actor));
    StartRoutine(CarryOut());
}

// The first city that a player selects is explained to him. Those words would cover the window.
Routine PanelCityHeadState::CarryOut()
{
    co_await Until([] { return !UIManager::Instance()->IsShowGuidePanel(); });
    const PickInfo* selected = Selector::Instance()->ActiveSelection();
    if (selected && selected->_id == _actorId) CommandManager::Instance()->InvokeCmd(_CommandType);
}
