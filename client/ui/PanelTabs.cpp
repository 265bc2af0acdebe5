#include "client/ui/PanelTabs.h"

Ref<ui::Controller> PanelTabs::ControllerWith(int32_t tab)
{
    if (!_tabController) {
        _tabController = TabCom->GetController("tab");
        for (const Ref<ui::Component>& page : {Tab0, Tab1, Tab2, Tab3, Tab4})
            if (page) pages[page->GetResourceName()] = page;
        pageController = SkeinTools::ConnectTabs(Panel, _tabController, this, [this](ui::Event&) { OnTabChanged(); });
    }
    // The design may have fewer pages than there are tabs.
    for (const Ref<ui::Controller>& each : {pageController, _tabController})
        while (each->CountPages() <= tab)
            each->AddPage(std::to_string(each->CountPages()));
    return pageController;
}

void PanelTabs::InitTabs()
{
    // Wherever the design has put them, all pages stand where the first one does.
    const Ref<ui::Component> first = pages.begin()->second;
    for (const auto& [name, page] : pages)
        if (page != first) page->CopyPlacing(*first);
    pageController->SetSelectedIndex(_tabController->GetSelectedIndex());
}
