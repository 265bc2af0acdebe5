/*
 * Shows an emote over an object on the map when the server announces one. The announcement is
 * checked against the emote table and the objects at hand, then a routine opens the panel, fits it
 * to the object, waits and removes it. Nothing is stored here about running emotes: the panel
 * below the object is the only state, and a new routine finds the old one there.
 */
#include "client/battle/emotes/ActorExpressionManager.h"

#include "client/battle/camera/Zoom.h"
#include "client/battle/emotes/PanelExpressionDialogItem.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/PanelActorHead.h"
#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/core/ConfigSets.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/MapSwitch.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/army.h"
#include "config/tables/settings.h"

#include <limits>

COMPONENT(ActorExpressionManager);

void ActorExpressionManager::OnCreate()
{
    SocketWorker::AddProtListener<SysExpressionRep>(this, &ActorExpressionManager::OnSysExpressionRep);
}

void ActorExpressionManager::OnSysExpressionRep(const SysExpressionRep::Data& emote)
{
    const CombatExpression* row = Config<TCombatExpression>().Get(emote.expressionId);
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(emote.id);
    // An unknown emote or an object that is not at hand is passed over silently. The player's own
    // objects show theirs even with the switch off.
    if (row && actor && (actor->IsMy() || MapSwitches::Expression.IsOn())) StartRoutine(Show(actor, *row));
}

static Ref<PanelExpressionIconItem> Open(const Ref<Object>& over, bool isPicture)
{
    constexpr auto World = ui::Host::Space::World;
    if (isPicture) return UIManager::Instance()->AddSceneUI<PanelExpressionIconItem>(over, World);
    return UIManager::Instance()->AddSceneUI<PanelExpressionDialogItem>(over, World);
}

// Takes the place of the object's last one, and goes with the object. Where its name shows, it stands on that.
Routine ActorExpressionManager::Show(Ref<Actor> actor, const CombatExpression& emote)
{
    const Ref<Object> over = &actor->Owner();
    if (const auto last = over->GetBelow<PanelExpressionIconItem>()) last->Owner().Destroy();
    // A row with an icon opens as a picture, one without as words.
    const auto panel = Open(over, !emote._icon.empty());
    if (!panel) co_return;
    panel->SetData(emote);
    panel->Panel->SetTouchable(false);
    panel->Owner().Get<ui::Host>()->SetOrder(std::numeric_limits<int>::max());
    const auto name = Zoom::IsNear() ? over->GetBelow<PanelActorHead>() : Ref<PanelActorHead>();
    // Half the panel's height, and the name's if there is one, move it up. With a height of 60 and
    // a name of 20 the shift is -30 - 20 = -50.
    panel->Panel->SetShift({0, -panel->Panel->GetHeight() / 2 - (name ? name->GetHeight() : 0)});
    std::vector<Vector3> places = PanelActorHead::PlacesOver(*actor);
    places.insert(places.end(), {{0, 30, 0}, {0, 60, 0}});
    panel->Owner().Add<SceneUIScaleAndRotation>()->SetData(-1, std::move(places), 1);
    // The row is only read before this wait; afterwards the routine needs nothing but the panel.
    co_await Seconds(Config<TClientConfig>().Int("displayTime", 3));
    // By now a newer emote may have destroyed this panel, or it may have gone with its object.
    if (panel) panel->Owner().Destroy();
}
