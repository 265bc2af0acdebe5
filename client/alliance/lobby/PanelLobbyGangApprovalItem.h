#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang_join.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/Loader.h"

#include <functional>

// A role that wants to come in. A tap beside the two answers tells more of it.
class PanelLobbyGangApprovalItem : public SkeinPanel {
public:
    Ref<ui::Text> Name, Rank;
    Ref<ui::Label> Level, BattleScoreLevel;
    Ref<ui::Loader> Head;
    void OnItemBtYesClick(ui::Event& event) { Answer(event, true); }
    void OnItemBtNoClick(ui::Event& event) { Answer(event, false); }

    using Decided = std::function<void(bool isAgree, int64_t id)>;
    void SetData(const Shared<LobbyMemberApply>& apply, Decided decided);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnClickItem(ui::Event& event);
    void Answer(ui::Event& event, bool isAgree);

    Shared<LobbyMemberApply> _lobbyMemberApply;
    Decided decided;
};
