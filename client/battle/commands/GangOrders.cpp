#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/Centres.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/goods/CostList.h"
#include "client/ui/panels/UIManager.h"
#include "config/GoodType.h"
#include "config/tables/building.h"
#include "config/tables/territory.h"
#include "protocol/messages/ls/army_city.h"
#include "protocol/messages/ls/gang_goods.h"
#include "toolkit/widgets/RichText.h"

// What a player does with cities and wonders for his alliance. Whatever ends in a question goes to the object that was
// selected when it was asked.
class GangOrder : public BuildingOrder {
protected:
    // Something is being done to it, or it is a ruin.
    static bool IsBusy(const PickInfo& pick)
    {
        if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(pick._id))
            return IsOneOf(pick, {MapObjState::RUIN}) || !actor->Attr().objAttr.curState.processes.empty();
        return IsOneOf(pick, {MapObjState::RUIN, MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying,
                              MapObjState::RebuildingToCity, MapObjState::RebuildingToDistrict});
    }
    // The map has no rules of its own for the place.
    static bool IsOrdinaryPlace(const PickInfo& pick)
    {
        const MapDataEditor* rules = GameUtils::GetMapData(pick.LogicPos2D());
        return !rules || rules->cityRule < 1;
    }
    // Shows what the building costs on this battlefield. Without a price there is none.
    void AskForCost(const MapObjId& city, int32_t building, const char* title, const char* text,
                    std::function<void()> confirmed)
    {
        constexpr int32_t FirstLevel = 1;
        const BuildingCost* cost = Config<TBuildingCost>().Get({CurrentBattle::Id(), building, FirstLevel});
        if (!cost) return;
        const PlayerInfo& player = PlayerManager::MainPlayer();
        std::vector<ConsumeData> costs = GameUtils::GetCostListByCost(*cost, player.TryGetCityInfo(city).get());
        for (ConsumeData& each : costs)
            if (each.GoodType == GT_MONEY) each.OwnerCount = player._money; // no city keeps money
        // An ally may have begun meanwhile, and nobody gives back what it costs.
        const auto ifStillOffered = [self = Ref(this), confirmed = std::move(confirmed)] {
            if (self && self->CanRun()) confirmed();
        };
        UIManager::Instance()->ShowConsumeDialog(Localization::Get(title), Localization::Get(text), costs,
                                                 EShowStyle::e_confirmAndCancel, Localization::Get("MESSAGEBOX_YES"),
                                                 Localization::Get("MESSAGEBOX_NO"), ifStillOffered);
    }
};

// Turns a city into one of the alliance.
class CmdGangCityCreate : public GangOrder {
public:
    bool CanRun() override
    {
        const PickInfo* city = Selected();
        if (!city) return true;
        return !Session::IsTeachBattle &&
               !IsOneOf(*city, {MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying,
                                MapObjState::RUIN, MapObjState::RebuildingToDistrict, MapObjState::RebuildingToCity});
    }
    void Run() override
    {
        const PlayerInfo& player = PlayerManager::MainPlayer();
        if (player._ganId < 1)
            Warn("NOT_JOIN_GANG");
        else if (player._cities.size() < 2)
            Warn("GANG_CITY_NEED_2_CITY");
        else if (const PickInfo* city = Selector::Instance()->ActiveSelection())
            AskForCost(city->_id, Centre::GangCity, "GAMEUNITFUNC_GANG_CITY_CREATE", "CREATE_CB_TO_GANG_CITY",
                       [id = city->_id] {
                           Monitor::RebuiltGangCity();
                           Send<CreateGangCityReq>({.id = id});
                       });
        Finish();
    }

private:
    static void Warn(const char* text) { Tell("WARNING", Localization::Get(text)); }
};
COMPONENT(CmdGangCityCreate);

// Builds a wonder of the alliance.
class CmdGangMiracleCreate : public GangOrder {
public:
    bool CanRun() override
    {
        const PickInfo* place = Selected();
        return !place || (IsOrdinaryPlace(*place) && !IsBusy(*place));
    }
    void Run() override
    {
        const PickInfo* place = Selector::Instance()->ActiveSelection();
        if (place && place->IsObject())
            AskForCost(place->_id, Centre::GangMiracle, "GAMEUNITFUNC_GANG_MIRACLE_CREATE", "CREATE_CB_TO_GANG_MIRACLE",
                       [id = place->_id] { Send<CreateGangMiracleReq>({.id = id}); });
        Finish();
    }
};
COMPONENT(CmdGangMiracleCreate);

// Makes a stronghold of the place.
class CmdGangMiracleUse : public GangOrder {
public:
    bool CanRun() override { return !Selected() || !IsBusy(*Selected()); }
    void Run() override
    {
        constexpr int32_t Stronghold = 2006; // of the weapons
        const PickInfo* place = Selector::Instance()->ActiveSelection();
        if (place && place->IsObject())
            Confirm(
                this, "",
                ui::RichText::Format(Localization::Get("CREATE_CB_TO_CENTER"),
                                     {Localization::Get("ARMYTYPE_STRONGHOLD")}),
                [id = place->_id] { Send<CreateCenterBuildingReq>({.type = Stronghold, .targetId = id}); }, OkOrNo);
        Finish();
    }
};
COMPONENT(CmdGangMiracleUse);

// Gives a city or a wonder of the alliance back to its player.
class CmdGangCityMiracleBack : public GangOrder {
public:
    bool CanRun() override { return !Selected() || !IsBusy(*Selected()); }
    void Run() override
    {
        const PickInfo* building = Selector::Instance()->ActiveSelection();
        if (building && building->IsObject())
            Confirm(
                this, "GAMEUNITFUNC_GANG_CITY_MIRACLE_BACK", Localization::Get("GANG_CITY_MIRACLE_GIVE_BACK"),
                [id = building->_id] { Send<ReturnCityAndMiracleToRoleReq>({.id = id}); }, OkOrNo);
        Finish();
    }
};
COMPONENT(CmdGangCityMiracleBack);

// Shows the officers of the alliance.
class CmdGangOfficer : public GangOrder {
public:
    bool CanRun() override
    {
        if (Session::IsTeachBattle) return false;
        const PickInfo* building = Selected();
        return !building ||
               (IsOrdinaryPlace(*building) &&
                !IsOneOf(*building, {MapObjState::RUIN, MapObjState::Buiding, MapObjState::RebuildingToCity,
                                     MapObjState::RebuildingToDistrict, MapObjState::Destroying}));
    }
    void Run() override
    {
        constexpr int32_t GangOfficers = 2; // the tab
        UIManager::Instance()->OpenPanel("PanelOfficerMain", GangOfficers, int64_t{0});
        Finish();
    }
};
COMPONENT(CmdGangOfficer);

// The table has a button for it; there is nothing behind it.
class CmdReinforce : public GangOrder {
public:
    bool CanRun() override
    {
        const PickInfo* building = Selected();
        return !building || !ActorManager::Instance()->TryGetActor(building->_id) ||
               !IsOneOf(*building, {MapObjState::Buiding});
    }
    void Run() override { Finish(); }
};
COMPONENT(CmdReinforce);
