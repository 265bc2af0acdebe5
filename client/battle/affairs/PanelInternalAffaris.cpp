/*
 * Runs a tabbed popup whose last page is kept outside the window, in the auto-save info of
 * CommonInfoManager. Opening with a type writes that value first, Start turns it into the first
 * tab, and each tab change writes it back. A click on close and a jump to the map both leave
 * through ClosePanel, which also clears the build pads.
 */
#include "client/battle/affairs/PanelInternalAffaris.h"

#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/affairs/Extensions.h"
#include "client/battle/affairs/PanelInternalAffarisBuild.h"
#include "client/battle/affairs/PanelInternalAffarisCity.h"
#include "client/battle/affairs/PanelInternalAffarisCountry.h"
#include "client/battle/affairs/PanelInternalAffarisFacility.h"
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/select/Selector.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/design/Format.h"

PANEL(PanelInternalAffaris, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnCloseClick));

static AffarisAutoSaveInfo& Shown()
{
    return CommonInfoManager::Instance()->GetAutoSaveInfo();
}

void PanelInternalAffaris::OpenUI(Opened openCallback)
{
    Ref<PanelInternalAffaris> window = UIManager::Instance()->FindPopup<PanelInternalAffaris>();
    if (!window) window = UIManager::Instance()->AddPopupPanel<PanelInternalAffaris>();
    if (window) window->OpenCallback = std::move(openCallback);
}

void PanelInternalAffaris::OpenUI(UIType type, Opened openCallback)
{
    // Start reads this to choose the first tab, so it has to be written before the window is made.
    Shown()._selectType = type;
    OpenUI(std::move(openCallback));
}

void PanelInternalAffaris::Start()
{
    Listen<InternalAffairsRequestRes>(&PanelInternalAffaris::OnShowMsg);
    // ShowResources uses this component and is called on selection and tab changes, so it has to
    // exist before either is set up.
    csTitleResource = SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom);
    // UIType counts from 1, as 0 is Unknow, while tabs count from 0: Country (1) goes to tab 0,
    // Facility (4) to tab 3.
    AddTab<PanelInternalAffarisCountry>(Country - 1);
    AddTab<PanelInternalAffarisCity>(Resource - 1);
    AddTab<PanelInternalAffarisBuild>(Build - 1);
    AddTab<PanelInternalAffarisFacility>(Facility - 1);
    // Two conditions: the battlefield has facilities, and their page is found among the pages.
    const bool hasFacilities =
        GameUtils::isOpenBattleFacility(CurrentBattle::Id()) && GetPages().Get("PanelInternalAffarisFacility");
    TabCom->GetController("facilities")->SetSelectedIndex(hasFacilities);
    Selector::Instance()->OnSelectionChange.Add(this, &PanelInternalAffaris::ShowResources);
    const int32_t page = Shown()._selectType;
    // Unknow, or Facility where there are none, falls back to tab 0; a saved Build (3) opens tab
    // 2.
    _tabController->SetSelectedIndex(page == Unknow || (page == Facility && !hasFacilities) ? 0 : page - 1);
    InitTabs();
    SetStart();
}

// The facilities are those around the capital.
static void SelectCapital()
{
    // Without a capital the selection stays as it was.
    if (const Shared<CityAttr> capital = PlayerManager::Instance()->GetCapitalCityAttr())
        Selector::Instance()->TurnTo(PickInfo::OfRecord(capital->id, capital->name(), capital->type, 0, capital->pos));
}

void PanelInternalAffaris::OnTabChanged()
{
    const auto page = static_cast<UIType>(_tabController->GetSelectedIndex() + 1);
    Shown()._selectType = page;
    if (page == Facility) SelectCapital();
    ShowResources();
    // The member is emptied before the callback runs, so it is heard once, and a callback that
    // sets a new one doesn't lose it.
    Extensions::Execute(std::exchange(OpenCallback, {}), page);
}

// What the country has, or what the selected city builds from.
void PanelInternalAffaris::ShowResources()
{
    // Relies on the order of UIType: Country and Resource show diamonds and crystals, Build and
    // Facility an empty list.
    const bool isOfCountry = Shown()._selectType <= Resource;
    csTitleResource->SetData({}, isOfCountry ? std::vector{GT_DIAMOND, GT_CRYSTAL} : std::vector<eGoodType>());
}

void PanelInternalAffaris::OnShowMsg(const InternalAffairsRequestRes::Data& result)
{
    if (result.code != 0) return UIManager::Instance()->ShowErrorMessage(Localization::GetErrMsg(result.code));
    // A parameter that wasn't sent becomes an empty text, so a message with one parameter still
    // gets its two words.
    const auto word = [&](size_t index) {
        return index < result.pramList.size() ? Localization::TryParse(result.pramList[index]) : "";
    };
    UIManager::Instance()->ShowErrorMessage(
        ui::Format(Localization::Get("Country_BuildPrompt" + std::to_string(result.type)), {word(0), word(1)}));
}

void PanelInternalAffaris::ShowOnMap(const PickInfo& object)
{
    ClosePanel();
    TerrainCamera::Instance()->LookAtLogicPos(object.LogicPos());
    Selector::Instance()->TurnTo(object);
}

void PanelInternalAffaris::OnCloseClick(ui::Event&)
{
    // Only the close click drops the selection; ShowOnMap shares ClosePanel but goes on to select
    // its object.
    Selector::Instance()->ClearSelection();
    ClosePanel();
}

void PanelInternalAffaris::ClosePanel()
{
    if (!UIManager::Instance()->FindPopup<PanelInternalAffaris>()) return;
    UIManager::Instance()->RemovePopupPanel<PanelInternalAffaris>();
    CommonInfoManager::Instance()->ClearInternalAffarisBuildPads();
}
