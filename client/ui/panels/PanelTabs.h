#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/TabPages.h"

// Base of windows that show one of several pages under a row of tabs. The design has the tabs in TabCom, with a
// controller "tab", and the first page in Tab0; the others are made beside it, all of them once.
//
//     void PanelTransport::Start()
//     {
//         list = AddTab<PanelTransportListPage>(0);
//         add = AddTab<PanelTransportAddPage>(1);
//         InitTabs();
//         SetStart();
//     }
class PanelTabs : public SkeinPanel, public ITabPages {
public:
    Ref<ui::Container> Tab0, Tab1, Tab2, Tab3, Tab4;
    Ref<ui::Container> TabCom;

    const TabPages& GetPages() const override { return _pages; }

protected:
    // The page of a tab. A second tab with the same class asks for a page of its own.
    template <class Page>
    Ref<Page> AddTab(int32_t tab, bool ownPage = false)
    {
        return SkeinManager::AddComponentScript<Page>(PageOf(tab, SkeinManager::LoadBindData<Page>(), ownPage));
    }
    // After the last AddTab: shows the selected page.
    void InitTabs();
    // At InitTabs, and at each change of _tabController.
    virtual void OnTabChanged() {}

    Ref<ui::Controller> _tabController;

private:
    Ref<ui::Container> PageOf(int32_t tab, const BindData* data, bool isOwn);

    TabPages _pages;
};
