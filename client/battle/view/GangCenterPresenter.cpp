/*
 * Tints the centre of an alliance and then puts a badge on its logo plate. The badge goes by the
 * actor: the camp's number where the player's id is a camp's, otherwise the icon of the alliance.
 */
#include "client/battle/view/GangCenterPresenter.h"

#include "client/battle/objects/Actor.h"
#include "client/ui/panels/SkeinManager.h"
#include "engine/Log.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"
#include "toolkit/design/Picture.h"

COMPONENT(GangCenterPresenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _trajectoryRoot, _corpse,
          _circleRenderer, _isBuilding);

static std::string BadgeOfCentre(const Actor& actor)
{
    return Actor::IsCampId(actor.PlayerId()) ? "camp" + std::to_string(actor.CampId()) : actor.Attr().gangIcon();
}

void GangCenterPresenter::SetTintColor(DiplomacyType type)
{
    Presenter::SetTintColor(type);
    // The base class has had its turn by now; only the badge needs the actor.
    if (!actor()) return;
    const Ref<Object> logo = Owner().Find("city_logo/logo");
    const auto plate = logo ? logo->Get<Renderer>() : Ref<Renderer>();
    if (!plate) return Log::Error("can't find city_logo/logo,gameobject:{}", Owner().Name());
    const ui::Picture badge(SkeinManager::GetLocalUrl(SkeinManager::Icons, BadgeOfCentre(*actor())));
    // Without a badge the plate keeps the texture that it had.
    if (!badge.IsEmpty() && plate->OwnMaterial()) plate->OwnMaterial()->SetMainTexture(badge.GetTexture());
}
