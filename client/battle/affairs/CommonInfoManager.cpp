/*
 * Keeps the state of internal affairs apart from any window: the last page and centre by
 * battlefield, the marked centres, and two tables read from settings. Marks come in by message or
 * from Preferences, live in _gInternalAffarisBuildPads, and their changes are told through
 * OnAffarisBuildPadChange. Much of this goes by CurrentBattle::Id(), so the battlefield must be
 * the right one before marks are loaded or saved.
 */
#include "client/battle/affairs/CommonInfoManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/RoleManager.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/AfterLogin.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "config/tables/settings.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/ls/globallist_affairs.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

static const AfterLogin start([] {
    CommonInfoManager::Instance()->UpdateInternalAffarisStatu(Session::RoleData->openFunction);
});

// The role's id in the key keeps the settings of several roles on one device apart.
static std::string KeyOfRole(const char* prefix)
{
    return prefix + std::to_string(Session::RoleId());
}

Ref<CommonInfoManager> CommonInfoManager::Instance()
{
    static Ref<CommonInfoManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void CommonInfoManager::OnCreate()
{
    SocketWorker::Listeners(InternalAffairsRedRes::PROTOCOL_TYPE).Add(this, [this](const qvio::Body& news) {
        AddInternalAffarisBuildPads(news.As<InternalAffairsRedRes>()->centerBuildingIdList);
    });
}

AffarisAutoSaveInfo& CommonInfoManager::GetAutoSaveInfo()
{
    // A battlefield that is asked for the first time gets an entry with the defaults. The
    // reference stays valid when others are added, as a std::map does not move its entries.
    return _gAutoSaveInfo[CurrentBattle::Id()];
}

// --- Marked centres: "instance|owner," for each

static std::string PadsKey()
{
    return KeyOfRole("IAPad") + std::to_string(CurrentBattle::Id());
}

void CommonInfoManager::InitInternalAffarisBuildPads()
{
    // The marks held so far are replaced, not added to, and no signal is raised for it.
    _gInternalAffarisBuildPads.clear();
    for (const std::string& pad : config::Split(Preferences::GetText(PadsKey()), ',')) {
        const std::vector<std::string> parts = config::Split(pad, '|');
        // Reads what the save method writes, instance before owner: "15|9000," gives instance 15
        // and owner 9000. A piece that has not exactly two parts is skipped, as an empty one would
        // be.
        const auto instance = parts.size() == 2 ? config::ReadInt(parts[0]) : std::nullopt;
        if (!instance) continue;
        int64_t owner = 0;
        const char* end = parts[1].data() + parts[1].size();
        // The owner must be a number up to its last character, so "15|90x" is dropped as a whole.
        // It is read as 64 bits, unlike the instance.
        if (const auto read = std::from_chars(parts[1].data(), end, owner); read.ptr == end && read.ec == std::errc())
            _gInternalAffarisBuildPads.push_back({.owner = owner, .instance = *instance});
    }
}

void CommonInfoManager::SavePlayerprefInternalAffarisBuildPads() const
{
    std::string text;
    for (const MapObjId& pad : _gInternalAffarisBuildPads)
        text += fmt::format("{}|{},", pad.instance, pad.owner);
    Preferences::SetText(PadsKey(), text);
}

void CommonInfoManager::AddInternalAffarisBuildPads(const std::vector<MapObjId>& infos)
{
    const size_t known = _gInternalAffarisBuildPads.size();
    // The search covers what this loop has just added, so an id that stands twice in infos is
    // taken once.
    for (const MapObjId& info : infos)
        if (!std::ranges::count(_gInternalAffarisBuildPads, info)) _gInternalAffarisBuildPads.push_back(info);
    // The list only grows here, so an equal size means nothing new: no signal and no write.
    if (_gInternalAffarisBuildPads.size() == known) return;
    OnAffarisBuildPadChange.Raise();
    SavePlayerprefInternalAffarisBuildPads();
}

void CommonInfoManager::RemoveInternalAffarisBuildPads(const MapObjId& info)
{
    if (std::erase(_gInternalAffarisBuildPads, info) > 0) OnAffarisBuildPadChange.Raise();
}

void CommonInfoManager::ClearInternalAffarisBuildPads()
{
    // Asked before the list is emptied, so that the signal goes out only if there was something to
    // take away.
    const bool hadAny = !_gInternalAffarisBuildPads.empty();
    _gInternalAffarisBuildPads.clear();
    if (hadAny) OnAffarisBuildPadChange.Raise();
    SavePlayerprefInternalAffarisBuildPads();
}

// --- Settings

int32_t CommonInfoManager::GetCurBattleHaveQueueNum(int32_t centerbuildId)
{
    const auto* rules = Config<TInitGConfig>().Get(CurrentBattle::Id());
    // A battlefield without a table row has no queues.
    return rules ? rules->BuildQueues(centerbuildId) : 0;
}

// "2005|12,2001|4"; what is no number counts as 0.
static const std::map<int32_t, int32_t>& Read(std::map<int32_t, int32_t>& known, const char* setting,
                                              const char* otherwise)
{
    // The setting is read once and then kept with the manager, so a later change to it is not
    // seen. If it gave no pairs, it is read again at the next call.
    if (!known.empty()) return known;
    for (const std::string& pair : config::Split(Config<TClientConfig>().Text(setting, otherwise), ',')) {
        const std::vector<std::string> parts = config::Split(pair, '|');
        const int32_t weapon = config::ReadInt(parts.front()).value_or(-1);
        // "2005|12" becomes known[2005] = 12. A piece without a second part is skipped, and so is
        // one whose weapon is no number, for which -1 stands. If a weapon is named twice, the
        // later number wins.
        if (parts.size() > 1 && weapon != -1) known[weapon] = config::ReadInt(parts[1]).value_or(0);
    }
    return known;
}

const std::map<int32_t, int32_t>& CommonInfoManager::GetCenterCityCanBuildNum()
{
    return Read(_gCanBuildNum, "eNumberOfBuildingPositions", "2005|12,2001|4,2002|4,2004|4,2020|2,2023|12");
}

const std::map<int32_t, int32_t>& CommonInfoManager::GetWeaponProductIds()
{
    return Read(_gWeaponProductIds, "eBuildingMarkSetting", "2022|60,2007|60,2024|60,2008|61,2009|61,2010|61");
}

void CommonInfoManager::SetFirstOpenAffaris()
{
    Preferences::SetInt(KeyOfRole("affaris"), 1);
}
