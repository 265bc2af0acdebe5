#include "client/ui/panels/PanelTabs.h"

Ref<ui::Controller> PanelTabs::ControllerWith(int32_t tab)
{
    if (!_tabController) {
        _tabController = TabCom->GetController("tab");
        for (const Ref<ui::Container>& page : {Tab0, Tab1, Tab2, Tab3, Tab4})
            if (page) _pages[page->GetResourceName()] = page;
        _pageController = SkeinTools::ConnectTabs(Panel, _tabController, this, [this](ui::Event&) { OnTabChanged(); });
    }
    SkeinTools::MakeRoomFor(tab, {_pageController, _tabController});
    return _pageController;
}

void PanelTabs::InitTabs()
{
    // Wherever the design has put them, all pages stand where the first one does.
    const Ref<ui::Container> first = _pages.begin()->second;
    for (const auto& [name, page] : _pages)
        if (page != first) page->CopyPlacing(*first);
    _pageController->SetSelectedIndex(_tabController->GetSelectedIndex());
}
