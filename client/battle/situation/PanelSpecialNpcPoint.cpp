#include "client/battle/situation/PanelSpecialNpcPoint.h"

#include "client/core/ResourceLoader.h"
#include "client/core/Session.h"
#include "client/ui/ShowIcon.h"
#include "config/tables/Lists.h"
#include "config/tables/weapon.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelSpecialNpcPoint, nodes(GIconLoader), clicks(), controllers(), transitions(t0));

std::string PanelSpecialNpcPoint::SeenKey()
{
    return fmt::format("P_specialNpcPoint_{}{}", Session::EnterBattleData->roleId, Session::EnterBattleData->battleId);
}

void PanelSpecialNpcPoint::SetData(const Shared<NpcPosBean>& npcPosBean, Click onDeatialPopShowClick)
{
    _npcPosBean = npcPosBean;
    _onDeatialPopShowClick = std::move(onDeatialPopShowClick);
    SkeinPanel::SetData();
}

void PanelSpecialNpcPoint::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) {
        if (_onDeatialPopShowClick) _onDeatialPopShowClick(*_npcPosBean);
    });
    SetStart();
}

void PanelSpecialNpcPoint::UpdateView()
{
    if (const auto* weapon = ResourceLoader::GetConfig<TCombatWeaponInfo>().Get(_npcPosBean->weaponId))
        ShowIcon(GIconLoader, weapon->npcMapIcon(), "局势图");
    if (!IsSeen()) Panel->GetTransition("t0")->Play();
}

bool PanelSpecialNpcPoint::IsSeen() const
{
    const MapObjId& id = _npcPosBean->id;
    const auto seen = config::Split(Preferences::GetText(SeenKey()), '|');
    return std::ranges::count(seen, fmt::format("{},{}", id.owner, id.instance)) > 0;
}
