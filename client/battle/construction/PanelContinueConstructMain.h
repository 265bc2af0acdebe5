#pragma once

#include "client/battle/construction/EngineersPicker.h"

// Which engineers go on with a facility. A plainer choice: it knows nothing of their queues.
class PanelContinueConstructMain : public EngineersPicker {
public:
    Ref<ui::Text> GTipsText;
    void OnOperateClick(ui::Event& event);

    enum class CommondType { e_continueConstruct = 1, e_upgrade, e_continueUpgrade, e_repair };
    void SetData(const PickInfo& facility, CommondType type);

protected:
    void UpdateView() override;
    Ref<ArmyPickerItem> AddRow(const Army& army) override;
    void RefreshTips() override;
};
