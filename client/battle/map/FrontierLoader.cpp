/*
 * Keeps who owns each territory and draws ribbons along the borders in and around the view.
 * Messages from the server change _lords and _gangs and set _isOld; Update then waits for the
 * camera to rest and calls UpdateFrontier. That traces the borders of a padded window, drops
 * ribbons no longer wanted and queues the new ones, which BuildList makes a few at a time. A
 * border is known by its look and its list of corners, so one that comes out the same keeps its
 * object.
 */
#include "client/battle/map/FrontierLoader.h"

#include "client/battle/map/FrameUpdateManager.h"
#include "client/battle/map/Ground.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "config/tables/map.h"
#include "engine/Log.h"
#include "engine/assets/Prefab.h"
#include "engine/model/Ribbon.h"

#include <algorithm>
#include <cmath>

static constexpr int32_t FrontierPadding = 10; // blocks around the view
static constexpr int32_t BUILD_PER_FRAME = 5;
static constexpr int32_t PointsPerBlock = 5;
static constexpr float FrontierHeight = 0.5f;

Ref<FrontierLoader> FrontierLoader::_instance;

void FrontierLoader::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<SynTerritoryInfo>(this, &FrontierLoader::OnSynTerritoryInfo);
    SocketWorker::AddProtListener<TerritoryChanged>(this, &FrontierLoader::OnTerritoryChanged);
    SocketWorker::AddProtListener<NotifyRoleGangChange>(this, &FrontierLoader::OnNotifyRoleGangChange);
}

void FrontierLoader::Start()
{
    for (Signal<>* event :
         {&DiplomacyManager::Instance()->OnDiplomacyChange, &ShowNation.OnChange, &ShowKeyPoint.OnChange})
        event->Add(this, &FrontierLoader::Refresh);
}

// --- Whose land it is

void FrontierLoader::OnSynTerritoryInfo(const SynTerritoryInfo::Data& all)
{
    _lords = all.ters;
    _gangs.clear();
    // An owner without a camp stays out of _gangs, so LookOf gives none and no border is drawn for
    // him.
    for (const auto& [owner, gang] : all.gangs)
        if (const int32_t* camp = all.camps.Get(owner))
            _gangs[owner] = {gang, *camp};
        else
            Log::Error("Gang {} hasn't camp", owner);
    _isOld = true;
}

void FrontierLoader::OnTerritoryChanged(const TerritoryChanged::Data& change)
{
    // Single changes have nothing to apply to before the full list has come, and that list
    // replaces everything.
    if (!_lords) return;
    (*_lords)[change.id] = change.newOwnerId;
    _gangs[change.newOwnerId] = {change.newOwnerGangId, change.newOwnerCampId};
    _isOld = true;
}

void FrontierLoader::OnNotifyRoleGangChange(const NotifyRoleGangChange::Data& change)
{
    GangCamp* owner = _gangs.Get(change.roleId);
    if (!owner) return;
    // Only the gang is replaced; the camp stays as it was.
    owner->_gang = change.gangId;
    _isOld = true;
}

int32_t FrontierLoader::TerritoryOf(int32_t column, int32_t row)
{
    const MapDefine& map = TerrainDatabase::MapSet()->_map;
    const int32_t side = map._width;
    if (column < 0 || row < 0 || column >= side || row >= side) return 0;
    // Blocks are stored row by row: on a map 100 wide, column 3 of row 2 is entry 203. The cast
    // turns -1 into 65535, and an index past _keyPoints gives 0, which FindFrontiers takes as
    // nobody's land.
    const auto place = static_cast<uint16_t>(map._ters.at(column + static_cast<size_t>(row) * side));
    return place < map._keyPoints.size() ? map._keyPoints[place] : 0;
}

int64_t FrontierLoader::OwnerOf(int32_t column, int32_t row) const
{
    const int64_t* owner = _lords ? _lords->Get(TerritoryOf(column, row)) : nullptr;
    return owner ? *owner : 0;
}

bool FrontierLoader::IsOpenTo(const std::vector<int32_t>& domainNeedList, int32_t column, int32_t row) const
{
    // Before the owners are known, or without needs, every place counts as open.
    if (!_lords || domainNeedList.empty()) return true;
    const int64_t owner = OwnerOf(column, row);
    const GangCamp* known = _gangs.Get(owner);
    return DiplomacyManager::Instance()->GetRelationTypeFacilityShow(domainNeedList, owner, known ? known->_gang : -1);
}

