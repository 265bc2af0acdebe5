/*
 * Checks the panels and marks that float over buildings on the map: offers on ruins, the sign of
 * an attackable city, city levels, idle marks and the mark for a possible upgrade. Each test
 * enters buildings, changes their state or tells a server message, lets a moment pass and looks
 * for the panel through Over or for a child object of the presenter. Several steps build on the
 * state that the one before left behind.
 */
#include "client/battle/camera/Zoom.h"
#include "client/battle/marks/PanelGangMarking.h"
#include "client/battle/view/PanelBuildingStateShown.h"
#include "client/battle/view/PanelCenterCityLevel.h"
#include "client/battle/view/PanelCityHeadState.h"
#include "client/battle/view/PanelSceneListIcon.h"
#include "client/core/ConfigSets.h"
#include "config/tables/battlefield.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/relation.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/OnMap.h"

class BuildingsTest : public OnMap {
protected:
    static constexpr int32_t City = 2005, Works = 2002, Camp = 2001;

    template <class Panel>
    static Ref<Panel> Over(const MapObjId& id)
    {
        // A panel that is missing and one whose object is inactive both give an empty reference,
        // so a test for absence accepts either.
        const auto panel = Find(id)->Owner().GetBelow<Panel>();
        return panel && panel->Owner().IsActive() ? panel : Ref<Panel>();
    }
};

TEST_F(BuildingsTest, RuinsOfferWhatThePlayerCanDoWithThem)
{
    Enter({Unit(Id(Me), {1100, 1700}, City), Unit(Id(Me, 2), {1140, 1700}, Camp), Unit(Id(Foe), {1200, 1700}, City)});
    Find(Id(Foe))->SetExposed(true);
    const struct {
        MapObjId id;
        int32_t state;
        const char* offer;
    } cases[] = {
        {Id(Me), MapObjState::RUIN, "pacify"},        {Id(Me, 2), MapObjState::RUIN, "rebuild"},
        {Id(Foe), MapObjState::RUIN, "capture"},      {Id(Me), MapObjState::Pacifying, ""},
        {Id(Foe), MapObjState::Pacifying, "capture"}, {Id(Foe), MapObjState::IDLE, ""},
    };
    // The rows run in order on the same three buildings, so they also check that an offer goes
    // away: the player's city first shows "pacify", and nothing once that is under way. A foe's
    // city can still be captured then, until it is idle.
    for (const auto& [id, state, offer] : cases) {
        Find(id)->SetState(1 << state);
        Pass(0.1);
        const auto icon = Over<PanelCityHeadState>(id);
        EXPECT_EQ(icon ? icon->Panel->GetController("type")->GetSelectedPage() : "", offer)
            << id.owner << " " << id.instance << " in state " << state;
    }
}

TEST_F(BuildingsTest, AnAttackableCityIsMarkedForAsLongAsItIs)
{
    // The rows are copied and just one field of the first is changed, so the other settings keep
    // their values when the table is replaced.
    auto settings = Config<TInitGConfig>()._data;
    settings.front().neighborAttack = 1;
    Content::SetRows<TInitGConfig>(settings);
    // On a city's land there are no other signs.
    Enter({Unit(Id(Foe), {928, 1952}, City)});
    Find(Id(Foe))->SetExposed(true);
    Pass(0.1);
    EXPECT_FALSE(Over<PanelSceneListIcon>(Id(Foe)));
    Tell(ChangeViewRes::Data{.canBeAttackedList = {Id(Foe)}});
    Pass(0.1);
    EXPECT_TRUE(Over<PanelSceneListIcon>(Id(Foe)));
    // Each message carries the whole list. An empty one therefore takes the mark off, without
    // naming the city.
    Tell(ChangeViewRes::Data{});
    Pass(0.1);
    EXPECT_FALSE(Over<PanelSceneListIcon>(Id(Foe)));
}

