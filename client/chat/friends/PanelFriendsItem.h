#pragma once

#include "client/chat/friends/FriendsManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A friend, or somebody on the black list, with a menu of what can be done.
class PanelFriendsItem : public SkeinPanel {
public:
    Ref<ui::Text> GPlayerNameText, GLeagueText, GOffLineTimeText;
    Ref<ui::Loader> GIconLoader;

    using Selected = std::function<void(int64_t roleId)>;
    void SetData(const Shared<LobbyFriendResume>& resume, GroupType groupType, bool isSelected,
                 Selected selectedCallback);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ClickItem(ui::Event& event);

    Shared<LobbyFriendResume> _resume;
    GroupType _groupType = GroupType::FriendList;
    bool _isSelected = false;
    Selected _selectedCallback;
};
