#pragma once

#include "client/core/Manager.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/gang_skin.h"
#include "protocol/messages/lobby/gang_tech.h"

#include <limits>
#include <map>
#include <string>
#include <vector>

namespace qv {
struct TechSkinInfo;
}

// How long the player has a skin.
enum class ExpiryState { Always, NotOwned, LimitTime };

// A skin of a unit type, and how long the player has it.
struct ServerTroopItemInfo {
    static constexpr int64_t ForEver = std::numeric_limits<int64_t>::max();
    static constexpr int64_t Never = std::numeric_limits<int64_t>::min();

    int32_t TroopID = 0;
    int32_t SkinID = 0;
    int64_t EndTimes = Never; // server time in milliseconds
    ExpiryState expiryState = ExpiryState::NotOwned;
    bool isOverAsked = false; // the lobby is to say whether it really has ended
};

// The levels and the skins of the player's unit types, for all who draw a unit. A unit type is a combat weapon. It uses
// the effect of one skin and shows the look of one, which need not be the same.
class TroopSkinManager : public Component {
public:
    static Ref<TroopSkinManager> Instance();

    static constexpr int32_t DEFAULT_SKINID = 0;

    // After each login to the lobby.
    void Init();
    void RequestTreeInfo();
    void RequestSkinInfo(int32_t troopID);
    void SendLobbyChangeTroopSkinReq(int32_t troopID, int32_t skinID, int32_t showSkinId);

    // The skin that it shows.
    int32_t GetTroopCurrSkinID(int32_t troopID) const;
    const TechAndSkinInfo* GetTroopInfo(int32_t troopID) const;
    bool IsDiffEffectAndShow(int32_t troopID) const;

    // All there are in the tables.
    static std::vector<const TechSkinInfo*> GetTechSkinInfoArray(int32_t troopID);
    static const TechSkinInfo* GetTechSkinInfo(int32_t troopID, int32_t skinID);
    const TechSkinInfo* GetTroopCurrSkinInfo(int32_t troopID) const;
    // There is more than the usual look.
    static bool isHaveSkin(int32_t troopID);

    // In the order in which players see them; those without a row stand last.
    std::vector<const ServerTroopItemInfo*> GetServerTroopItemInfos(int32_t troopID) const;
    const ServerTroopItemInfo* GetServerTroopItemInfoById(int32_t troopID, int32_t skinId) const;

    // Names of icons, for SkeinManager::Icons: small ones of the player's own units, and the usual one of a skin.
    std::string GetSelfWeaponIconName(int32_t weaponID) const;
    std::string GetSelfWeaponIconNameUS(int32_t weaponID) const;
    static std::string GetTroopSkinArtPrefixTextureName(int32_t troopID, int32_t skinID);

    // The unit type's effect has changed, or was told anew.
    Signal<int32_t, int32_t> OnTroopSkinChangeCallback;

    // Whoever asked brings these.
    void OnLobbyTechInfoTreeRep(const LobbyTechInfoTreeRep::Data& reply);
    void OnLobbyTechInfoLevelUpRep(const LobbyTechInfoLevelUpRep::Data& reply);

protected:
    void OnCreate() override;

private:
    void OnLobbyTechSkinInfoRep(const LobbyTechSkinInfoRep::Data& reply);
    void OnLobbyChangeTroopSkinRep(const LobbyChangeTechSkinRep::Data& reply);
    void OnChangeTroopSkin(int32_t troopID, int32_t skinID);

    ServerTroopItemInfo& FindOrAdd(int32_t troopID, int32_t skinID);
    void SetEnd(int32_t troopID, int32_t skinID, int64_t end);
    void WatchEnds();

    std::map<int32_t, std::vector<ServerTroopItemInfo>> _ServerTroopItemInfo;
    std::map<int32_t, TechAndSkinInfo> _TroopSkinInfos;
    Timer _nextEnd;
};
