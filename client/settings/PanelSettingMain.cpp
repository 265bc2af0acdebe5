/*
 * Opens a window or page for each button of the settings menu. The client's own settings open as
 * popups, help goes through HelpManager, and pages outside the game go through GamePages. The only
 * state that is kept up to date is that of the two reward texts, which ShowRewards reads anew at
 * the start, after a visit to either page and whenever the lobby sends LobbySynPoolRep.
 */
#include "client/settings/PanelSettingMain.h"

#include "client/core/texts/Localization.h"
#include "client/session/login/HelpManager.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/settings/GamePages.h"
#include "client/settings/PanelBindAccountSetting.h"
#include "client/settings/PanelGeneralSetting.h"
#include "client/settings/PanelGiftCodeMain.h"
#include "client/settings/PanelLanguageSetting.h"
#include "client/settings/PanelPushSetting.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/battle_notice.h"

PANEL(PanelSettingMain, nodes(DiamondText, DiscordDiamondText, VersionText, TitleResourceCom),
      clicks(OnGeneralClick, OnPushSettingClick, OnLanguageClick, OnAccountClick, OnGiftCodeClick, OnAnnouncementClick,
             OnFAQClick, OnContactUsClick, OnForumClick, OnFaceBookClick, OnDiscordClick, OnTwitterClick, OnTermsClick,
             OnLogoutClick, OnCloseClick),
      controllers(HelpDesk));

void PanelSettingMain::Start()
{
    VersionText->SetText(Localization::Get("SETTING_VERSION") + " " + Utility::GetDisplayVersion());
    Listen<LobbySynPoolRep>(&PanelSettingMain::OnLobbySynPoolRep);
    ShowRewards();
    // The bool picks page 0 or 1. OnLogoutClick makes the same test, so the menu and that button
    // agree on whether there is a help desk.
    SetPage("HelpDesk", HelpManager::Instance().IsInit());
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
}

void PanelSettingMain::OnGeneralClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelGeneralSetting>();
}

void PanelSettingMain::OnPushSettingClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelPushSetting>();
}

void PanelSettingMain::OnLanguageClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelLanguageSetting>();
}

void PanelSettingMain::OnAccountClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelBindAccountSetting>();
}

void PanelSettingMain::OnGiftCodeClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelGiftCodeMain>();
}

void PanelSettingMain::OnAnnouncementClick(ui::Event&)
{
    // The current language goes with the request. The reply is wrapped by Share so that the panel
    // gets an object it can hold after this callback has ended.
    Ask<LobbyVersionNoticeReq, LobbyVersionNoticeRes>(
        this, {._language = std::string(NameOf(Localization::CurLanguage()))},
        [](const auto& notices) { UIManager::Instance()->OpenPanel("PanelAnnouncementDialog", Share(notices)); });
}

// --- Help

void PanelSettingMain::OnFAQClick(ui::Event&)
{
    HelpManager::Instance().ShowFAQs({});
}

void PanelSettingMain::OnContactUsClick(ui::Event&)
{
    HelpManager::Instance().ShowContactUs();
}

void PanelSettingMain::OnLogoutClick(ui::Event& event)
{
    // Where nobody can be written to, the player does it himself.
    if (!HelpManager::Instance().IsInit()) return OnAccountClick(event);
    // Nothing is logged out or deleted here. Confirming opens the contact page, and no callback is
    // given for cancelling.
    UIManager::Instance()->ShowConsumeDialog(
        Localization::Get("SETTTING_LOGOUT_TITLE"), Localization::Get("SETTTING_LOGOUT_CONTENT"), {},
        EShowStyle::e_confirmAndCancel, Localization::Get("SETTTING_LOGOUT_CONTACTUS"), {},
        [] { HelpManager::Instance().ShowContactUs(); });
}

// --- Pages outside the client

void PanelSettingMain::OnForumClick(ui::Event&)
{
    GamePages::ShowForum();
}

void PanelSettingMain::OnTwitterClick(ui::Event&)
{
    GamePages::ShowTwitter();
}

void PanelSettingMain::OnTermsClick(ui::Event&)
{
    GamePages::ShowTerms();
}

void PanelSettingMain::OnFaceBookClick(ui::Event&)
{
    GamePages::ShowFaceBook();
    // Read again at once, so that the text disappears if the visit has settled its reminder.
    ShowRewards();
}

void PanelSettingMain::OnDiscordClick(ui::Event&)
{
    GamePages::ShowDiscord();
    ShowRewards();
}

void PanelSettingMain::ShowRewards()
{
    // Each text follows its own reminder, so one can disappear while the other stays.
    DiamondText->SetVisible(Reminders::IsTold(RemindType::FaceBookLike));
    DiscordDiamondText->SetVisible(Reminders::IsTold(RemindType::DiscordLike));
}

// The content of the message is not used; its arrival is only the sign to read the reminders
// again.
void PanelSettingMain::OnLobbySynPoolRep(const LobbySynPoolRep::Data&)
{
    ShowRewards();
}

void PanelSettingMain::OnCloseClick(ui::Event&)
{
    Close();
}
