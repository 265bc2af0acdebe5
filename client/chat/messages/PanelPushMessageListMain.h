#pragma once

#include "client/chat/messages/PanelPushMessages.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/push.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

#include <map>
#include <set>

// What has happened while the player was away, and what others ask, sorted into groups: a page of the message centre.
class PanelPushMessageListMain : public SkeinPanel {
public:
    Ref<ui::Button> GLobbyBtn, GBattleBtn, GAffarisBtn, GGangBtn, GOtherBtn, GSystemBtn;
    Ref<ui::Container> GTabCom;
    Ref<ui::List> GItemList;
    void OnPushSettingClick(ui::Event& event);

    // The player accepts or refuses.
    void OnChoiceMaked(const Shared<LobbyPushInfo>& message, bool accepts);
    bool IsAnswered(int64_t id) const { return _answered.contains(id); }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void Start() override;
    void UpdateView() override;

private:
    using Messages = std::vector<Shared<LobbyPushInfo>>;
    void SendPushInfoReq();
    void OnPushInfoRes(const LobbyPushInfoRep::Data& reply);
    void Take(const Messages& list);
    PushMsgGroup ShownGroup() const;
    void OnTabChange(ui::Event& event);
    void RefreshPoint();
    void RefreshMsgList();
    bool Answer(const LobbyPushInfo& message, bool accepts);

    Messages _msgList;
    std::map<PushMsgGroup, std::set<int64_t>> _unread; // in groups whose tab the player hasn't opened since
    std::set<int64_t> _answered;                       // since the list came
};
