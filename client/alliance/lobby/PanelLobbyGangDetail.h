#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/RichText.h"

// What the lobby knows of an alliance, with what can be done about it: join it, lead it, leave it.
class PanelLobbyGangDetail : public SkeinPanel {
public:
    Ref<ui::Text> GangName, GangIdText, GangLevel, GGangExpText, ParticipationNum, FirstNum, SecondNum, ThirdNum, Rank,
        MemberNum, FoundedTime, NoticeNum, GangScoreNext;
    Ref<ui::RichText> LeaderName, Notice;
    Ref<ui::ProgressBar> GangLevelProgressBar, GangScoreProgressBar;
    Ref<ui::List> GangScoreIcons; // three stars
    Ref<ui::Loader> GangFlag;
    void OnJoinGangClick(ui::Event& event);
    void OnSendMailClick(ui::Event& event);
    void OnOpenGangAnnouncementClick(ui::Event& event);
    void OnChangeBadgeClick(ui::Event& event);
    void OnSetGangApplyClick(ui::Event& event);
    void OnLeaveGangClick(ui::Event& event);
    void OnRankClick(ui::Event& event);

    // The record is the window's: what the player changes here is written into it.
    void SetData(const Shared<LobbySelfGangInfoRep::Data>& data);
    // The record is out of date.
    Signal<> OnChanged;

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnLobbyLogionReqRefresh();
    void ShowLevels();
    void ShowBadge();
    void ShowNotice();
    void ShowState();

    Shared<LobbySelfGangInfoRep::Data> _data;
    bool _isGangLead = false;
};
