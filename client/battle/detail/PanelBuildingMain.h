#pragma once

#include "client/battle/detail/DetailPanelBase.h"

// All about a building: its values, what it is for, how it fights.
class PanelBuildingMain : public DetailPanelBase {
public:
    Ref<ui::Text> OwnerText;
    Ref<ui::RichText> FunctionContentText;
    Ref<ui::List> BaseInfoList, FunctionList, AtkAndDefList, SpecialInfoList;

protected:
    void UpdateView() override;

private:
    RowInfos BaseRows() const;
    void SetFunctionInfo();
};
