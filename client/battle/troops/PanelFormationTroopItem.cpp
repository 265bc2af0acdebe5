/*
 * Shows one troop type that a factory can form, with its price at the chosen level and the number
 * that the materials allow. UpdateView compares the price with the stocks in the reply, puts a
 * missing level before any shortage, and stores the obstacle for the tap. The page changes the
 * level through RereshToExpandLevel, which prices the row anew from the base values kept by
 * SetData.
 */
#include "client/battle/troops/PanelFormationTroopItem.h"

#include "client/battle/objects/ActorKind.h"
#include "client/battle/troops/TroopIcon.h"
#include "client/battle/troops/TroopRows.h"
#include "client/battle/troops/TroopWndManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/technology/TroopSkinManager.h"
#include "client/technology/units/PanelTechnologyDetailTip.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/army.h"
#include "config/tables/battlefield.h"
#include "config/tables/gang.h"
#include "config/tables/role.h"

PANEL(PanelFormationTroopItem, nodes(NameText, CurLevelText, ReadyCountText, PromptText, IconLoader, CostList),
      clicks(OnShowDetailClick), controllers(ErrorText_Change, SkinMirage_Show));

void PanelFormationTroopItem::SetData(const Shared<CreateArmyInfo>& info, const Shared<BuildListRes::Data>& all,
                                      float materials, int32_t toExpandLevel,
                                      std::function<void(int32_t, int32_t)> form)
{
    _info = info;
    _list = all;
    // Stays the base amount; each drawing works out the price for the level from it, so repeated
    // changes of level don't build on one another.
    _baseMaterials = materials;
    _toExpandLevel = toExpandLevel;
    ClickCallback = std::move(form);
    SkeinPanel::SetData();
}

void PanelFormationTroopItem::RereshToExpandLevel(int32_t toExpandLevel)
{
    // Stores the new level and compares the old one in a single step, so a row that already has
    // this level isn't drawn again.
    if (std::exchange(_toExpandLevel, toExpandLevel) != toExpandLevel) TryUpdateView();
}

void PanelFormationTroopItem::Start()
{
    Panel->onClick.Add(this, &PanelFormationTroopItem::OnTroopsClick);
    SetStart();
}

// For how many there is enough.
static int32_t Count(int32_t owned, float cost)
{
    const int32_t each = ToInt(cost);
    // Whole troops only: 250 owned at a price of 100 gives 2. The test keeps a price that comes to
    // 0 from dividing; types that are free by their base price never get here.
    return each == 0 ? 0 : owned / each;
}

void PanelFormationTroopItem::UpdateView()
{
    constexpr int32_t MAX_COUNT = 10000; // of what costs nothing
    const ConsumeResInfo cost = TroopWndManager::GetFormationConsumeRes(
        _toExpandLevel, _info->time, {_info->money, _info->people, _info->timeFactor}, _baseMaterials);
    // The base price decides whether something is free, not the price at the level. Free things
    // count as 10000, which is enough to pass the test in FindObstacle.
    const int32_t money = _info->money == 0 ? MAX_COUNT : Count(_list->money, cost.costMoney);
    const int32_t people = _info->people == 0 ? MAX_COUNT : Count(_list->people, cost.costPeople);
    const int32_t* stock = _list->ress.Get(_info->goodsId);
    // No entry for the goods counts as none in stock, even for a type that needs none. With 45 in
    // stock and a price of 20, 2 are ready.
    const int32_t ready = !stock ? 0 : _info->goodsNum == 0 ? MAX_COUNT : Count(*stock, cost.costMaterials);

    NameText->SetText(ActorKind::GetArmyTypeString(_info->type));
    ShowIcon(IconLoader, TroopIcon(_info->type));
    SetPage("SkinMirage_Show", TroopSkinManager::Instance()->IsDiffEffectAndShow(_info->type));
    CurLevelText->SetText(std::to_string(_toExpandLevel));
    ReadyCountText->SetText(std::to_string(ready));
    const std::string missing = FindMissingLevel();
    PromptText->SetText(missing);
    // A missing level hides any shortage, since more resources wouldn't unlock the type.
    _obstacle = missing.empty() ? FindObstacle(money, people, ready) : IsLocked;
    SetPage("ErrorText_Change", _obstacle);
    ShowTroopCost(CostList, {.time = TroopWndManager::GetHoursStr(ToInt(cost.costTime)),
                             .money = {.current = ToInt(cost.costMoney)},
                             .people = {.current = ToInt(cost.costPeople)},
                             .materials = {.text = ui::Format("x{0}", {cost.costMaterials})}});
}

PanelFormationTroopItem::Obstacle PanelFormationTroopItem::FindObstacle(int32_t money, int32_t people,
                                                                        int32_t ready) const
{
    // One of each is enough, as a tap orders a single troop. If several things are lacking,
    // materials are named before people, and people before money.
    return ready < 1 ? LacksMaterials : people < 1 ? LacksPeople : money < 1 ? LacksMoney : Nothing;
}

// Some battlefields ask for levels of the alliance and of the player. The text says which one is missing.
std::string PanelFormationTroopItem::FindMissingLevel() const
{
    const auto* battlefield = Config<TInitGConfig>().Get(CurrentBattle::Id());
    const auto* needs = Config<TArmyProductCost>().Get(_info->type);
    // An empty text means that no level is missing. That is the answer for battlefields without
    // this rule, and also when the config has no row for the battlefield or the troop.
    if (!battlefield || battlefield->formation != 1 || !needs) return {};
    // The player's own level is looked at first, so if both are too low, the text names this one.
    if (Session::EnterBattleData->lobbyRoleLevel < needs->roleLevel)
        if (const auto* level = Config<TLobbyRoleLevel>().Get(needs->roleLevel))
            return ui::Format(Localization::Get("Form_Unlock_Tip2"), {level->name()});
    if (_list->gangBattleScoreLevel < needs->gangLevel)
        if (const auto* level = Config<TLobbyGangBattlescoreLevel>().Get(needs->gangLevel))
            return ui::Format(Localization::Get("Form_Unlock_Tip1"), {level->name()});
    return {};
}

void PanelFormationTroopItem::OnTroopsClick(ui::Event&)
{
    // Relies on the obstacle of the last drawing and passes on the level shown in the row.
    if (_obstacle == Nothing) ClickCallback(_info->type, _toExpandLevel);
}

void PanelFormationTroopItem::OnShowDetailClick(ui::Event& event)
{
    // The button lies within the row, whose own click orders a troop. Stopping the event keeps a
    // look at the details from placing an order.
    event.Stop();
    constexpr int32_t Current = 1;
    UIManager::Instance()->AddPopupPanel<PanelTechnologyDetailTip>()->SetData(Current, _info->type, _toExpandLevel);
}
