#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlearrange.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

class PanelGangDetail;

// A member of an alliance on this battlefield, with a menu of what can be done with him.
class PanelGangDetailItem : public SkeinPanel {
public:
    Ref<ui::Loader> Head;
    Ref<ui::Text> Rank, RoleName, BattleLevel, Kill, BattleScore, State;

    void SetData(int32_t index, const Shared<LogicMemnberRankInfo>& member, Ref<PanelGangDetail> page);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ClickItem(ui::Event& event);

    int32_t _index = 0;
    Shared<LogicMemnberRankInfo> _member;
    Ref<PanelGangDetail> _page;
};
