/*
 * Declares a row that knows its role and whom to tell about a click, but nothing of the list
 * around it.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/social.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A role to choose.
class PanelFriendsToSelecteItem : public SkeinPanel {
public:
    using Selected = std::function<void(const std::string& name, int64_t roleId)>;

    Ref<ui::Text> GPlayerNameText, GGangText, GOffLineTimeText;
    Ref<ui::Loader> GIconLoader;
    void OnSelectedClick(ui::Event& event);

    void SetData(const Shared<LobbyFriendResume>& friendResume, Selected selected);

protected:
    void Start() override;
    void UpdateView() override;

private:
    // Shared with the list that filled the row, so SetData must come before UpdateView or a click.
    Shared<LobbyFriendResume> _friendResume;
    Selected _selected;
};
