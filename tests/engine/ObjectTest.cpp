/*
 * Follows objects and components through their lives. A Diary writes a line to the shared journal
 * for each callback, and the tests compare the exact order of lines. TakeJournal empties the
 * journal, so a test calls it after its preparations to see just the steps that follow. Other
 * tests cover copying, searching, parents, scene changes and signals, with Frame driving whatever
 * waits for the loop.
 */
#include "tests/engine/EngineTest.h"

#include <stdexcept>

namespace {

// Kept outside the components, so that what they write while being destroyed can still be read.
Lines journal;

// Writes down what happens to it.
class Diary : public Component {
public:
    std::string name = "diary";
    Ref<Object> friendObject;
    Ref<Diary> other;
    std::vector<Ref<Object>> parts;
    std::function<void()> onUpdate;

    void Update() override
    {
        // Written before the callback, so an update that throws still leaves its line.
        Write("update");
        if (onUpdate) onUpdate();
    }

protected:
    void LateUpdate() override { Write("late"); }
    void OnCreate() override { Write("created"); }
    void OnEnable() override { Write("enabled"); }
    void Start() override { Write("started"); }
    void OnDisable() override { Write("disabled"); }
    void OnDestroy() override { Write("destroyed"); }

private:
    void Write(const char* what) { journal.push_back(name + " " + what); }
};
// Copies carry the fields listed here, and the name lets Add and Get find the type by text.
// onUpdate is not listed.
COMPONENT(Diary, name, friendObject, other, parts);

// Not a component itself, so the tests can search by a base that several component types share.
struct Speaks {
    virtual ~Speaks() = default;
};
class Parrot : public Component, public Speaks {};
class Raven : public Component, public Speaks {};

class ObjectTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        // The scene of the test before was cleared after its last check, and its components wrote
        // down their ends then.
        journal.clear();
    }
    static Lines TakeJournal() { return std::exchange(journal, {}); }
    static Ref<Diary> MakeDiary(const std::string& name, Ref<Object> parent = {})
    {
        // Adding already runs OnCreate, and OnEnable if the object is shown, so those lines say
        // "diary"; the given name appears from the next line on.
        auto diary = Object::Make(name, parent)->Add<Diary>();
        diary->name = name;
        return diary;
    }
};

TEST_F(ObjectTest, AComponentLivesItsLifeInOrder)
{
    auto room = Object::Make("room", {}, false);
    auto diary = room->Add<Diary>();
    // Adding the same type again returns the one already there.
    EXPECT_EQ(diary, room->Add<Diary>());
    diary->name = "a";
    Frame();
    EXPECT_EQ(TakeJournal(), (Lines{"diary created"}));

    room->SetActive(true);
    // Enabling happens inside SetActive, while the start waits for the next frame.
    EXPECT_EQ(TakeJournal(), (Lines{"a enabled"}));
    Frame();
    EXPECT_EQ(TakeJournal(), (Lines{"a started", "a update", "a late"}));

    room->SetActive(false);
    Frame();
    room->SetActive(true);
    Frame();
    // Coming back enables again but does not start again, and the hidden frame brought no update.
    EXPECT_EQ(TakeJournal(), (Lines{"a disabled", "a enabled", "a update", "a late"}));

    room->Destroy();
    // The reference is empty at once, though the closing lines are read after a frame.
    EXPECT_FALSE(diary);
    Frame();
    EXPECT_EQ(TakeJournal(), (Lines{"a disabled", "a destroyed"}));
}

TEST_F(ObjectTest, WhatWasNeverShownIsNeitherStartedNorDisabled)
{
    auto room = Object::Make("room", {}, false);
    MakeDiary("a", room);
    Frame();
    room->DestroyNow();
    // It was not enabled, so it is not disabled either. DestroyNow writes its line without waiting
    // for a frame.
    EXPECT_EQ(TakeJournal(), (Lines{"diary created", "a destroyed"}));
}

TEST_F(ObjectTest, AllUpdatesComeBeforeTheFirstLateUpdate)
{
    MakeDiary("a");
    MakeDiary("b");
    Frame();
    TakeJournal();
    Frame();
    EXPECT_EQ(TakeJournal(), (Lines{"a update", "b update", "a late", "b late"}));
}

TEST_F(ObjectTest, StartsAreDoneBeforeTheNextMessages)
{
    auto listener = Object::Make("listener")->Add<Diary>();
    // One Diary is made by a message and another during an update. Both must have started by the
    // end of the same frame. The searches by name keep the handlers from making a second one.
    Loop::Messages().Add(listener.Get(), [] {
        journal.push_back("message");
        if (!Scene::Find("late comer")) MakeDiary("late comer");
    });
    listener->onUpdate = [] {
        if (!Scene::Find("early bird")) MakeDiary("early bird");
    };
    Frame();
    for (const char* made : {"late comer started", "early bird started"})
        EXPECT_EQ(std::ranges::count(journal, made), 1) << "nothing is drawn before it has started";
    Loop::Messages().RemoveAll(listener.Get());
}

