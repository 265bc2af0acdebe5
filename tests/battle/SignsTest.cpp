#include "client/battle/view/PanelHudText.h"
#include "client/core/ResourceLoader.h"
#include "config/tables/skill.h"
#include "engine/Scene.h"
#include "protocol/messages/client/change.h"
#include "tests/battle/HudTest.h"

// What shows over units for a moment.
class SignsTest : public HudTest {};

TEST_F(SignsTest, AnOfficerSpeaksBeforeHeActs)
{
    auto& buff = const_cast<Buff&>(*ResourceLoader::GetConfig<TBuff>().buffMap.Get(101));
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
