/*
 * Lists the alliance's battles and lets the player enter one by its number. Each time the panel is
 * enabled the battles are requested afresh, and SetData is called once the reply is in _data,
 * which UpdateView reads without a test.
 */
#include "client/alliance/league/PanelGangBattle.h"

#include "client/alliance/league/PanelGangBattleItem.h"
#include "client/core/Session.h"
#include "client/session/scenes/BattleEntry.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"

#include <algorithm>

PANEL(PanelGangBattle, nodes(ItemList, Input), clicks(OnBtnEnterBattle), controllers(Tips));

// Static, so that a new panel starts with the number typed into the last one.
std::string PanelGangBattle::_enterBattleId;

void PanelGangBattle::OnEnable()
{
    const auto show = [this](const LobbyGangBattleInfoRep::Data& reply) {
        _data = Share(reply);
        SetData();
    };
    AskToShow<LobbyGangBattleInfoReq, LobbyGangBattleInfoRep>(this, {.gangId = Session::RoleData->gangId}, show);
}

void PanelGangBattle::Start()
{
    Input->SetText(_enterBattleId);
    SetStart();
}

bool PanelGangBattle::HasRed() const
{
    // False until the first reply has come.
    return _data && std::ranges::any_of(_data->gangBattleList, [](const auto& each) { return each->hasReinforeReq; });
}

void PanelGangBattle::UpdateView()
{
    SetPage("Tips", !_data->gangBattleList.empty());
    SkeinTools::SetGListData<PanelGangBattleItem>(
        ItemList, _data->gangBattleList,
        [](PanelGangBattleItem& item, const auto& battle, int32_t) { item.SetData(battle); });
}

void PanelGangBattle::OnBtnEnterBattle(ui::Event&)
{
    _enterBattleId = Input->GetText();
    const auto id = config::ReadInt(_enterBattleId);
    const auto entry = BattleEntry::Instance();
    // Text that gives no number, or a missing BattleEntry, leaves the click without effect.
    if (id && entry) entry->RequestEnterBattle(*id);
}
