/*
 * Draws a special enemy's icon on the map and passes clicks on it to a callback, together with the
 * enemy's data.
 */
#include "client/battle/situation/PanelSpecialNpcPoint.h"

#include "client/battle/situation/SeenPoints.h"
#include "client/core/ConfigSets.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/weapon.h"

PANEL(PanelSpecialNpcPoint, nodes(GIconLoader), clicks(), controllers(), transitions(t0));

void PanelSpecialNpcPoint::SetData(const Shared<NpcPosBean>& npcPosBean, Click onDeatialPopShowClick)
{
    // Stored before the base call, because UpdateView reads the bean.
    _npcPosBean = npcPosBean;
    _onDeatialPopShowClick = std::move(onDeatialPopShowClick);
    SkeinPanel::SetData();
}

void PanelSpecialNpcPoint::Start()
{
    Panel->onClick.Add(this, [this](ui::Event& event) {
        event.Stop(); // the map would choose a territory
        if (_onDeatialPopShowClick) _onDeatialPopShowClick(*_npcPosBean);
    });
    SetStart();
}

void PanelSpecialNpcPoint::UpdateView()
{
    if (const auto* weapon = Config<TCombatWeaponInfo>().Get(_npcPosBean->weaponId))
        ShowIcon(GIconLoader, weapon->npcMapIcon(), "局势图");
    // The name is looked up among those kept on the device. Nothing in this class marks the enemy
    // as seen.
    if (!SeenPoints::Has(SeenPoints::SpecialNpc, SeenPoints::NameOf(_npcPosBean->id)))
        Panel->GetTransition("t0")->Play();
}