// None for an owner of whom nothing is known yet.
std::optional<std::string> FrontierLoader::LookOf(int64_t owner) const
{
    const GangCamp* known = _gangs.Get(owner);
    if (!known) return std::nullopt;
    // The result is the name of the prefab that CreateOneBoundary loads.
    switch (DiplomacyManager::Instance()->GetDiplomacy(owner, known->_gang)) {
    case DiplomacyType::Owner:
        return "my";
    case DiplomacyType::Friend:
        return "al";
    case DiplomacyType::Enemy:
    case DiplomacyType::Surrender:
        return "en";
    default:
        return "ne";
    }
}

// --- Where the borders are

std::map<int64_t, std::vector<FrontierLoader::Frontier>> FrontierLoader::FindFrontiers(const LandOf& landOf) const
{
    // The sides of an owner's blocks, by where they begin; each goes round its block clockwise.
    std::map<int64_t, std::multimap<Corner, Corner>> sides;
    const int32_t side = TerrainDatabase::Side();
    for (int32_t y = _window.minRow; y <= _window.maxRow; y++)
        for (int32_t x = _window.minCol; x <= _window.maxCol; x++) {
            const int64_t owner = landOf(x, y);
            if (owner == 0) continue;
            // The edge of the map is no border.
            const auto add = [&](int32_t column, int32_t row, Corner from, Corner to) {
                const bool isInside = column >= 0 && row >= 0 && column < side && row < side;
                if (isInside && landOf(column, row) != owner) sides[owner].emplace(from, to);
            };
            // A lone block at (0, 0) gives (0, 1) to (1, 1), on to (1, 0), (0, 0) and back to (0,
            // 1), with the land on the right of the way. CreateOneBoundary relies on that side.
            add(x, y + 1, {x, y + 1}, {x + 1, y + 1});
            add(x + 1, y, {x + 1, y + 1}, {x + 1, y});
            add(x, y - 1, {x + 1, y}, {x, y});
            add(x - 1, y, {x, y}, {x, y + 1});
        }

    std::map<int64_t, std::vector<Frontier>> frontiers;
    for (auto& [owner, left] : sides) {
        // Those that nothing leads to come first: there the view cuts a border.
        std::set<Corner> reached;
        for (const auto& [from, to] : left)
            reached.insert(to);
        while (!left.empty()) {
            auto next = std::ranges::find_if(left, [&](const auto& each) { return !reached.contains(each.first); });
            // In a ring each corner is reached, so none stands out and it may start anywhere.
            if (next == left.end()) next = left.begin();
            Frontier frontier{next->first};
            while (next != left.end()) {
                // Copied, since the erase below destroys the element they come from.
                const Corner from = next->first, to = next->second;
                frontier.push_back(to);
                left.erase(next);
                // Where blocks touch at a corner, the right turn stays with the own block.
                const Corner right{to.first + (to.second - from.second), to.second - (to.first - from.first)};
                // Going from (0, 0) to (0, 1), the right turn leads to (1, 1). Without such a side
                // another that begins here is taken, and with none at all the border ends.
                const auto [first, last] = left.equal_range(to);
                next = std::find_if(first, last, [&](const auto& each) { return each.second == right; });
                if (next == last) next = first == last ? left.end() : first;
            }
            frontiers[owner].push_back(std::move(frontier));
        }
    }
    return frontiers;
}

// --- What is drawn

void FrontierLoader::Update()
{
    const auto camera = TerrainCamera::Instance();
    if (!_lords || !Ground::Instance() || camera->Moving()) return;
    const auto view = camera->CalculateVisibleRectInBasicBlock(0);
    // The window is wider than the view by FrontierPadding, so small moves of the camera need no
    // new borders.
    const bool hasLeft = view.minCol < _window.minCol || view.maxCol > _window.maxCol || view.minRow < _window.minRow ||
                         view.maxRow > _window.maxRow;
    // The exchange stands first so that the flag is cleared even when hasLeft alone would do;
    // otherwise the next frame would do the work again.
    if (std::exchange(_isOld, false) || hasLeft) UpdateFrontier();
    // Ribbons wait while level3 is busy; BuildList reports its own work as level4.
    if (!_buildList.empty() && !FrameUpdateManager::Instance().GetLevelState(UpdaterLevel::level3)) BuildList();
}

