#pragma once

#include "client/chat/messages/PanelPushMessages.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/push.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

#include <map>
#include <optional>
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
    // Whether he has accepted. None while the question is open.
    std::optional<bool> AnswerTo(const LobbyPushInfo& message) const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void Start() override;
    void UpdateView() override;

private:
    using Messages = std::vector<Shared<LobbyPushInfo>>;
    void SendPushInfoReq();
    void ForgetAnswers(double listCame);
    void OnNews(const LobbyNewPushInfoRep::Data& news);
    void OnPushInfoRes(const LobbyPushInfoRep::Data& reply);
    PushMsgGroup ShownGroup() const;
    void OnTabChange(ui::Event& event);
    Messages ShownMessages() const;
    void KeepMarks(const Messages& list) const;
    void RefreshPoint();
    void RefreshMsgList();
    static constexpr int32_t NotNow = 0;
    void Choose(const Shared<LobbyPushInfo>& message, bool accepts);
    int32_t Answer(const LobbyPushInfo& message, bool accepts);
    void OnLobbyRequestRes(const LobbyRequestRes::Data& result);

    Messages _msgList;
    Shared<LobbyPushInfo> _first; // the message at the top
    std::set<PushMsgGroup> _seen; // groups whose tab the player has opened since the list came
    struct Given {
        int64_t message;
        int32_t type; // somebody's questions can have his id
        bool accepts;
        int32_t request; // that carried it
        double time;
        bool isOlderListComing;
    };
    std::vector<Given> _answers;
};
