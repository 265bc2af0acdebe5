#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/view_protect.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// The shield that protects a city or a harbour for a time: how long it lasts, and what the player can raise one with.
class ProtectionPanel : public SkeinPanel {
public:
    Ref<ui::Text> GLevelText;
    Ref<ui::Text> GTimeText; // while there is a shield
    Ref<ui::Text> CDText;    // until another one can be raised
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Finish(); }

protected:
    // The action comes when the window has closed.
    void SetData(const MapObjId& id, std::function<void()> action);
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

    virtual const char* GetQuestion() const = 0;
    virtual void OnUsed() = 0;
    void Finish();

    MapObjId _mapObjId;

private:
    void OnProtectSystemInfoRep(const Shared<ProtectSystemInfoRep::Data>& reply);
    void OnOperateCallback(const ProtectItemInfo& item);
    void RequestBuyProtect(int32_t goodsId, bool isNeedBuy);

    std::function<void()> _onAction;
    Shared<ProtectSystemInfoRep::Data> _data;
    bool _isInCD = false;
};
