/*
 * Declares a row that keeps a shared entry of a line's load and shows it as texts.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_transport.h"
#include "toolkit/widgets/Text.h"

// Goods that a transport line carries.
class PanelTransportRecordDetailItem : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GTypeText, GWeightText, GQuanlityText, GRemainingText;

    void SetData(const Shared<TransportListItemDetail>& detailInfo);

protected:
    void UpdateView() override;

private:
    // Set before the drawing is triggered, as UpdateView reads it without a check.
    Shared<TransportListItemDetail> _detailInfo;
};
