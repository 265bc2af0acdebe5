#pragma once

#include "client/battle/camera/TerrainCamera.h"
#include "engine/object/Object.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/territory.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

// Draws the borders of all land that somebody owns, in the colour of what the owner is to the player.
class FrontierLoader : public Component {
public:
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

    // 0 for nobody.
    int64_t OwnerOf(int32_t column, int32_t row) const;
    std::optional<std::string> LookOf(int64_t owner) const;
    std::map<int64_t, std::vector<Frontier>> FindFrontiers() const;
    void UpdateFrontier();
    void BuildList();
    Ref<Object> CreateOneBoundary(const FrontierID& id);

    void OnSynTerritoryInfo(const SynTerritoryInfo::Data& all);
    void OnTerritoryChanged(const TerritoryChanged::Data& change);
    void OnNotifyRoleGangChange(const NotifyRoleGangChange::Data& change);
    void OnDiplomacyChange() { isOld = true; }

    // The owner of each territory, and to whom each owner belongs.
    Map<int32_t, int64_t> _lords;
    Map<int64_t, GangCamp> _gangs;
    TerrainCamera::Blocks window;
    bool isOld = false;
    std::map<FrontierID, Ref<Object>> _frontierObjs;
    std::vector<FrontierID> _buildList;
};
