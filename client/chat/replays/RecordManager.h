#pragma once

#include "client/ui/waiting/Ask.h"

// The server that keeps recorded battles.
class RecordManager {
public:
    // The gateway names one.
    static bool IsOpenRecordVideo();
    static void Connect();

    template <class Request, class Reply, class Owner, class Answered>
    static void Ask(Owner* owner, typename Request::Data body, Answered answered, IfFailed failed = {})
    {
        constexpr bool IsData = true;
        ::Ask<Request, Reply>(owner, std::move(body), std::move(answered), std::move(failed),
                              NetChannelType::VideoBroadcast, IsData);
    }
};
