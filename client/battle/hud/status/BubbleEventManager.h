#pragma once

#include "client/battle/objects/Actor.h"
#include "client/names.h"
#include "protocol/messages/ls/bubble.h"

#include <list>

class PanelSceneSingleIcon;

// Small opportunities over the map's objects: taxes, affairs, gold, and the move of the capital. An icon stands over
// whatever the player can take. Between two offers an event cools down; then the server is asked for the next one.
class BubbleEventManager : public Component {
public:
    // None outside a battle.
    static Ref<BubbleEventManager> Instance() { return _instance; }

    // That of an object; the move of the capital belongs to none. None when there is no such event.
    const BubbleEvent* GetBubbleEvent(int32_t type, const MapObjId& id) const;
    static void RequestBubbleEventOprate(const BubbleEvent& event);

protected:
    void OnCreate() override;

private:
    struct BubbleEventTimer {
        BubbleEvent bubble;
        Ref<PanelSceneSingleIcon> panelSceneSingleIcon;
        Timer cooldown;
    };

    void RequestBubbleEvents();
    void OnBubbleEventRes(const BubbleEventRes::Data& reply);
    void OnBubbleEventOprateRes(const BubbleEventOprateRes::Data& reply);
    static void ShowGoods(const BubbleEventOprateRes::Data& reply);
    void Take(const BubbleEvent& event);
    void CoolDown(BubbleEventTimer& timer);
    void ShowIcon(BubbleEventTimer& timer);
    void OnActorEnter(Actor& actor);

    static Ref<BubbleEventManager> _instance;
    std::list<BubbleEventTimer> _bubbleList;
};
