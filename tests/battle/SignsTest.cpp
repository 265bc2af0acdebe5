/*
 * Checks the short-lived signs above units by telling the client what a server would tell it and
 * then looking for the panel below the unit's own object. Time is passed by hand, so the order of
 * Tell and Pass decides which sign is still there. The last test looks at memory instead and
 * repeats one kind of news hundreds of times.
 */
#include "client/battle/emotes/PanelExpressionDialogItem.h"
#include "client/battle/view/PanelActorHead.h"
#include "client/battle/view/PanelHudText.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/MapSwitch.h"
#include "config/tables/army.h"
#include "config/tables/skill.h"
#include "engine/Scene.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/effect.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

// What shows over units for a moment: emotes, and what officers say and do.
class SignsTest : public InBattle {
protected:
    static Ref<PanelExpressionIconItem> EmoteOf(const MapObjId& id)
    {
        return Find(id)->Owner().GetBelow<PanelExpressionIconItem>();
    }
};

TEST_F(SignsTest, AnEmoteStaysForAMoment)
{
    // The second row has no icon, so its description is shown as text; the rows have to be there
    // before the news that names them.
    Content::SetRows<TCombatExpression>(
        {{.id = 1, ._icon = "smile"}, {.id = 2, ._icon = "", ._description = "Well done"}});
    Tell(SysExpressionRep::Data{.expressionId = 1, .id = Id(Me, 1)});
    Tell(SysExpressionRep::Data{.expressionId = 2, .id = Id(Foe)});
    Picture("emotes.png");
    EXPECT_TRUE(EmoteOf(Id(Me, 1)));
    EXPECT_EQ(Text(EmoteOf(Id(Foe))->Panel), "Well done");

    // The next one takes its place, with a time of its own.
    Pass(2);
    Tell(SysExpressionRep::Data{.expressionId = 2, .id = Id(Me, 1)});
    EXPECT_EQ(Text(EmoteOf(Id(Me, 1))->Panel), "Well done");
    // The enemy's emote is now 3.5 seconds old and gone, while the unit's second one is 1.5
    // seconds old and stays. Had it kept the time of the first, it would be gone too.
    Pass(1.5);
    EXPECT_FALSE(EmoteOf(Id(Foe)));
    EXPECT_TRUE(EmoteOf(Id(Me, 1)));
    Pass(2);
    EXPECT_FALSE(EmoteOf(Id(Me, 1)));

    // With the switch off, emotes of the own side still appear and those of others don't. It is
    // shared by all tests, so it is put back at once.
    MapSwitches::Expression.Set(false);
    Tell(SysExpressionRep::Data{.expressionId = 1, .id = Id(Me, 1)});
    Tell(SysExpressionRep::Data{.expressionId = 1, .id = Id(Foe)});
    MapSwitches::Expression.Set(true);
    EXPECT_TRUE(EmoteOf(Id(Me, 1)));
    EXPECT_FALSE(EmoteOf(Id(Foe)));
}

TEST_F(SignsTest, AnOfficerSpeaksBeforeHeActs)
{
    // The row of the loaded table itself is changed, so buff 101 must exist there.
    auto& buff = const_cast<Buff&>(*Config<TBuff>().buffMap.Get(101));
    buff._talk = "Forward!";
    buff._effact = "BUD_boom_m";
    const auto line = [] { return Find(Id(Me, 1))->Owner().GetBelow<PanelHudText>(); };
    const auto acts = [] { return bool(Scene::Find("boom")); };
    Tell(NotifyBuffActive::Data{.objId = Id(Me, 1), .buffId = 101});
    ASSERT_TRUE(line());
    EXPECT_EQ(line()->RewardText->GetText(), "Forward!");
    EXPECT_FALSE(acts());
    Pass(1.1);
    EXPECT_TRUE(acts());
}

// The sanitizer's runtime defines this function, so the test links only in a build that has it.
extern "C" size_t __sanitizer_get_current_allocated_bytes();

// Units change many times a second, for hours.
TEST_F(SignsTest, AFightLeavesNothingBehind)
{
    Select(1);
    EnterAttr tank = Unit(Id(Me, 1), {Meadow.x, Meadow.z});
    const auto fight = [&] {
        for (int i = 0; i < 300; i++) {
            // The strength alternates between 50 and 51 and the time grows, so no message repeats
            // the one before it.
            tank.objAttr.curHp = 50 + i % 2;
            tank.lastUpdateTime++;
            Tell(NotifyChange::Data{.mapObj = tank});
        }
        return __sanitizer_get_current_allocated_bytes();
    };
    // The first round isn't measured, since it may fill caches that stay. The next two run in the
    // order they are written; 10000 bytes over 300 messages allow about 33 for each.
    fight();
    const size_t before = fight(), after = fight();
    EXPECT_LT(after, before + 10000);
}
