/*
 * Keeps the player's army groups and their armies, draws them as a list of two levels, and selects
 * a group on the map. The group list comes first; its reply triggers a request for the armies of
 * the groups that have some, and those replies are cached by group in _layer2Data. Layer1Index
 * names the group in view and decides which reply is drawn, while _toSelect marks a group that is
 * to be selected when its armies arrive. Moving an army to another group starts the same round
 * again.
 */
#include "client/battle/troops/PanelSelectTroopList.h"

#include "client/battle/select/Selector.h"
#include "client/battle/troops/PanelSelectTroopListItem1.h"
#include "client/battle/troops/PanelSelectTroopListItem2.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/army.h"
#include "config/tables/weapon.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <tuple>

PANEL(PanelSelectTroopList, nodes(DirectoryList, TroopsList, FlagList, TroopsTitle, EmptyText),
      clicks(OnTroopClick, OnExpendGroupClick), controllers(state, length));

enum StatePage { Groups, ArmiesOfGroup, Closed };

int32_t PanelSelectTroopList::Layer1Index = ArmyGroup::NoGroup;

std::string PanelSelectTroopList::GroupName(int32_t group)
{
    // Group 3, for one, reads the text "TroopList_Group3"; the armies in no group have a key of
    // their own.
    return Localization::Get(group == ArmyGroup::NoGroup ? "TroopList_UnGroup"
                                                         : "TroopList_Group" + std::to_string(group));
}

// --- What the server tells

void PanelSelectTroopList::OnCreate()
{
    // Replies are taken here whoever sent the request: a row of the army list asks for a change of
    // group, and the answer to it arrives in this panel.
    Listen<ArmyListGroupListRes>(&PanelSelectTroopList::OnArmyListGroupListRes);
    Listen<ArmyListGroupArmyListRes>(&PanelSelectTroopList::OnArmyListGroupArmyListRes);
    Listen<ArmyListArmyToGroupRes>(&PanelSelectTroopList::OnArmyListArmyToGroupRes);
}

void PanelSelectTroopList::OnEnable()
{
    RequestArmyListGroupList();
}

void PanelSelectTroopList::RequestArmyListGroupList()
{
    AskQuietly<ArmyListGroupListReq, ArmyListGroupListRes>(this);
}

void PanelSelectTroopList::RequestArmyListGroupArmyList(int32_t group)
{
    SocketWorker::Instance()->SendProtocol<ArmyListGroupArmyListReq>({.id = group});
}

void PanelSelectTroopList::OnArmyListGroupListRes(const Shared<ArmyListGroupListRes::Data>& reply)
{
    _layer1Data = reply;
    for (const auto& group : reply->groups) {
        // The last has gone.
        if (group->armynum == 0) _layer2Data.erase(group->id);
        // The group in view is requested even when it has become empty, so that the reply redraws
        // its list without the army that left.
        if (group->armynum > 0 || group->id == Layer1Index) RequestArmyListGroupArmyList(group->id);
    }
    TryUpdateView();
}

static int32_t ServiceOf(const GroupArmy& army)
{
    const auto* weapon = Config<TCombatWeaponInfo>().Get(army.weapType);
    const auto* type = weapon ? Config<TCombatArmyType>().armyTypeMap.Get(weapon->armyType) : nullptr;
    // An unknown weapon or army type gives 0, which PlaceInList puts first.
    return type ? type->serviceType : 0;
}

// Land, air, sea; those of a kind together, the best first.
static auto PlaceInList(const Shared<GroupArmy>& army)
{
    static constexpr std::array<int32_t, 4> MAP_ARMY_SERVICETYPE_PRIORITY{0, 1, 3, 2};
    // The clamp keeps the index inside the table: a service type of 5 is read as 3.
    const auto service = std::clamp<int32_t>(ServiceOf(*army), 0, MAP_ARMY_SERVICETYPE_PRIORITY.size() - 1);
    // Tuples compare from left to right and the smaller goes first. The level is negated so that
    // 30 comes before 20, and at equal level an army with an officer (false) precedes one without
    // (true).
    return std::tuple(MAP_ARMY_SERVICETYPE_PRIORITY[service], army->weapType, -army->level, army->officer <= 0);
}

void PanelSelectTroopList::OnArmyListGroupArmyListRes(const ArmyListGroupArmyListRes::Data& reply)
{
    // The assignment yields the cached list itself, so the sort works on the cache and not on the
    // reply.
    std::ranges::stable_sort(_layer2Data[reply.id] = reply.armies, {}, PlaceInList);
    if (reply.id == Layer1Index) DrawArmies();
    // An empty _toSelect equals no id, so a reply that no flag tap waits for ends here.
    if (reply.id != _toSelect) return;
    _toSelect.reset();
    SelectGroup(reply.id);
}

void PanelSelectTroopList::OnArmyListArmyToGroupRes(const ArmyListArmyToGroupRes::Data& reply)
{
    if (reply.retCode != 0) return ErrCodeManager::ShowServerError(reply.retCode);
    // Counts and armies are both out of date after a move; the reply to this request fetches the
    // armies in turn.
    RequestArmyListGroupList();
}

// --- What the player sees

void PanelSelectTroopList::Start()
{
    SetStart();
    SetData();
}

