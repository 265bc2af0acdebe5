// Who can cross what, and the territories that have rules of their own.

#include "client/battle/map/TerrainDatabase.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/map.h"
#include "config/tables/territory.h"
#include "engine/Log.h"
#include "engine/ProfileScope.h"
#include "engine/maths/Random.h"

#include <cmath>
#include <numbers>
#include <set>
#include <sstream>

namespace {

constexpr int32_t CannotPass = 19;

// The rows of a text table of numbers: it has a header, and ends at an empty line.
std::vector<std::vector<int32_t>> ReadRows(const std::string& name)
{
    std::vector<std::vector<int32_t>> rows;
    const auto file = ResourceLoader::LoadFromKernelBundle<TextAsset>("Map", name);
    // A missing file reads like an empty one: no rows, and the error below.
    std::istringstream lines(file ? file->bytes : "");
    std::string line;
    std::getline(lines, line);
    while (std::getline(lines, line)) {
        // Files with Windows line ends leave this character behind. With it the empty line at the
        // end would not look empty.
        if (line.ends_with('\r')) line.pop_back();
        if (line.empty()) break;
        rows.push_back(config::ReadInts(line, ';'));
    }
    if (rows.empty()) Log::Once(LogLevel::Error, "There is nothing in " + name);
    return rows;
}

// Army types and the kinds of ground that they can cross.
using Passable = std::set<std::pair<int32_t, int32_t>>;

// Joins two tables over the number they share. An army row 5;2 and a ground row 2;7;1 together let
// army type 5 cross ground type 7. Ground rows whose third number is not 1, and rows that are too
// short, add nothing.
Passable LoadPassability()
{
    const auto armies = ReadRows("army_path.csv");
    Passable passable;
    for (const auto& ground : ReadRows("path_passability.csv")) {
        if (ground.size() < 3 || ground[2] != 1) continue;
        for (const auto& army : armies)
            if (army.size() >= 2 && army[1] == ground[0]) passable.emplace(army[0], ground[1]);
    }
    return passable;
}

}

bool TerrainDatabase::CanPass(int32_t armyType, int32_t passabilityType)
{
    static Passable passable;
    // Read at the first question and then kept. While the tables yield nothing, each call tries
    // again.
    if (passable.empty()) passable = LoadPassability();
    return passable.contains({armyType, passabilityType});
}

bool GameUtils::CanPass(const Vector2D& point, int32_t armyType)
{
    // The test for the map comes first, so the kind of ground is only asked for inside it.
    return TerrainDatabase::IsInside(point) &&
           TerrainDatabase::CanPass(armyType, TerrainDatabase::getPassabilityType({point.x, 0, point.y}));
}

Vector2D GameUtils::RandomPlace(const Vector2D& point, float radius)
{
    std::uniform_real_distribution<float> share;
    // The root spreads the places evenly over the circle; without it they would crowd in the
    // middle. A share of 0.25 gives half the radius, within which a quarter of the area lies.
    const float turn = share(Chance()) * 2 * std::numbers::pi_v<float>, away = radius * std::sqrt(share(Chance()));
    return {point.x + away * std::cos(turn), point.y + away * std::sin(turn)};
}

bool GameUtils::CheckCanPass(const Vector2D& point, int32_t armyType, float tolerance, Vector2D& place)
{
    // One random try, not a search. The place and eight points around it, one tolerance apart,
    // must all be passable. The result must not be the same variable as the point, which is needed
    // again on failure.
    place = RandomPlace(point, tolerance);
    bool isFree = true;
    for (int x = -1; x <= 1; x++)
        for (int y = -1; y <= 1; y++)
            isFree = isFree &&
                     CanPass({place.x + static_cast<float>(x) * tolerance, place.y + static_cast<float>(y) * tolerance},
                             armyType);
    if (isFree) return true;
    // Without a tolerance all nine points are the same and the place is the wished one, so the
    // player is told. With one, the failure is silent.
    if (tolerance == 0) ErrCodeManager::ShowServerError(CannotPass);
    place = point;
    return false;
}

int32_t GameUtils::GetTerrainId(const Vector2D& point)
{
    const MapDataSet* map = TerrainDatabase::MapSet();
    int32_t nearest = 0;
    float least = INFINITY;
    for (const int32_t id : map ? map->_map._keyPoints : std::vector<int32_t>()) {
        const Vector2 place = TerrainDatabase::PlaceOf(id) * TerrainDatabase::BlockSide;
        const float distance = std::hypot(place.x - point.x, place.y - point.y);
        // Of two key points equally far away the earlier in the list wins. Without a map or key
        // points the answer stays 0.
        if (distance >= least) continue;
        least = distance;
        nearest = id;
    }
    return nearest;
}

const MapDataEditor* GameUtils::GetMapData(const Vector2D& point)
{
    const ProfileScope scope("GameUtils.GetMapData");
    const int32_t battle = CurrentBattle::Id();
    const InitGConfig* settings = Config<TInitGConfig>().Get(battle);
    const Battlefield* battlefield = Config<TBattlefield>().Get(battle);
    // Checked before GetTerrainId, which goes through all key points.
    if (!settings || settings->specialCity != 1 || !battlefield) return nullptr;
    return Config<TMapDataEditor>().Get({battlefield->mapFile(), GetTerrainId(point)});
}
