/*
 * Keeps the role's battle events by kind and feeds them from two server messages, one that
 * replaces the whole store and one that adds a single event. New events also go into a separate
 * queue, which is emptied by whoever takes it.
 */
#include "client/chat/logs/LogManager.h"

#include "client/core/network/SocketWorker.h"
#include "client/session/player/PlayerManager.h"

#include <algorithm>

Ref<LogManager> LogManager::_instance;

void LogManager::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<SynRoleLog>(this, &LogManager::OnSynRoleLog);
    SocketWorker::AddProtListener<UpdateRoleLog>(this, &LogManager::OnUpdateRoleLog);
}

void LogManager::OnSynRoleLog(const SynRoleLog::Data& all)
{
    _logs.clear();
    for (const auto& [type, list] : all.logListMap)
        _logs[static_cast<LogType>(type)] = list->logs;
}

void LogManager::OnUpdateRoleLog(const UpdateRoleLog::Data& news)
{
    // Queue and signal come before the role check, so another role's event is still news but never
    // enters the lists.
    _news.push_back(news.log);
    OnNews.Raise();
    if (news.roleId != PlayerManager::MainPlayer()._id) return;
    Logs& list = _logs[static_cast<LogType>(news.type)];
    list.insert(list.begin(), Share(news.log));
}

const LogManager::Logs& LogManager::GetLogList(LogType type) const
{
    // A shared empty list gives the returned reference something lasting to point to when a kind
    // has no entry.
    static const Logs none;
    const auto found = _logs.find(type);
    return found == _logs.end() ? none : found->second;
}

int32_t LogManager::GetUnReadNum(LogType type) const
{
    return static_cast<int32_t>(std::ranges::count(GetLogList(type), false, &qv::Log::isRead));
}

void LogManager::DeleteLogList(const std::vector<int32_t>& ids, LogType type)
{
    std::erase_if(_logs[type], [&](const auto& log) { return std::ranges::find(ids, log->id) != ids.end(); });
}
