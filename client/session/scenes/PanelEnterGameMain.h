#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/battle_notice.h"
#include "protocol/messages/lobby/common.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// The screen between the login and the lobby: the version, the makers' notices and the way in. A new role that is to
// learn playing goes on by itself after a minute.
class PanelEnterGameMain : public SkeinPanel {
public:
    Ref<ui::Text> GVersionText;
    Ref<ui::Text> Time;

    void OnAnnouncementClick(ui::Event& event);
    void OnAccountClick(ui::Event& event);
    void OnEnterGameClick(ui::Event& event);

    void SetData(std::function<void()> closeCallback, bool isNewRole);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnNotices(const Shared<LobbyVersionNoticeRes::Data>& reply);
    void OnPoll(const LobbySynPoolRep::Data&) { ShowPoint(); }
    void ShowNotices();
    void ShowPoint();
    Routine CountUp();
    void Enter();

    Shared<LobbyVersionNoticeRes::Data> _notices;
    std::function<void()> _closeCallback;
    bool _isNewRole = false;
};
