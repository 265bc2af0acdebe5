/*
 * Opens the community pages through GamePages, one for each button; the Facebook and forum clicks
 * are also counted by Monitor, the Discord click is not.
 */
#include "client/events/PanelSubscribeMain.h"

#include "client/session/reports/Monitor.h"
#include "client/settings/GamePages.h"

PANEL(PanelSubscribeMain, clicks(OnDiscordClick, OnFaceBookClick, OnForumClick));

void PanelSubscribeMain::OnDiscordClick(ui::Event&)
{
    GamePages::ShowDiscord();
}

void PanelSubscribeMain::OnFaceBookClick(ui::Event&)
{
    GamePages::ShowFaceBook();
    Monitor::ClickFB();
}

void PanelSubscribeMain::OnForumClick(ui::Event&)
{
    GamePages::ShowForum();
    Monitor::ClickBBS();
}
