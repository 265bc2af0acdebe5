#include "client/ui/panels/SkeinTools.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/role.h"
#include "engine/Log.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Builder.h"

#include <algorithm>

static Ref<ui::Container> Create(const BindData& data)
{
    if (SkeinManager::LoadPackage(data.packageName))
        if (Ref<ui::Container> made = ui::Builder::CreateFrom(data.Url())) return made;
    Log::Error("there is no design {}", data.Url());
    return {};
}

Ref<ui::Container> SkeinTools::CreateComponent(Ref<ui::Container> root, const BindData* data)
{
    const Ref<ui::Container> made = data ? Create(*data) : Ref<ui::Container>();
    if (made) (root ? root : ui::Stage::GetRoot())->AddChild(made);
    return made;
}

Ref<ui::Container> SkeinTools::CreateTabPage(Ref<ui::Controller> controller, int32_t tab, TabPages& pages, bool force,
                                             const BindData* data)
{
    if (!controller) Log::Error("controller is null");
    if (!controller || !data || pages.empty()) return {};
    Ref<ui::Container> page = pages[data->componentName];
    if (!page || force) {
        const Ref<ui::Container> first = pages.begin()->second;
        page = Create(*data);
        if (!page) return {};
        page->CopyPlacing(*first);
        first->GetParent()->AddChild(page, first->GetIndex() + 1);
        pages[data->componentName] = page;
    }
    page->SetVisible(true);
    page->ShowOn(controller, tab);
    return page;
}

Ref<ui::Controller> SkeinTools::ConnectTabs(Ref<ui::Container> root, Ref<ui::Controller> tabs, const Tracked* owner,
                                            TabChanged changed)
{
    constexpr const char* Name = "autoGenerateController";
    if (root->HasController(Name)) return root->GetController(Name);
    const Ref<ui::Controller> pages = root->AddController(Name);
    tabs->onChange.Add(owner, [tabs, pages](ui::Event&) { pages->SetSelectedIndex(tabs->GetSelectedIndex()); });
    pages->onChange.Add(owner, std::move(changed));
    for (int i = 0; i < tabs->CountPages(); i++)
        pages->AddPage(tabs->GetPageName(i));
    return pages;
}

void SkeinTools::MakeRoomFor(int32_t tab, std::initializer_list<Ref<ui::Controller>> controllers)
{
    for (const Ref<ui::Controller>& each : controllers)
        while (each->CountPages() <= tab)
            each->AddPage(std::to_string(each->CountPages()));
}

void SkeinTools::InitTabs(Ref<ui::Container> root, TabPages& pages, const TabTypes& types, Ref<ui::Controller> tabs,
                          const Tracked* owner, TabChanged changed, const MakePage& make)
{
    if (!tabs) return;
    const Ref<ui::Controller> controller = ConnectTabs(root, tabs, owner, std::move(changed));
    for (const auto& [tab, panelName] : types)
        MakeRoomFor(tab, {controller, tabs});
    for (const auto& [tab, panelName] : types)
        make(controller, panelName, tab, pages);
    controller->SetSelectedIndex(tabs->GetSelectedIndex());
}

// A row of a list may still show somebody else's. Who has none yet has level 0.
template <class Row>
static void ShowRank(const Ref<ui::Node>& node, const Row* rank, int32_t level, const char* table)
{
    if (!rank && level > 0) Log::Error("{}表里找不到这个等级的数据！！ 等级 = {}", table, level);
    node->SetText(rank ? rank->name() : "");
    ShowIcon(node, rank ? rank->icon() : "");
}

void SkeinTools::SetRoleLevelData(Ref<ui::Node> node, int32_t level)
{
    ShowRank(node, Config<TLobbyRoleLevel>().Get(level), level, "TLobbyRoleLevel");
}

void SkeinTools::SetRoleBattleLevelData(Ref<ui::Node> node, int32_t level)
{
    const auto& table = Config<TLobbyRoleBattlescoreLevel>();
    const LobbyRoleBattlescoreLevel* rank = table.Get(level);
    const auto highest = std::ranges::max_element(table._data, {}, &LobbyRoleBattlescoreLevel::level);
    if (!rank && highest != table._data.end() && highest->level < level) rank = &*highest;
    ShowRank(node, rank, level, "TLobbyRoleBattlescoreLevel");
}
