/*
 * Shows the introduction to a battlefield as pages to leaf through, with a list of points that
 * stands for them. Pages and points are added in pairs, so one index fits both lists. Arrows and
 * points move the scroll, and its event then brings the points and arrows in line with the page
 * that shows.
 */
#include "client/battle/situation/PanelPlayDescMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/entry.h"

#include <algorithm>

PANEL(PanelPlayDescMain, nodes(GPageList, GPointList), clicks(OnPrePageClick, OnNextPageClick, OnCloseClick),
      controllers(ArrowBTN_Show));

// The values are bits as well as page numbers of the controller: Back is 1, Forth is 2 and Both is
// 3.
enum Arrows { None, Back, Forth, Both };

void PanelPlayDescMain::ShowPlayDescMain()
{
    UIManager::Instance()->WhenFree("play description", [] {
        // This is tested when the turn comes and not when it is asked for, as the battle may be
        // over by then.
        if (!Session::Battle || !GameUtils::IsFirstEnterBattle()) return;
        UIManager::Instance()->AddPopupPanel<PanelPlayDescMain>();
        // Clearing the state keeps the introduction from opening again on a later call.
        GameUtils::RefreshFirstEnterBattleState(false);
    });
}

void PanelPlayDescMain::Start()
{
    GPageList->GetScroll()->onScroll.Add(this, [this](ui::Event&) { OnPageChange(); });
    GPointList->onItemClick.Add(
        this, [this](ui::Event&) { GPageList->GetScroll()->SetPage(GPointList->GetSelectedIndex(), true); });
    SetStart();
    SetData();
}

void PanelPlayDescMain::UpdateView()
{
    std::vector<const Playintro*> pages;
    for (const Playintro& page : Config<TPlayintro>()._data)
        if (page.battleId == CurrentBattle::Id()) pages.push_back(&page);
    // Pages with the same order stay as they are in the table.
    std::ranges::stable_sort(pages, {}, &Playintro::order);
    for (const Playintro* page : pages) {
        const Ref<ui::Container> item = GPageList->AddItem();
        item->SetText(page->info());
        item->SetIcon(SkeinManager::GetLocalUrl(SkeinManager::Icons, page->icon()));
        GPointList->AddItem();
    }
    // No scrolling has happened yet, so the first point and the arrows are set by hand.
    OnPageChange();
}

void PanelPlayDescMain::OnPageChange()
{
    // Pages count from 0. With no pages the last one is -1, so there is no way forth.
    const int page = GPageList->GetScroll()->GetPage(), last = GPageList->CountChildren() - 1;
    GPointList->SetSelectedIndex(page);
    // On page 1 of three both bits are set, 1 | 2 = 3, which is Both; on page 0 it is Forth alone.
    const int arrows = (page > 0 ? Back : None) | (page < last ? Forth : None);
    SetPage("ArrowBTN_Show", arrows);
}

void PanelPlayDescMain::Turn(int pages)
{
    ui::Scroll& scroll = *GPageList->GetScroll();
    scroll.SetPage(scroll.GetPage() + pages, true);
}

void PanelPlayDescMain::OnPrePageClick(ui::Event&)
{
    Turn(-1);
}

void PanelPlayDescMain::OnNextPageClick(ui::Event&)
{
    Turn(1);
}

void PanelPlayDescMain::OnCloseClick(ui::Event&)
{
    Close();
}
