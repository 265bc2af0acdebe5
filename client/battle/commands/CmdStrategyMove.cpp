#include "client/battle/commands/PickOrder.h"
#include "client/session/scenes/Game.h"
#include "protocol/messages/client/move.h"

// Marches a long way: fast, but not ready to fight.
class CmdStrategyMove : public PickOrder {
public:
    CmdStrategyMove() : CmdStrategyMove("STRATEGYMOVE") {}

protected:
    explicit CmdStrategyMove(const char* word) : PickOrder(word) {}

    void OnPick(MapTap& tap) override
    {
        for (const PickInfo& unit : Movers())
            Send<MoveFindPathReq>({.id = unit._id,
                                   .mapId = Game::Instance()->CurrentMapId(),
                                   .curpos = unit.LogicPos2D(),
                                   .despos = tap.Spread(),
                                   .type = 1});
        ShowWayToGround(tap, ArrowCreator::ArrowType::Blue);
        Finish();
    }
};
COMPONENT(CmdStrategyMove);

// The same with other words: aircraft fly, they don't march.
class CmdStrategyMove2 : public CmdStrategyMove {
public:
    CmdStrategyMove2() : CmdStrategyMove("STRATEGYMOVE2") {}
};
COMPONENT(CmdStrategyMove2);
