#pragma once

#include "client/battle/camera/TerrainCamera.h"
#include "client/session/battlefield/MapSwitch.h"
#include "engine/object/Object.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/territory.h"

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

// Draws the borders of all land that somebody owns, in the colour of what the owner is to the player, and those of the
// single territories.
class FrontierLoader : public Component {
public:
    static Ref<FrontierLoader> Instance() { return _instance; }

    static inline MapSwitch &ShowNation = MapSwitches::Nation, &ShowKeyPoint = MapSwitches::KeyPoint;

    // Whether a facility that needs one of these kinds of land may stand on a block.
    bool IsOpenTo(const std::vector<int32_t>& domainNeedList, int32_t column, int32_t row) const;

    void Update() override;

protected:
    void OnCreate() override;
    void Start() override;

private:
    struct GangCamp {
        int64_t _gang;
        int32_t _camp;
    };
    // Column and row of a corner of blocks.
    using Corner = std::pair<int32_t, int32_t>;
    // Along the corners, with the owner's land on the right. A closed one ends where it begins.
    using Frontier = std::vector<Corner>;
    // With the name of its look.
    using FrontierID = std::pair<std::string, Frontier>;

    // To what a block belongs; 0 for nothing.
    using LandOf = std::function<int64_t(int32_t column, int32_t row)>;

    static int32_t TerritoryOf(int32_t column, int32_t row);
    int64_t OwnerOf(int32_t column, int32_t row) const;
    std::optional<std::string> LookOf(int64_t owner) const;
    std::map<int64_t, std::vector<Frontier>> FindFrontiers(const LandOf& landOf) const;
    std::set<FrontierID> FindAll() const;
    void UpdateFrontier();
    void BuildList();
    Ref<Object> CreateOneBoundary(const FrontierID& id);

    void OnSynTerritoryInfo(const SynTerritoryInfo::Data& all);
    void OnTerritoryChanged(const TerritoryChanged::Data& change);
    void OnNotifyRoleGangChange(const NotifyRoleGangChange::Data& change);
    void Refresh() { _isOld = true; }

    static Ref<FrontierLoader> _instance;

    // The owner of each territory, and to whom each owner belongs. None until the server has told them all.
    std::optional<Map<int32_t, int64_t>> _lords;
    Map<int64_t, GangCamp> _gangs;
    TerrainCamera::Blocks _window;
    bool _isOld = false;
    std::map<FrontierID, Ref<Object>> _frontierObjs;
    std::vector<FrontierID> _buildList;
};
