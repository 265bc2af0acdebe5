/*
 * Declares the row for one participant of a battle, which is filled through SetData with a place
 * and a shared member record; both are kept for UpdateView to draw.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/Loader.h"

class PanelParticipantsDialogItem : public SkeinPanel {
public:
    Ref<ui::Text> RankText, MemberNameText, PositionText, ScoreText;
    Ref<ui::Loader> HeadIconLoader;
    Ref<ui::Label> LevelIconLabel;

    // The index counts from 1.
    void SetData(int32_t index, const Shared<GangBattleMember>& memberData);

protected:
    void UpdateView() override;

private:
    int32_t _index = 1;
    Shared<GangBattleMember> _memberData;
};
