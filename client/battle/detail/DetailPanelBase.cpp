/*
 * Common ground of the windows that show one map object in detail. SetData keeps the selection,
 * SendProtocol asks the server about its id, and the answer lands in _data before the view is
 * updated. UpdateView and the row builders read _data without a check, so they may run only after
 * an answer. Subclasses turn the row builders' results into lists with CreateRowInfo.
 */
#include "client/battle/detail/DetailPanelBase.h"

#include "client/battle/detail/ObjectLook.h"
#include "client/battle/detail/PanelActorDetailSkinTips.h"
#include "client/battle/detail/PanelBuffItem.h"
#include "client/battle/detail/PanelRowContent.h"
#include "client/battle/detail/PanelRowTitle.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/army.h"
#include "config/tables/territory.h"
#include "config/tables/weapon.h"
#include "engine/Log.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

static constexpr const char* Package = "详情界面";

void DetailPanelBase::SetData(const PickInfo& selected, const Shared<ShortcutInfoRes::Data>& summary)
{
    // Kept before the base class goes on, since the request and the view both start from _object.
    _object = selected;
    _shortcutInfoRes = summary;
    SkeinPanel::SetData();
}

void DetailPanelBase::Start()
{
    // The handler is registered before SetProtocol and SetStart, so that an answer to anything
    // asked from then on finds it in place.
    Listen<LCMapObjInfoRes>(&DetailPanelBase::OnMapObjInfoRes);
    SetProtocol();
    SetStart();
}

void DetailPanelBase::SendProtocol()
{
    AskToShow<CLMapObjInfoReq, LCMapObjInfoRes>(this, {.id = _object._id});
}

// Also one that somebody else has asked for: nothing else is selected while the window is open.
void DetailPanelBase::OnMapObjInfoRes(const Shared<LCMapObjInfoRes::Data>& info)
{
    // Has to come before the update, because the view works from _data alone for name, level and
    // kind.
    _data = info;
    UpdateAfterProtocol();
}

const CombatWeaponInfo* DetailPanelBase::GetWeapon() const
{
    return Config<TCombatWeaponInfo>().Get(_data->weaponId);
}

void DetailPanelBase::UpdateView()
{
    if (const CombatWeaponInfo* weapon = GetWeapon()) {
        // A special city takes the icon of its rules; anything else takes that of its skin or its
        // kind. An empty address leaves the loader as it is.
        const SpecialCityRules* rules = ObjectLook::RulesOf(_object);
        const std::string icon = rules ? ObjectLook::IconUrl(rules->iconId()) : ObjectLook::IconUrl(_object, *weapon);
        if (!icon.empty()) IconLoader->SetUrl(icon);
    }
    NameText->SetText(_data->name());
    LevelText->SetText(LevelHeading(_data->level));
    GDescBtn->SetTooltip(GetDescription());
    RefreshBuffs();
}

// Joins the two texts of the kind, but doesn't say the same thing twice. "A" and "B" give two
// lines, "A" and "A" give one, and with an empty description only the explanation is left. An
// unknown kind gives an empty text.
std::string DetailPanelBase::GetDescription() const
{
    const CombatWeaponInfo* weapon = GetWeapon();
    if (!weapon) return "";
    const std::string description = weapon->description(), explanation = weapon->explain();
    return description.empty() || description == explanation ? explanation : description + "\n" + explanation;
}

void DetailPanelBase::RefreshBuffs()
{
    // Empties the list first, since this runs on each update and would otherwise add the same
    // effects again.
    BuffList->ReturnItems();
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(_object._id);
    // One skin id other than 0 is enough for the button, so a unit that only looks different gets
    // it too. Without an actor there is no button, but effects from the server's answer are still
    // listed.
    if (actor && (actor->Attr().skinId != 0 || actor->Attr().showSkinId != 0)) {
        const Ref<ui::Container> skin = BuffList->AddItem(SkeinManager::GetLocalUrl(Package, "通用皮肤BUFF图标按钮"));
        skin->onClick.Add(this, &DetailPanelBase::OnSkinClick);
    }
    // The times from the server are seconds that remain, not a moment at which the effect ends,
    // hence false.
    for (const BuffInfoItem& buff : ObjectLook::BuffsOf(*_data, actor))
        SkeinManager::GListAddItemFromPool<PanelBuffItem>(BuffList)->SetData(buff, false);
    // Counted last, so that the skin button alone also switches to the page with effects.
    SetPage("Contro_IsBuff", BuffList->CountChildren() > 0);
}

void DetailPanelBase::OnSkinClick(ui::Event& event)
{
    // Looked up again instead of kept from RefreshBuffs, as the actor may be gone by the time of
    // the click.
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(_object._id);
    if (!actor) return;
    const auto& [skin, shown] = std::pair(actor->Attr().skinId, actor->Attr().showSkinId);
    const Ref<ui::Container> button = event.sender.As<ui::Container>();
    // If the unit looks like the skin that it has, one skin says it all. Otherwise the popup gets
    // both, the shown one first: look 0 with skin 5 is passed on as (0, 5).
    if (skin == shown)
        UIManager::Instance()->ShowSingleSkinTips(skin, button);
    else
        UIManager::Instance()->AddPopupPanel<PanelActorDetailSkinTips>()->SetData(shown, skin, button);
}

