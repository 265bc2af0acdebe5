#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_transport.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// What a transport line carries, and how much of it is still to come.
class PanelTransportRecordDetail : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GTotalLoadText, GRepeatText;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(const MapObjId& tradeCenter, const MapObjId& line);

protected:
    void UpdateView() override;

private:
    Shared<TransportListItemDetailRes::Data> _data;
};
