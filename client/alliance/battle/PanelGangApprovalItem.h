#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/gang_member.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A role that wants to come in, and how far away it is. A tap beside the two answers tells more of it.
class PanelGangApprovalItem : public SkeinPanel {
public:
    Ref<ui::Text> Name, BattleLevel, Rank, Distance;
    Ref<ui::Loader> Head;
    void OnItemBtYesClick(ui::Event& event) { Answer(event, true); }
    void OnItemBtNoClick(ui::Event& event) { Answer(event, false); }

    using Decided = std::function<void(int64_t roleId, bool isAgree)>;
    void SetData(const Shared<MemberApply>& apply, Decided decided);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnClickItem(ui::Event& event);
    void Answer(ui::Event& event, bool isAgree);

    Shared<MemberApply> apply;
    Decided decided;
};
