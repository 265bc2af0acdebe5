#include "client/ui/panels/PanelTabs.h"

Ref<ui::Container> PanelTabs::PageOf(int32_t tab, const BindData* data, bool isOwn)
{
    if (!_tabController) {
        _tabController = TabCom->GetController("tab");
        for (const Ref<ui::Container>& page : {Tab0, Tab1, Tab2, Tab3, Tab4})
            if (page) _pages[page->GetResourceName()] = page;
    }
    // The design may have fewer pages than there are tabs.
    while (_tabController->CountPages() <= tab)
        _tabController->AddPage(std::to_string(_tabController->CountPages()));
    if (!data) return {};
    const Ref<ui::Container>* known = isOwn ? nullptr : _pages.Get(data->componentName);
    const Ref<ui::Container> page = known ? *known : SkeinTools::CreatePage(*data, _pages.begin()->second);
    if (!page) return {};
    _pages[data->componentName] = page;
    page->SetVisible(true);
    page->ShowOn(_tabController, tab);
    return page;
}

void PanelTabs::InitTabs()
{
    // Wherever the design has put them, all pages stand where the first one does.
    const Ref<ui::Container> first = _pages.begin()->second;
    for (const auto& [name, page] : _pages)
        if (page != first) page->CopyPlacing(*first);
    _tabController->onChange.Add(this, [this](ui::Event&) { OnTabChanged(); });
    OnTabChanged();
}
