/*
 * Shows a menu of text keys at a point on the screen, with an optional second menu beside one of
 * its entries. SetData stores what UpdateView fills in, and taps come back through the callbacks.
 * A plain entry closes the panel and then reports; one with the mark reports while the panel is
 * open, so that the owner can call ShowSecondMenu. A tap elsewhere reports -1 to whichever
 * callbacks are set.
 */
#include "client/ui/boxes/PanelCommonMenuDialog.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelCommonMenuDialog, nodes(GMenu, GItemList, GSecondBg, GSecondItemList), clicks(OnCloseClick),
      controllers(isShowSecond));

static constexpr std::string_view SecondMark = "_Second";

static bool HasSecond(const std::string& key)
{
    return key.ends_with(SecondMark);
}

void PanelCommonMenuDialog::SetData(Vector2 place, std::vector<std::string> items, Chosen chosen)
{
    _position = place;
    _items = std::move(items);
    _onSelCallback = std::move(chosen);
    SkeinPanel::SetData();
}

void PanelCommonMenuDialog::Start()
{
    GItemList->onItemClick.Add(this, &PanelCommonMenuDialog::OnSelectedClick);
    GSecondItemList->onItemClick.Add(this, &PanelCommonMenuDialog::OnSelectedSecondClick);
    SetStart();
}

static void Fill(const Ref<ui::List>& list, const std::vector<std::string>& keys)
{
    list->ReturnItems();
    for (const std::string& key : keys) {
        const Ref<ui::Container> button = list->AddItem();
        // The mark steers the menu and is no part of the text key: "Foo_Second" has 10 characters,
        // loses 7 and is looked up as "Foo".
        button->SetText(Localization::Get(HasSecond(key) ? key.substr(0, key.size() - SecondMark.size()) : key));
        button->GetController("arrow")->SetSelectedIndex(0);
    }
}

void PanelCommonMenuDialog::UpdateView()
{
    Panel->GetController("isShowSecond")->SetSelectedIndex(0);
    Fill(GItemList, _items);
    // Keeps the width of the second menu free on the right, so that it fits there if an entry
    // opens it later.
    PlaceIn(GMenu, Panel->FromStage(_position), GSecondBg->GetWidth());
}

// Near the edges of the screen it moves in.
void PanelCommonMenuDialog::PlaceIn(const Ref<ui::Container>& box, Vector2 place, float roomBeside)
{
    // In a panel 1000 wide, a box of 200 with 150 beside it goes no further right than 650. A box
    // larger than the panel gives a negative limit, which the outer max lifts to 0.
    const Vector2 last = Panel->GetSize() - box->GetSize() - Vector2(roomBeside, 0);
    box->SetPlace(glm::max(glm::min(place, last), Vector2(0)));
}

void PanelCommonMenuDialog::OnSelectedClick(ui::Event& event)
{
    const int32_t index = event.origin->GetIndex();
    const std::string key = _items[index];
    const bool staysOpen = HasSecond(key);
    if (staysOpen) event.origin.As<ui::Container>()->GetController("arrow")->SetSelectedIndex(1);
    // Copied, as is the key, because Close may take the panel and its members away before the
    // call.
    const Chosen chosen = _onSelCallback;
    if (!staysOpen) Close();
    if (chosen) chosen(index, key);
}

void PanelCommonMenuDialog::ShowSecondMenu(int32_t entry, const std::vector<std::string>& items,
                                           std::function<void(int32_t)> chosen)
{
    _onSelSecondCallback = std::move(chosen);
    Fill(GSecondItemList, items);
    Panel->GetController("isShowSecond")->SetSelectedIndex(1);
    // The second menu is filled and visible by now; without such an entry it just isn't moved.
    if (entry >= GItemList->CountChildren()) return;
    const Rect beside = GItemList->GetChild(entry)->OnStage();
    const Vector2 middle = Panel->FromStage({beside.Right(), beside.y + beside.height / 2});
    // Centred on the entry's height: an entry with its middle at 500 and a second menu 300 high
    // give a top of 350.
    PlaceIn(GSecondBg, middle - Vector2(0, GSecondBg->GetHeight() / 2));
}

void PanelCommonMenuDialog::OnSelectedSecondClick(ui::Event& event)
{
    const auto chosen = _onSelSecondCallback;
    const int32_t index = event.origin->GetIndex();
    Close();
    if (chosen) chosen(index);
}

void PanelCommonMenuDialog::OnCloseClick(ui::Event&)
{
    const Chosen chosen = _onSelCallback;
    const auto second = _onSelSecondCallback;
    Close();
    if (chosen) chosen(-1, "");
    if (second) second(-1);
}

Ref<PanelCommonMenuDialog>
UIManager::ShowCommonPopUpMenu(Vector2 place, std::vector<std::string> items,
                               std::function<void(int32_t index, const std::string& key)> chosen)
{
    const auto menu = AddPopupPanel<PanelCommonMenuDialog>();
    if (menu) menu->SetData(place, std::move(items), std::move(chosen));
    return menu;
}
