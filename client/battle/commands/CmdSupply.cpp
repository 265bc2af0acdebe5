/*
 * Opens the supply window for a city and, if the player chooses an air drop there, waits for him
 * to pick the target city. Run hands the window two answers: one finishes the order, the other
 * moves it on to StartAirDrop. From then on each selection comes to OnSelecting until a fitting
 * city is picked, and Stop takes that handler off again. The source and the allies switch are kept
 * in members between these steps.
 */
#include "client/battle/affairs/PanelInternalAffarisBuild.h"
#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/supply/PanelTroopSupplyMain.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/UIManager.h"
#include "protocol/messages/ls/supply.h"
#include "toolkit/widgets/RichText.h"

#include <optional>

// A city fills up the troops around it, or drops supplies over another city, which the player then picks.
class CmdSupply : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* city = Selected();
        return !city || !IsOneOf(*city, {MapObjState::RUIN, MapObjState::Buiding, MapObjState::RebuildingToCity,
                                         MapObjState::RebuildingToDistrict, MapObjState::Destroying});
    }
    void Run() override;
    void Stop() override;

private:
    void StartAirDrop(const MapObjId& source, bool hasAllies);
    void OnSelecting(const std::vector<PickInfo>& picks);

    // Set by StartAirDrop, before the handler that reads it is added.
    MapObjId _source;
    bool _bHasAllies = false;
};
COMPONENT(CmdSupply);

// Of those out of view the list of the player's buildings tells, and what is known of his cities.
static std::optional<int32_t> LevelOf(const MapObjId& city)
{
    // An actor in view comes first, then the building list, then the player's own cities; no level
    // at all makes Run give up.
    if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(city)) return actor->InstLevel();
    if (const CurrBuildInfo* known = PanelInternalAffarisBuild::Find(city)) return known->level;
    const Shared<CityInfo> own = PlayerManager::MainPlayer().TryGetCityInfo(city);
    return own ? std::optional(own->level) : std::nullopt;
}

void CmdSupply::Run()
{
    const PickInfo* city = Selector::Instance()->ActiveSelection();
    const auto level = city ? LevelOf(city->_id) : std::nullopt;
    // The level is tested first: it is empty without a selection, so city is not null on the right
    // of the or.
    if (!level || !ActorKind::IsCenterBuildingTp(city->_armyType)) return Finish();
    // The window can outlive the order, so both answers test this reference before they use it.
    const Ref<CmdSupply> self = this;
    UIManager::Instance()->AddPopupPanel<PanelTroopSupplyMain>()->SetData(
        city->_id, *level,
        [self] {
            if (self) self->Finish();
        },
        [self, id = city->_id](bool hasAllies) {
            if (self) self->StartAirDrop(id, hasAllies);
        });
}

void CmdSupply::StartAirDrop(const MapObjId& from, bool hasAllies)
{
    // If the order has ended meanwhile, its Stop has already run, and a handler added now would
    // stay behind.
    if (!IsRunning()) return;
    _source = from;
    _bHasAllies = hasAllies;
    Selector::Instance()->OnSelecting.Add(this, &CmdSupply::OnSelecting);
    CommandManager::Instance()->EnableCancel(Localization::Get("GAMEUNITFUNC_SUPPLY_TIP"),
                                             Localization::Get("GAMEUNITFUNC_SUPPLY_DETAIL"));
}

void CmdSupply::Stop()
{
    // Also runs when the window was closed before any air drop began, with no handler added.
    if (const auto selector = Selector::Instance()) selector->OnSelecting.Remove(this, &CmdSupply::OnSelecting);
}

// Other objects may be looked at meanwhile.
void CmdSupply::OnSelecting(const std::vector<PickInfo>& picks)
{
    // Returning without Finish keeps the order waiting for the next pick.
    if (!ActorKind::IsCenterBuildingTp(picks.front()._armyType) || picks.front()._name.empty()) return;
    // The answer carries copies of both ids and the switch, because Finish below ends the order
    // while the question is still open.
    Confirm(
        this, "WARNING", ui::RichText::Format(Localization::Get("AIRDROP_SUPPLY_TARGET_TER"), {picks.front()._name}),
        [from = _source, to = picks.front()._id, hasAllies = _bHasAllies] {
            Monitor::AirDropSupply();
            Send<StartSpecialSupplyReq>({.aliesToggle = hasAllies, .srcId = from, .dstId = to});
        },
        OkOrNo);
    Finish();
}
