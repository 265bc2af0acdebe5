#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_transport.h"
#include "toolkit/widgets/Text.h"

// A transport line: where it leads, how often, and what it is doing. A tap tells what it carries.
class PanelTransportListPageItem : public SkeinPanel {
public:
    Ref<ui::Text> GIdText, GTargetNameText, GTransportTypeText, GTimeText, GTargetTypeText, GStateText;
    void OnDeleteClick(ui::Event& event);
    void OnDetailClick(ui::Event&) { _detail(_info->id); }

    using Answer = std::function<void(const MapObjId& line)>;
    // With its number in the list. Only the sender can end a line.
    void SetData(const Shared<TransportListItemInfo>& info, int32_t index, bool isSend, Answer erase, Answer detail);

    // How often it goes; below 0: once.
    static std::string RateText(int32_t rate);

protected:
    void UpdateView() override;

private:
    void ShowType();
    void ShowState();

    Shared<TransportListItemInfo> _info;
    int32_t _index = 0;
    bool _isSend = true;
    Answer _erase, _detail;
};
