/*
 * Gives up the selected city by a request to the server once the player has agreed. CanRun rules
 * out the teaching battle, one particular battle, cities being built or changed, and gang cities
 * whose place doesn't allow it. Run asks in words that differ for a gang's city.
 */
#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/boxes/OkOrNo.h"
#include "config/tables/territory.h"
#include "protocol/messages/ls/gang_goods.h"

// Gives a city up, after a question.
class CmdCityDrop : public BuildingOrder {
public:
    bool CanRun() override
    {
        if (Session::IsTeachBattle) return false;
        const PickInfo* city = Selected();
        // With nothing selected there is no city to object to; Run then merely finishes.
        if (!city) return true;
        constexpr int32_t WithoutCityDrop = 180;
        if (IsOneOf(*city, {MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying,
                            MapObjState::RebuildingToDistrict, MapObjState::RebuildingToCity}) ||
            CurrentBattle::Id() == WithoutCityDrop)
            return false;
        return !IsMyGangCity(*city) || MayGangDrop(*city);
    }
    void Run() override
    {
        if (const PickInfo* city = Selector::Instance()->ActiveSelection()) {
            const bool isGangs = IsMyGangCity(*city);
            Confirm(
                this, isGangs ? "DROP_GANG_AREA_TITLE" : "DROP_AREA_TITLE",
                Localization::Get(isGangs ? "DROP_GANG_AREA" : "DROP_AREA"),
                [id = city->_id] {
                    // Works on a copy of the id, since the selection may have changed by the time
                    // the player answers.
                    PlaySound("action_build_destroy");
                    Send<AbandonCityAndMiracleToNpcReq>({.id = id});
                },
                OkOrNo);
        }
        Finish();
    }

private:
    static bool IsMyGangCity(const PickInfo& city)
    {
        // A player with no entries in _cityinfos gets false here whoever owns the city, so the
        // gang's rule and wording don't apply.
        return !PlayerManager::MainPlayer()._cityinfos.empty() && ActorKind::IsMyGangId(city._id.owner);
    }
    // The map's rules for the place say so.
    static bool MayGangDrop(const PickInfo& city)
    {
        const MapDataEditor* rules = GameUtils::GetMapData(city.LogicPos2D());
        return rules && rules->cityRule != 0 && rules->giveupType != 0;
    }
};
COMPONENT(CmdCityDrop);
