/*
 * Shows what one more level of a building or facility brings and costs, and sends the order for
 * it. Init keeps the target and the optional engineers, a request fetches the level info, and the
 * reply is stored in `_levelupinfo`, from which the views are filled. Whether engineers were given
 * decides the mode: with them facility points count and the order goes to that army, without them
 * time is listed as a cost and the order names only the building. UpdateView, Costs and ShowPoints
 * read the stored reply without a check, so they need it to have arrived.
 */
#include "client/battle/construction/PanelBuildingUpgradeMain.h"

#include "client/battle/construction/FacilityPoints.h"
#include "client/battle/construction/PanelBuildingUpgradeRowInfo.h"
#include "client/battle/detail/ObjectLook.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/troops/PanelSelectTroopList.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/AudioManager.h"
#include "client/ui/goods/Costs.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"
#include "config/tables/building.h"
#include "config/tables/map.h"
#include "config/tables/weapon.h"
#include "engine/Log.h"
#include "protocol/messages/ls/facilities.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelBuildingUpgradeMain,
      nodes(NameText, DescTextList, CurLevelText, NextLevelText, UpgradeConText, BuildIconLoader, ChangeList,
            ConsumeList, UpgradeBtn, CurrFacilityPointText, MaxCurrFacilityPointText, SumFacilityPointText,
            MaxSumFacilityPointText, CurrFacilityPointLoader),
      clicks(OnUpgradeClick, OnCloseClick),
      controllers(Req_IsShow, BuildingLv_IsFull, WindowType_Change, Con_CurrFacilityPoint, Con_SumFacilityPoint));

// An empty `engineers` means an ordinary building. The fields are set before SetData, because the
// request and the views read them.
void PanelBuildingUpgradeMain::Init(const PickInfo& building, Shared<GroupArmy> engineers, bool isTop)
{
    _pickInfo = building;
    _armyGroup = std::move(engineers);
    _isTop = isTop;
    // Without a weapon row the icon and the description are left as they are; the name comes from
    // the pick itself.
    if (const auto* weapon = Config<TCombatWeaponInfo>().Get(building._weaponType)) {
        BuildIconLoader->SetUrl(ObjectLook::IconUrl(weapon->artPrefix()));
        DescTextList->SetText(ui::Marked{weapon->description()});
    }
    NameText->SetText(building._name);
    SetData();
}

void PanelBuildingUpgradeMain::Start()
{
    // The handler is registered before SetProtocol, so that it is in place before the request can
    // go out.
    Listen<CommonBuildLevelUpInfoRes>(&PanelBuildingUpgradeMain::OnCommonBuildLevelUpInfoRes);
    SetProtocol();
    SetStart();
}

void PanelBuildingUpgradeMain::SendProtocol()
{
    AskToShow<CommonBuildLevelupInfoReq, CommonBuildLevelUpInfoRes>(this, {.id = _pickInfo._id});
}

void PanelBuildingUpgradeMain::OnCommonBuildLevelUpInfoRes(const Shared<CommonBuildLevelUpInfoRes::Data>& reply)
{
    // A reply about another building is dropped, so its level and costs never mix with this one's
    // weapon type.
    if (reply->id != _pickInfo._id) return;
    _levelupinfo = reply;
    UpdateAfterProtocol();
}

// Null when the table has no row for that level on this battlefield. The callers use this to tell
// the last level: there is no stored maximum.
const BuildingCost* PanelBuildingUpgradeMain::FindLevel(int32_t level) const
{
    const int32_t battle = CurrentBattle::Id();
    return Config<TBuildingCost>().Get({battle, _pickInfo._weaponType, level});
}

void PanelBuildingUpgradeMain::UpdateView()
{
    const bool hasNext = FindLevel(_levelupinfo->level + 1);
    // Every condition must hold; an empty list counts as fulfilled.
    const bool isAllowed = std::ranges::all_of(_levelupinfo->conditions, [](const auto& each) { return each->state; });
    ShowLevels();
    ShowChanges();
    SetPage("BuildingLv_IsFull", !hasNext);
    SetPage("Req_IsShow", isAllowed);
    ShowCosts(ConsumeList, Costs());
    // Called on its own line and not inside the condition below: there a false operand before it
    // would skip the call, and the points would not be shown.
    const bool hasPoints = ShowPoints();
    UpgradeBtn->SetEnabled(hasNext && IsEnough(Costs()) && isAllowed && hasPoints);
}

void PanelBuildingUpgradeMain::ShowLevels()
{
    const int32_t level = _levelupinfo->level;
    // If the table ends at level 5, level 5 reads as the current level with "(MAX)", and at level
    // 4 the next one reads "5(MAX)". On the last level NextLevelText is not touched.
    const bool isLast = !FindLevel(level + 1), isLastButOne = !FindLevel(level + 2);
    CurLevelText->SetText(LevelText(level) + (isLast ? "(MAX)" : ""));
    if (!isLast) NextLevelText->SetText(isLastButOne ? fmt::format("{}(MAX)", level + 1) : LevelText(level + 1));
}

