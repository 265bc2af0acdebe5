#pragma once

#include "client/names.h"
#include "engine/object/Object.h"
#include "protocol/messages/common/map.h"

#include <map>
#include <set>
#include <tuple>
#include <vector>

namespace engine {
enum class Key : uint8_t;
}
class Actor;
class WarFog;

// Decides what the player sees: the objects of the own side, and others within their sight. A few objects each frame,
// round and round.
class ScoutManager : public Component {
public:
    void Update() override;

protected:
    void Start() override;

private:
    // The squares of the map that lie within a share of the sight of the player's side.
    class Sight {
    public:
        Sight(float share) : _share(share) {}
        void Clear(int32_t baseColumn, int32_t baseRow, int32_t columns, int32_t rows);
        void Add(Vector3 place, float range);
        bool Has(Vector3 place) const;
        void ShowIn(WarFog& fog) const;

    private:
        const float _share;
        int32_t _baseColumn = 0, _baseRow = 0, _columns = 0, _rows = 0;
        std::vector<uint8_t> _squares;
        std::set<std::tuple<int32_t, int32_t, int32_t>> _added; // many stand together
    };

    void Refresh();
    void FillSight();
    void Check(Actor& actor) const;
    bool IsExposed(const Actor& actor) const;
    bool IsInSight(const Actor& actor) const;
    bool IsNearAlly(Vector3 place, float share) const;
    bool IsDetected(const Actor& actor) const;
    void OnTechDataUpdate();
    void Press(engine::Key key);

    std::vector<Ref<Actor>> _listAllyActors, _listOtherActors;
    Ref<WarFog> _fog;
    size_t _index = 0;
    int32_t _smartPerFrame = 10;
    // What is so near can't shoot without being seen.
    Sight _sight{1}, _nearSight{0.1f};
    // Researched techs let some weapon types see others that hide.
    std::map<int32_t, std::vector<int32_t>> _techHiddenToAnti;
    // Developers compare it with the distance to each object of the own side: Ctrl+G switches.
    bool _enableGridSight = true;
};
