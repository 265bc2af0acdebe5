#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"
#include "protocol/messages/ls/army_transport.h"

#include <functional>

class PanelTransportAddPage;
class PanelTransportListPage;

// The transport lines of a city: those that it sends, those that reach it, and new ones.
class PanelTransportMain : public PanelTabs, public OpensWith<MapObjId, std::function<void()>, int32_t> {
public:
    enum ETabType : int32_t { e_send, e_receive, e_transport, e_assignAndDonate, e_nuclearCity };

    Ref<ui::Container> TitleResourceCom;
    void OnCloseClick(ui::Event& event);

    // Without it the city is that of the selected object. `closed` is called when the player closes the window.
    void SetData(MapObjId id, std::function<void()> closed, int32_t tab) override;

    const MapObjId& City() const { return _currId; }
    // Not 0: the city can't transport yet.
    int32_t LockCode() const { return _data ? _data->code : 0; }
    // Why: it needs this level.
    static int32_t GetValueLimit();
    // A line has been made: shows those that the city sends.
    void ChangeTab() { _tabController->SetSelectedIndex(e_send); }
    void RequestLines();

protected:
    void OnCreate() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    void OnTabChanged() override;

private:
    void OnTransportListRes(const Shared<TransportListRes::Data>& reply);
    void ShowResources();
    void ShowAddPage(int32_t tab);

    MapObjId _currId;
    std::function<void()> _onCloseAction;
    Shared<TransportListRes::Data> _data;
    int32_t _toSelectedTab = e_send; // once the lines are known
    Ref<PanelTransportListPage> _csSend, _csReceive;
    Ref<PanelTransportAddPage> _csTransport, _csAssignAndDonate, _csNuclearTransport;
};
