/*
 * Runs short sequences of calls on a fresh panel and counts how often it draws. The steps are
 * captureless lambdas kept as function pointers, so a case is a plain list of them.
 */
#include "client/ui/panels/SkeinPanel.h"
#include "tests/fixtures/ClientTest.h"

namespace {

struct Probe : SkeinPanel {
    using SkeinPanel::SetProtocol;
    using SkeinPanel::SetStart;
    using SkeinPanel::UpdateAfterProtocol;

    void UpdateView() override { drawn++; }
    // Sends nothing, so a panel that has asked stays without its answer until a case runs
    // Answered.
    void SendProtocol() override {}
    int drawn = 0;
};

using Act = void (*)(Probe&);
constexpr Act Data = [](Probe& panel) { panel.SetData(); };
constexpr Act Started = [](Probe& panel) { panel.SetStart(); };
constexpr Act Asked = [](Probe& panel) { panel.SetProtocol(); };
constexpr Act Answered = [](Probe& panel) { panel.UpdateAfterProtocol(); };
constexpr Act Cached = [](Probe& panel) { panel.ReturnToPoolByManager(); };

}

// Whatever comes last draws; nothing draws before everything is there.
TEST_F(ClientTest, PanelsDrawWhenTheyHaveAllTheyNeed)
{
    // Asked holds the drawing back: {Asked, Started, Data} gives 0, and only Answered brings the
    // 1. After Cached, new data draws nothing until Started comes again.
    const struct {
        std::vector<Act> steps;
        int drawn;
    } cases[] = {
        {{Data, Started}, 1},
        {{Started, Data}, 1},
        {{Started, Data, Data}, 2},
        {{Started}, 0},
        {{Asked, Started, Data}, 0},
        {{Data, Asked, Started, Answered}, 1},
        {{Started, Data, Cached, Data}, 1},
        {{Started, Data, Cached, Data, Started}, 2},
    };
    for (size_t i = 0; i < std::size(cases); i++) {
        const Ref<Probe> panel = Object::Make("Probe")->Add<Probe>();
        for (Act step : cases[i].steps)
            step(*panel);
        EXPECT_EQ(panel->drawn, cases[i].drawn) << "case " << i;
    }
}