std::string DetailPanelBase::GetDefenseTypeDesc() const
{
    const CombatWeaponInfo* weapon = GetWeapon();
    const auto* type = weapon ? Config<TCombatArmyType>().armyTypeMap.Get(weapon->armyType) : nullptr;
    // Only the types 1 to 7 are turned into a key, so 3 reads DEFENCE_TYPE_3. Any other type, or a
    // kind that the tables lack, gives an empty text.
    const bool isKnown = type && type->defenceType >= 1 && type->defenceType <= 7;
    return isKnown ? Localization::Get(fmt::format("DEFENCE_TYPE_{}", type->defenceType)) : "";
}

void DetailPanelBase::CreateRowInfo(const Ref<ui::List>& list, const RowInfos& rows, bool isNeedRowNull)
{
    // Rows already there are never replaced; to show new ones, the list must be emptied before the
    // call.
    if (list->CountChildren() > 0) return;
    for (const RowInfo& row : rows) {
        if (!row.IsTitle) {
            SkeinManager::GListAddItemFromPool<PanelRowContent>(list)->SetData(row);
            continue;
        }
        // Compares addresses, which works because the loop goes by reference. It is the first row
        // that is left out, so a title that follows plain rows gets its empty line.
        if (isNeedRowNull && &row != &rows.front())
            list->AddItem(SkeinManager::GetLocalUrl(Package, "通用行文本_空行"));
        SkeinManager::GListAddItemFromPool<PanelRowTitle>(list)->SetData(row.Title);
    }
}

RowInfos DetailPanelBase::AttackRows() const
{
    const PAttackInfo& info = _data->attackInfo;
    // Short for the builder that shows "--" where the maximum is 0, meaning that the object can't
    // attack this class at all.
    const auto row = &RowInfo::Attack;
    return {row("ACTOR_DETAIL_INFANTRY_ATTACK", info.curInfantryAttack, info.maxInfantryAttack, info.extInfantryAttack),
            row("ACTOR_DETAIL_VEHICLE_ATTACK", info.curVehicleAttack, info.maxVehicleAttack, info.extVehicleAttack),
            row("ACTOR_DETAIL_ARMOR_ATTACK", info.curArmorAttack, info.maxArmorAttack, info.extArmorAttack),
            row("ACTOR_DETAIL_BUILDING_ATTACK", info.curBuildingAttack, info.maxBuildingAttack, info.extBuildingAttack),
            row("ACTOR_DETAIL_SHIP_ATTACK", info.curShipAttack, info.maxShipAttack, info.extShipAttack),
            row("ACTOR_DETAIL_AIR_ATTACK", info.curAirAttack, info.maxAirAttack, info.extAirAttack)};
}

RowInfos DetailPanelBase::DefenceRows() const
{
    const PDefenceInfo& info = _data->defenceInfo;
    return {RowInfo::Of("ACTOR_DETAIL_DEFENSE_TYPE", GetDefenseTypeDesc()),
            RowInfo::Of("ACTOR_DETAIL_DEFENSE_VALUE", info.normalDefense, info.extDefense)};
}

// Goes through the bonuses by opponent and makes up to four rows for each. The key is the id of a
// weapon, or -1 for NPCs, which have no row in the table and are named by a text of their own.
RowInfos DetailPanelBase::SpecialRows() const
{
    constexpr int32_t AllNpcs = -1;
    RowInfos rows;
    for (const auto& [id, bonus] : _data->attackMap) {
        const auto* weapon = Config<TCombatWeaponInfo>().Get(id);
        // An unknown id is logged and skipped, so that the other opponents are still listed.
        if (!weapon && id != AllNpcs) {
            Log::Error("WeaponInfoBean is null, id = {}", id);
            continue;
        }
        const std::string opponent = id == AllNpcs ? Localization::Get("ACTOR_DETAIL_NPC") : weapon->name();
        const auto add = [&](const char* key, float value, const char* unit) {
            // Bonuses of 0 or less make no row. A value of 5 with "%" becomes "+5%" in the extra
            // column, while the normal column stays empty.
            if (value > 0)
                rows.push_back({ui::Format(Localization::Get(key), {opponent}), "", RowInfo::Extra(value, unit)});
        };
        add("ACTOR_DETAIL_aP_ATTACK", bonus->aP_ATTACK, "%");
        add("ACTOR_DETAIL_aP_DEFENCE", bonus->aP_DEFENCE, "%");
        add("ACTOR_DETAIL_aV_ATTACK", bonus->aV_ATTACK, "");
        add("ACTOR_DETAIL_aV_DEFENCE", bonus->aV_DEFENCE, "");
    }
    return rows;
}
