/*
 * Declares the policy window, which holds the lobby's tree, the two lists of table rows and the
 * items that show them. SetData says where it was opened from, and that decides whose role level
 * counts and whether a battle server is told of changes.
 */
#pragma once

#include "client/technology/policies/PanelGenernalPolicyListItem.h"
#include "client/technology/policies/PanelTimePolicyItem.h"
#include "client/ui/panels/OpensWith.h"
#include "protocol/messages/ls/policy.h"
#include "toolkit/widgets/Button.h"

// The player's policies: those of which he learns one in three, and those that he has for a time.
class PanelPolicyMain : public SkeinPanel, public OpensWith<bool> {
public:
    Ref<ui::Container> TabCom, TitleResourceCom;
    Ref<ui::List> GenernalPolicyList, TimePolicyList;
    Ref<ui::Text> GNameLabel, DescText, AreaText, DurationText, CoolddownText, CostText, LockedText, TimeText,
        PolicyPointsDesc;
    Ref<ui::Loader> LevelIconLoader;
    // Disabled while no policy is known.
    Ref<ui::Button> RestBtn;
    void OnReturnBtnClick(ui::Event&) { Close(); }
    void OnLearnBtnClick(ui::Event& event);
    void OnRestBtnClick(ui::Event& event);

    // From the policies of a battlefield: its server learns of each change.
    void SetData(bool isInBattleField) override;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnLobbyShowPolicyTreeRep(const Shared<LobbyShowPolicyTreeRep::Data>& reply);
    void OnLobbyLearnPolicyRep(int32_t policy, const LobbyLearnPolicyRep::Data& reply);
    void OnLobbyResetPolicyRep(const LobbyResetPolicyRep::Data& reply);
    void RequestReset();
    // Does nothing unless the window was opened from a battlefield.
    void TellBattle() const;
    void OnToggleCatalog(ui::Event& event);

    int32_t RoleLevel() const;
    bool IsOnTimeTab() const;
    void ShowGeneral();
    void ShowTimed();
    // The one way to change the selection once the lists are shown, as it keeps marks and details
    // in step.
    void Select(int32_t policy);
    void RefreshWnd();
    void ShowLearning(const Policy& policy);

    bool _bInBattleField = false;
    // Set from Start on, and shared with the groups, so a change made in place reaches them too.
    Shared<LobbyShowPolicyTreeRep::Data> _policyTreeData;
    // Filled once in Start with pointers to table rows, which the panel doesn't own.
    std::vector<const Policy*> _genernalPolicyDataList, _timePolicyDataList;
    // Set up again by ShowGeneral; a switch to the timed tab leaves them in place.
    std::vector<Ref<PanelGenernalPolicyListItem>> _csGenernalPolicyGroupList;
    std::vector<Ref<PanelTimePolicyItem>> _csTimePolicyItemList;
    // Stays -1 if there are no general policies, until another is chosen.
    int32_t _selectPolicyId = -1;
};
