#pragma once

#include "client/alliance/JoinRule.h"
#include "client/alliance/join/PanelChangeBadgeDialog.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/ls/gang.h"
#include "toolkit/widgets/TextInput.h"

class PanelJoinGangMain;

// Founds an alliance: one of the lobby, or in a battle one of the battlefield.
class PanelCreateGangPage : public SkeinPanel {
public:
    Ref<ui::TextInput> GangName;
    Ref<ui::ComboBox> JoinGangTypeBox, ConditionBox;
    Ref<ui::Loader> BadgeLoader;
    Ref<ui::Text> ConsumeText;
    void OnCreateGangClick(ui::Event& event);
    void OnChooseFlagClick(ui::Event& event);

    void SetData(int32_t consume);
    void BadgeChanged(const ItemData& selectedBadgeData);

protected:
    void UpdateView() override;

private:
    // What the player has asked for.
    struct Founding {
        std::string name;
        ItemData badge;
        JoinRule rule;
    };
    void OnLobbyCreateGangRep(const LobbyCreateGangRep::Data& reply, const Founding& asked);
    void OnLogicPlayerCreateGangRes(const LogicPlayerCreateGangRes::Data& reply, const Founding& asked);

    int32_t _consumeMoney = 0;
    ItemData _selectedBadgeData;
};
