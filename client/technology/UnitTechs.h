#pragma once

#include "client/names.h"
#include "config/tables/Lists.h"
#include "protocol/messages/lobby/gang_skin.h"
#include "protocol/messages/lobby/gang_tech.h"

namespace qv {
struct CombatArmyType;
struct LobbyTechCost;
struct LobbyTechInfo;
}

// What the player knows of unit types and what he has to learn more, as the lobby's list tells it. Windows of one unit
// share the body and bring it up to date.
namespace UnitTechs {

using List = LobbyTechInfoTreeRep::Data;

// None while the unit type is locked.
Shared<LobbyRoleTechBean> Find(const List& list, int32_t weaponId);
int32_t GetTechMoneyByWeaponId(const List& list, int32_t goodsId);
void DelTechMoneyByWeaponId(List& list, int32_t goodsId, int32_t delNum);
// The player can't unlock it yet.
bool IsRankLacking(const LobbyTechInfo& info);
// The technology money that the player has pays for the next level.
bool IsShowRedPoint(const List& list, const LobbyTechInfo& info);
int32_t CountOfGoods(const List& list, int32_t goodsId);

// "goods|count" of a table; nothing for any other text.
config::GoodsCount ReadPrice(const std::string& text);

// Technology money pays first, and goods pay for what is missing of it, one for one.
struct Price {
    config::GoodsCount techMoney, goods;
};
// Of the next level, or of the first.
Price PriceOfNext(const List& list, const LobbyTechInfo& info);

// None when the tables lack it.
const CombatArmyType* ArmyOf(int32_t weaponId);
const LobbyTechCost* CostOf(int32_t weaponId, int32_t level);

}
