/*
 * Holds the player's skins and opened sets in two lists, which stay empty until the lobby answers.
 * Each answer replaces its list as a whole and then raises a signal, so listeners find the new
 * state. What is asked about a skin goes through EndOf, what is asked about a set through a search
 * of the second list.
 */
#include "client/technology/TechDataManager.h"

#include "client/core/RoleManager.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

Ref<TechDataManager> TechDataManager::Instance()
{
    static Ref<TechDataManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void TechDataManager::OnLobbySkinAtlasReq(SkeinPanel& page)
{
    // The request belongs to the page, so the manager may be gone when the answer comes. The Ref
    // tells.
    const auto take = [self = Ref(this)](const LobbySkinAtlasRes::Data& reply) {
        if (!self) return;
        self->_skinAtlasBeanList.assign(reply.skinAtlasList.begin(), reply.skinAtlasList.end());
        self->OnSkinAtlasChange.Raise();
    };
    AskToShow<LobbySkinAtlasReq, LobbySkinAtlasRes>(&page, {}, take);
}

void TechDataManager::OnLobbySkinCombinationReq(SkeinPanel& page)
{
    const auto take = [self = Ref(this)](const LobbySkinCombinationSelectRes::Data& reply) {
        if (!self) return;
        self->_ownSkinCombinationList.assign(reply.skinCombinationList.begin(), reply.skinCombinationList.end());
        self->OnSkinCombinationChange.Raise();
    };
    AskToShow<LobbySkinCombinationSelectReq, LobbySkinCombinationSelectRes>(&page, {}, take);
}

void TechDataManager::OnLobbySkinCombinationOpenReq(int32_t skinCombinationId)
{
    Ask<LobbySkinCombinationOpenReq, LobbySkinCombinationOpenRes>(
        this, {.id = skinCombinationId}, [this, skinCombinationId](const LobbySkinCombinationOpenRes::Data& reply) {
            _ownSkinCombinationList.assign(reply.skinCombinationList.begin(), reply.skinCombinationList.end());
            // The list must be replaced first: only a set that the lobby now lists counts as
            // opened.
            if (IsOwnSkinCombination(skinCombinationId)) OnGetSkinCombination.Raise(skinCombinationId);
            OnSkinCombinationChange.Raise();
        });
}

const int64_t* TechDataManager::EndOf(int32_t skin) const
{
    for (const auto& unit : _skinAtlasBeanList)
        if (const int64_t* end = unit->skinMap.Get(skin)) return end;
    return nullptr;
}

bool TechDataManager::IsSkinAtlasUnlocked(int32_t skinAtlasId) const
{
    // An end that has passed still counts as unlocked: no clock is consulted here.
    return EndOf(skinAtlasId);
}

int64_t TechDataManager::GetSkinAtlasUnlockLeftTimeById(int32_t skinAtlasId) const
{
    const int64_t* end = EndOf(skinAtlasId);
    // NotHeld is the largest number, so a caller must test for it before comparing with the clock,
    // or it looks like an end far ahead.
    return end ? *end : NotHeld;
}

bool TechDataManager::IsHavePermanentSkin(int32_t skinAtlasId) const
{
    return GetSkinAtlasUnlockLeftTimeById(skinAtlasId) == ForEver;
}

bool TechDataManager::IsOwnSkinCombination(int32_t combinationId) const
{
    return std::ranges::find(_ownSkinCombinationList, combinationId) != _ownSkinCombinationList.end();
}
