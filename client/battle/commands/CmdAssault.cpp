#include "client/battle/commands/PickOrder.h"
#include "client/session/scenes/Game.h"
#include "client/ui/boxes/Confirm.h"
#include "protocol/messages/client/attack.h"

// Storms towards a place and fights whatever is on the way.
class CmdAssault : public PickOrder {
public:
    CmdAssault() : PickOrder("ASSAULT") {}

protected:
    void OnPick(MapTap& tap) override
    {
        const std::vector<PickInfo> attackers = Attackers();
        if (attackers.empty()) return Finish(); // the player has read why
        for (const PickInfo& unit : attackers)
            Send<AttackToReq>(
                {.id = unit._id, .mapId = Game::Instance()->CurrentMapId(), .dest = tap.Spread(), .type = 1});
        ShowWayToGround(tap, ArrowCreator::ArrowType::Red);
        if (tap.IsAtPeace()) Tell("ATTACK_AT_PEACE");
        if (tap.IsOnShield()) Tell("101476");
        Finish();
    }
    bool IsFor(const PickInfo& pick) const override { return MapTap::IsFoe(pick); }
};
COMPONENT(CmdAssault);
