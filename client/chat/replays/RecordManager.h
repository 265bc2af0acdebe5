#pragma once

#include "client/ui/waiting/Ask.h"
#include "protocol/messages/video/common.h"

// The server that keeps recorded battles.
class RecordManager {
public:
    // The gateway names one.
    static bool IsOpenRecordVideo();
    static void Connect();
};

template <>
inline constexpr NetChannelType ChannelOf<VideoDataURLReq> = NetChannelType::VideoBroadcast;
template <>
inline constexpr NetChannelType ChannelOf<VideoMapDataURLReq> = NetChannelType::VideoBroadcast;
