/*
 * Keeps engine effects on the nodes of panels and draws them over the stage. PlaceOn hangs a place
 * on a node's object, effects are made below it, and Show must then hand each one to World.
 * LateUpdate moves the place along with its node and hides its children while another window
 * covers that node.
 */
#include "client/ui/effects/PanelEffects.h"

#include "client/core/loading/ResourceLoader.h"
#include "client/ui/panels/UIManager.h"
#include "engine/Loop.h"
#include "engine/assets/Prefab.h"
#include "engine/model/World.h"
#include "toolkit/stage/Stage.h"

COMPONENT(PanelEffects);

// As deep as effects are large.
static constexpr float Depth = 2000;

Object& PanelEffects::PlaceOn(Ref<ui::Node> node)
{
    const Ref<Object> place = Object::Make("effects", &node->Owner());
    const Ref<PanelEffects> follower = place->Add<PanelEffects>();
    follower->_node = node;
    // Run once by hand so that the place already stands right when the effect is made below it. It
    // reads _node, which must be set before.
    follower->LateUpdate();
    return *place;
}

// By a window that was opened over it.
static bool IsCovered(Ref<ui::Node> node)
{
    const Ref<ui::Node> top = UIManager::Instance()->GetTopPanel();
    // Going up either meets the top window, so the node belongs to it, or runs out of parents, so
    // it is covered. Without a top window nothing is covered.
    while (node && node != top)
        node = node->GetParent();
    return top && !node;
}

void PanelEffects::LateUpdate()
{
    const Rect covers = _node->OnStage();
    Owner().SetPosition({covers.x, -covers.y, 0});
    // The children are switched and not the place itself, which carries this component and has to
    // turn them on again.
    for (size_t i = 0; i < Owner().ChildCount(); i++)
        Owner().Child(i)->SetActive(!IsCovered(_node));
}

void PanelEffects::Show(Object& effect)
{
    // A static local, so Draw is hooked into the loop just once, at the first effect.
    static const struct Listener : Tracked {
        Listener()
        {
            Loop::Drawing().Add(this, [] { Draw(); });
        }
    } listener;
    World::PutOver(effect);
}

// Their camera sees just the stage.
void PanelEffects::Draw()
{
    if (!World::HasOver()) return;
    static Ref<Camera> camera;
    if (!camera) {
        camera = Object::Make("camera of panels")->Add<Camera>();
        camera->draws = false;
        camera->nearest = 0;
        camera->farthest = 2 * Depth;
    }
    // The stage counts y downwards and the effects upwards. On a stage of 1920 by 1080 the camera
    // stands at (960, -540) with a half height of 540, and so sees y from 0 to -1080.
    const Vector2 size = ui::Stage::GetSize();
    camera->orthographicSize = size.y / 2;
    camera->Owner().SetPosition({size.x / 2, -size.y / 2, -Depth});
    World::DrawOver(*camera);
}

void GameUtils::PlayParticleEffect(Ref<ui::Node> holder, const std::string& effectName)
{
    const auto effect = ResourceLoader::LoadFromKernelBundle<Prefab>("ui", effectName);
    if (!effect) return;
    // Comes after the check of the prefab, so a missing one leaves the last effect in place. The
    // name must stay the one that PlaceOn gives.
    if (const Ref<Object> last = holder->Owner().Find("effects")) last->Destroy();
    PanelEffects::Show(*effect->Make(&PanelEffects::PlaceOn(holder)));
}

Ref<Object> UIManager::CreateEffect(const std::string& effect, Ref<Object> parent)
{
    const auto prefab = ResourceLoader::LoadFromKernelBundle<Prefab>("Effect", effect);
    if (!prefab) return {};
    const Ref<ui::Node> node = parent ? parent->Get<ui::Node>() : nullptr;
    if (!node) return prefab->Make(parent);
    const Ref<Object> made = prefab->Make(&PanelEffects::PlaceOn(node));
    PanelEffects::Show(*made);
    return made;
}
