/*
 * Draws the token of one troop and keeps the materials that tokens share. A chip comes to life
 * with StandFor, which must precede UpdateChipActor because that reads the troop. UpdateChipActor
 * copies what the piling needs and chooses the looks; SetPlace then says where on a pile the chip
 * belongs, and Update moves it there bit by bit.
 */
#include "client/battle/view/Chip.h"

#include "client/battle/objects/DiplomacyManager.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/ui/panels/SkeinManager.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "toolkit/design/Picture.h"

#include <algorithm>

COMPONENT(Chip);

static constexpr float DAMP = 12;           // of the way left, each second
static constexpr int32_t BadgeOrder = 2021; // over the chips
static constexpr const char* NpcBadge = "gang_Badge_1008";

// --- Looks

std::shared_ptr<Material> ChipMaterials::Border(DiplomacyType relation, bool selected)
{
    // Indexed by the value of DiplomacyType, as are the ranks further down: a new relation needs
    // an entry in both.
    static constexpr const char* names[] = {"chip_blue", "chip_red", "chip_green", "chip_yellow", "chip_red"};
    const std::string name = names[static_cast<int>(relation)];
    // One entry serves the selected chips of all relations, since their colour is replaced anyway.
    auto& made = _known[selected ? "selected" : name];
    if (made) return made;
    made = ResourceLoader::LoadFromKernelBundle<Material>("share_03", name + ".mat");
    if (!made) made = Material::Usual();
    if (selected) {
        // A copy, or the colour would also change the loaded material that chips not selected use.
        made = std::make_shared<Material>(*made);
        made->SetMainColour(Colour());
    }
    return made;
}

std::shared_ptr<Material> ChipMaterials::Badge(const std::string& icon, const Material& logo)
{
    auto& made = _known[icon];
    if (made) return made;
    made = std::make_shared<Material>(logo);
    made->SetOrder(BadgeOrder);
    const auto badge = ui::Picture(SkeinManager::GetLocalUrl(SkeinManager::Icons, icon)).GetTexture();
    // Without a picture the copy keeps that of the logo. It stays in the map, so the warning comes
    // once for an icon.
    if (badge)
        made->SetMainTexture(badge);
    else
        Log::Warning("There is no badge {}", icon);
    return made;
}

// --- One chip

void Chip::OnCreate()
{
    const auto find = [this](const char* name) {
        const Ref<Object> part = Owner().FindFirst(name);
        return part ? part->GetBelow<Renderer>(true) : Ref<Renderer>();
    };
    _rendererBorder = find("border");
    _rendererLid = find("lid");
    _rendererLogo = find("logo");
}

void Chip::StandFor(Actor& actor)
{
    _troop = &actor;
    pile = NoPile;
    _top = false;
    _above = {};
    _pilePosition = actor.TransformPos();
    // Chips are used again: set down at once, this one doesn't glide over from its former troop.
    Owner().SetPosition(_pilePosition);
    Owner().SetActive(true);
}

static std::string BadgeOfTroop(const Actor& actor)
{
    if (MapObjId::isNpc(actor.PlayerId())) return NpcBadge;
    return actor.GangId() > 0 ? actor.Attr().gangIcon() : "";
}

// The most important ones lie on top.
static int32_t RankOf(DiplomacyType relation)
{
    constexpr int32_t ranks[] = {4, 1, 3, 2, 1};
    return ranks[static_cast<int>(relation)];
}

void Chip::UpdateChipActor(ChipMaterials& materials, float scale)
{
    const DiplomacyType relation = _troop->GetDiplomacy();
    // A copy from this moment. Piles are formed over several frames, and a troop that moves
    // meanwhile must not change the distances.
    _troopPlace = _troop->TransformPos();
    _armyType = _troop->ArmyType();
    _rank = RankOf(relation);
    Owner().SetLocalScale(Vector3(scale));
    for (const Ref<Renderer>& part : {_rendererBorder, _rendererLid})
        if (part) part->material = materials.Border(relation, _troop->IsSelected());
    if (!_rendererLogo || !_rendererLogo->material) return;
    // _top comes from the last SetPlace, so a new chip shows its badge one round after it was
    // placed.
    const std::string badge = _top ? BadgeOfTroop(*_troop) : "";
    _rendererLogo->enabled = !badge.empty();
    if (_rendererLogo->enabled) _rendererLogo->material = materials.Badge(badge, *_rendererLogo->material);
}

void Chip::SetPlace(int32_t pileId, Vector3 place, const Ref<Chip>& above)
{
    pile = pileId;
    _pilePosition = place;
    _top = !above;
    _above = above;
}

// By the next one, which may still be on its way.
bool Chip::IsCovered() const
{
    // The chip above may have gone back to the pool or to another pile since, and one of another
    // size doesn't hide this lid.
    if (!_above || _above->pile != pile || _above->size != size) return false;
    constexpr float Nearly = 0.5f;
    const Vector3 now = _above->Owner().Position() - Owner().Position();
    // Compares the offset now with the one planned: if the upper chip belongs 5.6 higher and is
    // 5.2 higher, the 0.4 that is missing counts as covered.
    return glm::distance(now, _above->_pilePosition - _pilePosition) < Nearly;
}

void Chip::Update()
{
    // A frame of 0.02 seconds covers 0.24 of the way left. The clamp keeps a long frame from
    // overshooting the place.
    const float share = std::clamp(Clock::FrameTime() * DAMP, 0.f, 1.f);
    Owner().SetPosition(glm::mix(Owner().Position(), _pilePosition, share));
    // On a pile nobody sees the lids but the uppermost.
    if (_rendererLid) _rendererLid->enabled = !IsCovered();
}
