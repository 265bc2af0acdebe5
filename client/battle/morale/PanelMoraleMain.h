#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/supply.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// The spirit of the troops around a city: the player raises it for money, and pays crystals when he doesn't want to
// wait for the next time.
class PanelMoraleMain : public SkeinPanel, public OpensWith<MapObjId, std::function<void()>> {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GTotalAddText, GConsumeText, GCDText;
    Ref<ui::Button> GAutoBtn;
    Ref<ui::Container> TitleResourceCom;
    void OnAddMoraleClick(ui::Event& event);
    void OnAutoFeedAlliesClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // Called once, when the window has gone.
    void SetData(MapObjId city, std::function<void()> onEnd) override;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    void OnDestroy() override;

private:
    using Troops = std::vector<Shared<ArmyMoraleBean>>;

    void OnTroopListRes(const Shared<MoraleListRep::Data>& reply);
    Troops Listed() const;
    void RefreshTroopList();
    void ShowState();
    int64_t TimeLeft() const; // milliseconds
    int32_t Price() const;
    void ShowConfirmAddMorale();
    void ShowConfirmResetMorale();
    void OnRaised();

    MapObjId _mId;
    std::function<void()> _onCmdEnd;
    Shared<MoraleListRep::Data> _cacheMoraleInfo;
    bool _autoFeedAllies = false;
    int64_t _readyAt = 0; // on the servers' clock
};
