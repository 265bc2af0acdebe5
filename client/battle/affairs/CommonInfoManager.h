#pragma once

#include "client/names.h"
#include "client/shop/offers/QueueOffer.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/common/map.h"

#include <map>
#include <string>
#include <vector>

// What the player saw last in the window of internal affairs.
struct AffarisAutoSaveInfo {
    int32_t _selectType = 0; // its page; 0: none
    MapObjId _centre;        // whose buildings it showed
};

// What the client keeps of the player's internal affairs while no window shows them. It also knows the queue that the
// shop sells.
class CommonInfoManager : public Component, public QueueOffer {
public:
    static Ref<CommonInfoManager> Instance();

    void UpdateInternalAffarisStatu(int32_t statu) { _internalAffarisIsOpen = statu == 1; }
    bool GetInternalAffarisIsOpen() const { return _internalAffarisIsOpen; }
    // On the current battlefield.
    AffarisAutoSaveInfo& GetAutoSaveInfo();

    // Centre buildings that the server has marked for the player. The device keeps them until he has seen them.
    const std::vector<MapObjId>& GetInternalAffarisBuildPads() const { return _gInternalAffarisBuildPads; }
    Signal<> OnAffarisBuildPadChange;
    // Those of the battlefield that the player enters.
    void InitInternalAffarisBuildPads();
    void AddInternalAffarisBuildPads(const std::vector<MapObjId>& infos);
    void RemoveInternalAffarisBuildPads(const MapObjId& info);
    void ClearInternalAffarisBuildPads();

    // Queues in which such a centre builds on the current battlefield.
    static int32_t GetCurBattleHaveQueueNum(int32_t centerbuildId);
    // By weapon type: places for buildings around a centre, and the sign of what a building makes.
    const std::map<int32_t, int32_t>& GetCenterCityCanBuildNum();
    const std::map<int32_t, int32_t>& GetWeaponProductIds();

    static void SetFirstOpenAffaris();

protected:
    void OnCreate() override;

private:
    void SavePlayerprefInternalAffarisBuildPads() const;

    std::map<int32_t, AffarisAutoSaveInfo> _gAutoSaveInfo; // by battlefield
    std::vector<MapObjId> _gInternalAffarisBuildPads;
    std::map<int32_t, int32_t> _gCanBuildNum, _gWeaponProductIds;
    bool _internalAffarisIsOpen = false;
};
