/*
 * Sends the movable units to the tapped place. OnPick gathers start and destination for each unit,
 * and SendAll picks the message: one for each unit in a teaching battle, a batch for the queue, or
 * a batch to be carried out directly.
 */
#include "client/battle/commands/PickOrder.h"
#include "client/core/Session.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "protocol/messages/client/move.h"

// Goes to a place; the server finds the way.
class CmdMoveTo : public PickOrder {
public:
    CmdMoveTo() : PickOrder("MOVETO") {}

    void Run() override
    {
        ConfirmClearQueue([this] { PickOrder::Run(); });
    }

protected:
    void OnPick(MapTap& tap) override
    {
        std::vector<Shared<MoveBean>> moves;
        for (const PickInfo& unit : Movers()) {
            Vector2D place;
            if (!tap.FindPlace(unit, place)) continue; // the others go
            moves.push_back(Share(MoveBean{.id = unit._id, .curPos = StartOf(unit), .despos = place}));
        }
        // If no unit found a place, no way is shown and nothing is sent, but the order still
        // finishes.
        if (!moves.empty()) {
            ShowWay(tap, ArrowCreator::ArrowType::Blue);
            SendAll(std::move(moves));
        }
        Finish();
        Monitor::Move();
    }

private:
    static Vector2D StartOf(const PickInfo& unit)
    {
        if (!IsQueued()) return unit.LogicPos2D();
        // A queued move starts where the last one ends: if that path stops at (30, 40), so does
        // the unit's start, though it may still stand at (10, 10). Without a path QueueStart
        // decides.
        const ExecuteListBean* last = LastQueued(unit);
        return last && !last->pathList.empty() ? last->pathList.back() : QueueStart(unit);
    }

    static void SendAll(std::vector<Shared<MoveBean>> moves)
    {
        const MapId map = Game::Instance()->CurrentMapId();
        // Tested before the queue, so queueing changes nothing in a teaching battle.
        if (Session::IsTeachBattle) // its server knows no batches
            for (const auto& move : moves)
                Send<MoveFindPathReq>({.id = move->id, .mapId = map, .curpos = move->curPos, .despos = move->despos});
        else if (IsQueued())
            Send<AddExecuteListReqBatch>({.roleId = PlayerManager::MainPlayer()._id,
                                          .eventType = CommandId::Move,
                                          .moveMapId = map,
                                          .beans = std::move(moves)});
        else
            Send<MoveFindPathReqBatch>({.mapId = map, .beans = std::move(moves)});
    }
};
COMPONENT(CmdMoveTo);
