#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlearrange_diplomacy.h"
#include "toolkit/widgets/List.h"

// How the player's alliance stands to the others on this battlefield, and what they ask of each other. Relations are
// Hostile, Alliance or Neutrality of RelationType.
class PanelGangDiplomacy : public SkeinPanel {
public:
    Ref<ui::Container> TabCom;
    Ref<ui::List> ItemSituationList, ItemApplyList;

    // What will come of a change that was asked for, to an alliance or to a single role.
    static void ShowMessage_ChangeDiplogmacy(int32_t from, int32_t to, bool isGang);

    // For the alliances shown.
    void ChangeRelation(const LogicDipSituation& gang, int32_t relation);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnLogicDipSituationRep(const LogicDipSituationRep::Data& reply);
    void OnBtnApproveHandle(const Shared<ForeignApplyBean>& apply, bool isAgree);

    Shared<LogicDipSituationRep::Data> _situation; // none before the battle has told
};
