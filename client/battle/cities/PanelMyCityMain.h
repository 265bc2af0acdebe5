#pragma once

#include "client/battle/detail/DetailPanelBase.h"

// All about a city or a harbour: its values, what it produces and has in stock, and whether a shield protects it.
class PanelMyCityMain : public DetailPanelBase {
public:
    Ref<ui::Text> OwnerText, ProtectText;
    Ref<ui::List> BaseInfoList, FunctionList, AtkAndDefList, ResAndSupplyList, ArmamentsList, SpecialInfoList;
    void OnBuyProtectClick(ui::Event& event);

protected:
    void UpdateView() override;

private:
    void DrawBuilding(const PCommonBuildingInfo& info);
    void DrawCity(const PCenterBuildingInfo& info);
    void DrawProtection(int64_t secondsLeft);
};
