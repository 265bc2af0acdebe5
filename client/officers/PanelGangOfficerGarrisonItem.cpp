/*
 * Draws a city of the alliance with its name, level, position and places for officers. A tap on
 * the row reports the city's id to the owner of the list, which moves the mark between rows
 * through RefreshSelectedState. A tap on the position moves the view of the battlefield there
 * instead.
 */
#include "client/officers/PanelGangOfficerGarrisonItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/NumberText.h"
#include "client/officers/PanelGangOfficerItem.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/weapon.h"

#include <fmt/format.h>

PANEL(PanelGangOfficerGarrisonItem, nodes(GNameText, GCityLevelText, GCityIconLoader, GJumpBtn, GOfficerList),
      clicks(OnSelectedClick, OnJumpToClick), controllers(selected));

void PanelGangOfficerGarrisonItem::SetData(Shared<GangOffersList> city, bool isSelected, bool isUsed,
                                           std::function<void(int32_t)> selected)
{
    _city = std::move(city);
    _isSelected = isSelected;
    _isUsedOfficerGang = isUsed;
    _selected = std::move(selected);
    SkeinPanel::SetData();
}

void PanelGangOfficerGarrisonItem::UpdateView()
{
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(_city->weaponId);
    GNameText->SetText(_city->cityName());
    ShowIcon(GCityIconLoader, weapon ? weapon->artPrefix() : "");
    GCityLevelText->SetText(LevelText(_city->level));
    const auto [x, y] = UIManager::LogicPosToUIPos(_city->pos);
    GJumpBtn->SetText(fmt::format("(x{},y{})", x, y));
    // Filled up on a copy, because PanelGangOfficerMain takes the size of the city's own list as
    // the number of officers there. Padding that list would make a city with one officer look
    // full.
    std::vector<Shared<GangOfficer>> places = _city->officerInfoList;
    places.resize(OFFICERCOUNT);
    SkeinTools::SetGListData<PanelGangOfficerItem>(
        GOfficerList, places, [this](auto& item, const Shared<GangOfficer>& officer, int32_t) {
            using State = PanelGangOfficerItem::State;
            // A present officer is shown even if the player has already sent one; only empty
            // places become closed. With one officer there and isUsed set, the places are Taken
            // and Closed.
            item.SetData(officer, officer ? State::Taken : _isUsedOfficerGang ? State::Closed : State::Free);
        });
    RefreshSelectedState(_isSelected);
}

void PanelGangOfficerGarrisonItem::OnSelectedClick(ui::Event&)
{
    _selected(_city->cityId);
}

void PanelGangOfficerGarrisonItem::OnJumpToClick(ui::Event& event)
{
    // Without this the jump would also select the city.
    event.Stop();
    BattleScene::Current().LookAtLogicPos(_city->pos);
    // The officers' window may not be open, so it is left only if there is one.
    if (PanelOfficerMain::Instance) PanelOfficerMain::Instance->Leave();
}