TEST_F(ObjectTest, DestroyingOneselfLetsTheRunningStepEnd)
{
    auto diary = MakeDiary("a");
    auto child = MakeDiary("child", &diary->Owner());
    MakeDiary("next");
    Frame();
    TakeJournal();
    // Inside the running step the references already test as empty, yet the name can still be
    // read. After the step the same access throws. Destroying twice has the same effect as once.
    diary->onUpdate = [&] {
        diary->Owner().Destroy();
        diary->Owner().Destroy();
        EXPECT_FALSE(diary);
        EXPECT_FALSE(child);
        journal.push_back(diary->name + " still writes");
    };
    Frame();
    // The whole branch is disabled before any of it is destroyed, and both are done before the
    // next object updates. The child gets no update.
    EXPECT_EQ(TakeJournal(), (Lines{"a update", "a still writes", "a disabled", "child disabled", "a destroyed",
                                    "child destroyed", "next update", "next late"}));
    EXPECT_THROW(diary->name.clear(), MissingObject);
}

TEST_F(ObjectTest, ThePlaceOfAGoneThingIsNoOtherThing)
{
    auto gone = Object::Make("gone");
    gone->DestroyNow();
    Frame();
    for (int i = 0; i < 100; i++)
        EXPECT_NE(Object::Make("new"), gone);
    EXPECT_FALSE(gone);
}

TEST_F(ObjectTest, AFailureEndsItsStepAlone)
{
    auto diary = MakeDiary("a");
    MakeDiary("b");
    Frame();
    TakeJournal();
    diary->onUpdate = [] { throw std::out_of_range("no such key: 7"); };
    Frame();
    // The failure ends one update of one component: b still updates, and a itself still gets its
    // late update.
    EXPECT_EQ(TakeJournal(), (Lines{"a update", "b update", "a late", "b late"}));
    EXPECT_EQ(TakeFailures(), Lines{"no such key: 7"});
}

TEST_F(ObjectTest, HidingHidesWhatIsBelowWithoutTouchingItsOwnFlag)
{
    auto room = Object::Make("room");
    auto shelf = Object::Make("shelf", room);
    MakeDiary("a", shelf);
    auto box = Object::Make("box", room, false);
    MakeDiary("b", box);
    TakeJournal();
    room->SetActive(false);
    // This sets the box's own flag, but the hidden room keeps it out of sight, so nothing is
    // written yet.
    box->SetActive(true);
    EXPECT_FALSE(box->IsActive());
    shelf->SetActive(false);
    room->SetActive(true);
    // Showing the room enables b, whose flag was set meanwhile, and leaves a hidden, because its
    // shelf was switched off while out of sight.
    EXPECT_EQ(TakeJournal(), (Lines{"a disabled", "b enabled"}));
}

TEST_F(ObjectTest, ACopyPointsIntoItself)
{
    auto house = MakeDiary("house");
    auto door = MakeDiary("door", &house->Owner());
    auto street = Object::Make("street");
    house->name = "template";
    house->other = door;
    house->friendObject = street;
    // One part lies inside the house and one outside, so a single list shows both cases: the door
    // must become the copy's own, the street must stay the same.
    house->parts = {&door->Owner(), street};
    house->Owner().SetLocalPosition({1, 2, 3});
    TakeJournal();

    auto first = house->Owner().Copy();
    // It has its values before it is created.
    EXPECT_EQ(TakeJournal()[0], "template created");
    // With the source gone before the second copy is made, a reference still leading back to it
    // would be empty.
    house->Owner().DestroyNow();
    auto copy = first->Copy(street);
    first->DestroyNow();

    auto found = copy->Get<Diary>();
    EXPECT_EQ(copy->Name(), "house");
    EXPECT_EQ(found->name, "template");
    EXPECT_EQ(found->other, copy->Find("door")->Get<Diary>());
    EXPECT_TRUE(found->other);
    EXPECT_THAT(found->parts, ElementsAre(copy->Find("door"), street));
    EXPECT_EQ(found->friendObject, street);
    EXPECT_EQ(copy->LocalPosition(), Vector3(1, 2, 3));
}

TEST_F(ObjectTest, ComponentsAndObjectsAreFound)
{
    auto top = Object::Make("top");
    auto hidden = Object::Make("hidden", top, false);
    auto leaf = Object::Make("leaf", hidden);
    auto raven = leaf->Add<Raven>();
    auto parrot = leaf->Add<Parrot>();
    auto diary = top->Add("Diary");

    // The raven was added first, so it is the one found. The references differ in type, so their
    // lives are compared.
    EXPECT_EQ(leaf->Get<Speaks>().GetLife(), raven.GetLife());
    EXPECT_EQ(leaf->GetAll<Speaks>().size(), 2u);
    EXPECT_EQ(leaf->GetAbove<Diary>(), diary.As<Diary>());
    EXPECT_EQ(top->Get("Diary"), diary);
    // Hidden objects are left out unless true is passed.
    EXPECT_FALSE(top->GetBelow<Parrot>());
    EXPECT_EQ(top->GetBelow<Parrot>(true), parrot);
    EXPECT_FALSE(Scene::Get<Parrot>());
    EXPECT_EQ(Scene::GetAll<Speaks>(true).size(), 2u);

    EXPECT_EQ(top->Find("hidden/leaf"), leaf);
    EXPECT_EQ(Scene::Find("top/hidden/leaf"), leaf);
    EXPECT_EQ(Scene::Find("leaf"), leaf);
    // A search from an object follows a path from its direct children, while Scene::Find also
    // finds a bare name at any depth.
    EXPECT_FALSE(top->Find("leaf"));
    EXPECT_FALSE(leaf->Parent()->Parent()->Parent());
}

