#include "client/chat/friends/PanelFriendsToSelecteItem.h"

#include "client/core/time/UtilityTools.h"
#include "client/ui/panels/SkeinTools.h"
#include "engine/Clock.h"

PANEL(PanelFriendsToSelecteItem, nodes(GPlayerNameText, GGangText, GIconLoader, GOffLineTimeText),
      controllers(Online_status));

void PanelFriendsToSelecteItem::SetData(const Shared<LobbyFriendResume>& friendResume, Selected selected)
{
    _friendResume = friendResume;
    _selected = std::move(selected);
    SkeinPanel::SetData();
}

// The lobby has the time in seconds or in milliseconds; of members of the alliance it doesn't know it.
static std::string OfflineText(int64_t lastLoginTime)
{
    const int64_t now = Clock::DeviceTime() / 1000;
    if (lastLoginTime <= 0) return "";
    return UtilityTools::TimeParseToDayOrHourOrMinuteBefore(
        now - (lastLoginTime > now ? lastLoginTime / 1000 : lastLoginTime));
}

void PanelFriendsToSelecteItem::Start()
{
    Panel->onClick.Add(this, &PanelFriendsToSelecteItem::OnSelectedClick);
    SetStart();
}

void PanelFriendsToSelecteItem::UpdateView()
{
    GPlayerNameText->SetText(_friendResume->name());
    GGangText->SetText(_friendResume->gangName());
    SkeinTools::LoadCharacterIcon(GIconLoader, _friendResume->head(), 0);
    SetPage("Online_status", _friendResume->online);
    GOffLineTimeText->SetText(_friendResume->online ? "" : OfflineText(_friendResume->lastLoginTime));
}

void PanelFriendsToSelecteItem::OnSelectedClick(ui::Event&)
{
    _selected(_friendResume->_name, _friendResume->roleId);
}
