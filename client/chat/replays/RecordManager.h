#pragma once

#include "client/core/network/SocketWorker.h"
#include "client/ui/panels/UIManager.h"

// The server that keeps recorded battles.
class RecordManager {
public:
    // The gateway names one.
    static bool IsOpenRecordVideo();
    static void Connect();

    // As Ask in client/ui/waiting/Ask.h does it for the other servers.
    template <class Request, class Reply, class Owner, class Answered>
    static void Ask(Owner* owner, typename Request::Data body, Answered answered, std::function<void()> failed = {})
    {
        UIManager::Instance()->BeginWaiting();
        SocketWorker::Instance()->Ask<Request>(
            body, NetChannelType::VideoBroadcast, Reply::PROTOCOL_TYPE,
            [owner = Ref<Owner>(owner), answered, failed = std::move(failed)](const qvio::Body& answer) {
                if (!SocketWorker::Instance()->IsPlayerWaiting()) UIManager::Instance()->EndWaiting();
                if (!owner) return;
                if (const auto reply = answer.As<Reply>())
                    answered(*reply);
                else if (failed)
                    failed();
            },
            true);
    }
};
