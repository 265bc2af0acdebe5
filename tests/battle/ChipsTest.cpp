/*
 * Checks the chips that stand for troops when the camera is far away: how they pile up, what a tap
 * on them selects, which of their parts are drawn and how they leave. Zoom sets the distance and
 * gives the chips time to settle, and Tap then returns the sorted instance numbers of what was
 * selected.
 */
#include "client/battle/select/TapTaker.h"
#include "client/battle/view/ChipManager.h"
#include "tests/fixtures/OnMap.h"

#include <algorithm>

class ChipsTest : public OnMap {
protected:
    ChipsTest()
    {
        Object::Make("chips")->Add<ChipManager>();
        Settle();
    }
    // Two tank companies together and one farther off.
    void EnterTroops() { Enter({At(Id(Me, 1), 0), At(Id(Me, 2), 50), At(Id(Me, 3), 90)}); }
    static EnterAttr At(const MapObjId& id, float east, int32_t level = 1)
    {
        EnterAttr unit = Unit(id, {Meadow.x + east, Meadow.z});
        unit.level = level;
        return unit;
    }
    void Zoom(float distance)
    {
        Camera().SetViewParam({.target = {Meadow.x, Meadow.z}, .distance = distance});
        // Chips need time to slide into their piles, and a tap before that would meet them on the
        // way.
        Pass(2);
    }
    static std::vector<int32_t> Tap(float east)
    {
        // What an earlier tap selected must not count for this one.
        Selector::Instance()->ClearSelection();
        Selector::Instance()->HandleSimpleTap(PixelOf(Meadow + Vector3(east, 0, 0)));
        std::vector<int32_t> ids;
        for (const PickInfo& pick : Selector::Instance()->Selections())
            ids.push_back(pick._id.instance);
        std::ranges::sort(ids);
        return ids;
    }
    static std::vector<Ref<Chip>> Chips() { return ChipManager::Instance()->Owner().GetAllBelow<Chip>(); }
};
using Ids = std::vector<int32_t>;

TEST_F(ChipsTest, FromAfarATapSelectsAPile)
{
    EnterTroops();
    Zoom(650);
    EXPECT_FALSE(Find(Id(Me, 1))->IsVisible());
    // The troops stand at 0 and 50, so their pile lies at 25. The third, at 90, is 65 away from it
    // and keeps a chip of its own.
    EXPECT_EQ(Tap(25), (Ids{1, 2})) << "the pile lies between them";
    EXPECT_EQ(Tap(90), Ids{3});
    Zoom(130);
    EXPECT_TRUE(Find(Id(Me, 1))->IsVisible());
    EXPECT_TRUE(Chips().empty());
    EXPECT_EQ(Tap(0), Ids{1});
}

TEST_F(ChipsTest, FromTheMiddleACampIsTappedAtItsSign)
{
    // The camp stands 15 east of the city. At distance 650 a tap there still finds the camp and
    // one at 8 the city, but at 1300 the city takes both.
    Enter({Unit(Id(Me, 1), {Meadow.x, Meadow.z}, 2005), Unit(Id(Me, 2), {Meadow.x + 15, Meadow.z}, 2001)});
    Zoom(650);
    EXPECT_EQ(Tap(15), Ids{2});
    EXPECT_EQ(Tap(8), Ids{1}) << "the land around a city stands for it";
    Zoom(1300);
    EXPECT_EQ(Tap(15), Ids{1}) << "their signs lie too close";
}

TEST_F(ChipsTest, LidsAreDrawnWhereTheyCanBeSeen)
{
    // The first troop has a higher level and so a larger chip, whose rim shows around the smaller
    // ones above it.
    Enter({At(Id(Me, 1), 0, 5), At(Id(Me, 2), 5), At(Id(Me, 3), 10), At(Id(Me, 4), 15)});
    Zoom(650);
    const auto countLids = [] {
        return std::ranges::count_if(
            Chips(), [](const Ref<Chip>& chip) { return chip->Owner().Find("lid")->Get<Renderer>()->enabled; });
    };
    EXPECT_EQ(countLids(), 2) << "on top of the pile, and that of the large one around the others";
    const auto chips = Chips();
    const Ref<Chip> top = *std::ranges::max_element(chips, {}, [](auto& chip) { return chip->Owner().Position().y; });
    // Pushing the top chip aside uncovers the one beneath. The short pause that follows is too
    // brief for it to slide back, so three lids are needed.
    top->Owner().SetPosition(top->Owner().Position() + Vector3(0, 0, 50));
    Pass(0.05);
    EXPECT_EQ(countLids(), 3) << "while the uppermost is on its way";
}

TEST_F(ChipsTest, TheSmallestLiesOnTopAndBearsTheBadge)
{
    constexpr int64_t Npc = int64_t{1} << 60;
    Enter({At(Id(Npc, 1), 0), At(Id(Me, 2), 5, 5)});
    Find(Id(Npc, 1))->SetExposed(true);
    Zoom(650);
    int badges = 0;
    for (const Ref<Chip>& chip : Chips()) {
        // The other troop has level 5 and the larger chip, so this one belongs on top, although it
        // is not the player's.
        const bool isTop = chip->Troop()->Id() == Id(Npc, 1);
        EXPECT_EQ(chip->Owner().Position().y > 3, isTop);
        const auto logo = chip->Owner().Find("logo")->Get<Renderer>();
        badges += logo->enabled;
        EXPECT_EQ(logo->enabled, isTop);
        // An icon without a file of its own.
        EXPECT_EQ(bool(logo->material->GetMainTexture()), isTop);
    }
    EXPECT_EQ(badges, 1);
}

TEST_F(ChipsTest, TroopsThatGoTakeTheirChipsAlong)
{
    EnterTroops();
    Zoom(650);
    ASSERT_EQ(Chips().size(), 3);
    Tell(DelMapObject::Data{.leaveList = {Id(Me, 1)}});
    Pass(6);
    EXPECT_EQ(Chips().size(), 2);
    // The remaining two stood at 50 and 90, so their new pile lies halfway, at 70.
    EXPECT_EQ(Tap(70), (Ids{2, 3})) << "those that stay move together";
}
