#include "client/settings/PanelSettingMain.h"

#include "client/core/CommonConfig.h"
#include "client/core/Localization.h"
#include "client/core/ResourceLoader.h"
#include "client/core/Utility.h"
#include "client/session/AccountManager.h"
#include "client/session/GameLobbyManager.h"
#include "client/session/HelpManager.h"
#include "client/session/LobbyRequest.h"
#include "client/session/Logo.h"
#include "client/settings/PanelBindAccountSetting.h"
#include "client/settings/PanelGeneralSetting.h"
#include "client/settings/PanelGiftCodeMain.h"
#include "client/settings/PanelLanguageSetting.h"
#include "client/settings/PanelPushSetting.h"
#include "client/ui/Ask.h"
#include "client/ui/ConsumeData.h"
#include "client/ui/PanelTitleResource.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"
#include "protocol/messages/lobby/accountBind.h"
#include "protocol/messages/lobby/battle_notice.h"

PANEL(PanelSettingMain, nodes(DiamondText, DiscordDiamondText, VersionText, TitleResourceCom),
      clicks(OnGeneralClick, OnPushSettingClick, OnLanguageClick, OnAccountClick, OnGiftCodeClick, OnAnnouncementClick,
             OnFAQClick, OnContactUsClick, OnForumClick, OnFaceBookClick, OnDiscordClick, OnTwitterClick, OnTermsClick,
             OnLogoutClick, OnCloseClick));

static constexpr int32_t FaceBookLike = static_cast<int32_t>(RemindType::FaceBookLike);
static constexpr int32_t DiscordLike = static_cast<int32_t>(RemindType::DiscordLike);

void PanelSettingMain::Start()
{
    _sourceTextStr = DiamondText->GetText();
    _discordSourceTextStr = DiscordDiamondText->GetText();
    VersionText->SetText(Localization::Get("SETTING_VERSION") + " " + Utility::GetDisplayVersion());
    Listen<LobbySynPoolRep>(&PanelSettingMain::OnLobbySynPoolRep);
    ShowRewards();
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

void PanelSettingMain::OnLogoutClick(ui::Event&)
{
    UIManager::Instance()->ShowConsumeDialog(Localization::Get("SETTTING_LOGOUT_TITLE"),
                                             Localization::Get("SETTTING_LOGOUT_CONTENT"), {}, EShowStyle::e_confirm,
                                             Localization::Get("SETTTING_LOGOUT_CONTACTUS"), {},
                                             [] { HelpManager::Instance().ShowContactUs(); });
}

// --- Pages outside the client

static std::string AddressOf(const char* setting)
{
    return CommonConfig::Instance().Get(setting, "");
}

// A build may have no such page.
static void Browse(const std::string& address)
{
    if (address.empty()) return UIManager::Instance()->ShowErrorMessage(Localization::Get("SETTINGS_NO_PAGE"));
    UIManager::Instance()->ShowWebView(address);
}

void PanelSettingMain::OnForumClick(ui::Event&)
{
    Browse(Logo::ForumUrl.empty() ? AddressOf("websiteUrl") : Logo::ForumUrl);
}

void PanelSettingMain::OnTwitterClick(ui::Event&)
{
    Browse(AddressOf("twitterUrl"));
}

void PanelSettingMain::OnTermsClick(ui::Event&)
{
    Browse(AddressOf("termsUrl"));
}

// One of the addresses that a row of the client's settings names, divided by '|'.
static std::string AddressIn(const char* row, size_t index, const char* otherwise)
{
    const auto addresses = config::Split(ResourceLoader::GetConfig<TClientConfig>().Text(row, ""), '|');
    return index < addresses.size() && !addresses[index].empty() ? addresses[index] : AddressOf(otherwise);
}

void PanelSettingMain::OnFaceBookClick(ui::Event&)
{
    const bool isTaiwanese = Localization::CurLanguage() == Language::tc;
    Visit({FaceBookLike, LobbyAccountBindReq::FACE_LIKE,
           AddressIn("eFacebookLikeURL", isTaiwanese, isTaiwanese ? "facebookUrlTc" : "facebookUrl")});
}

void PanelSettingMain::OnDiscordClick(ui::Event&)
{
    Visit({DiscordLike, LobbyAccountBindReq::DISCORD, AddressIn("eDiscordLikeURL", 0, "discordUrl")});
}

void PanelSettingMain::Visit(SocialPage page)
{
    auto& reminds = GameLobbyManager::RemindMap;
    if (const uint8_t* waits = reminds.Get(page.remind); waits && *waits) {
        LobbyRequest<LobbyAccountBindReq>({.type = page.bindType, ._account = AccountManager::CurrentAccount()});
        reminds[page.remind] = false;
        ShowRewards();
    }
    Browse(page.address);
}

void PanelSettingMain::ShowRewards()
{
    const auto& reminds = GameLobbyManager::RemindMap;
    DiamondText->SetText(reminds.Get(FaceBookLike) ? _sourceTextStr : "");
    DiscordDiamondText->SetText(reminds.Get(DiscordLike) ? _discordSourceTextStr : "");
}

void PanelSettingMain::OnLobbySynPoolRep(const LobbySynPoolRep::Data&)
{
    ShowRewards();
}

void PanelSettingMain::OnCloseClick(ui::Event&)
{
    Close();
}
