#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlearrange.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"

class PanelCharacterIcon;

// An alliance on this battlefield, with those of its members who fight here.
class PanelGangDetail : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    Ref<ui::Container> Head;
    Ref<ui::Text> LeaderName, MemberNum, Rank, NoticeNum;
    Ref<ui::RichText> Notice;
    void OnLeaveGangClick(ui::Event& event);
    void OnChangeGangAnnouncementClick(ui::Event& event);
    void OnJoinGangClick(ui::Event& event);

    void SetData(int64_t gangId, const Shared<LogicGangMembersRep::Data>& members);
    // What is shown is out of date.
    Signal<> OnChanged;

    // For the members shown, on the player's behalf.
    void ChangeDuty(int64_t memberId, int32_t duty);
    void Kick(int64_t memberId);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowFirstJoin();
    void Quit();
    void SetAffiche(const std::string& text);

    int64_t _shownGang = 0;
    Shared<LogicGangMembersRep::Data> _members;
    Ref<PanelCharacterIcon> _head;
};
