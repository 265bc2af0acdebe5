/*
 * Opens and closes the window about the whole battle, and hands out the battle's name and the
 * map's territories to others.
 */
#include "client/battle/situation/SitutationManager.h"

#include "client/battle/map/TerrainDatabase.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/cheats/CheatConfig.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/map.h"

COMPONENT(SitutationManager);

Ref<SitutationManager> SitutationManager::_instance;

void SitutationManager::OnCreate()
{
    _instance = this;
    // The callback is kept outside this component, so it checks its reference before use.
    CheatConfig::Instance().RefreshSituationMap = [self = Ref(this)] {
        if (self) self->ResetLastTime();
    };
}

void SitutationManager::ShowPanel(PanelSituationMain::TabName tab, int32_t tab2Index)
{
    _panelSituationMain = UIManager::Instance()->AddPopupPanel<PanelSituationMain>();
    // The window may not have been given, hence the check.
    if (_panelSituationMain) _panelSituationMain->SetData(tab, tab2Index);
}

void SitutationManager::HidePanel()
{
    if (_panelSituationMain) _panelSituationMain->Close();
}

std::string SitutationManager::BattleName() const
{
    const Battlefield* battlefield = CurrentBattle::Row();
    return battlefield ? battlefield->name() : "";
}

const Map<int32_t, SubAreaCut>& SitutationManager::SubAreaCuts()
{
    // The function returns a reference, so the empty map must outlive the call; callers can loop
    // over it or look things up without a check.
    static const Map<int32_t, SubAreaCut> none;
    const MapDataSet* map = TerrainDatabase::MapSet();
    return map ? map->_subarea.cuts : none;
}
