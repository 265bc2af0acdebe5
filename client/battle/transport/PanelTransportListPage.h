#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_transport.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

class PanelTransportMain;

// The transport lines that a city sends, or those that reach it: two pages of the transport window.
class PanelTransportListPage : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GCityNameText, GMyTransportText;
    Ref<ui::Label> GPromptLabel;

    void SetData(const Ref<PanelTransportMain>& csMain, const Shared<TransportListRes::Data>& lines, bool isSend);

protected:
    void UpdateView() override;

private:
    void OnDelete(const MapObjId& line);
    void OnDetail(const MapObjId& line);

    Ref<PanelTransportMain> _csMain;
    Shared<TransportListRes::Data> _listData;
    bool _isSend = true;
};
