#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/ls/login_log.h"

#include <map>
#include <utility>
#include <vector>

// The kinds of a battle's events, those of the role and those of its alliance.
enum class LogType {
    None = -1,
    RoleAttack = 1,
    RoleTransport,
    RoleTrade,
    RoleSystem,
    GangResource,
    GangTransport,
    GangBuild,
    GangArmy,
    GangAttack,
    GangMember,
    GangRelationship,
    GangSystem,
    CampWinPoint,
    eGangWinPoint,
};

// What has happened to the player's role in this battle, as the battle server tells it. The alliance's events are asked
// for by whoever shows them.
class LogManager : public Component {
public:
    using Logs = std::vector<Shared<qv::Log>>;

    // None outside a battle.
    static Ref<LogManager> Instance() { return _instance; }

    // The newest first.
    const Logs& GetLogList(LogType type) const;
    int32_t GetUnReadNum(LogType type) const;
    void DeleteLogList(const std::vector<int32_t>& ids, LogType type);

    // What has come since they were last taken: a battle begins before its screen is there.
    std::vector<qv::Log> TakeNews() { return std::exchange(_news, {}); }
    Signal<> OnNews;

protected:
    void OnCreate() override;

private:
    void OnSynRoleLog(const SynRoleLog::Data& all);
    void OnUpdateRoleLog(const UpdateRoleLog::Data& news);

    static Ref<LogManager> _instance;
    std::map<LogType, Logs> _logs;
    std::vector<qv::Log> _news;
};
