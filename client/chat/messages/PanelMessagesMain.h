#pragma once

#include "client/names.h"
#include "client/session/player/RemindType.h"
#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"
#include "toolkit/widgets/Button.h"

enum class EMessageTab {
    e_mail,
    e_pushMessages,
    e_gangEnemy,
    e_battlefieldRecord,
    e_battleReplays,
    e_personalLog,
    e_gangLog,
};

// The message centre: what has come for the player, and what has happened. Each page asks for its news whenever its tab
// is selected.
class PanelMessagesMain : public PanelTabs, public OpensWith<int32_t> {
public:
    Ref<ui::Container> TitleResourceCom;
    Ref<ui::Button> GMailBtn, GPushMessagesBtn, GBattleHistoryBtn, GPersonalLobBtn;
    void OnCloseClick(ui::Event&) { Close(); }

    // Also turns to the tab when the centre is open.
    static void Open(EMessageTab tab = EMessageTab::e_mail);
    void SetData(int32_t tab) override;
    void ToChangeTab(EMessageTab tab) { SetData(static_cast<int32_t>(tab)); }

    // None while no centre is open.
    static Ref<PanelMessagesMain> Instance() { return _instance; }
    void SetPersonalLogPoint();

protected:
    void OnCreate() override;
    void Start() override;
    void UpdateView() override;

private:
    static void ShowPoint(const Ref<ui::Button>& button, bool isNew);
    void ShowPoints(const Map<int32_t, uint8_t>& reminders);

    static Ref<PanelMessagesMain> _instance;
    int32_t _showTab = 0;
};
