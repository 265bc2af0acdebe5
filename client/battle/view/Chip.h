#pragma once

#include "client/battle/objects/Actor.h"
#include "engine/model/Renderer.h"

#include <map>
#include <memory>
#include <string>
#include <tuple>

// What the chips are made of. They share it, so that all are drawn together.
class ChipMaterials {
public:
    // Tells whose a troop is, or that it is selected.
    std::shared_ptr<Material> Border(DiplomacyType relation, bool selected);
    // An alliance's badge, on what the logo is made of.
    std::shared_ptr<Material> Badge(const std::string& icon, const Material& logo);

private:
    std::map<std::string, std::shared_ptr<Material>> _known;
};

// The token that stands for a troop while the camera is too far away to show it. It glides to its place on a pile.
class Chip : public Component {
public:
    enum class Size { S, M, L };
    static Size SizeOf(int32_t level) { return level >= 4 ? Size::L : level == 1 ? Size::S : Size::M; }
    static constexpr int32_t NoPile = -1;

    Size size = Size::S;
    int32_t pile = NoPile;

    const Ref<Actor>& Troop() const { return _troop; }
    Vector3 TroopPlace() const { return _troopPlace; }
    // From the bottom of a pile to its top: the larger first, then foes, and own troops last.
    auto PileOrder() const { return std::tuple(-static_cast<int>(size), _rank, _armyType); }

    void StandFor(Actor& actor);
    // As the troop is now.
    void UpdateChipActor(ChipMaterials& materials, float scale);
    // The next one of the pile lies on it, if any.
    void SetPlace(int32_t pileId, Vector3 place, const Ref<Chip>& above);

    void Update() override;

protected:
    void OnCreate() override;

private:
    bool IsCovered() const;

    Ref<Renderer> _rendererBorder, _rendererLid, _rendererLogo;
    Ref<Actor> _troop;
    Ref<Chip> _above;
    Vector3 _troopPlace{0}, _pilePosition{0};
    int32_t _rank = 0, _armyType = 0;
    bool _top = false;
};
