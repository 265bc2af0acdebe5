/*
 * Shows a pale model for each planned facility of the player and friends, and takes it away when
 * the plan goes or its owner is no friend any more. Each one is a fresh place object with a model
 * from a pool below it, found again by a key made from the plan. Selection light and colliders are
 * kept in step with the places, so all removals go through Remove.
 */
#include "client/battle/objects/FacilityShadows.h"

#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/objects/ModelPools.h"
#include "client/battle/objects/PoolManager.h"
#include "client/battle/view/PresenterColorHelper.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "config/tables/weapon.h"
#include "engine/assets/Prefab.h"
#include "engine/space/Collider.h"

#include <set>

void FacilityShadows::Create(Object& scene)
{
    _go_facilities = Object::Make("Facilities", &scene);
}

FacilityShadows::Key FacilityShadows::KeyOf(const FacilityShadowItemBean& item)
{
    // Adding and removing must both build their keys here, so that the same planned item leads to
    // the same entry. Two of a type at one point differ by their place in the queue.
    return {item.type, ToInt(item.dest.x), ToInt(item.dest.y), item.idx};
}

static bool IsShown(DiplomacyType relation)
{
    return relation == DiplomacyType::Owner || relation == DiplomacyType::Friend;
}

void FacilityShadows::AddFacilitiesShade(const Plans& plans)
{
    for (const auto& plan : plans) {
        const DiplomacyType relation = DiplomacyManager::Instance()->GetDiplomacy(plan->roleId, plan->gangId);
        if (!IsShown(relation)) continue;
        for (const auto& planned : plan->shadowList) {
            // Makes an empty entry for a new key. If no model can be had the entry stays empty and
            // the next call tries again, which is why other methods check for null. One already
            // shown keeps its model and only gets its data anew.
            Ref<FacilityTempItem>& item = _items[KeyOf(*planned)];
            if (!item) item = GetFacilitiesModel(planned->type, relation);
            if (!item) continue;
            item->Init(*plan, *planned);
            item->Owner().SetPosition({planned->dest.x, 0, planned->dest.y});
            // One that appears while the player is placing a facility has to start with its
            // collider off.
            EnableCollider(item);
        }
    }
}

static std::string ArtOf(int32_t facility)
{
    const auto* weapon = Config<TCombatWeaponInfo>().Get(facility);
    return weapon ? weapon->artPrefix() : "";
}

static std::string PoolOf(int32_t facility)
{
    return "FacilitiesModle_" + ArtOf(facility);
}

// The place is new each time: whoever has selected the last one finds it gone. Its model may have stood elsewhere.
Ref<FacilityTempItem> FacilityShadows::GetFacilitiesModel(int32_t facility, DiplomacyType relation) const
{
    Ref<Object> model = PoolManager::Instance()->Alloc(PoolOf(facility));
    if (!model) {
        const auto prefab = ResourceLoader::GetSharedBattleAsset<Prefab>(ArtOf(facility) + "_shadow.prefab");
        if (!prefab) return {};
        model = prefab->Make(_go_facilities);
        ModelPools::FitSquares(facility, *model);
    }
    const Ref<Object> place = Object::Make("plan", _go_facilities);
    // A pooled model was switched off and parked under the common parent, so its parent, position
    // and activity are all set again.
    model->SetParent(place);
    model->SetLocalPosition({0, 0, 0});
    model->SetActive(true);
    // Painted at each use, as a pooled model may still have the other colour.
    PresenterColorHelper::Paint(*model, relation == DiplomacyType::Owner ? Colour::FromBytes(68, 202, 255, 128)
                                                                         : Colour::FromBytes(116, 255, 146, 128));
    return place->Add<FacilityTempItem>();
}

void FacilityShadows::Remove(const Ref<FacilityTempItem>& item)
{
    // Must come before the model is parked, or it would be lit when used again.
    if (item == _lastFacilityItem) SetSelectFacilityShadowColor({});
    // The model is the place's first child. It leaves the place before that is destroyed,
    // otherwise the pool would get a model that goes down with its parent.
    const Ref<Object> model = item->Owner().Child(0);
    model->SetActive(false);
    model->SetParent(_go_facilities);
    PoolManager::Instance()->Recycle(PoolOf(item->_weaponType), model);
    item->Owner().Destroy();
}

void FacilityShadows::RemoveFacilitiesShade(const Plans& plans)
{
    // Extracting takes the entry out at once, so a plan that isn't shown, or is named twice, does
    // no harm.
    for (const auto& plan : plans)
        for (const auto& planned : plan->shadowList)
            if (const auto item = _items.extract(KeyOf(*planned)); item && item.mapped()) Remove(item.mapped());
}

void FacilityShadows::Replace(const Plans& plans)
{
    std::set<Key> planned;
    for (const auto& plan : plans)
        for (const auto& item : plan->shadowList)
            planned.insert(KeyOf(*item));
    // With A and B shown and B and C planned, A goes, B keeps its place and any selection, and C
    // is added below.
    std::erase_if(_items, [&](const auto& each) {
        const bool goes = !planned.contains(each.first);
        if (goes && each.second) Remove(each.second);
        return goes;
    });
    AddFacilitiesShade(plans);
}

void FacilityShadows::HandleOnDiplomacyChange()
{
    // Only takes away. Plans of a new friend appear with the next AddFacilitiesShade or Replace.
    std::erase_if(_items, [this](const auto& each) {
        const auto& item = each.second;
        if (!item || IsShown(DiplomacyManager::Instance()->GetDiplomacy(item->_roleId, item->_gangId))) return false;
        Remove(item);
        return true;
    });
}

void FacilityShadows::EnableCollider(const Ref<FacilityTempItem>& item) const
{
    if (const auto collider = item->Owner().GetBelow<BoxCollider>(true)) collider->enabled = !_isSetFacility;
}

void FacilityShadows::SetFacilitiesBoxCollider(bool isSetFacility)
{
    // Kept for places that are made later, too.
    _isSetFacility = isSetFacility;
    for (const auto& [key, item] : _items)
        if (item) EnableCollider(item);
}

static void Light(const Ref<FacilityTempItem>& item, float light)
{
    if (!item) return;
    for (const auto& renderer : item->Owner().GetAllBelow<Renderer>(true))
        if (renderer->material && renderer->material->Has("_Light"))
            renderer->OwnMaterial()->SetNumber("_Light", light);
}

void FacilityShadows::SetSelectFacilityShadowColor(Ref<FacilityTempItem> item)
{
    // Choosing the same one again changes nothing. Otherwise the old one goes dark before the new
    // one lights up, and either may be none.
    if (item == _lastFacilityItem) return;
    Light(_lastFacilityItem, 0);
    Light(item, 0.5f);
    _lastFacilityItem = item;
}
