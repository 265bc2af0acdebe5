#include "client/battle/hud/status/PanelBuff.h"

#include "client/battle/detail/PanelBuffItem.h"
#include "client/core/ConfigSets.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/scenes/Game.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/skill.h"

#include <algorithm>

PANEL(PanelBuff, nodes(ItemList), clicks(OnArrowClick), controllers(state, showButton));

static constexpr int32_t Hidden = 2; // buffId of one that is no news to anybody

std::vector<BattlefieldBuffInfo> PanelBuff::BuffInfoList;

static const Buff* RowOf(const BattlefieldBuffInfo& buff)
{
    return Config<TBuff>().buffMap.Get(buff.buffId);
}

void PanelBuff::OnCreate()
{
    Listen<BattlefieldBuffListRep>(&PanelBuff::OnBattlefieldBuffListRep);
    Game::OnEnterWorld.Add(this, &PanelBuff::RequestBuffs); // after a reconnect
}

void PanelBuff::Start()
{
    _rowHeight = ItemList->GetHeight();
    RequestBuffs();
    SetStart();
}

void PanelBuff::RequestBuffs()
{
    SocketWorker::Instance()->SendProtocol<BattlefieldBuffListReq>({.roleId = PlayerManager::MainPlayer()._id});
}

void PanelBuff::OnBattlefieldBuffListRep(const BattlefieldBuffListRep::Data& reply)
{
    BuffInfoList.clear();
    for (const auto& buff : reply.buffIds)
        if (buff->buffId != Hidden && RowOf(*buff)) BuffInfoList.push_back(*buff);
    std::ranges::stable_sort(BuffInfoList, std::greater(), &BattlefieldBuffInfo::startTime);
    SetData();
}

void PanelBuff::UpdateView()
{
    const auto columns = static_cast<size_t>(ItemList->GetFlow().columns);
    SetPage("showButton", BuffInfoList.size() > columns);
    SkeinTools::SetGListData<PanelBuffItem>(
        ItemList, BuffInfoList, [](PanelBuffItem& item, const BattlefieldBuffInfo& buff, int32_t) {
            const Buff& row = *RowOf(buff);
            item.SetData({row.name(), row.explain(), row.icon(), buff.endTime}, true);
        });
    FitHeight();
}

// One scrolls to the others: they would push the commands off the screen.
void PanelBuff::FitHeight()
{
    constexpr int MostUnfolded = 12;
    const bool isUnfolded = Panel->GetController("state")->GetSelectedIndex() == 1;
    if (isUnfolded && !BuffInfoList.empty())
        ItemList->ResizeToFit(MostUnfolded);
    else
        ItemList->SetHeight(_rowHeight);
}

void PanelBuff::OnArrowClick(ui::Event&)
{
    const auto state = Panel->GetController("state");
    state->SetSelectedIndex(1 - state->GetSelectedIndex());
    FitHeight();
}
