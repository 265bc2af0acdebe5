/*
 * Works out which actors the player can see, in rounds. Refresh begins one: it lists the actors
 * anew, stamps the sight of the own side into two grids, one for the full range and one for a
 * tenth of it, and hands the full one to the fog. Update then checks a batch of the listed actors
 * per frame, and Check passes each verdict on through SetExposed. Lists and grids stay as they are
 * until the round is over, so a verdict from the grid rests on where the own side stood at its
 * start.
 */
#include "client/battle/sight/ScoutManager.h"

#include "client/battle/map/Common.h"
#include "client/battle/map/FrameUpdateManager.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/sight/WarFog.h"
#include "client/battle/view/IPresenter.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/battlefield/BattleSkills.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/device/Device.h"
#include "engine/draw/Window.h"

#include <algorithm>
#include <cmath>

// Caps the range in the grids only; the distance checks use the whole ScoutRange.
static constexpr float MAX_SCOUT_RANGE = 1000;
static constexpr int32_t MAXCHECK = 500;

static int32_t SquareOf(float place)
{
    // Rounds down, not towards zero, which would put places just below zero into square 0 together
    // with those just above.
    return ToInt(std::floor(place / Common::LOGIC_GRID_SIZE));
}

// --- The squares in sight

void ScoutManager::Sight::Clear(int32_t column, int32_t row, int32_t width, int32_t height)
{
    _baseColumn = column;
    _baseRow = row;
    _columns = width;
    _rows = height;
    _squares.assign(static_cast<size_t>(width) * height, 0);
    // Otherwise a circle drawn in the last round would be skipped as done, though its squares are
    // blank again.
    _added.clear();
}

void ScoutManager::Sight::Add(Vector3 place, float range)
{
    const int32_t column = SquareOf(place.x) - _baseColumn, row = SquareOf(place.z) - _baseRow;
    // In squares. If a square were 10 wide, a range of 1200 would be cut to 1000 and give a radius
    // of 100 in the full grid and 10 in the near one.
    const int32_t radius = ToInt(std::nearbyint(std::min(range, MAX_SCOUT_RANGE) * _share / Common::LOGIC_GRID_SIZE));
    if (!_added.emplace(column, row, radius).second) return;
    for (int32_t away = -radius; away <= radius; away++) {
        if (row + away < 0 || row + away >= _rows) continue;
        // Half the width of the circle in this row: with a radius of 5, three rows from the
        // middle, it is 4, so nine squares are filled.
        const int32_t half = ToInt(std::nearbyint(std::sqrt(static_cast<float>(radius * radius - away * away))));
        const int32_t from = std::max(column - half, 0), to = std::min(column + half, _columns - 1);
        const auto line = _squares.begin() + static_cast<ptrdiff_t>(row + away) * _columns;
        if (from <= to) std::fill(line + from, line + to + 1, uint8_t{1});
    }
}

bool ScoutManager::Sight::Has(Vector3 place) const
{
    const int32_t column = SquareOf(place.x) - _baseColumn, row = SquareOf(place.z) - _baseRow;
    return column >= 0 && row >= 0 && column < _columns && row < _rows &&
           _squares[static_cast<size_t>(row) * _columns + column] != 0;
}

void ScoutManager::Sight::ShowIn(WarFog& fog) const
{
    fog.Show(Vector2(_baseColumn, _baseRow) * static_cast<float>(Common::LOGIC_GRID_SIZE), Common::LOGIC_GRID_SIZE,
             _columns, _squares);
}

// --- Round and round

void ScoutManager::Start()
{
    _fog = Object::Make("WarFog", &Owner())->Add<WarFog>();
    Device::OtherKey().Add(this, &ScoutManager::Press);
    if (!BattleSkills::Instance()) return;
    BattleSkills::Instance()->OnTechDataUpdate.Add(this, &ScoutManager::OnTechDataUpdate);
    // The signal tells only of later updates; data that is already there is read now.
    OnTechDataUpdate();
}

void ScoutManager::Update()
{
    FrameUpdateManager& frames = FrameUpdateManager::Instance();
    if (frames.GetLevelState(UpdaterLevel::level2)) return;
    // The list is done, or still empty at the very first call. Refreshing takes this frame, and
    // the checks begin with the next.
    if (_index >= _listOtherActors.size()) return Refresh();
    _smartPerFrame = frames.GetSmartPerFrameCount(_smartPerFrame, MAXCHECK, ResourceLoader::IsHD() ? 50 : 10);
    const size_t last = std::min(_index + _smartPerFrame, _listOtherActors.size());
    const int64_t end = FrameUpdateManager::EndOfShare();
    // Ends at the batch size or when the time is used up, whichever comes first. _index stays
    // where it is, so the next frame goes on from there.
    for (; _index < last && Clock::DeviceTime() < end; _index++)
        if (_listOtherActors[_index]) Check(*_listOtherActors[_index]);
}

void ScoutManager::Refresh()
{
    _index = 0;
    _listAllyActors.clear();
    _listOtherActors.clear();
    ActorManager::Instance()->ForeachActor([this](Actor& actor) {
        if (actor.IsShareView()) _listAllyActors.emplace_back(&actor);
        // Its own behaviour knows about buildings that all can see.
        if (actor.scoutInitialized && !(actor.IsBuilding() && actor.WeaponInfo().globalShow))
            _listOtherActors.emplace_back(&actor);
        return false;
    });
    FillSight();
}

