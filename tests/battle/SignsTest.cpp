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
    Pass(1.5);
    EXPECT_FALSE(EmoteOf(Id(Foe)));
    EXPECT_TRUE(EmoteOf(Id(Me, 1)));
    Pass(2);
    EXPECT_FALSE(EmoteOf(Id(Me, 1)));

    MapSwitches::Expression.Set(false);
    Tell(SysExpressionRep::Data{.expressionId = 1, .id = Id(Me, 1)});
    Tell(SysExpressionRep::Data{.expressionId = 1, .id = Id(Foe)});
    MapSwitches::Expression.Set(true);
    EXPECT_TRUE(EmoteOf(Id(Me, 1)));
    EXPECT_FALSE(EmoteOf(Id(Foe)));
}

TEST_F(SignsTest, AnOfficerSpeaksBeforeHeActs)
{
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

// Its middle is free: what else stands over the object stays.
TEST_F(SignsTest, ALongNameDoesNotShineThroughThePanelsAboveItsEnds)
{
    EnterAttr pilots = Unit(Id(Me, 1), {Meadow.x, Meadow.z});
    pilots._pName = "Benedict Longman of the River Pilots";
    Enter({pilots});
    Select(1);
    Pass(1.1);
    const auto head = Find(Id(Me, 1))->Owner().GetBelow<PanelActorHead>();
    const ui::Rect name = head->ArmyName->OnStage();
    const auto& above = Screen().CityReward;
    above->SetVisible(true);
    above->SetPlace({name.x + 60 - above->GetWidth(), name.y - 100});
    Pass(1.1);
    EXPECT_EQ(head->NameLine->GetAlpha(), 0) << "the level before it, too";
    EXPECT_EQ(head->Lines->GetAlpha(), 1);
    above->SetVisible(false);
    Pass(1.1);
    EXPECT_EQ(head->NameLine->GetAlpha(), 1);
}

TEST_F(SignsTest, WhatNeighboursSayGivesWayToTheNameOfTheOneThatIsSelected)
{
    constexpr int32_t Bunker = 2001;
    std::vector<EnterAttr> sites;
    for (const int32_t place : {7, 8}) {
        sites.push_back(Unit(Id(Me, place), {Meadow.x + 12.f * place, Meadow.z}, Bunker));
        sites.back().objAttr.curState.value = 1 << MapObjState::Buiding;
        sites.back().objAttr.curState.processes[MapObjState::Buiding] =
            Share(ProcessState{.curTime = 5, .totalTime = 300, .timeFactor = 1});
    }
    Enter(sites);
    const auto shown = [](int32_t place) {
        return Find(Id(Me, place))->Owner().GetBelow<PanelActorHead>()->Lines->GetAlpha();
    };
    for (const int32_t place : {7, 8}) {
        Select(place);
        Pass(1);
        EXPECT_EQ(shown(place), 1);
        EXPECT_EQ(shown(15 - place), 0);
    }
    Selector::Instance()->ClearSelection();
    Pass(1);
    EXPECT_EQ(shown(7), 1);
}

TEST_F(SignsTest, TheLastOneOfSeveralIsNamed)
{
    Selector::Instance()->SetMultiSelections({PickInfo::Of(*Find(Id(Me, 1))), PickInfo::Of(*Find(Id(Me, 2)))});
    Settle();
    const auto isNamed = [] { return Find(Id(Me, 1))->Owner().GetBelow<PanelActorHead>()->ArmyName->IsShown(); };
    EXPECT_FALSE(isNamed());
    ActorManager::Instance()->OnGone.Raise({Id(Me, 2)});
    Pass(1.1);
    EXPECT_EQ(Selector::Instance()->Selections().size(), 1);
    EXPECT_TRUE(isNamed());
}

extern "C" size_t __sanitizer_get_current_allocated_bytes();

// Units change many times a second, for hours.
TEST_F(SignsTest, AFightLeavesNothingBehind)
{
    Select(1);
    EnterAttr tank = Unit(Id(Me, 1), {Meadow.x, Meadow.z});
    const auto fight = [&] {
        for (int i = 0; i < 300; i++) {
            tank.objAttr.curHp = 50 + i % 2;
            tank.lastUpdateTime++;
            Tell(NotifyChange::Data{.mapObj = tank});
        }
        return __sanitizer_get_current_allocated_bytes();
    };
    fight();
    const size_t before = fight(), after = fight();
    EXPECT_LT(after, before + 10000);
}
