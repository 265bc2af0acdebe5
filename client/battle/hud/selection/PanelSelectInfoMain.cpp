/*
 * Runs the selection panel: each change of selection picks a page, and for a single object the
 * server is asked about it. Two answers come back separately. The short one is kept in
 * _shortCutInfoData and draws the whole page; the detailed one is kept in _data, adds to that page
 * and decides what the info button opens. Both are matched against _selectedId, so that a late
 * answer does not land on another object. Between answers FollowActor keeps redrawing level and
 * hit points from the map.
 */
#include "client/battle/hud/selection/PanelSelectInfoMain.h"

#include "client/battle/affairs/PanelInternalAffaris.h"
#include "client/battle/cities/PanelMyCityMain.h"
#include "client/battle/detail/ObjectLook.h"
#include "client/battle/detail/PanelBuildingMain.h"
#include "client/battle/hud/selection/PanelMultipleChoiceItem.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/objects/MapObjInfo.h"
#include "client/battle/objects/TravelTime.h"
#include "client/battle/select/Selector.h"
#include "client/battle/troops/PanelTroopMain.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/Utility.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/weapon.h"
#include "engine/Clock.h"
#include "engine/text/Trim.h"

#include <fmt/format.h>

PANEL(PanelSelectInfoMain,
      nodes(TroopIconLoader, GBossIconLoader, TroopNameText, TroopOwner, TroopLevel, TroopHPText, TroopHPBar,
            TroopMorale, TroopSkill, TroopSupply, TroopBullet, TroopOil, TroopSpeed, GDropGoodsLoader, GDropNumText,
            BuildIconLoader, BuildNameText, BuildOwner, BuildOwnerCity, BuildLevelText, BuildHPText, BuildHPBar,
            BuildPeople, BuildPeopleSpeed, BuildSteel, BuildSteelSpeed, BuildOil, BuildOilSpeed, BuildRubber,
            BuildRubberSpeed, BuildConsume, GLeaderTipsBtn, ProductGoodsIcon, ProductGoodsNum, GSpecialCityInfoBtn,
            FacilityIconLoader, FacilityName, FacilityOwner, BuildBuffList, MultipleChoseList),
      clicks(OnBtnInfoClick, OnBtnResClick),
      controllers(Contro_type, Contro_TroopOwner, Contro_BuildingOwner, Contro_morale, Morale_UpDown, foodState,
                  bulletState, oilState, SkinMirage_Show, troopsProduceItem_show, troopsFrame, Contro_CityOrBuild,
                  Contro_Leadership, Contro_LeadershipEnough, Contro_LeagueLeadership, ProduceItem_show,
                  specialCityBTN_info, ConnectionIcon_state, Buff_IsShow, Resources_show));

// What was told a moment ago is still good.
static constexpr double KeepSeconds = 3;

void PanelSelectInfoMain::Start()
{
    SkeinManager::LoadPackage(ObjectLook::Territories);
    Listen<ShortcutInfoRes>(&PanelSelectInfoMain::OnShortcutInfoRes);
    Listen<VillageOwnerChangeRes>(&PanelSelectInfoMain::OnVillageOwnerChangeRes);
    MapObjInfo::Instance()->OnInfo.Add(this, &PanelSelectInfoMain::OnMapObjInfo);
    Selector::Instance()->OnSelectionChange.Add(this, &PanelSelectInfoMain::OnSelChange);
    // The cards of several troops know nothing of the player, and would lose the tap that is under way.
    PlayerManager::Instance()->OnSynMainPlayer.Add(this, [this] {
        // With two or more selected, OnSelChange would fill the list of cards anew.
        if (Selector::Instance()->Selections().size() < 2) OnSelChange();
    });
    // There may be no diplomacy manager, and then relations are drawn just with the other updates.
    if (const auto relations = DiplomacyManager::Instance())
        relations->OnDiplomacyChange.Add(this, &PanelSelectInfoMain::UpdateSingleUI);
    GLeaderTipsBtn->SetTooltip(Localization::Get("GANG_LEADERPOINT_TIPS"));
    StartRoutine(FollowActor());
    SetStart();
    // Something may have been selected before this panel began to listen, and no event would come
    // for it.
    OnSelChange();
}

// The order of the Page enum gives the page numbers of this controller, so reordering it would
// show other pages.
void PanelSelectInfoMain::ToogleTheSingleRoot(Page page)
{
    SetPage("Contro_type", page);
}

