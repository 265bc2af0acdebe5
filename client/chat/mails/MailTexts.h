#pragma once

#include "client/core/time/UtilityTools.h"
#include "toolkit/design/Format.h"

// Seconds since 1970 (UTC), as the servers' calendar shows them.
inline std::string MailTime(int64_t seconds)
{
    return ui::Format("{0:yy-MM-dd HH:mm:ss}", {ui::Moment{UtilityTools::UtcToServerTime(seconds * 1000)}});
}
