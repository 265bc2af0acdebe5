/*
 * Runs the message centre as a set of tabs, one page for each EMessageTab value, with red points
 * on buttons whose pages hold something new. Open hands the tab number on to SetData, which keeps
 * it in _showTab; Start builds the pages and turns to that tab, while later calls of SetData turn
 * at once. The points draw on two sources, Reminders and the unread counts of LogManager, and
 * UpdateView refreshes both.
 */
#include "client/chat/messages/PanelMessagesMain.h"

#include "client/chat/logs/LogManager.h"
#include "client/chat/logs/PanelLogMain.h"
#include "client/chat/mails/PanelMailListMain.h"
#include "client/chat/messages/PanelBattlefieldHistoryMain.h"
#include "client/chat/messages/PanelGangEnemyMain.h"
#include "client/chat/messages/PanelPushMessageListMain.h"
#include "client/chat/replays/PanelBattleReplaysListMain.h"
#include "client/chat/replays/RecordManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/player/Reminders.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelMessagesMain,
      nodes(TabCom, Tab0, TitleResourceCom, GMailBtn, GPushMessagesBtn, GBattleHistoryBtn, GPersonalLobBtn),
      clicks(OnCloseClick));

Ref<PanelMessagesMain> PanelMessagesMain::_instance;

void PanelMessagesMain::Open(EMessageTab tab)
{
    UIManager::Instance()->OpenPanel("PanelMessagesMain", static_cast<int32_t>(tab));
}

void PanelMessagesMain::OnCreate()
{
    _instance = this;
    Reminders::OnRemindMapChange.Add(this, &PanelMessagesMain::ShowPoints);
}

void PanelMessagesMain::SetData(int32_t tab)
{
    _showTab = tab;
    // Before Start has run there are no pages to turn to, so the number waits in _showTab until
    // Start selects it.
    if (IsStart()) _tabController->SetSelectedIndex(tab);
    SkeinPanel::SetData();
}

void PanelMessagesMain::Start()
{
    using enum EMessageTab;
    const auto at = [](EMessageTab tab) { return static_cast<int32_t>(tab); };
    AddTab<PanelMailListMain>(at(e_mail));
    AddTab<PanelPushMessageListMain>(at(e_pushMessages));
    AddTab<PanelGangEnemyMain>(at(e_gangEnemy));
    AddTab<PanelBattlefieldHistoryMain>(at(e_battlefieldRecord));
    AddTab<PanelBattleReplaysListMain>(at(e_battleReplays));
    // PanelLogMain serves two tabs, so both copies are told right here whose log they show.
    AddTab<PanelLogMain>(at(e_personalLog))->SetData(PanelLogMain::Whose::Personal);
    AddTab<PanelLogMain>(at(e_gangLog), true)->SetData(PanelLogMain::Whose::Gang);
    _tabController->SetSelectedIndex(_showTab);
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData({});
    SetStart();
}

void PanelMessagesMain::ShowPoint(const Ref<ui::Button>& button, bool isNew)
{
    // The flag becomes a page index: false selects page 0, true page 1.
    if (button) button->GetController("red")->SetSelectedIndex(isNew);
}

// The map is taken to fit OnRemindMapChange and isn't read; the state comes from Reminders::Has.
void PanelMessagesMain::ShowPoints(const Map<int32_t, uint8_t>&)
{
    ShowPoint(GPushMessagesBtn, Reminders::Has(RemindType::PushMessage));
    ShowPoint(GMailBtn, Reminders::Has(RemindType::Mail));
    ShowPoint(GBattleHistoryBtn, Reminders::Has(RemindType::HasBattleAccount));
}

void PanelMessagesMain::UpdateView()
{
    ShowPoints(Reminders::RemindMap);
    SetPersonalLogPoint();
    TabCom->GetController("battlefield")->SetSelectedIndex(!GameUtils::IsInLobby());
    TabCom->GetController("Replays")->SetSelectedIndex(RecordManager::IsOpenRecordVideo());
    TabCom->GetController("legion")->SetSelectedIndex(GameUtils::HaveGang());
}

void PanelMessagesMain::SetPersonalLogPoint()
{
    const auto logs = LogManager::Instance();
    if (!logs) return;
    // One unread entry in one of the three logs is enough: counts of 0, 2 and 0 light the point.
    const auto hasNew = [&](LogType type) { return logs->GetUnReadNum(type) > 0; };
    ShowPoint(GPersonalLobBtn,
              hasNew(LogType::RoleAttack) || hasNew(LogType::RoleTransport) || hasNew(LogType::RoleSystem));
}
