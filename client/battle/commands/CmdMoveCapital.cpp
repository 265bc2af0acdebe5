/*
 * Offers to move the capital to the selected city while there is a bubble event for it. CanRun
 * accepts any such event that hasn't ended, whereas Run opens the cost box only for a triggered
 * one, and the request follows from that box.
 */
#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/hud/status/BubbleEventManager.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/design/Format.h"

// Makes another city the capital, for crystals, as often as the server allows it.
class CmdMoveCapital : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* city = Selected();
        return city && ActorKind::IsCity(city->_armyType) && !PlayerManager::Instance()->IsCapital(city->_id) &&
               FindMove(city->_id);
    }
    void Run() override
    {
        const PickInfo* city = Selected();
        const BubbleEvent* move = city ? FindMove(city->_id) : nullptr;
        // An event in another state passes CanRun, but here the order finishes without a question.
        if (move && move->state == BubbleEvent::State_Trigger) Ask(city->_id, *move);
        Finish();
    }

private:
    static const BubbleEvent* FindMove(const MapObjId& city)
    {
        const auto events = BubbleEventManager::Instance();
        const BubbleEvent* move = events ? events->GetBubbleEvent(BubbleEvent::Type_MoveCapital, city) : nullptr;
        // Null covers three cases: no manager, no event and an ended event. Callers need a single
        // test.
        return move && move->state != BubbleEvent::State_End ? move : nullptr;
    }
    // The event that everybody shares stays as it is.
    static void Ask(const MapObjId& city, BubbleEvent move)
    {
        move.id = city;
        // If the city's attributes aren't known, the question appears with an empty name.
        const auto known = PlayerManager::Instance()->GetCityAttr(city);
        UIManager::Instance()->ShowCrystalCostBox(
            ui::Format(Localization::Get("Goldmine_Tip"), {known ? known->name() : ""}), move.price,
            [move] { BubbleEventManager::RequestBubbleEventOprate(move); });
    }
};
COMPONENT(CmdMoveCapital);
