#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/push.h"
#include "toolkit/widgets/List.h"

#include <map>

// Which news reach the player: one switch for each kind of message, in groups. What has changed is sent when the window
// goes.
class PanelPushSetting : public SkeinPanel {
public:
    Ref<ui::List> PushList; // the groups, each with a list of its own

    void OnCloseClick(ui::Event& event);

protected:
    void Start() override;
    void OnDestroy() override;

private:
    enum EPushMsgGroup { e_battle, e_gang, e_relation, e_invite, e_attack, e_productAndBuild };
    using Settings = std::map<int32_t, Shared<LobbyPushSetting>>; // by kind

    void OnSettings(const LobbyPushSettingsRep::Data& reply);
    void AddSwitch(const Shared<LobbyPushSetting>& setting);
    Ref<ui::List> ListOf(int32_t group) const;

    Settings _innerSettings, _outSettings;
    bool _hasSettingChanged = false;
};