// Chooses the page for the current selection and asks the server when what is known is missing or
// old. It also runs when the main player's data or a village's owner changes, so it must cope with
// an unchanged selection.
void PanelSelectInfoMain::OnSelChange()
{
    const auto& selections = Selector::Instance()->Selections();
    // _selectedId and the answers are left alone here, so going back to that same object alone can
    // show them at once.
    if (selections.size() > 1) return UpdateMultiUI();
    if (selections.empty()) return ToogleTheSingleRoot(Nothing);
    const PickInfo& pick = selections.front();
    // A planned facility has a page of its own and needs no request; other picks that are not
    // objects leave the panel blank.
    if (!pick.IsObject()) return pick.IsPlan() ? UpdateFacilityView() : ToogleTheSingleRoot(Nothing);
    // What is known of it stays until there is something new.
    if (pick._id != _selectedId) {
        // These belong to the object selected before. If they stayed, its name, hit points and
        // details would appear under the new one.
        _shortCutInfoData = nullptr;
        _data = nullptr;
        _strength.reset();
        for (const char* detail : {"Buff_IsShow", "ConnectionIcon_state"})
            SetPage(detail, 0);
    }
    // Must be worked out before _selectedId is overwritten, as it compares with the previous
    // object. Picking the same object again 2 seconds after the last request sends nothing; from 3
    // seconds on it asks again.
    const bool isFresh = pick._id == _selectedId && Clock::Now() < _waitShortCutInfoTime + KeepSeconds;
    _selectedId = pick._id;
    // Without a short answer there is nothing to draw, so the panel stays blank until
    // OnShortcutInfoRes fills it.
    if (_shortCutInfoData)
        UpdateSingleUI();
    else
        ToogleTheSingleRoot(Nothing);
    if (!isFresh) RequestShortcutInfo();
}

void PanelSelectInfoMain::RequestShortcutInfo()
{
    // The time counts from the request, not from the answer, so repeated events do not send more
    // requests while one is under way.
    _waitShortCutInfoTime = Clock::Now();
    SocketWorker::Instance()->SendProtocol<ShortcutInfoReq>({.targetId = _selectedId});
    if (!Session::IsTeachBattle) MapObjInfo::Instance()->Ask(_selectedId);
}

void PanelSelectInfoMain::OnShortcutInfoRes(const Shared<ShortcutInfoRes::Data>& reply)
{
    // The player may have picked something else since the request. With several selected the
    // answer is still kept, but UpdateSingleUI then draws nothing.
    if (reply->targetId != _selectedId) return;
    _shortCutInfoData = reply;
    UpdateSingleUI();
}

void PanelSelectInfoMain::OnMapObjInfo(const MapObjId& id, const Shared<LCMapObjInfoRes::Data>& info)
{
    // Unlike the short answer, this one is dropped when the object is no longer selected alone,
    // because DrawDetails needs the pick itself.
    const PickInfo* selected = GetSelected();
    if (!selected || id != _selectedId) return;
    _data = info;
    DrawDetails(*selected, *info);
    // A base also shows where its new units gather.
    Selector::Instance()->SetRallyPointPosition(info->rallyPointPosition);
    Selector::Instance()->RefreshRallyPoint(info->rallyPointPosition, true);
}

// The one object that is selected, when it is the one that was asked about.
const PickInfo* PanelSelectInfoMain::GetSelected() const
{
    // The pointer leads into the selector's own list, so use it at once and do not keep it past a
    // change of selection.
    const auto& selections = Selector::Instance()->Selections();
    return selections.size() == 1 && selections.front()._id == _selectedId ? &selections.front() : nullptr;
}

// Redraws the page from the stored short answer without asking the server. It is also called when
// diplomacy changes, at which time nothing may be selected or known, hence the first test.
void PanelSelectInfoMain::UpdateSingleUI()
{
    const PickInfo* selected = GetSelected();
    if (!selected || !_shortCutInfoData) return;
    // Of a kind that the table lacks one sees at least what the server tells.
    static const CombatWeaponInfo unknown{.foodFactor = 1, .bulletFactor = 1, .fuelFactor = 1};
    // The table gives null for a type it lacks. The factors of 1 in the substitute are there
    // because DrawTroop shows "--" for a supply whose factor is 0, even if the server sent a time.
    const CombatWeaponInfo* known = Config<TCombatWeaponInfo>().Get(selected->_weaponType);
    const CombatWeaponInfo& weapon = known ? *known : unknown;
    if (ActorKind::IsBuildingTp(selected->_armyType))
        DrawBuilding(*selected, weapon);
    else if (ActorKind::IsTroopTp(selected->_armyType))
        DrawTroop(*selected, weapon);
    DrawState();
}

void PanelSelectInfoMain::ShowGoods(const Ref<ui::Loader>& loader, int32_t goodsId)
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(loader)->SetData(goodsId, 0, true, 0, false);
}

// Reads _shortCutInfoData without a test, so the short answer must be there. The text has the form
// "label: name (gang)(surrender)", where the gang part is left out when its name is empty and the
// last part unless the relation is Surrender.
std::string PanelSelectInfoMain::OwnerText(DiplomacyType relation, const char* surrender) const
{
    std::string text =
        fmt::format("{}: {}", Localization::Get("SITUATION_GUISHU"), Trim(_shortCutInfoData->roleName()));
    if (const std::string gang = _shortCutInfoData->gangName(); !gang.empty()) text += fmt::format(" ({})", Trim(gang));
    if (relation == DiplomacyType::Surrender) text += fmt::format("({})", Localization::Get(surrender));
    return text;
}

