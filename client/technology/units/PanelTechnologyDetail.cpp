/*
 * Shows one unit type with its figures, price and skin, and lets the player unlock or raise it.
 * UpdateView draws from _data, _info and _skinData, and the page it sets on Button_State is what
 * OnOnlyButtonClick reads to choose the request. A reply is paid for first, then written into the
 * shared _data, passed to TroopSkinManager and drawn. GetLevelData gives the single figures;
 * GetPower sums them up, and ShowFigures asks for the next level too, to show the gain. SetData
 * must come first, since UpdateView and the requests use _info unchecked.
 */
#include "client/technology/units/PanelTechnologyDetail.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/technology/ShowLargeIcon.h"
#include "client/technology/TroopSkinManager.h"
#include "client/technology/units/NumEffect.h"
#include "client/technology/units/PanelTechnologyDetailTip.h"
#include "client/technology/units/PanelTechnologyUnclockDialog.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/army.h"
#include "config/tables/goods.h"
#include "config/tables/role.h"
#include "config/tables/skin.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelTechnologyDetail,
      nodes(CurLevel, MaxLevel, ArmyName, SkinName, ArmyDes, SkinDes, RoleRankName, NeedGoodsNum, NeedTechMoneyNum,
            Power, PowerAdd, AttackRange, MoveSpeed, BaseInfoList, Icon2D, RoleRankIcon, NeedGoodsIcon,
            NeedTechMoneyIcon, GUpLevelBtn),
      clicks(OnOnlyButtonClick, OnTipClick, OnNextClick, OnPreClick),
      controllers(Button_State, Resource_IsEnough, MRank_IsShow, armyType, defenceType, moveType, PrevNextBtn_State,
                  cost_State),
      transitions(进场动画, 升级动画));

static constexpr const char* TRANSITION_ENTER = "进场动画";
static constexpr const char* TRANSITION_UPGRADE = "升级动画";
// Pages of Button_State.
enum { Locked, CanRise, AtTheTop };

void PanelTechnologyDetail::SetData(const Shared<UnitTechs::List>& data, const LobbyTechInfo& info,
                                    const Shared<LobbyTechSkinInfoRep::Data>& skinData,
                                    std::function<void()> preClickCallback, std::function<void()> nextClickCallback,
                                    int32_t arrowBtnState)
{
    // The entrance plays only when the window moves on to another unit, not when it is filled
    // first or again with the same one. Rows are told apart by address and _info keeps that
    // address, so info must be a lasting row and not a temporary copy.
    if (_info && _info != &info) Panel->GetTransition(TRANSITION_ENTER)->Play();
    _data = data;
    _info = &info;
    _skinData = skinData;
    _preClickCallback = std::move(preClickCallback);
    _nextClickCallback = std::move(nextClickCallback);
    _arrowBtnState = arrowBtnState;
    SkeinPanel::SetData();
}

void PanelTechnologyDetail::Start()
{
    TroopSkinManager::Instance()->OnTroopSkinChangeCallback.Add(this, &PanelTechnologyDetail::OnTroopSkinChange);
    SetStart();
}

void PanelTechnologyDetail::OnTroopSkinChange(int32_t troopID, int32_t skinID)
{
    // The callback names a troop that need not be the one shown here, and _skinData may be
    // missing.
    if (!_info || troopID != _info->weaponId || !_skinData) return;
    _skinData->curSkinId = skinID;
    TryUpdateView();
}

// --- Raising it

void PanelTechnologyDetail::OnOnlyButtonClick(ui::Event&)
{
    // The state is read back from the controller, so the click does what the button showed when it
    // was drawn. At the top level it sends nothing.
    const int32_t state = Panel->GetController("Button_State")->GetSelectedIndex();
    if (state == Locked) SendLobbyTechInfoUnLockReq();
    if (state == CanRise) RequestUpgrade();
}

static void TellBattle(int32_t weaponId)
{
    if (GameUtils::IsInBattle())
        SocketWorker::Instance()->SendProtocol<NoticeTechChangeReq>({.roleId = Session::RoleId(), .techId = weaponId});
}

void PanelTechnologyDetail::SendLobbyTechInfoUnLockReq()
{
    Ask<LobbyTechInfoUnLockReq, LobbyTechInfoUnLockRep>(this, {.techId = _info->weaponId},
                                                        &PanelTechnologyDetail::OnUnlockRep);
}

