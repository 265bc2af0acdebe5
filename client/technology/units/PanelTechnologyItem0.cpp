#include "client/technology/units/PanelTechnologyItem0.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/NumberText.h"
#include "client/technology/TroopSkinManager.h"
#include "client/technology/units/PanelTechnology.h"
#include "client/technology/units/PanelTechnologyDetailMain.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"

#include <fmt/format.h>

PANEL(PanelTechnologyItem0, nodes(Icon, Name, Level), clicks(),
      controllers(Lock_State, IsRedPoint, defenceType, IsLeague, SkinMirage_Show));

void PanelTechnologyItem0::SetData(const Shared<UnitTechs::List>& data, const LobbyTechInfo& info,
                                   std::vector<const LobbyTechInfo*> techInfoList)
{
    _data = data;
    _info = &info;
    _techInfoList = std::move(techInfoList);
    SkeinPanel::SetData();
}

void PanelTechnologyItem0::Start()
{
    Panel->onClick.Add(this, &PanelTechnologyItem0::OnClick);
    SetStart();
}

void PanelTechnologyItem0::UpdateView()
{
    const int32_t id = _info->weaponId;
    const auto unit = UnitTechs::Find(*_data, id);
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(id);
    Name->SetText(weapon ? weapon->name() : "");
    // A locked unit counts as level 1: with a maxLevel of 30 it reads 1/30, an owned one at level
    // 7 reads 7/30.
    Level->SetText(LevelText(fmt::format("{}/{}", unit ? unit->level : 1, weapon ? weapon->maxLevel : 1)));
    ShowIcon(Icon, TroopSkinManager::GetTroopSkinArtPrefixTextureName(id, unit ? unit->showSkinId : -1));
    // Page 0 is unlocked, 2 locked with the rank still lacking, 1 locked though the rank is
    // enough.
    SetPage("Lock_State", unit ? 0 : UnitTechs::IsRankLacking(*_info) ? 2 : 1);
    SetPage("IsRedPoint", UnitTechs::IsShowRedPoint(*_data, *_info));
    SetPage("SkinMirage_Show", unit && unit->skinId != unit->showSkinId);
    SetPage("defenceType", PanelTechnology::GetDefenseTypeId(id) - 1);
    SetPage("IsLeague", weapon && weapon->flag == 1);
}

void PanelTechnologyItem0::OnClick(ui::Event&)
{
    // The list is copied, not moved, so a later tap still has it. It must contain _info's own
    // address for the arrows to work.
    UIManager::Instance()->AddPopupPanel<PanelTechnologyDetailMain>()->SetData(_data, *_info, _techInfoList);
}
