#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/mission.h"
#include "toolkit/widgets/Button.h"

// The way to the chat and to the state of the battle, and where on the map the player looks.
class PanelBattleFlatChatAndSituation : public SkeinPanel {
public:
    Ref<ui::Label> Position;
    Ref<ui::Button> Situation, Chat;
    void OnChatClick(ui::Event& event);
    void OnSituationClick(ui::Event& event);

    void LateUpdate() override;

protected:
    void OnCreate() override;
    void Start() override;

private:
    void OnCheckMyVoteBoxStateRep(const CheckMyVoteBoxStateRep::Data& reply) { ShowVote(reply.myVoteBoxState); }
    void OnDeclareWinVoteRep(const DeclareWinVoteRep::Data& reply);
    void OnHasNewChanged(int64_t channel, bool hasNew);
    void OnNotifyCanDeclareWin(const NotifyCanDeclareWin::Data& notice);
    void OnLogicBattlePlotRep(const LogicBattlePlotRep::Data& reply);
    // By the states of CheckMyVoteBoxStateRep.
    void ShowVote(int32_t state);

    int32_t _counter = 0;
};
