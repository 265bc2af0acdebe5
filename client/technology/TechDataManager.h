#pragma once

#include "client/core/Manager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/gang_skin.h"

#include <limits>
#include <vector>

// The player's collection: the skins that he owns, and the sets of them that he has opened, as the lobby last told it.
class TechDataManager : public Component {
public:
    static Ref<TechDataManager> Instance();

    static constexpr int64_t ForEver = -1;
    static constexpr int64_t NotHeld = std::numeric_limits<int64_t>::max();

    // The events tell what came of these. The player waits for as long as he sees the page.
    void OnLobbySkinAtlasReq(SkeinPanel& page);
    void OnLobbySkinCombinationReq(SkeinPanel& page);
    void OnLobbySkinCombinationOpenReq(int32_t skinCombinationId);

    bool IsSkinAtlasUnlocked(int32_t skinAtlasId) const;
    // The moment until which the player has it: a server time in milliseconds, ForEver or NotHeld.
    int64_t GetSkinAtlasUnlockLeftTimeById(int32_t skinAtlasId) const;
    bool IsHavePermanentSkin(int32_t skinAtlasId) const;
    bool IsOwnSkinCombination(int32_t combinationId) const;

    Signal<> OnSkinAtlasChange;
    Signal<> OnSkinCombinationChange;
    Signal<int32_t> OnGetSkinCombination; // the set that the player has opened

private:
    const int64_t* EndOf(int32_t skin) const;

    std::vector<Shared<SkinAtlasBean>> _skinAtlasBeanList;
    std::vector<int32_t> _ownSkinCombinationList;
};
