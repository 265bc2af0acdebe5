/*
 * Turns the lobby's reply into a list of notices for display and keeps a mark on the device for
 * each one that has been read. The mark hangs on the notice's id alone, so roles on the same
 * device share it.
 */
#include "client/session/notices/Notices.h"

#include "engine/device/Preferences.h"

#include <algorithm>

static std::string ReadMark(const VersionNotice& notice)
{
    // Notice 12 has its mark under "AnnoundementPoint_12". With another spelling, notices already
    // read would count as unread again.
    return "AnnoundementPoint_" + std::to_string(notice.id);
}

bool Notices::IsRead(const VersionNotice& notice)
{
    return engine::Preferences::GetInt(ReadMark(notice)) != 0;
}

void Notices::SetRead(const VersionNotice& notice)
{
    engine::Preferences::SetInt(ReadMark(notice), 1);
}

std::vector<Shared<VersionNotice>> Notices::NewestFirst(const LobbyVersionNoticeRes::Data& reply)
{
    std::vector<Shared<VersionNotice>> notices;
    for (const auto& [id, notice] : reply.versionNotices)
        if (!notice->_title.empty() || !notice->_content.empty()) notices.push_back(notice);
    // A title or a content alone is enough to be listed. Being stable, the sort leaves notices of
    // the same time in the order of the map.
    std::ranges::stable_sort(notices, std::greater(), [](const auto& notice) { return notice->effectiveTime; });
    return notices;
}
