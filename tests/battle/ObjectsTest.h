#pragma once

#include "client/battle/nuclear/NuclearAnnouncementManager.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/objects/OrderQueues.h"
#include "client/session/player/PlayerManager.h"
#include "config/tables/entry.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"

// A battlefield without ground: the map server's messages come from the test's hand.
class ObjectsTest : public ClientTest {
protected:
    static constexpr int64_t Me = 7, Foe = 9;

    ObjectsTest()
    {
        // The buttons of whatever goes on today would stand where fingers tap the map.
        Content::SetRows<TEntryIndex>({});
        PlayerManager::MainPlayer()._id = Me;
        const auto scene = Object::Make("battle");
        scene->Add<DiplomacyManager>();
        scene->Add<ActorManager>();
        scene->Add<OrderQueues>();
        scene->Add<NuclearAnnouncementManager>();
        Settle();
    }

    static MapObjId Id(int64_t owner, int32_t instance = 1) { return {.owner = owner, .instance = instance}; }
    // A tank company, of some weapon of content/, on its way if it has one.
    static EnterAttr Unit(const MapObjId& id, Vector2D position, int32_t weapon = 1003)
    {
        EnterAttr unit{.id = id, .level = 1, .curpos = position, .curposOnRoad = false, .lastUpdateTime = 1000};
        unit.objAttr = {.speed = 10, .viewRadius = 50, .coliRadius = 3, .weaType = weapon, .curHp = 100, .maxHp = 100};
        unit.objAttr.curState.value = 1 << MapObjState::IDLE;
        return unit;
    }
    void Enter(const std::vector<EnterAttr>& units)
    {
        MoveToEnter::Data enter;
        for (const EnterAttr& unit : units)
            enter.enterList.push_back(Share(unit));
        Tell(enter);
        Settle();
    }
    template <class Body>
    void Tell(const Body& body)
    {
        server.Send(body, NetChannelType::Battle);
        Settle();
    }

    static Ref<Actor> Find(const MapObjId& id) { return ActorManager::Instance()->TryGetActor(id); }
    // How far from a point it stands.
    static float Off(const MapObjId& id, Vector2 point)
    {
        const Vector3 place = Find(id)->TransformPos();
        return glm::distance(Vector2(place.x, place.z), point);
    }
};
