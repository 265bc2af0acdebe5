#pragma once

#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "protocol/messages/lobby/social_mail.h"
#include "toolkit/design/Format.h"

// Seconds since 1970 (UTC), as the servers' calendar shows them.
inline std::string MailTime(int64_t seconds)
{
    return ui::Format("{0:yy-MM-dd HH:mm:ss}", {ui::Moment{UtilityTools::UtcToServerTime(seconds * 1000)}});
}

// Who writes to the whole alliance may leave out the subject.
inline std::string MailTitle(const LobbyMail& mail)
{
    const bool isNameless = mail._title.empty() && mail.type == LobbyMail::GangMail;
    return isNameless ? Localization::Get("PUSH_MSG_TITLE_GANG_MAIL") : mail.title();
}