void PanelTechnologyDetail::OnUnlockRep(const LobbyTechInfoUnLockRep::Data& reply)
{
    TellBattle(reply.tech.weaponId);
    // The price is asked for while the unit is still missing from _data. Once it is in the list,
    // the next step would be the one after the unlock.
    Pay(UnitTechs::PriceOfNext(*_data, *_info), reply.needGood);
    _data->techList.push_back(Share(reply.tech));
    TroopSkinManager::Instance()->OnLobbyTechInfoTreeRep(*_data);
    SendLobbyTechInfoUnLockConfirm();
    TryUpdateView();
    GameUtils::SynPlayerGem();
}

void PanelTechnologyDetail::SendLobbyTechInfoUnLockConfirm()
{
    // EvenRefused hands refusals to the callback too, which therefore checks resCode itself. On
    // success the battle is told a second time, and the dialog for the unit opens.
    Ask<LobbyTechInfoUnLockConfirmReq, LobbyTechInfoUnLockConfirmRep>(
        this, {.techId = _info->weaponId}, EvenRefused([this](const auto& reply) {
            if (reply.resCode != 0) return; // the unit is unlocked all the same
            TellBattle(_info->weaponId);
            UIManager::Instance()->AddPopupPanel<PanelTechnologyUnclockDialog>()->SetData(_info->weaponId);
            GameUtils::SynPlayerGem();
        }));
}

void PanelTechnologyDetail::RequestUpgrade()
{
    Ask<LobbyTechInfoLevelUpReq, LobbyTechInfoLevelUpRep>(this, {.techId = _info->weaponId},
                                                          &PanelTechnologyDetail::OnUpgradeRet);
}

void PanelTechnologyDetail::OnUpgradeRet(const LobbyTechInfoLevelUpRep::Data& reply)
{
    TellBattle(reply.tech.weaponId);
    // Find leads to the entry in the list itself, so the assignment below changes _data in place.
    // If the unit isn't there, nothing is paid or drawn.
    const auto unit = UnitTechs::Find(*_data, _info->weaponId);
    if (!unit) return;
    // Paid before the new level is stored, because the price depends on the old one: a raise from
    // 4 to 5 costs what was shown at level 4.
    Pay(UnitTechs::PriceOfNext(*_data, *_info), reply.needGood);
    *unit = reply.tech;
    TroopSkinManager::Instance()->OnLobbyTechInfoLevelUpRep(reply);
    // Lasts for one drawing: ShowFigures takes it and puts back 0, so later drawings write their
    // numbers at once.
    _effectPlayTime = 1;
    TryUpdateView();
    Panel->GetTransition(TRANSITION_UPGRADE)->Play();
    GameUtils::SynPlayerGem();
}

// The lobby tells what is left of the goods, but not of the technology money.
void PanelTechnologyDetail::Pay(const UnitTechs::Price& price, const Map<int32_t, Shared<GoodBean>>& left)
{
    UnitTechs::DelTechMoneyByWeaponId(*_data, price.techMoney.goodsId, price.techMoney.count);
    _data->needGood = left;
}

// --- What it can do

struct Figure {
    float CombatWeaponInfo::*own;
    // Null for figures that no level raises, such as range, speed and sight.
    float LobbyTechCost::*gain = nullptr;
};

// Each power that GetLevelData doesn't answer by itself needs an entry here, as at() throws for a
// missing one.
static const std::map<TECHDEBLOCK_POWER, Figure> figures{
    {TECHDEBLOCK_POWER::Infantry, {&CombatWeaponInfo::infantryFactor, &LobbyTechCost::infantryFactor}},
    {TECHDEBLOCK_POWER::Vehicle, {&CombatWeaponInfo::vehicleFactor, &LobbyTechCost::vehicleFactor}},
    {TECHDEBLOCK_POWER::Armor, {&CombatWeaponInfo::armorFactor, &LobbyTechCost::armorFactor}},
    {TECHDEBLOCK_POWER::Building, {&CombatWeaponInfo::buildFactor, &LobbyTechCost::buildFactor}},
    {TECHDEBLOCK_POWER::Ship, {&CombatWeaponInfo::shipFactor, &LobbyTechCost::shipFactor}},
    {TECHDEBLOCK_POWER::Aircraft, {&CombatWeaponInfo::airFactor, &LobbyTechCost::airFactor}},
    {TECHDEBLOCK_POWER::Sub, {&CombatWeaponInfo::subFactor, &LobbyTechCost::subFactor}},
    {TECHDEBLOCK_POWER::HP, {&CombatWeaponInfo::hpFactor, &LobbyTechCost::hpFactor}},
    {TECHDEBLOCK_POWER::Load, {&CombatWeaponInfo::loadFactor}},
    {TECHDEBLOCK_POWER::Range, {&CombatWeaponInfo::attackRange}},
    {TECHDEBLOCK_POWER::Move, {&CombatWeaponInfo::moveSpeed}},
    {TECHDEBLOCK_POWER::Speed, {&CombatWeaponInfo::moveSpeed}},
    {TECHDEBLOCK_POWER::Sight, {&CombatWeaponInfo::viewRadius}},
};

