/*
 * Declares the row for one member of an alliance, which keeps the member, the alliance's id and
 * the page it sits on between SetData and a tap.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/Loader.h"

class PanelLobbyGangMember;

// A member, with a menu of what can be done with him.
class PanelLobbyGangMemberItem : public SkeinPanel {
public:
    Ref<ui::Text> Index, Name, Duty;
    Ref<ui::Label> Level, BattleScoreLevel;
    Ref<ui::Loader> Head;

    void SetData(int32_t index, int64_t gangId, const Shared<LobbyGangMember>& member, Ref<PanelLobbyGangMember> page);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnMyGangItemClick(ui::Event& event);

    // From 0 on; the row shows it plus 1.
    int32_t _index = 0;
    // The alliance listed, which need not be the player's own.
    int64_t _gangId = 0;
    Shared<LobbyGangMember> _lobbyGangMember;
    // Sends the requests for a change of duty and for a kick.
    Ref<PanelLobbyGangMember> _page;
};
