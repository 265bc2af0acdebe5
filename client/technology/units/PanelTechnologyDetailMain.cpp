/*
 * Runs the window that holds a unit's level page and skin page. ShowUnit fills both from the
 * current unit and the last skin reply; it runs at the start, when a reply comes and after each
 * step along the list. The skin page stays hidden while there is no reply for the current unit.
 */
#include "client/technology/units/PanelTechnologyDetailMain.h"

#include "client/technology/units/PanelTechnologyDetail.h"
#include "client/technology/units/PanelTechnologyDetailSkin.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/tech.h"

#include <algorithm>

PANEL(PanelTechnologyDetailMain, nodes(TitleResourceCom, DetailPanel, SkinPanel, GUpTabBtn), clicks(OnCloseClick));

void PanelTechnologyDetailMain::SetData(const Shared<UnitTechs::List>& data, const LobbyTechInfo& info,
                                        std::vector<const LobbyTechInfo*> techInfoList)
{
    _data = data;
    // GetArrowState and Step look for this very address in the list, so info must be an element
    // that techInfoList points to; an equal copy would get no arrows.
    _lobbyTechInfo = &info;
    _techInfoList = std::move(techInfoList);
    SkeinPanel::SetData();
}

void PanelTechnologyDetailMain::Start()
{
    Listen<LobbyTechInfoTreeRep>(&PanelTechnologyDetailMain::OnLobbyTechInfoTreeRep);
    Listen<LobbyTechSkinInfoRep>(&PanelTechnologyDetailMain::OnLobbyTechSkinInfoRep);
    ShowUnit();
    SetProtocol();
    SetStart();
}

void PanelTechnologyDetailMain::SendProtocol()
{
    AskToShow<LobbyTechSkinInfoReq, LobbyTechSkinInfoRep>(this, {.techId = _lobbyTechInfo->weaponId});
}

void PanelTechnologyDetailMain::OnLobbyTechSkinInfoRep(const Shared<LobbyTechSkinInfoRep::Data>& reply)
{
    // A late reply for a unit already left is dropped: after a step from 5 to 6, the one for 5
    // must not fill the page of 6.
    if (reply->techId != _lobbyTechInfo->weaponId) return;
    _skinData = reply;
    ShowUnit();
    UpdateAfterProtocol();
    GameUtils::SynPlayerGem();
}

void PanelTechnologyDetailMain::ShowUnit()
{
    SkinPanel->SetVisible(_skinData != nullptr);
    if (_skinData) SkeinManager::AddComponentScript<PanelTechnologyDetailSkin>(SkinPanel)->SetData(_skinData);
    SkeinManager::AddComponentScript<PanelTechnologyDetail>(DetailPanel)
        ->SetData(
            _data, *_lobbyTechInfo, _skinData, [this] { OnPreClick(); }, [this] { OnNextClick(); }, GetArrowState());
}

void PanelTechnologyDetailMain::UpdateView()
{
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)
        ->SetData({.tianti = UnitTechs::CountOfGoods(*_data, GT_TIANTICOIN)});
    GUpTabBtn->GetController("red")->SetSelectedIndex(UnitTechs::IsShowRedPoint(*_data, *_lobbyTechInfo));
}

PanelTechnologyDetailMain::ArrowState PanelTechnologyDetailMain::GetArrowState() const
{
    const auto place = std::ranges::find(_techInfoList, _lobbyTechInfo);
    // A lone unit is first and last at once and would get OnlyNext below. Of three units, the
    // first gets OnlyNext, the second Both, the third OnlyPrevious.
    if (_techInfoList.size() < 2 || place == _techInfoList.end()) return NoArrow;
    return place == _techInfoList.begin() ? OnlyNext : place + 1 == _techInfoList.end() ? OnlyPrevious : Both;
}

void PanelTechnologyDetailMain::Step(int by)
{
    const auto place = std::ranges::find(_techInfoList, _lobbyTechInfo);
    const auto next = place - _techInfoList.begin() + by;
    // The check of place matters for a unit not in the list: with three units and by = -1, next
    // would be 2, which is a valid index.
    if (place == _techInfoList.end() || next < 0 || next >= std::ssize(_techInfoList)) return;
    _lobbyTechInfo = _techInfoList[next];
    // Cleared before ShowUnit, or the new unit would appear with the old one's skins. The skin
    // page holds its own pointer to the old reply.
    _skinData = {};
    ShowUnit();
    AskQuietly<LobbyTechSkinInfoReq, LobbyTechSkinInfoRep>(this, {.techId = _lobbyTechInfo->weaponId});
}