float PanelTechnologyDetail::GetLevelData(int32_t level, TECHDEBLOCK_POWER power, const CombatWeaponInfo& weapon)
{
    // A level beyond the last is held at maxLevel, so asking for level + 1 at the top gives the
    // same figures and a gain of 0. With a maxLevel of 10, levels 10 and 11 both read the row of
    // 10.
    const LobbyTechCost* row = UnitTechs::CostOf(weapon.id, std::min(level, weapon.maxLevel));
    const LobbyTechCost gains = row ? *row : LobbyTechCost();
    // These three need a cast to float, which the map's member pointers can't do. Firepower comes
    // from the level's row alone.
    if (power == TECHDEBLOCK_POWER::Defense) return static_cast<float>(weapon.defenceVal) + gains.dfFactor;
    if (power == TECHDEBLOCK_POWER::Weight) return static_cast<float>(weapon.bodyType);
    if (power == TECHDEBLOCK_POWER::Firepower) return static_cast<float>(gains.firePower);
    const Figure& figure = figures.at(power);
    return weapon.*figure.own + (figure.gain ? gains.*figure.gain : 0);
}

int32_t PanelTechnologyDetail::GetPower(int32_t level, const CombatWeaponInfo& weapon)
{
    const auto value = [&](TECHDEBLOCK_POWER power) { return GetLevelData(level, power, weapon); };
    float attack = 0;
    // Steps through the enum by number, so the values from Infantry to Sub must follow one another
    // and be known to GetLevelData. A new one put between them would count as attack.
    for (auto against = TECHDEBLOCK_POWER::Infantry; against <= TECHDEBLOCK_POWER::Sub;
         against = TECHDEBLOCK_POWER(static_cast<int>(against) + 1))
        attack += value(against);
    // Attack counts twice and defence four times: attacks that add up to 50, a defence of 10 and
    // 200 HP make 2 * 50 + 4 * 10 + 200 = 340. Fractions are cut off.
    return static_cast<int32_t>(2 * attack + 4 * value(TECHDEBLOCK_POWER::Defense) + value(TECHDEBLOCK_POWER::HP));
}

void PanelTechnologyDetail::OnTipClick(ui::Event&)
{
    const auto unit = UnitTechs::Find(*_data, _info->weaponId);
    UIManager::Instance()->AddPopupPanel<PanelTechnologyDetailTip>()->SetData(unit ? unit->level : 1, _info->weaponId);
}

// --- The page

void PanelTechnologyDetail::UpdateView()
{
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(_info->weaponId);
    if (!weapon) return;
    const auto unit = UnitTechs::Find(*_data, weapon->id);
    const int32_t level = unit ? unit->level : 1;
    // A locked unit is drawn as level 1; without the test of unit, one with a maxLevel of 1 would
    // pass for fully raised.
    const bool isAtTheTop = unit && level >= weapon->maxLevel;
    SetPage("PrevNextBtn_State", _arrowBtnState);
    SetPage("Button_State", !unit ? Locked : isAtTheTop ? AtTheTop : CanRise);
    GUpLevelBtn->SetText(Localization::Get(!unit        ? "TECHNOLOGY_UNLOCK"
                                           : isAtTheTop ? "TECHNOLOGY_AT_THE_TOP"
                                                        : "TECHNOLOGY_RAISE"));
    if (const CombatArmyType* army = UnitTechs::ArmyOf(weapon->id)) {
        // These two types count from 1 in the table and from 0 in the controllers, while pathType
        // is used as it stands.
        SetPage("armyType", army->serviceType - 1);
        SetPage("defenceType", army->defenceType - 1);
        SetPage("moveType", army->pathType);
    }
    ArmyName->SetText(weapon->name());
    const Goods* goods = Config<TGoods>().Get(weapon->id);
    ArmyDes->SetText(goods ? goods->description() : weapon->description());
    CurLevel->SetText(LevelText(level));
    MaxLevel->SetText(std::to_string(weapon->maxLevel));
    ShowFigures(*weapon, level);
    ShowNeededRank(bool(unit));
    // At the top there is no next level to ask for, and the empty price leads ShowPrice to its
    // Nothing page.
    ShowPrice(isAtTheTop ? UnitTechs::Price() : UnitTechs::PriceOfNext(*_data, *_info));
    ShowSkin(*weapon);
    GUpLevelBtn->GetController("redDot_show")->SetSelectedIndex(UnitTechs::IsShowRedPoint(*_data, *_info));
}

