#include "client/technology/TechDataManager.h"

#include "client/core/RoleManager.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

Ref<TechDataManager> TechDataManager::Instance()
{
    static Ref<TechDataManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void TechDataManager::OnLobbySkinAtlasReq(bool isNeeded)
{
    const auto take = [this](const LobbySkinAtlasRes::Data& reply) {
        _skinAtlasBeanList.assign(reply.skinAtlasList.begin(), reply.skinAtlasList.end());
        OnSkinAtlasChange.Raise();
    };
    AskToShow<LobbySkinAtlasReq, LobbySkinAtlasRes>(this, {}, take, {}, isNeeded ? Asking::Data : Asking::Quietly);
}

void TechDataManager::OnLobbySkinCombinationReq()
{
    const auto take = [this](const LobbySkinCombinationSelectRes::Data& reply) {
        _ownSkinCombinationList.assign(reply.skinCombinationList.begin(), reply.skinCombinationList.end());
        OnSkinCombinationChange.Raise();
    };
    AskToShow<LobbySkinCombinationSelectReq, LobbySkinCombinationSelectRes>(this, {}, take, {}, Asking::Data);
}

void TechDataManager::OnLobbySkinCombinationOpenReq(int32_t skinCombinationId)
{
    Ask<LobbySkinCombinationOpenReq, LobbySkinCombinationOpenRes>(
        this, {.id = skinCombinationId}, [this, skinCombinationId](const LobbySkinCombinationOpenRes::Data& reply) {
            _ownSkinCombinationList.assign(reply.skinCombinationList.begin(), reply.skinCombinationList.end());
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
    return EndOf(skinAtlasId);
}

int64_t TechDataManager::GetSkinAtlasUnlockLeftTimeById(int32_t skinAtlasId) const
{
    const int64_t* end = EndOf(skinAtlasId);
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
