/*
 * Fills one panel with rows, goods, tracks and tree cells holding very long names and numbers,
 * draws it to a picture and measures the first row. The class only names the nodes; their design
 * comes from the content folder of the fixtures, which has to be added before the panel is opened.
 */
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinTools.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/ProgressBar.h"
#include "tools/folders/Folders.h"

// A window of many blocks, with the longest names and numbers.
class PanelBlocks : public SkeinPanel {
public:
    Ref<ui::List> GPlayerList, GGoodsList, GTrackList, GTreeList;
    Ref<ui::Button> GNewsTab, GBuyButton;
    Ref<ui::Text> GTimeText, GKillsText, GBarText, GPriceText, GDearText;
    Ref<ui::ProgressBar> GBar;
};
PANEL(PanelBlocks, nodes(GPlayerList, GGoodsList, GTrackList, GTreeList, GNewsTab, GBuyButton, GTimeText, GKillsText,
                         GBarText, GPriceText, GDearText, GBar));

TEST_F(ClientTest, BlocksHoldTheLongestNamesAndNumbers)
{
    Content::Add(InSource("tests/fixtures/content"));
    const auto panel = Open<PanelBlocks>();
    // The first three rows take a rank page of their own and all later ones share page 3. Every
    // second row, beginning with the first, has the long name, so row 0, measured below, is one of
    // the hard cases.
    for (int i = 0; i < 12; i++) {
        const auto item = panel->GPlayerList->AddItem();
        item->GetController("rank")->SetSelectedIndex(std::min(i, 3));
        item->GetController("rankChange")->SetSelectedIndex(i % 4);
        item->GetChild("Index")->SetText(std::to_string(i + 12342));
        item->GetChild("RankChange")->SetText("12");
        item->GetChild("Name")->SetText(i % 2 ? "Ann" : "Generalfeldmarschall von Wolkenstein the Third");
        item->GetChild("GangName")->SetText("Brotherhood of the Northern Steel");
        item->GetChild("Level")->SetText("Lieutenant Colonel");
        item->GetChild("Score")->SetText("1234567");
        SkeinTools::LoadCharacterIcon(item->GetChild("Head").As<ui::Loader>(), "", 0);
    }
    // Ids 1 and 3 come twice, so the list also has to show equal goods side by side.
    const std::vector<int32_t> goods{1, 3, 12, 13, 24, 1, 3};
    SkeinTools::SetGListData<PanelPartGoods>(panel->GGoodsList, goods,
                                             [](auto& cell, int32_t id, int32_t) { cell.SetData(id, 1234567); });
    for (int i = 0; i < 3; i++) {
        const auto stretch = panel->GTrackList->AddItem();
        // The tracks take the pages 1, 2 and 0 in turn. The first two are full and the last stands
        // at 40, so a full and a partly filled bar are both drawn.
        stretch->GetController("state")->SetSelectedIndex(i == 0 ? 1 : i == 1 ? 2 : 0);
        stretch->GetChild<ui::ProgressBar>("Bar")->SetValue(i < 2 ? 100 : 40);
        stretch->GetChild("Value")->SetText("1234567");
        const auto prize = stretch->GetChild("Prize").As<ui::Loader>();
        SkeinManager::CreateGLoaderObject<PanelPartGoods>(prize)->SetData(12, 1234567);
        const auto cell = panel->GTreeList->AddItem();
        cell->GetController("State")->SetSelectedIndex(i);
        // Only the middle cell is shown at its maximum, next to two that are not.
        cell->GetController("Max")->SetSelectedIndex(i == 1);
        cell->GetController("HaveNext")->SetSelectedIndex(1);
        cell->GetChild("Icon")->SetIcon("ui://图标/res_gold");
        cell->GetChild("Level")->SetText("10/10");
    }
    panel->GNewsTab->GetController("red")->SetSelectedIndex(1);
    panel->Panel->GetController("Purse")->SetSelectedIndex(1);
    panel->GTimeText->SetText("12D3H");
    panel->GBar->SetValue(60);
    for (const auto& text : {panel->GKillsText, panel->GPriceText, panel->GDearText})
        text->SetText("1234567");
    panel->GBarText->SetText("1234567/9999999");
    // The texts have changed, so the layout has to settle before the picture is drawn and places
    // are measured.
    Settle();
    Picture("blocks.png");

    // What stands at the end of a row is still in it.
    const auto row = panel->GPlayerList->GetChild(0).As<ui::Container>();
    const auto score = row->GetChild("Score");
    // The score's right edge is its place plus its width, and a long name before it must not push
    // that edge past the row.
    EXPECT_LE(score->GetPlace().x + score->GetSize().x, row->GetSize().x);
    EXPECT_LE(row->GetSize().x + 10, panel->GPlayerList->GetSize().x) << "the scroll bar has its own room";
}
