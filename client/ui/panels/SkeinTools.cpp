/*
 * Makes designs from bind data and puts them into the component tree, and shows a role's ranks
 * from the config tables. Both makers go through Create, which loads the package first and logs a
 * failure, so their callers just get none. The two rank setters find the row and leave the drawing
 * to ShowRank, which takes either table's row type.
 */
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

Ref<ui::Container> SkeinTools::CreatePage(const BindData& data, Ref<ui::Container> place)
{
    const Ref<ui::Container> page = Create(data);
    if (!page) return {};
    page->CopyPlacing(*place);
    // One index above the page it covers, in the same parent, so siblings further up stay over it.
    place->GetParent()->AddChild(page, place->GetIndex() + 1);
    return page;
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
    // A level beyond the table gets its highest row: with rows up to 50, level 60 shows row 50. A
    // gap below that stays without a row, and ShowRank logs it.
    if (!rank && highest != table._data.end() && highest->level < level) rank = &*highest;
    ShowRank(node, rank, level, "TLobbyRoleBattlescoreLevel");
}
