/*
 * Remembers which missions a role has already seen, in the lobby and in each battle, and keeps
 * that in one file on the device. Instance loads the file when it is first called and whenever the
 * role changes. Changes stay in memory until SaveConfig writes everything out. The reading must
 * follow the order of the writing exactly, as the numbers carry no labels.
 */
#include "client/battle/missions/CachedMissionData.h"

#include "client/core/Session.h"
#include "engine/Log.h"
#include "engine/files/Files.h"
#include "protocol/codec/Octets.h"

#include <algorithm>
#include <optional>

static constexpr const char* CONFIG_FILE_PATH = "old_mission_list";

CachedMissionData& CachedMissionData::Instance()
{
    static std::optional<CachedMissionData> current;
    const int64_t role = Session::RoleId();
    // The new object takes the place of the old one, so what the former role hadn't saved is
    // dropped.
    if (!current || current->_role != role) current = CachedMissionData(role);
    return *current;
}

CachedMissionData::CachedMissionData(int64_t role) : _role(role)
{
    if (const auto bytes = Files::Read(Files::DataFolder() / CONFIG_FILE_PATH)) LoadFromStream(*bytes);
}

bool CachedMissionData::KnowsBattle() const
{
    return _battleData.contains(Session::EnterBattleData->id);
}

bool CachedMissionData::CheckIsNewInBattle(int32_t mission) const
{
    const auto seen = _battleData.find(Session::EnterBattleData->id);
    return seen != _battleData.end() && !seen->second.contains(mission);
}

void CachedMissionData::SetBattleMissionOld(int32_t mission)
{
    // The first call for a battle creates its entry, and from then on KnowsBattle is true for it.
    _battleData[Session::EnterBattleData->id].insert(mission);
}

// --- The file: the role, its missions in the lobby, then each battle with its missions. A number stands before each
// list.

static void Write(qvio::OctetsStream& os, const std::set<int32_t>& missions)
{
    os.Marshal(static_cast<int32_t>(missions.size()));
    for (const int32_t mission : missions)
        os.Marshal(mission);
}

void CachedMissionData::SaveConfig() const
{
    qvio::OctetsStream os;
    os.Marshal(_role);
    Write(os, _lobbyData);
    os.Marshal(static_cast<int32_t>(_battleData.size()));
    for (const auto& [battle, missions] : _battleData) {
        os.Marshal(battle);
        Write(os, missions);
    }
    const auto bytes = os.Written();
    if (!Files::Write(Files::DataFolder() / CONFIG_FILE_PATH,
                      {reinterpret_cast<const char*>(bytes.data()), bytes.size()}))
        engine::Log::Error("{} could not be written", CONFIG_FILE_PATH);
}

// A file may be cut short: what is whole in it counts.
static std::set<int32_t> Read(qvio::OctetsStream& os)
{
    std::set<int32_t> missions;
    // The loop ends at the count or when less than one number is left: a count of 5 with 8 bytes
    // left gives two missions. A count of zero or below gives none.
    for (int32_t count = os.Unmarshal_int(); count > 0 && os.Remain() >= sizeof(int32_t); count--)
        missions.insert(os.Unmarshal_int());
    return missions;
}

void CachedMissionData::LoadFromStream(const std::string& bytes)
{
    qvio::OctetsStream os({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    // A file of another role is ignored, and the next SaveConfig replaces it.
    if (os.Unmarshal_long() != _role) return;
    _lobbyData = Read(os);
    for (int32_t count = os.Unmarshal_int(); count > 0 && !os.Eos(); count--) {
        const int32_t battle = os.Unmarshal_int();
        _battleData[battle] = Read(os);
    }
}
