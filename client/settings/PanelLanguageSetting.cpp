/*
 * Lists the languages, marks the current one and changes it in three stages: OnLanguageChange asks
 * the player, Save asks the lobby, and Apply switches the client. The mark moves as soon as a
 * button is clicked, so a refusal at either of the first two stages has to put it back on the
 * current language.
 */
#include "client/settings/PanelLanguageSetting.h"

#include "client/core/texts/Localization.h"
#include "client/session/scenes/Logo.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/role.h"

PANEL(PanelLanguageSetting, nodes(LanguageList), clicks(OnCloseClick));

// The buttons appear in this order.
static constexpr Language langs[] = {Language::en,  Language::cn, Language::tc, Language::fr,
                                     Language::ge,  Language::ru, Language::it, Language::po,
                                     Language::por, Language::sp, Language::tu, Language::ar};

void PanelLanguageSetting::Start()
{
    LanguageList->ReturnItems();
    for (const Language each : langs) {
        const auto button = LanguageList->AddItem().As<ui::Button>();
        button->SetName(std::string(NameOf(each)));
        button->SetText(Localization::Get("Language_" + std::string(NameOf(each))));
        // A row that the list hands out again may still carry its earlier listener, and one click
        // would then be answered twice.
        button->onClick.Clear();
        button->onClick.Add(this, [this, each](ui::Event&) { OnLanguageChange(each); });
        _LanguageBtnList.emplace_back(each, button);
    }
    Mark(Localization::CurLanguage());
    SetStart();
}

void PanelLanguageSetting::Mark(Language chosen)
{
    for (const auto& [language, button] : _LanguageBtnList)
        button->SetSelected(language == chosen);
}

void PanelLanguageSetting::OnLanguageChange(Language chosen)
{
    // Done even for the current language, since the click may have changed the button's own state.
    Mark(chosen);
    if (chosen == Localization::CurLanguage()) return;
    // Also told when the box is closed without an answer.
    UIManager::Instance()->ShowConsumeDialog(
        Localization::Get("MESSAGE_BOX_TITLE"), Localization::Get("LANGUAGE_CHANGE_CONFIRM"), {},
        EShowStyle::e_confirmAndCancel, Localization::Get("MsgBox_OK"), Localization::Get("MsgBox_Cancel"),
        [self = Ref(this), chosen] {
            // The box can outlast the panel, so the reference is tested before use.
            if (self) self->Save(chosen);
        },
        [self = Ref(this)] {
            if (self) self->Mark(Localization::CurLanguage());
        });
}

void PanelLanguageSetting::Save(Language chosen)
{
    Ask<LobbySaveLanguageReq, LobbyRequestRes>(
        this, {._language = std::string(NameOf(chosen))}, [chosen](const auto&) { Apply(chosen); },
        [this] { Mark(Localization::CurLanguage()); });
}

void PanelLanguageSetting::Apply(Language chosen)
{
    // Apply is static and needs only the language, so it does not depend on the panel. The
    // language is set before the texts are prepared and the logo scene is loaded again, as both
    // have to find the new one.
    Localization::SetCurLanguage(chosen);
    Localization::Instance()->DoBeforeRelogin();
    SkeinManager::InitLocalization();
    Logo::Reload();
}

void PanelLanguageSetting::OnCloseClick(ui::Event&)
{
    Close();
}
