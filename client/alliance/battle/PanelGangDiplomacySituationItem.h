#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlearrange_diplomacy.h"
#include "toolkit/widgets/Text.h"

class PanelGangDiplomacy;

// Another alliance of the battlefield. A tap offers a new relation to it.
class PanelGangDiplomacySituationItem : public SkeinPanel {
public:
    Ref<ui::Text> Index, GangName, LeaderName, MemberNum;

    void SetData(int32_t index, const Shared<LogicDipSituation>& gang, Ref<PanelGangDiplomacy> page);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnItemClick(ui::Event& event);

    int32_t _index = 0;
    Shared<LogicDipSituation> _gang;
    Ref<PanelGangDiplomacy> _page;
};