// Hit points change many times a second in a fight: a few times are enough to read them.
Routine PanelSelectInfoMain::FollowActor()
{
    for (;;) {
        // The loop runs on while nothing is selected; DrawState must be skipped then, since it
        // dereferences GetSelected.
        if (_shortCutInfoData && GetSelected()) DrawState();
        co_await Frames(5);
    }
}

// Draws what follows the map: level, hit points, a building's name and a troop's remaining way.
// Callers must first make sure that GetSelected gives an object.
void PanelSelectInfoMain::DrawState()
{
    // Out of view it is as it was when it was last seen.
    if (const auto known = Strength::Of(_selectedId)) _strength = known;
    // Without a strength the numbers are zeros, but they are not seen: the texts show "--" and the
    // bar is hidden.
    const auto [level, points, most] = _strength.value_or(Strength());
    const bool isBuilding = ActorKind::IsBuildingTp(GetSelected()->_armyType);
    (isBuilding ? BuildLevelText : TroopLevel)
        ->SetText(!_strength   ? Unknown
                  : isBuilding ? LevelText(level)
                               : std::to_string(level));
    (isBuilding ? BuildHPText : TroopHPText)->SetText(_strength ? fmt::format("{}/{}", points, most) : Unknown);
    const Ref<ui::ProgressBar>& bar = isBuilding ? BuildHPBar : TroopHPBar;
    bar->SetVisible(_strength.has_value());
    bar->SetMax(static_cast<double>(most));
    bar->SetValue(static_cast<double>(points));
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(_selectedId);
    if (isBuilding) {
        // The name on the map replaces the one on the page while the building is in view. Out of
        // view the text stays.
        if (actor)
            BuildNameText->SetText(
                ObjectLook::CityName(actor->InstName(), actor->ArmyType(), actor->Id(), actor->ServerPosLogic()));
        return;
    }
    // Without an actor, or when the time text is empty, the label shows "--".
    const std::string way = actor ? Utility::SecondsToTimeLeftMinuteString(TravelTime::Of(*actor)) : "";
    TroopSpeed->SetText(way.empty() ? Unknown : way);
}

void PanelSelectInfoMain::UpdateMultiUI()
{
    ToogleTheSingleRoot(Several);
    SkeinTools::SetGListData<PanelMultipleChoiceItem>(
        MultipleChoseList, PickInfoGroup::Of(Selector::Instance()->Selections()),
        [](auto& item, const PickInfoGroup& group, int32_t) { item.SetData(group); });
    FitToRoom();
}

void PanelSelectInfoMain::SetCrowded(bool isCrowded)
{
    // Remembered so that a list filled later also gets the right height.
    _isCrowded = isCrowded;
    FitToRoom();
}

// One scrolls to the others: they would cover the map, or what stands open above.
void PanelSelectInfoMain::FitToRoom()
{
    // With 5 cards in a line the list grows to 10 cards when crowded and to 15 otherwise.
    constexpr int InLine = 5;
    MultipleChoseList->ResizeToFit(InLine * (_isCrowded ? 2 : 3));
}

// Matched against the type in the detailed answer. Counting from 1 leaves 0 for "no answer yet",
// which opens nothing.
enum Kind { Troops = 1, Buildings, Cities };

void PanelSelectInfoMain::OnBtnInfoClick(ui::Event&)
{
    const PickInfo* selected = GetSelected();
    if (Session::IsTeachBattle || !selected) return;
    const DiplomacyType relation = selected->GetDiplomacy();
    // An enemy's object opens the troop panel without waiting for the detailed answer. For the
    // others a tap before that answer does nothing.
    const int32_t kind = relation == DiplomacyType::Enemy ? Troops : _data ? _data->type : 0;
    // Tested before the kinds: one who has surrendered gets the explanation from the table,
    // whatever the type.
    if (relation == DiplomacyType::Surrender) {
        const auto* weapon = Config<TCombatWeaponInfo>().Get(selected->_weaponType);
        if (weapon) UIManager::Instance()->ShowTextDialog(weapon->explain());
    } else if (kind == Troops) {
        UIManager::Instance()->AddPopupPanel<PanelTroopMain>()->SetData(*selected, _shortCutInfoData);
    } else if (kind == Buildings) {
        UIManager::Instance()->AddPopupPanel<PanelBuildingMain>()->SetData(*selected, _shortCutInfoData);
    } else if (kind == Cities) {
        UIManager::Instance()->AddPopupPanel<PanelMyCityMain>()->SetData(*selected, _shortCutInfoData);
    }
}

void PanelSelectInfoMain::OnBtnResClick(ui::Event&)
{
    if (Session::IsTeachBattle || !Selector::Instance()->ActiveSelection()) return;
    PanelInternalAffaris::OpenUI(PanelInternalAffaris::Resource);
}
