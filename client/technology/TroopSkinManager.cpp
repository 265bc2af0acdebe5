/*
 * Knows for each unit type which skins the player has, until when, and which one is in effect and
 * which is shown. Init lays out an entry for each skin in the config and asks the lobby for the
 * state of all units. The answers arrive at the listeners set in OnCreate and store the ends
 * through SetEnd. WatchEnds then runs one timer for the nearest end and asks again about units
 * whose skin has run out. The getters read these maps, and the last methods derive icon names from
 * them and the config.
 */
#include "client/technology/TroopSkinManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/RoleManager.h"
#include "client/core/Session.h"
#include "client/core/time/ServerClock.h"
#include "client/session/player/AfterLogin.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/goods.h"
#include "config/tables/skin.h"
#include "config/tables/weapon.h"
#include "engine/Log.h"

#include <algorithm>

// The constructor of this static object registers Init, so it runs after a login without being
// called from elsewhere.
static const AfterLogin skins([] { TroopSkinManager::Instance()->Init(); });

Ref<TroopSkinManager> TroopSkinManager::Instance()
{
    static Ref<TroopSkinManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void TroopSkinManager::OnCreate()
{
    // The listeners get these answers whoever has asked, which is why the requests below carry no
    // callbacks.
    SocketWorker::AddProtListener<LobbyTechInfoTreeRep>(this, &TroopSkinManager::OnLobbyTechInfoTreeRep);
    SocketWorker::AddProtListener<LobbyTechSkinInfoRep>(this, &TroopSkinManager::OnLobbyTechSkinInfoRep);
    SocketWorker::AddProtListener<LobbyChangeTechSkinRep>(this, &TroopSkinManager::OnLobbyChangeTroopSkinRep);
}

void TroopSkinManager::Init()
{
    // What is left of an earlier login must go before the new answers come.
    _ServerTroopItemInfo.clear();
    _TroopSkinInfos.clear();
    for (const TechSkinInfo& skin : Config<TTechSkinInfo>()._data) {
        FindOrAdd(skin.techId, skin.techSkinId);
        // A unit has a row for each of its skins. try_emplace makes its entry at the first and
        // leaves it alone at the others.
        _TroopSkinInfos.try_emplace(skin.techId, TechAndSkinInfo{.id = skin.techId});
    }
    RequestTreeInfo();
}

// --- What the lobby is asked

void TroopSkinManager::RequestTreeInfo()
{
    AskQuietly<LobbyTechInfoTreeReq, LobbyTechInfoTreeRep>(this);
}

void TroopSkinManager::RequestSkinInfo(int32_t troopID)
{
    LobbyRequest<LobbyTechSkinInfoReq>({.techId = troopID});
}

void TroopSkinManager::SendLobbyChangeTroopSkinReq(int32_t troopID, int32_t skinID, int32_t showSkinId)
{
    LobbyRequest<LobbyChangeTechSkinReq>({.techId = troopID, .skinId = skinID, .showSkinId = showSkinId});
}

// --- What it tells

void TroopSkinManager::OnLobbyTechInfoTreeRep(const LobbyTechInfoTreeRep::Data& reply)
{
    for (const auto& unit : reply.techList) {
        // This answer tells the end of one skin for each unit. The ends of its other skins stay as
        // they are until RequestSkinInfo is answered.
        SetEnd(unit->weaponId, unit->skinId, unit->skinEffectiveTime);
        _TroopSkinInfos[unit->weaponId] = {
            .id = unit->weaponId, .level = unit->level, .skinId = unit->skinId, .showSkinId = unit->showSkinId};
    }
    WatchEnds();
}

void TroopSkinManager::OnLobbyTechInfoLevelUpRep(const LobbyTechInfoLevelUpRep::Data& reply)
{
    // A unit that isn't known is not added, and no end changes, so WatchEnds has nothing new to
    // look at.
    const auto known = _TroopSkinInfos.find(reply.tech.weaponId);
    if (known == _TroopSkinInfos.end()) return;
    known->second.level = reply.tech.level;
    known->second.skinId = reply.tech.skinId;
    known->second.showSkinId = reply.tech.showSkinId;
}

void TroopSkinManager::OnLobbyTechSkinInfoRep(const LobbyTechSkinInfoRep::Data& reply)
{
    // All skins of the unit lose their ends first. One that the lobby no longer lists would
    // otherwise keep its old end.
    for (ServerTroopItemInfo& skin : _ServerTroopItemInfo[reply.techId])
        skin = {.TroopID = skin.TroopID, .SkinID = skin.SkinID};
    for (const auto& [skin, end] : reply.skinMap)
        SetEnd(reply.techId, skin, end);
    WatchEnds();
    // This comes last because it raises the callback: listeners then find the new ends in place.
    OnChangeTroopSkin(reply.techId, reply.curSkinId);
}

void TroopSkinManager::OnLobbyChangeTroopSkinRep(const LobbyChangeTechSkinRep::Data& reply)
{
    // Nothing is reset here, unlike in OnLobbyTechSkinInfoRep: skins that the answer leaves out
    // keep their ends.
    for (const auto& [skin, end] : reply.skinMap)
        SetEnd(reply.techId, skin, end);
    WatchEnds();
    OnChangeTroopSkin(reply.techId, reply.curSkinId);
    if (GameUtils::IsInBattle())
        SocketWorker::Instance()->SendProtocol<NoticeTechChangeReq>(
            {.roleId = Session::RoleId(), .techId = reply.techId});
}

// The list of all units tells which skin each of them shows.
void TroopSkinManager::OnChangeTroopSkin(int32_t troopID, int32_t skinID)
{
    TechAndSkinInfo& unit = _TroopSkinInfos[troopID];
    unit.id = troopID;
    // showSkinId keeps its value, so GetTroopCurrSkinID gives the same skin as before until
    // another answer tells a new one.
    unit.skinId = skinID;
    OnTroopSkinChangeCallback.Raise(troopID, skinID);
}

// --- How long the player has them

ServerTroopItemInfo& TroopSkinManager::FindOrAdd(int32_t troopID, int32_t skinID)
{
    auto& skins = _ServerTroopItemInfo[troopID];
    const auto known = std::ranges::find(skins, skinID, &ServerTroopItemInfo::SkinID);
    // An unknown pair gets an entry with nothing but its two numbers, so SetEnd can write to the
    // result without a check.
    return known != skins.end() ? *known
                                : skins.emplace_back(ServerTroopItemInfo{.TroopID = troopID, .SkinID = skinID});
}

void TroopSkinManager::SetEnd(int32_t troopID, int32_t skinID, int64_t end)
{
    constexpr int64_t Grace = 5000; // the lobby's clock says when a skin is over
    ServerTroopItemInfo skin{.TroopID = troopID, .SkinID = skinID, .EndTimes = end};
    if (end == ServerTroopItemInfo::ForEver) {
        skin.expiryState = ExpiryState::Always;
    } else if (end > ServerClock::Now()) {
        // A skin that ends in 1 second is stored as ending in 6. The lobby is then asked when the
        // skin is over by its clock too, even if the two clocks differ a little. An end that has
        // already passed gets neither this state nor the grace.
        skin.expiryState = ExpiryState::LimitTime;
        skin.EndTimes += Grace;
    }
    // The whole entry is replaced, and with it isOverAsked, so a skin with a new end can be asked
    // about again.
    FindOrAdd(troopID, skinID) = skin;
}

// Asks about each unit type with a skin whose time is over. A device that has slept is up to date within a minute.
void TroopSkinManager::WatchEnds()
{
    constexpr int64_t Minute = 60000;
    const int64_t now = ServerClock::Now();
    // ForEver stands for no end to wait for. The min below needs it to be greater than each real
    // end.
    int64_t next = ServerTroopItemInfo::ForEver;
    for (auto& [troop, skins] : _ServerTroopItemInfo) {
        bool isOver = false;
        for (ServerTroopItemInfo& skin : skins) {
            // isOverAsked keeps a further call from sending the same question again while the
            // answer is on its way.
            if (skin.expiryState != ExpiryState::LimitTime || skin.isOverAsked) continue;
            if (skin.EndTimes > now)
                next = std::min(next, skin.EndTimes);
            else
                isOver = skin.isOverAsked = true;
        }
        // One request covers the unit, however many of its skins have run out.
        if (isOver) RequestSkinInfo(troop);
    }
    // Each answer leads here, so the timer of the last call must go before a new one is set.
    _nextEnd.Stop();
    if (next == ServerTroopItemInfo::ForEver) return;
    // next lies after now, so the delay is above zero. With 90 seconds left the timer fires after
    // 60 and is then set for the other 30.
    _nextEnd = After(static_cast<double>(std::min(next - now, Minute)) / 1000, [this] { WatchEnds(); });
}

// --- What others want to know

const TechAndSkinInfo* TroopSkinManager::GetTroopInfo(int32_t troopID) const
{
    const auto unit = _TroopSkinInfos.find(troopID);
    // The pointer leads into the map and must not be kept beyond the next Init, which clears it.
    return unit == _TroopSkinInfos.end() ? nullptr : &unit->second;
}

int32_t TroopSkinManager::GetTroopCurrSkinID(int32_t troopID) const
{
    const TechAndSkinInfo* unit = GetTroopInfo(troopID);
    // This is the skin that is shown. The one in effect is skinId, which can differ.
    return unit ? unit->showSkinId : DEFAULT_SKINID;
}

bool TroopSkinManager::IsDiffEffectAndShow(int32_t troopID) const
{
    const TechAndSkinInfo* unit = GetTroopInfo(troopID);
    return unit && unit->skinId != unit->showSkinId;
}

std::vector<const TechSkinInfo*> TroopSkinManager::GetTechSkinInfoArray(int32_t troopID)
{
    std::vector<const TechSkinInfo*> rows;
    for (const TechSkinInfo& skin : Config<TTechSkinInfo>()._data)
        if (skin.techId == troopID) rows.push_back(&skin);
    return rows;
}

const TechSkinInfo* TroopSkinManager::GetTechSkinInfo(int32_t troopID, int32_t skinID)
{
    return Config<TTechSkinInfo>().Get({.techId = troopID, .techSkinId = skinID});
}

const TechSkinInfo* TroopSkinManager::GetTroopCurrSkinInfo(int32_t troopID) const
{
    const int32_t shown = GetTroopCurrSkinID(troopID);
    const TechSkinInfo* skin = GetTechSkinInfo(troopID, shown);
    // The caller still gets null and must be ready for it.
    if (!skin) Log::Error("未找到troop={} skin = {} 皮肤数据", troopID, shown);
    return skin;
}

bool TroopSkinManager::isHaveSkin(int32_t troopID)
{
    // A single row leaves the player nothing to choose, so it doesn't count.
    return GetTechSkinInfoArray(troopID).size() > 1;
}

std::vector<const ServerTroopItemInfo*> TroopSkinManager::GetServerTroopItemInfos(int32_t troopID) const
{
    std::vector<const ServerTroopItemInfo*> skins;
    if (const auto all = _ServerTroopItemInfo.find(troopID); all != _ServerTroopItemInfo.end())
        for (const ServerTroopItemInfo& skin : all->second)
            skins.push_back(&skin);
    // A skin without a row in the config goes to the end. Skins of equal order stay in the order
    // in which they were added, which for those from Init is that of the config.
    std::ranges::stable_sort(skins, {}, [](const ServerTroopItemInfo* skin) {
        const TechSkinInfo* row = GetTechSkinInfo(skin->TroopID, skin->SkinID);
        return row ? row->order : std::numeric_limits<int32_t>::max();
    });
    return skins;
}

const ServerTroopItemInfo* TroopSkinManager::GetServerTroopItemInfoById(int32_t troopID, int32_t skinId) const
{
    const auto all = _ServerTroopItemInfo.find(troopID);
    if (all == _ServerTroopItemInfo.end()) return nullptr;
    const auto skin = std::ranges::find(all->second, skinId, &ServerTroopItemInfo::SkinID);
    return skin == all->second.end() ? nullptr : &*skin;
}

std::string TroopSkinManager::GetSelfWeaponIconName(int32_t weaponID) const
{
    // The goods' icon serves when the unit has no choice of skins or the shown one has no row.
    const TechSkinInfo* skin = isHaveSkin(weaponID) ? GetTroopCurrSkinInfo(weaponID) : nullptr;
    const Goods* goods = skin ? nullptr : GoodsManager::GetGoods(weaponID);
    // An icon "a" gives "a_s". If neither skin nor goods are found, the result is the bare "_s",
    // so it is not empty.
    return (skin ? skin->icon() : goods ? goods->icon() : "") + "_s";
}

std::string TroopSkinManager::GetSelfWeaponIconNameUS(int32_t weaponID) const
{
    // With -1 the name comes from the weapon's artPrefix, as long as no skin has that number.
    const int32_t shown = isHaveSkin(weaponID) ? GetTroopCurrSkinID(weaponID) : -1;
    return GetTroopSkinArtPrefixTextureName(weaponID, shown) + "_s";
}

std::string TroopSkinManager::GetTroopSkinArtPrefixTextureName(int32_t troopID, int32_t skinID)
{
    // The skin's own icon comes first, then the weapon's prefix. The text is empty when neither
    // table knows the unit.
    if (const TechSkinInfo* skin = GetTechSkinInfo(troopID, skinID)) return skin->icon();
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(troopID);
    return weapon ? weapon->artPrefix() : "";
}