TEST_F(BuildingsTest, ACityTellsItsLevelAlsoFromAfar)
{
    // The layer also serves as the instance number, so every layer gets a city of its own. It
    // enters after the camera has had three seconds to move, and its panel is thus created at that
    // distance.
    for (const int32_t layer : {Zoom::Middle, Zoom::Far, Zoom::Farthest}) {
        Camera().StartLayerTween(layer);
        Pass(3);
        Enter({Unit(Id(Me, layer), {Meadow.x, Meadow.z}, City)});
        Pass(0.1);
        const auto level = Over<PanelCenterCityLevel>(Id(Me, layer));
        ASSERT_TRUE(level);
        // A panel can be active and still be scaled down to nothing, which Over would not notice.
        EXPECT_GT(level->Owner().Scale().x, 0) << layer;
    }
}

TEST_F(BuildingsTest, WhatIsIdleIsMarked)
{
    Enter({Unit(Id(Me, 2), {1140, 1700}, Camp)});
    Pass(0.1);
    for (const int32_t isIdle : {1, 0}) {
        Tell(LogicBuildingStateShownRep::Data{
            .buildings = {Share(BuildingStateShown{.id = Id(Me, 2), .shown = isIdle})}});
        Pass(0.1);
        EXPECT_EQ(bool(Over<PanelBuildingStateShown>(Id(Me, 2))), isIdle);
    }
}

TEST_F(BuildingsTest, AMarkTellsThatABuildingCanGrow)
{
    const MapObjId city = Id(Me), camp = Id(Me, 2);
    // Tells the whole role anew with the given means. The camp is listed among the buildings of
    // the city, and the people are a resource of that city, under key 2, while the money belongs
    // to the player.
    const auto set = [&](int32_t money, int32_t people) {
        CityInfo info{.id = city, .type = City, .affiliatedBuilds = {camp.instance}, .level = 1};
        info.resMap[2] = Share(ResInfo{.num = people});
        Tell(SynRoleInfo::Data{.roleId = Me, .level = 5, .money = money, .cities = {Share(info)}});
    };
    set(5000, 500);
    Enter({Unit(city, {1100, 1700}, City), Unit(camp, {1140, 1700}, Camp)});
    const auto isMarked = [&] {
        // The camp has to look at the player's means again, since telling of them does not change
        // the camp's own data. The mark is also fetched anew, and a missing one counts as hidden.
        Find(camp)->ApplyChange();
        Pass(0.1);
        const Ref<Object> mark = Find(camp)->CurrentPresenter()->GetGameObject().Find("levelUp");
        return mark && mark->IsActive();
    };
    EXPECT_TRUE(isMarked());
    set(100, 500);
    EXPECT_FALSE(isMarked()) << "too little money";
    set(5000, 10);
    EXPECT_FALSE(isMarked()) << "too few people";
    set(5000, 500);
    EXPECT_TRUE(isMarked());

    // The city's queues, which its buildings share.
    BuildingStateShown queues{.id = city, .waitQueueNum = 1, .queueNum = 9};
    // The queues are captured by reference, so later changes to them go out with the next call.
    const auto tell = [&] { Tell(LogicBuildingStateShownRep::Data{.buildings = {Share(queues)}}); };
    tell();
    const Ref<Object> ofCity = Find(city)->CurrentPresenter()->GetGameObject().Find("levelUp");
    ASSERT_TRUE(ofCity && ofCity->IsActive());
    // The same queues are told again while the money differs, so an unchanged message must still
    // lead to a new decision about the mark.
    for (const int32_t money : {100, 5000}) {
        set(money, 500);
        tell();
        EXPECT_EQ(ofCity->IsActive(), money == 5000) << "its queues are the same";
    }
    EXPECT_TRUE(isMarked()) << "it could wait";
    // The single waiting place now goes to building 7, which leaves none for the camp. With two
    // places, further down, one is free again.
    queues.waitQueueIds[Me] = Share(InstanceIds{.id = {7}});
    tell();
    EXPECT_FALSE(isMarked()) << "another one waits";
    queues.waitQueueNum = 2;
    tell();
    EXPECT_TRUE(isMarked());
    // One of the two places is still free, but the camp itself holds the other and cannot wait
    // twice.
    queues.waitQueueIds[Me] = Share(InstanceIds{.id = {camp.instance}});
    tell();
    EXPECT_FALSE(isMarked()) << "it waits already";
}
