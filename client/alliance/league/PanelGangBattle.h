#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/TextInput.h"

// The battles of the player's alliance, and a way into any battle whose number he knows.
class PanelGangBattle : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    Ref<ui::TextInput> Input;
    void OnBtnEnterBattle(ui::Event& event);

    // Somebody in them asks for help.
    bool HasRed() const;

protected:
    void OnEnable() override;
    void Start() override;
    void UpdateView() override;

private:
    Shared<LobbyGangBattleInfoRep::Data> _data;
    static std::string _enterBattleId; // as it was typed last
};