// A resource grows faster by a factor; all else is told as it is.
void PanelBuildingUpgradeMain::ShowChanges()
{
    // The old rows go back first, so that a second reply does not add to them.
    ChangeList->ReturnItems();
    const BuildingCost* level = FindLevel(_levelupinfo->level);
    if (!level) return;
    UpgradeConText->SetText(ui::Marked{level->levelUpRequirement()});
    // Entries are split by '#', their three fields by '|': title or resource id, value now, value
    // next. "3|1.5|2#Range|10|12" gives two rows, the first for resource 3, the second with its
    // texts taken as they stand.
    for (const std::string& entry : config::Split(level->levelUpResult(), '#')) {
        const std::vector<std::string> fields = config::Split(entry, '|');
        if (fields.size() != 3) {
            Log::Error("upgrade error:id={},level={},levelUpResult={}.The format should be x|x|x#x|x|x.",
                       level->buildingId, level->level, level->levelUpResult());
            continue;
        }
        const auto row = SkeinManager::GListAddItemFromPool<PanelBuildingUpgradeRowInfo>(ChangeList);
        if (!config::ReadInt(fields[0])) {
            row->InitData(fields[0], fields[1], fields[2]);
            continue;
        }
        // Turns a factor into an hourly amount: with a land total of 300, "1.5" gives 450. A
        // factor that is 0 or can't be read counts as 1, and land that doesn't give the resource
        // counts as 0.
        const auto grown = [&](const std::string& text) {
            const float factor = config::ReadFloat(text).value_or(0);
            const float growth = (factor == 0 ? 1 : factor) * static_cast<float>(FindGrowth(fields[0]).value_or(0));
            return WithValue("CN_TIME_H", fmt::format("{}", growth), "/");
        };
        // An empty third field leaves the next value blank; otherwise "+" marks it as an increase.
        row->InitData(Localization::Get("PanelUpgradeCommonBuilding_" + fields[0]), grown(fields[1]),
                      fields[2].empty() ? "" : "+" + grown(fields[2]));
    }
}

// Goes from the building's position to its terrain id and from there to the land's list of
// resources. Empty when the map, the land or the resource isn't found.
std::optional<int32_t> PanelBuildingUpgradeMain::FindGrowth(const std::string& resource) const
{
    const MapDataSet* map = TerrainDatabase::MapSet();
    const auto* land = map ? map->_resdisClient.info.Get(GameUtils::GetTerrainId(_pickInfo.LogicPos2D())) : nullptr;
    if (!land) return {};
    const auto found = std::ranges::find(land->growattrs, config::ReadInt(resource), &ResourceDisAttr::resId);
    return found == land->growattrs.end() ? std::nullopt : std::optional<int32_t>(found->total);
}

std::vector<ConsumeData> PanelBuildingUpgradeMain::Costs() const
{
    const CommonBuildLevelUpInfoRes::Data& info = *_levelupinfo;
    std::vector<ConsumeData> costs;
    // How long engineers take depends on them.
    if (info.time != 0 && !_armyGroup) costs.push_back({.ConsumeCount = info.time});
    // Amounts of 0 are left out, so the list holds only what is really asked for.
    if (info.money != 0) costs.push_back({GT_MONEY, info.money, info.currMoney});
    if (info.people != 0) costs.push_back({GT_PEOPLE, info.people, info.currPeople});
    for (const auto& [goods, need] : info.ress) {
        const int32_t* owned = info.currReses.Get(goods);
        // Goods that the reply names no stock for are passed on as -1, which stays distinct from a
        // known stock of 0.
        costs.push_back({goods, need, owned ? *owned : -1});
    }
    return costs;
}

// Without engineers points play no part, so the answer is true and the texts stay untouched.
bool PanelBuildingUpgradeMain::ShowPoints()
{
    SetPage("WindowType_Change", bool(_armyGroup));
    if (!_armyGroup) return true;
    const auto* kind = Config<TFacilitiesClassifiedLabels>().ClassOf(_pickInfo._weaponType);
    // A weapon that belongs to no class gets a limit of 0, so it passes only while its kind takes
    // up no points.
    const int32_t mostOfKind = kind ? FacilityPoints::MostOf(kind->id) : 0;
    const int32_t ofKind = _levelupinfo->kindFacilityPoint;
    const int32_t used = _levelupinfo->usedFacilityPoint, most = _levelupinfo->maxFacilityPoint;
    CurrFacilityPointText->SetText(std::to_string(ofKind));
    MaxCurrFacilityPointText->SetText(std::to_string(mostOfKind));
    SumFacilityPointText->SetText(std::to_string(used));
    MaxSumFacilityPointText->SetText(std::to_string(most));
    ShowIcon(CurrFacilityPointLoader, kind ? kind->facilityPointIcon() : "", "基础包");
    // Both limits may be reached but not passed: 10 of 10 is fine, 11 of 10 switches the page and
    // makes the result false.
    SetPage("Con_CurrFacilityPoint", ofKind > mostOfKind);
    SetPage("Con_SumFacilityPoint", used > most);
    return ofKind <= mostOfKind && used <= most;
}

void PanelBuildingUpgradeMain::OnUpgradeClick(ui::Event&)
{
    // Before the first reply there is no level to report, so the click does nothing.
    if (!_levelupinfo) return;
    const bool isGang = _pickInfo._id.isGang();
    (isGang ? Monitor::BuildOrUpgradeGangBuilding
            : Monitor::BuildOrUpgradeBuilding)(std::to_string(_pickInfo._weaponType), _levelupinfo->level + 1);
    if (_armyGroup) {
        SocketWorker::Instance()->SendProtocol<UpgradeFacilityReq>(
            {.armyId = _armyGroup->id, .buildId = _pickInfo._id, .priority = _isTop});
        // Selects the engineers who got the order, if a pick can be made of them.
        if (const auto pick = PanelSelectTroopList::PickOf(*_armyGroup)) Selector::Instance()->TurnTo(*pick);
    } else {
        SocketWorker::Instance()->SendProtocol<UpgradeBuildingReq>({.targetId = _pickInfo._id});
        ActorManager::Instance()->RequestBuildingStateUpdate();
    }
    AudioManager::Instance()->PlayEffect("action_build_construct");
    Close();
}