void PanelTechnologyDetail::ShowFigures(const CombatWeaponInfo& weapon, int32_t level)
{
    static constexpr std::pair<TECHDEBLOCK_POWER, const char*> rows[] = {
        {TECHDEBLOCK_POWER::HP, "ACTOR_DETAIL_DURABILITY"},
        {TECHDEBLOCK_POWER::Defense, "ACTOR_DETAIL_DEFENSE_VALUE"},
        {TECHDEBLOCK_POWER::Firepower, "TECHNOLOGY_FIREPOWER"}};
    const float seconds = std::exchange(_effectPlayTime, 0);
    for (int i = 0; i < std::ssize(rows); i++) {
        const auto& [power, title] = rows[i];
        // Rows are added on the first drawing and reused later, which the effect relies on:
        // NumEffect starts from the number that the row still shows.
        const auto row = (i < BaseInfoList->CountChildren() ? BaseInfoList->GetChild(i) : BaseInfoList->AddItem())
                             .As<ui::Container>();
        const float value = GetLevelData(level, power, weapon);
        row->GetChild("Title")->SetText(Localization::Get(title));
        NumEffect::Show(row->GetChild<ui::Text>("Value"), value, seconds);
        // At the top the difference is 0, which NumEffect writes as an empty text and not as +0.
        NumEffect::Show(row->GetChild<ui::Text>("Gain"), GetLevelData(level + 1, power, weapon) - value, seconds,
                        "+{0}");
    }
    const int32_t power = GetPower(level, weapon);
    // Both powers are cut to whole numbers first, so the gain fits what Power shows: 340.6 and
    // 352.4 give 340 and +12.
    const int32_t gain = GetPower(level + 1, weapon) - power;
    NumEffect::Show(Power, power, seconds);
    PowerAdd->SetText(gain > 0 ? fmt::format("+{}", gain) : "");
    AttackRange->SetText(NumEffect::Write(weapon.attackRange));
    MoveSpeed->SetText(NumEffect::Write(weapon.moveSpeed));
}

void PanelTechnologyDetail::ShowNeededRank(bool isUnlocked)
{
    SetPage("MRank_IsShow", !isUnlocked && UnitTechs::IsRankLacking(*_info));
    // The icon and name are filled for unlocked units as well; only the page above depends on the
    // lock.
    if (const auto* rank = Config<TLobbyRoleLevel>().Get(_info->rank)) {
        ShowIcon(RoleRankIcon, rank->icon());
        RoleRankName->SetText(rank->name());
    }
}

void PanelTechnologyDetail::ShowPrice(const UnitTechs::Price& price)
{
    constexpr int32_t Untold = 19; // goods whose stock the list doesn't tell
    const auto& [techMoney, goods] = price;
    // The order is that of the pages of cost_State: technology money alone is 0, goods alone 1,
    // both 2 and no price 3.
    enum { TechMoney, OfGoods, OfBoth, Nothing };
    SetPage("cost_State", techMoney.count > 0 ? goods.count > 0 ? OfBoth : TechMoney
                          : goods.count > 0   ? OfGoods
                                              : Nothing);
    const auto show = [](const config::GoodsCount& part, const Ref<ui::Loader>& icon, const Ref<ui::Text>& number) {
        const Goods* row = part.count > 0 ? GoodsManager::GetGoods(part.goodsId) : nullptr;
        ShowIcon(icon, row ? row->icon() : "");
        number->SetText(std::to_string(part.count));
    };
    show(techMoney, NeedTechMoneyIcon, NeedTechMoneyNum);
    show(goods, NeedGoodsIcon, NeedGoodsNum);
    if (goods.goodsId != Untold)
        SetPage("Resource_IsEnough", goods.count > 0 && UnitTechs::CountOfGoods(*_data, goods.goodsId) >= goods.count);
}

void PanelTechnologyDetail::ShowSkin(const CombatWeaponInfo& weapon)
{
    // Without skin data or a row for the skin, both texts are emptied and the weapon's own art is
    // shown, so nothing of the unit before stays.
    const TechSkinInfo* skin =
        _skinData ? TroopSkinManager::GetTechSkinInfo(weapon.id, _skinData->curShowSkinId) : nullptr;
    SkinName->SetText(skin ? skin->name() : "");
    SkinDes->SetText(ui::Marked{skin ? skin->propertyDesc() : ""});
    ShowLargeIcon(Icon2D, skin ? skin->icon() : weapon.artPrefix());
}
