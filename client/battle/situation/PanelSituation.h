#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/TextInput.h"

// The battle at a glance: how long it goes on, how the player stands, the map, and who is about to win. The leading
// alliance declares its victory here, and everybody votes on it.
class PanelSituation : public SkeinPanel {
public:
    Ref<ui::Text> BattleTime, PersonRank, PersonScore, GangRank;
    Ref<ui::List> BuffList;
    Ref<ui::Loader> ProductIcon;
    Ref<ui::Text> ProductNum;
    Ref<ui::TextInput> InputX, InputY;
    Ref<ui::Container> MapMainCom;
    // Before the vote.
    Ref<ui::Text> FirstGangName, StartVoteTime;
    Ref<ui::Loader> GangFlag;
    // During the vote.
    Ref<ui::Text> VotingGangName, GVoterYesCount, GVoterNoCount, GVoterYesPercent, GVoterNoPercent;
    Ref<ui::Text> GMyVoterText, GVoteTimeText, Tip;
    Ref<ui::ProgressBar> GVoterPercentCent;
    Ref<ui::Button> VoteYesBtn, VoteNoBtn;
    void OnJumpClick(ui::Event& event);
    void OnSituationHelpClick(ui::Event& event);
    void OnVoteWinButtonClick(ui::Event& event);
    void OnVoteYesClick(ui::Event& event);
    void OnVoteNoClick(ui::Event& event);
    void OnLevelBattleClick(ui::Event& event);

    // Asks who leads and how the vote stands, for whoever listens.
    static void SendVoteDetail();

protected:
    void OnCreate() override;
    void Start() override;
    void OnEnable() override;
    void UpdateView() override;

private:
    enum Choice : int32_t { None, Yes, No }; // of a voter

    void OnVoteDetail(const Shared<DeclareWinInfoRep::Data>& reply);
    void OnLogicAllMemberRankRep(const LogicAllMemberRankRep::Data& reply);
    void OnLogicGangRankRep(const LogicGangRankRep::Data& reply);

    void ShowBuffs();
    void ShowLeader();
    void ShowVote();
    void ShowFlag();
    // Of a time that the reply tells. Nothing runs when there is none left.
    void CountDown(const Ref<ui::Text>& text, int64_t timeLeft, std::function<void()> over) const;
    double ShareOf(int32_t voters) const; // per cent
    void Vote(Choice choice);

    Shared<DeclareWinInfoRep::Data> _data;
    int64_t _told = 0; // the servers' time of the reply
};