void PanelSelectTroopList::UpdateView()
{
    // The panel can be drawn before the first reply has come; that reply draws it again.
    if (!_layer1Data) return;
    FlagList->ReturnItems();
    DirectoryList->ReturnItems();
    for (const auto& group : _layer1Data->groups) {
        // Only groups with a number of their own and at least one army get a flag, though the
        // directory lists each group.
        if (group->armynum > 0 && group->id != ArmyGroup::NoGroup) AddFlag(group->id);
        SkeinManager::GListAddItemFromPool<PanelSelectTroopListItem1>(DirectoryList)
            ->SetData(*group, [this, id = group->id](bool isOpened) {
                Layer1Index = id;
                isOpened ? OpenGroup(id) : SelectGroup(id);
            });
    }
    DrawTitle();
}

void PanelSelectTroopList::AddFlag(int32_t group)
{
    const Ref<ui::Container> flag = FlagList->AddItem();
    flag->SetText(std::to_string(group));
    flag->data = group;
    flag->onClick.Add(this, &PanelSelectTroopList::OnTroopSelectedChange);
}

void PanelSelectTroopList::OpenGroup(int32_t group)
{
    // The page has to change first, as DrawArmies does nothing on another page. The cached armies
    // are then shown until the reply replaces them.
    SetPage("state", ArmiesOfGroup);
    DrawTitle();
    DrawArmies();
    // The reply is drawn like any other list of armies; the player sees that it is still to come.
    AskToShow<ArmyListGroupArmyListReq, ArmyListGroupArmyListRes>(this, {.id = group});
}

static std::string WhyEmpty(int32_t group)
{
    const char* why = group == ArmyGroup::NoGroup ? "TroopList_Tip_NoMemberInGroup0" : "TroopList_Tip_NoMember";
    return ui::Format(Localization::Get(why), {group});
}

// Needs _layer1Data. The number comes from the group list and not from the cached armies, so the
// two can differ until both replies are in. If no group has the id in view, the old texts stay.
void PanelSelectTroopList::DrawTitle()
{
    for (const auto& group : _layer1Data->groups) {
        if (group->id != Layer1Index) continue;
        TroopsTitle->SetText(fmt::format("{}  {}", GroupName(group->id), group->armynum));
        EmptyText->SetText(group->armynum > 0 ? "" : WhyEmpty(group->id));
    }
}

void PanelSelectTroopList::DrawArmies()
{
    if (Panel->GetController("state")->GetSelectedIndex() != ArmiesOfGroup) return;
    const auto& armies = _layer2Data[Layer1Index];
    constexpr size_t Short = 2;
    // Two armies still fit the short page; a third switches to the long one.
    SetPage("length", armies.size() > Short ? "long" : "short");
    // The lambda holds its own copy of the list, so rows drawn later still find their index after
    // a reply has replaced the cached one.
    SetGListRows<PanelSelectTroopListItem2>(TroopsList, armies.size(),
                                            [armies](auto& item, int32_t index) { item.SetData(armies[index]); });
}

void PanelSelectTroopList::OnTroopClick(ui::Event&)
{
    // Read before the page is changed below, since it decides both the state of the battle screen
    // and whether the list opens or closes.
    const bool wasClosed = Panel->GetController("state")->GetSelectedIndex() == Closed;
    const auto screen = BattleScreen::Current();
    if (screen) screen->SetState(wasClosed ? BattleScreen::State::Troops : BattleScreen::State::Plain);
    if (!wasClosed) return HidePanel();
    SetPage("state", Groups);
    RequestArmyListGroupList();
}

void PanelSelectTroopList::HidePanel()
{
    SetPage("state", Closed);
}

void PanelSelectTroopList::OnExpendGroupClick(ui::Event&)
{
    SetPage("state", Groups);
}

// --- Selecting

void PanelSelectTroopList::OnTroopSelectedChange(ui::Event& event)
{
    // The selection waits for fresh armies: the id is noted here, and the reply for that group
    // clears it and selects. A second tap on another flag replaces the id, so the earlier reply no
    // longer selects anything.
    _toSelect = Layer1Index = std::any_cast<int32_t>(event.sender->data);
    DrawTitle();
    RequestArmyListGroupArmyList(Layer1Index);
}

std::optional<PickInfo> PanelSelectTroopList::PickOf(const GroupArmy& army)
{
    const auto* weapon = Config<TCombatWeaponInfo>().Get(army.weapType);
    if (!weapon || army.armyState.show.type == ArmyShowInfo::BeLoading) return {};
    // The listed armies are the player's own, so gang and camp can be taken from the player.
    const PlayerInfo& player = PlayerManager::MainPlayer();
    return PickInfo{._id = army.id,
                    ._name = army.name(),
                    ._logicPos = {army.pos.x, 0, army.pos.y},
                    ._weaponType = army.weapType,
                    ._armyType = weapon->armyType,
                    ._gangId = player._ganId,
                    ._campId = player._campId,
                    ._state = army.state};
}

void PanelSelectTroopList::SelectGroup(int32_t group)
{
    const Armies& armies = _layer2Data[group];
    if (armies.empty()) return UIManager::Instance()->ShowErrorMessage(WhyEmpty(group));
    std::vector<PickInfo> picks;
    // Armies without a pick are left out, so fewer units may be selected than the group counts.
    for (const auto& army : armies)
        if (const auto pick = PickOf(*army)) picks.push_back(*pick);
    Selector::Instance()->SetMultiSelections(picks);
}