void ScoutManager::FillSight()
{
    Vector3 low(INFINITY), high(-INFINITY);
    for (const Ref<Actor>& ally : _listAllyActors) {
        const Vector3 place = ally->TransformPosLogic();
        const float range = std::min(ally->ScoutRange(), MAX_SCOUT_RANGE);
        low = glm::min(low, place - range);
        high = glm::max(high, place + range);
    }
    // Nothing stands outside the map, whatever the server says.
    const Vector3 side(static_cast<float>(TerrainDatabase::Side()) * TerrainDatabase::BlockSide);
    low = glm::clamp(low, Vector3(0), side);
    // Never below low, so the grid has at least one square each way. Without anybody on the own
    // side, low comes down from infinity to the far edge and high follows it: one square is left,
    // and it is not in sight.
    high = glm::clamp(high, low, side);
    const int32_t column = SquareOf(low.x), row = SquareOf(low.z);
    // Both end squares belong to the grid: from 3 to 7 makes 5 columns.
    const int32_t columns = SquareOf(high.x) + 1 - column, rows = SquareOf(high.z) + 1 - row;
    for (Sight* each : {&_sight, &_nearSight}) {
        each->Clear(column, row, columns, rows);
        for (const Ref<Actor>& ally : _listAllyActors)
            each->Add(ally->TransformPosLogic(), ally->ScoutRange());
    }
    _sight.ShowIn(*_fog);
}

// --- One object

void ScoutManager::Check(Actor& actor) const
{
    const bool isAttacking = actor.HasState(MapObjState::ATTACK);
    if (actor.IsInvisiable && isAttacking && actor.WeaponInfo().invisibility == 1 && actor.CurrentPresenter())
        actor.CurrentPresenter()->CheckInvisable(actor);
    actor.SetExposed(IsExposed(actor));
}

bool ScoutManager::IsExposed(const Actor& actor) const
{
    if (actor.IsShareView() || actor.WeaponInfo().globalShow) return true;
    if (!actor.HasState(MapObjState::ATTACK)) {
        // Hiding counts only while the actor doesn't attack. It then takes a detector as well as
        // plain sight to expose it.
        const bool hides = actor.WeaponInfo().invisibility == 1 && actor.Attr().invisibilityTime == 0;
        return (!hides || IsDetected(actor)) && IsInSight(actor);
    }
    if (const auto target = ActorManager::Instance()->TryGetActor(actor.TargetId()))
        return target->IsShareView() || IsInSight(actor);
    constexpr float Near = 0.1f;
    // The attacker's target is not known here. The grid asks whether the attacker itself is near;
    // the distance check asks about the place it aims at, and leaves an actor that is already
    // exposed as it is.
    const bool isNear = _enableGridSight ? _nearSight.Has(actor.TransformPosLogic())
                                         : actor.Exposed() || IsNearAlly(actor.TargetLogicPos(), Near);
    return isNear || IsInSight(actor);
}

bool ScoutManager::IsInSight(const Actor& actor) const
{
    const Vector3 place = actor.TransformPosLogic();
    return !actor.IsCovert() && (_enableGridSight ? _sight.Has(place) : IsNearAlly(place, 1));
}

// Within that share of the sight of one of the own side.
bool ScoutManager::IsNearAlly(Vector3 place, float share) const
{
    return std::ranges::any_of(_listAllyActors, [&](const Ref<Actor>& ally) {
        if (!ally) return false;
        const Vector3 way = ally->TransformPosLogic() - place;
        // Measured on the ground: height makes no difference.
        return std::hypot(way.x, way.z) < ally->ScoutRange() * share;
    });
}

void ScoutManager::Press(engine::Key key)
{
    if (key != engine::Key::ControlG) return;
    Log::Info("ScoutManager: {} grid sight cache.", _enableGridSight ? "Disable" : "Enable");
    _enableGridSight = !_enableGridSight;
}

bool ScoutManager::IsDetected(const Actor& actor) const
{
    const auto detectors = _techHiddenToAnti.find(actor.WeaponType());
    if (detectors == _techHiddenToAnti.end()) return false;
    const Vector3 place = actor.TransformPosLogic();
    return std::ranges::any_of(_listAllyActors, [&](const Ref<Actor>& ally) {
        if (!ally || std::ranges::count(detectors->second, ally->WeaponType()) == 0) return false;
        const Vector3 way = ally->TransformPosLogic() - place;
        return std::hypot(way.x, way.z) < ally->ScoutRange();
    });
}

void ScoutManager::OnTechDataUpdate()
{
    _techHiddenToAnti.clear();
    const auto& data = BattleSkills::Instance()->TechData;
    if (!data) return;
    for (const auto& [id, researched] : data->battleTechTreesMap) {
        const BattleTechTreesLevel* tech = Config<TBattleTechTreesLevel>().Get(id);
        if (!tech) continue;
        const auto detectors = config::ReadInts(tech->weaponType(), ',');
        for (const int32_t hidden : config::ReadInts(tech->canSeeType(), ',')) {
            auto& all = _techHiddenToAnti[hidden];
            // Several techs may reveal the same type: if one lists detectors 5 and 6 for type 9
            // and another lists 7, type 9 ends with 5, 6, 7. Duplicates do no harm, since
            // IsDetected only asks whether a type occurs.
            all.insert(all.end(), detectors.begin(), detectors.end());
        }
    }
}
