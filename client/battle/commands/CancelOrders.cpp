/*
 * Names the orders that end a special behaviour. They differ only in the number they cancel, and
 * CancelOrder sends it for each executor together with its kind of weapon.
 */
#include "client/battle/commands/BehaviorOrder.h"

class CmdAssaultCancel : public CancelOrder<MapObjState::SpecialBehavior1> {};
COMPONENT(CmdAssaultCancel);
// Has to be the number that CmdBomb sends. With SpecialBehavior1 the message would name the wrong
// behaviour.
class CmdBombCancel : public CancelOrder<MapObjState::SpecialBehavior2> {};
COMPONENT(CmdBombCancel);
class CmdCannonadeCancel : public CancelOrder<MapObjState::SpecialBehavior2> {};
COMPONENT(CmdCannonadeCancel);
class CmdCovertCancel : public CancelOrder<MapObjState::SpecialBehavior1> {};
COMPONENT(CmdCovertCancel);
class CmdGuardCancel : public CancelOrder<MapObjState::SpecialBehavior1> {};
COMPONENT(CmdGuardCancel);
class CmdGuardAirCancel : public CancelOrder<MapObjState::SpecialBehavior1> {};
COMPONENT(CmdGuardAirCancel);
class CmdPatrolCancel : public CancelOrder<MapObjState::SpecialBehavior1> {};
COMPONENT(CmdPatrolCancel);
class CmdSetupCancel : public CancelOrder<MapObjState::SpecialBehavior1> {};
COMPONENT(CmdSetupCancel);
class CmdStrategyMoveCancel : public CancelOrder<MapObjState::SpecialBehavior1> {};
COMPONENT(CmdStrategyMoveCancel);
