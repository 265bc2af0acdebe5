#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/common.h"
#include "toolkit/widgets/RichText.h"

// The way to everything that a player can change or ask: one button each.
class PanelSettingMain : public SkeinPanel {
public:
    Ref<ui::RichText> DiamondText, DiscordDiamondText; // what a first visit to the game's pages brings
    Ref<ui::Text> VersionText;
    Ref<ui::Container> TitleResourceCom;

    void OnGeneralClick(ui::Event& event);
    void OnPushSettingClick(ui::Event& event);
    void OnLanguageClick(ui::Event& event);
    void OnAccountClick(ui::Event& event);
    void OnGiftCodeClick(ui::Event& event);
    void OnAnnouncementClick(ui::Event& event);
    void OnFAQClick(ui::Event& event);
    void OnContactUsClick(ui::Event& event);
    void OnForumClick(ui::Event& event);
    void OnFaceBookClick(ui::Event& event);
    void OnDiscordClick(ui::Event& event);
    void OnTwitterClick(ui::Event& event);
    void OnTermsClick(ui::Event& event);
    void OnLogoutClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

protected:
    void Start() override;

private:
    void ShowRewards();
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
};
