/*
 * Sends echoes to a server and shows how long they took. PingIp loops and hands its numbers to
 * SocketWorker, which passes them on to listeners; Ping and PerformMTR run once and end in a
 * message box or the log. They are coroutines that wait for the echo without blocking.
 */
#include "client/core/network/NetworkDiagnostics.h"

#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/Shell.h"
#include "client/core/network/Echo.h"
#include "client/core/network/SocketWorker.h"
#include "engine/Log.h"

static constexpr double Patience = 15;
static constexpr int32_t Lost = 999;

static std::string CurrentServer()
{
    // Outside a battle this is the lobby's host; in one, "host:port" is cut down to "host".
    if (!Session::Battle) return SocketWorker::_ServerIP;
    const std::string address = Session::EnterBattleData->ip();
    return address.substr(0, address.find(':'));
}

Routine GameUtils::PingIp()
{
    for (;;) {
        // The address is empty until a server is chosen, and is read anew each round.
        co_await Until([] { return !SocketWorker::_ServerIP.empty(); });
        const auto echo = Echo::Send(SocketWorker::_ServerIP, Patience);
        co_await echo;
        // With NoPing on, a lost echo leaves the value from the polls as it is.
        if (echo->GetResult() == Echo::Answered)
            SocketWorker::Instance()->SetPing(echo->Milliseconds());
        else if (!Switch("NoPing", false)) // there the lobby's polls measure too, and tell more
            SocketWorker::Instance()->SetPing(Lost);
        co_await Seconds(Patience);
    }
}

Routine GameUtils::Ping()
{
    const std::string server = CurrentServer();
    const auto echo = Echo::Send(server, Patience);
    co_await echo;
    const int32_t took = echo->GetResult() == Echo::Answered ? echo->Milliseconds() : Lost;
    Shell::Current().ShowWarning(fmt::format("Ping {0} ({1}ms)", server, took));
}

Routine GameUtils::PerformMTR()
{
    const auto echo = Echo::Send(CurrentServer(), 1);
    co_await echo;
    if (echo->GetResult() == Echo::Answered)
        Shell::Current().ShowWarning(fmt::format("1. {0} ({1} ms)", echo->Address(), echo->Milliseconds()));
    else if (echo->GetResult() == Echo::TimedOut)
        Shell::Current().ShowWarning("1. *");
    else
        Log::Error("Error at hop 1: {0}", echo->Error());
}