std::set<FrontierLoader::FrontierID> FrontierLoader::FindAll() const
{
    std::set<FrontierID> all;
    const auto add = [&](const std::string& look, std::vector<Frontier>& frontiers) {
        for (Frontier& frontier : frontiers)
            all.emplace(look, std::move(frontier));
    };
    // Borders between territories all get the look "in"; those between owners depend on the
    // relation.
    if (ShowKeyPoint.IsOn())
        for (auto& [territory, frontiers] : FindFrontiers(TerritoryOf))
            add("in", frontiers);
    if (ShowNation.IsOn())
        for (auto& [owner, frontiers] : FindFrontiers([this](int32_t x, int32_t y) { return OwnerOf(x, y); }))
            if (const auto look = LookOf(owner)) add(*look, frontiers);
    return all;
}

// What has not changed stays.
void FrontierLoader::UpdateFrontier()
{
    _window = TerrainCamera::Instance()->CalculateVisibleRectInBasicBlock(FrontierPadding);
    std::set<FrontierID> wanted = FindAll();
    std::erase_if(_frontierObjs, [&](const auto& shown) {
        // The erase does two things: it tells whether a shown border is still wanted, and takes it
        // out of wanted, so that just the missing ones are left for _buildList.
        if (wanted.erase(shown.first) > 0) return false;
        if (shown.second) shown.second->Destroy();
        return true;
    });
    _buildList.assign(wanted.begin(), wanted.end());
}

void FrontierLoader::BuildList()
{
    for (int32_t i = 0; i < BUILD_PER_FRAME && !_buildList.empty(); i++) {
        // An empty result is kept too, so the border counts as shown and isn't queued again while
        // it stays the same.
        _frontierObjs[_buildList.back()] = CreateOneBoundary(_buildList.back());
        _buildList.pop_back();
    }
    // True while ribbons are left, so the round that empties the list clears the level.
    FrameUpdateManager::Instance().SetState(UpdaterLevel::level4, !_buildList.empty());
}

Ref<Object> FrontierLoader::CreateOneBoundary(const FrontierID& id)
{
    const auto& [look, corners] = id;
    const auto prefab = ResourceLoader::LoadFromKernelBundle<Prefab>("Terrain", look + ".prefab");
    const Ref<Object> made = prefab ? prefab->Make(&Owner()) : Ref<Object>();
    const Ref<Ribbon> ribbon = made ? made->Get<Ribbon>() : Ref<Ribbon>();
    if (!ribbon) return made;
    // Beside the border, so that the neighbour's has room, and with corners that are cut. Both cut them alike: whoever
    // goes round the outside comes nearer to the corner.
    const float nearer = ribbon->width * std::tan(glm::radians(22.5f)) / TerrainDatabase::BlockSide;
    // FindFrontiers gives at least two corners, so there is at least one side to divide by.
    const size_t sides = corners.size() - 1;
    // The remainder lets the first side of a ring see the last one, and the last the first.
    const auto wayOf = [&](size_t side) {
        const Corner &from = corners[side % sides], &to = corners[side % sides + 1];
        return Vector2(to.first - from.first, to.second - from.second);
    };
    // Compares the two halves of the cross product: up (0, 1) and then left (-1, 0) compares 0
    // with -1 and is true.
    const auto turnsLeft = [](Vector2 way, Vector2 next) { return way.x * next.y > way.y * next.x; };
    std::vector<Vector2> points;
    for (size_t i = 0; i < sides; i++) {
        // The own land lies on the right of the way, so (way.y, -way.x) points into it.
        const Vector2 from(corners[i].first, corners[i].second), way = wayOf(i), inwards(way.y, -way.x);
        // The corners themselves get no point, which is what cuts them. A ribbon 8 wide on blocks
        // of 64 gives nearer = 8 * 0.414 / 64 = 0.052, so at left turns the points at 0.2 and 0.8
        // move to 0.148 and 0.852.
        for (int step = 1; step < PointsPerBlock; step++) {
            float part = static_cast<float>(step) / PointsPerBlock;
            if (step == 1 && turnsLeft(wayOf(i + sides - 1), way)) part -= nearer;
            if (step == PointsPerBlock - 1 && turnsLeft(way, wayOf(i + 1))) part += nearer;
            points.push_back((from + way * part) * TerrainDatabase::BlockSide + inwards * (ribbon->width / 2));
        }
    }
    // Equal first and last corners mean a ring; a border cut by the window or the map's edge stays
    // open. Update has made sure that there is a Ground.
    ribbon->SetPoints(Ground::Instance()->Lay(points, FrontierHeight), corners.front() == corners.back());
    return made;
}
