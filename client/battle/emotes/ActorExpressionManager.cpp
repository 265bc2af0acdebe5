#include "client/battle/emotes/ActorExpressionManager.h"

#include "client/battle/emotes/PanelExpressionDialogItem.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/core/ConfigSets.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/MapSwitch.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/army.h"
#include "config/tables/settings.h"

COMPONENT(ActorExpressionManager);

void ActorExpressionManager::OnCreate()
{
    SocketWorker::AddProtListener<SysExpressionRep>(this, &ActorExpressionManager::OnSysExpressionRep);
}

void ActorExpressionManager::OnSysExpressionRep(const SysExpressionRep::Data& emote)
{
    const CombatExpression* row = Config<TCombatExpression>().Get(emote.expressionId);
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(emote.id);
    if (row && actor && (actor->IsMy() || MapSwitches::Expression.IsOn())) StartRoutine(Show(&actor->Owner(), *row));
}

static Ref<PanelExpressionIconItem> Open(const Ref<Object>& over, bool isPicture)
{
    constexpr auto World = ui::Host::Space::World;
    if (isPicture) return UIManager::Instance()->AddSceneUI<PanelExpressionIconItem>(over, World);
    return UIManager::Instance()->AddSceneUI<PanelExpressionDialogItem>(over, World);
}

// Takes the place of the object's last one, and goes with the object.
Routine ActorExpressionManager::Show(Ref<Object> over, const CombatExpression& emote)
{
    if (const auto last = over->GetBelow<PanelExpressionIconItem>()) last->Owner().Destroy();
    const auto panel = Open(over, !emote._icon.empty());
    if (!panel) co_return;
    panel->SetData(emote);
    panel->Panel->SetTouchable(false);
    panel->Owner().Add<SceneUIScaleAndRotation>()->SetData(-1, {{0, 16, 0}, {0, 30, 0}, {0, 60, 0}, {0, 120, 0}}, 1);
    co_await Seconds(Config<TClientConfig>().Int("displayTime", 3));
    if (panel) panel->Owner().Destroy();
}
