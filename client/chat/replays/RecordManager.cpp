/*
 * Reads the recording server's address from a switch and opens the video connection to it under
 * the player's role id.
 */
#include "client/chat/replays/RecordManager.h"

#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "config/tables/Lists.h"

static constexpr const char* Server = "videoServer"; // host:port

bool RecordManager::IsOpenRecordVideo()
{
    return GameUtils::HasSwitch(Server);
}

void RecordManager::Connect()
{
    constexpr int32_t UsualPort = 12222;
    const std::vector<std::string> address = config::Split(GameUtils::Switch<std::string>(Server, ""), ':');
    SocketWorker::_RecordServerIP = address[0];
    // "host:7000" gives port 7000; "host" alone, or a port that does not read as a number, gives
    // 12222.
    SocketWorker::_RecordServerPort = address.size() > 1 ? config::ReadInt(address[1]).value_or(UsualPort) : UsualPort;
    SocketWorker::Instance()->ConnectVideoBroadcast(std::to_string(Session::RoleId()));
}
