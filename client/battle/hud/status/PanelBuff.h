#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/buff.h"
#include "toolkit/widgets/List.h"

// What helps or hinders the player on this battlefield: one row, or three when the player has unfolded it.
class PanelBuff : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    void OnArrowClick(ui::Event& event);

    // Those in force, the latest first. Other windows show them too.
    static std::vector<BattlefieldBuffInfo> BuffInfoList;

protected:
    void OnCreate() override;
    void Start() override;
    void UpdateView() override;

private:
    void RequestBuffs();
    void FitHeight();
    void OnBattlefieldBuffListRep(const BattlefieldBuffListRep::Data& reply);

    float _rowHeight = 0;
};
