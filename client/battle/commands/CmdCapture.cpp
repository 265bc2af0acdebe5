/*
 * Sends a single unit to occupy a city, or opens the capture panel if the active selection is a
 * city itself. Run separates the two cases and leaves troops to the picking of the base class,
 * which hands the tap to OnPick. There a city is looked for near the tap, one executor is chosen,
 * and SendTo queues the order or sends it.
 */
#include "client/battle/cities/PanelCaptureMain.h"
#include "client/battle/commands/PickOrder.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/select/CommandConfig.h"
#include "client/battle/select/SelectHandler.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "protocol/messages/ls/army_order.h"

#include <algorithm>

// Takes a city. The nearest of the selected units goes, if possible one that doesn't take another.
class CmdCapture : public PickOrder {
public:
    CmdCapture() : PickOrder("CAPTURE") {}

    // A box around a fight may begin with somebody else's troop.
    bool CanRun() override { return std::ranges::any_of(Selector::Instance()->Selections(), IsOfferedFor); }
    void Run() override
    {
        const PickInfo* active = Selector::Instance()->ActiveSelection();
        if (!active || !ActorKind::IsCenterBuildingTp(active->_armyType)) return PickOrder::Run();
        if (Actor::CanActorBeCaptured(ActorManager::Instance()->TryGetActor(active->_id)))
            UIManager::Instance()->AddPopupPanel<PanelCaptureMain>()->SetData(*active);
        else
            Tell("Panelcapture_MsgBox2_Title", Localization::Get("Panelcapture_MsgBox2_Msg_2"), "MsgBox_OK");
        Finish();
    }

protected:
    void OnPick(MapTap& tap) override
    {
        const Ref<Actor> city = FindCity(tap);
        // Returns without finishing, so a tap beside any city leaves the order running for another
        // try.
        if (!city) return;
        // Pairs compare their first part first, and false comes before true. A free unit 200 away
        // is thus chosen over one 50 away that is already occupying; distance decides only between
        // units alike in this.
        const auto away = [&](const PickInfo& unit) {
            return std::pair(ActorKind::MatchState(unit._state, MapObjState::Occupying),
                             glm::distance(unit.LogicPos(), city->TransformPosLogic()));
        };
        Monitor::Occupy(city->WeaponType());
        SendTo(*std::ranges::min_element(Executors(), {}, away), city->Id());
        SelectHandler::Instance()->ClearFlagTarget();
        Finish();
    }
    bool IsFor(const PickInfo& pick) const override { return ActorKind::IsCenterBuildingTp(pick._armyType); }

private:
    // Units that can, and a city that others hold.
    static bool IsOfferedFor(const PickInfo& pick)
    {
        if (!pick.IsObject() || !CommandConfig::ContainsMapObjCommands(pick._armyType, pick._state, CommandId::Capture))
            return false;
        const DiplomacyType relation = pick.GetDiplomacy();
        return ActorKind::IsCenterBuildingTp(pick._armyType)
                   ? relation != DiplomacyType::Owner && relation != DiplomacyType::Friend
                   : relation == DiplomacyType::Owner;
    }
    static Ref<Actor> FindCity(const MapTap& tap)
    {
        // The search covers a wider range than what counts: a city must lie less than 30 from the
        // first pick, so one at 40 is found but refused. Height is left out, and the y of a server
        // position is compared with the z of the place.
        constexpr int32_t Around = 128;
        constexpr float Reach = 30;
        const Vector3 place = tap.picks.front()._logicPos;
        Ref<Actor> city;
        ActorManager::Instance()->ForeachActorInRange(place, Around, [&](Actor& actor) {
            const Vector2D& at = actor.ServerPosLogic();
            if (!actor.IsCenterBuilding() || glm::distance(Vector2(at.x, at.y), Vector2(place.x, place.z)) >= Reach)
                return false;
            city = &actor;
            return true;
        });
        return city;
    }
    static void SendTo(const PickInfo& unit, const MapObjId& city)
    {
        if (!IsQueued()) return Send<OccupyReq>({.srcid = unit._id, .dstid = city});
        Queue(CommandId::Capture, unit, {.targetId = city, .roleId = Session::RoleId()});
    }
};
COMPONENT(CmdCapture);