TEST_F(ObjectTest, ANewParentKeepsThePlaceInTheWorld)
{
    auto ship = Object::Make("ship");
    ship->SetPosition({10, 0, 5});
    ship->SetEuler({0, 90, 0});
    ship->SetLocalScale(Vector3(2));
    auto sailor = Object::Make("sailor");
    sailor->SetPosition({1, 2, 3});
    sailor->SetEuler({10, 20, 30});
    sailor->SetParent(ship);
    EXPECT_LT(glm::distance(sailor->Position(), Vector3(1, 2, 3)), 1e-4f);
    EXPECT_LT(glm::distance(sailor->Euler(), Vector3(10, 20, 30)), 1e-2f);
    // The size in the world stays 1, so below a ship of scale 2 the sailor's own scale becomes
    // 0.5.
    EXPECT_LT(glm::distance(sailor->Scale(), Vector3(1)), 1e-5f);

    // One ahead of a ship that looks east.
    sailor->SetLocalPosition({0, 0, 1});
    // Facing east at scale 2, one step ahead is two units along x: 10 + 2 = 12.
    EXPECT_LT(glm::distance(sailor->Position(), Vector3(12, 0, 5)), 1e-4f);
    ship->SetPosition({0, 0, 0});
    EXPECT_LT(glm::distance(sailor->Position(), Vector3(2, 0, 0)), 1e-4f);
    // The sailor is already below the ship, so this would close a ring of parents.
    EXPECT_THROW(ship->SetParent(sailor), std::invalid_argument);
}

TEST_F(ObjectTest, ASceneGoesAfterItsCallerHasReturned)
{
    Scene::Define("lobby", [] {
        MakeDiary("a");
        MakeDiary("b");
        journal.push_back("built");
    });
    auto old = MakeDiary("old");
    auto kept = MakeDiary("kept");
    Scene::Keep(kept->Owner());
    Frame();
    TakeJournal();
    old->onUpdate = [&] {
        Scene::Load("lobby");
        // Load only notes the wish: the old scene finishes this frame, late updates included, and
        // is replaced in the next.
        EXPECT_TRUE(old);
        old->onUpdate = nullptr;
    };
    Frame();
    EXPECT_EQ(TakeJournal(), (Lines{"old update", "kept update", "old late", "kept late"}));
    Frame();
    // The old scene goes before the new one is built, and the new parts start before any update.
    // What was kept does not start again and updates ahead of the newcomers.
    EXPECT_EQ(TakeJournal(), (Lines{"old disabled", "old destroyed", "diary created", "diary enabled", "diary created",
                                    "diary enabled", "built", "a started", "b started", "kept update", "a update",
                                    "b update", "kept late", "a late", "b late"}));
}

class Radio : public Component {
public:
    // Borrowed from the test and needed by HearOnce, so it must be set before the signal is
    // raised.
    Signal<int>* event = nullptr;
    Lines heard;
    void Hear(int number) { heard.push_back("first " + std::to_string(number)); }
    void HearOnce(int number)
    {
        heard.push_back("once " + std::to_string(number));
        // Changes the list while it is being gone through: the new listener joins at the end and
        // is heard from the next raise on.
        event->Remove(this, &Radio::HearOnce);
        event->Add(this, &Radio::HearLater);
    }
    void HearLater(int number) { heard.push_back("later " + std::to_string(number)); }
};

TEST_F(ObjectTest, AnEventCallsInOrderOverTheListAsItWas)
{
    Signal<int> event;
    auto radio = Object::Make("radio")->Add<Radio>();
    auto gone = Object::Make("gone")->Add<Radio>();
    radio->event = &event;
    event.Add(gone.Get(), &Radio::Hear);
    event.Add(radio.Get(), &Radio::Hear);
    event.Add(radio.Get(), &Radio::HearOnce);
    // The same method of the same object counts once, which is why "first 1" appears a single
    // time. Removing a listener that is not there, as below, does nothing.
    event.Add(radio.Get(), &Radio::Hear);
    event.Remove(radio.Get(), &Radio::HearLater);
    event.Add(radio.Get(), [&](int) { throw std::runtime_error("noise"); });
    event.Add(radio.Get(), [&](int number) { radio->heard.push_back("last " + std::to_string(number)); });
    gone->Owner().Destroy();

    event.Raise(1);
    event.Raise(2);
    // The listener that throws does not keep the one after it from being called. In the second
    // raise, "later 2" comes last because it was added last.
    EXPECT_EQ(radio->heard, (Lines{"first 1", "once 1", "last 1", "first 2", "last 2", "later 2"}));
    EXPECT_EQ(TakeFailures(), (Lines{"noise", "noise"}));
}

}
