/*
 * Builds a window with three tabs and checks that the chosen page replaces the one before it, in
 * the same place. PanelDepot adds its pages in Start, fills their notes before InitTabs, and
 * records the tab changes in shown. Two of the pages share a class but hold different texts.
 */
#include "client/ui/panels/PanelTabs.h"

#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"
#include "toolkit/widgets/Text.h"
#include "tools/folders/Folders.h"

struct PanelDepotStock : SkeinPanel {};
PANEL(PanelDepotStock);

struct PanelDepotOrders : SkeinPanel {
    Ref<ui::Text> GNoteText;
};
PANEL(PanelDepotOrders, nodes(GNoteText));

class PanelDepot : public PanelTabs {
public:
    void OnCloseClick(ui::Event&) { Close(); }
    void Select(int32_t tab) { _tabController->SetSelectedIndex(tab); }

    std::vector<int> shown;
    Ref<PanelDepotOrders> orders, urgent;

protected:
    void Start() override
    {
        AddTab<PanelDepotStock>(0);
        orders = AddTab<PanelDepotOrders>(1);
        // With true the tab gets a panel of its own, apart from orders, so that each keeps its
        // note.
        urgent = AddTab<PanelDepotOrders>(2, true);
        orders->GNoteText->SetText("ten trucks");
        urgent->GNoteText->SetText("fuel");
        InitTabs();
        SetStart();
    }
    void OnTabChanged() override { shown.push_back(_tabController->GetSelectedIndex()); }
};
PANEL(PanelDepot, nodes(TabCom, Tab0), clicks(OnCloseClick));

TEST_F(ClientTest, EachTabShowsItsPageInTheSamePlace)
{
    Content::Add(InSource("tests/fixtures/content"));
    const Ref<PanelDepot> depot = Open<PanelDepot>();
    const Ref<ui::Container> stock = depot->Tab0;
    // Taken while the first page shows, as a later page is measured against it.
    const Rect place = stock->OnStage();
    EXPECT_TRUE(IsShown(stock));

    depot->Select(1);
    Settle();
    EXPECT_FALSE(IsShown(stock));
    EXPECT_EQ(Text(depot->orders->Panel), "ten trucks");
    EXPECT_EQ(depot->orders->Panel->OnStage().y, place.y);
    EXPECT_EQ(depot->orders->Panel->OnStage().height, place.height);

    // A page of the same class, but of its own.
    depot->Select(2);
    Settle();
    EXPECT_FALSE(IsShown(depot->orders->Panel));
    EXPECT_EQ(Text(depot->urgent->Panel), "fuel");
    // The 0 comes from opening the window, before Select is called.
    EXPECT_EQ(depot->shown, (std::vector{0, 1, 2}));
}
