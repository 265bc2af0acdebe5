/*
 * Lets the player write a mail and sends it to one role or to the alliance, as the type given to
 * SetData decides. Each change of the text updates its length and the empty or filled state. On
 * sending, the text passes through ForbidenPhaseManager first, and the window closes in OnSent,
 * when the answer has come.
 */
#include "client/chat/mails/PanelSendMailDialog.h"

#include "client/chat/ForbidenPhaseManager.h"
#include "client/chat/friends/PanelFriendsToSelectMain.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/codec/Text.h"

PANEL(PanelSendMailDialog, nodes(ReceiverText, TitleText, MailText, IsPushBtn, MailLimitWordText),
      clicks(OnSelFriendClick, OnSenderMailClick, OnCloseClick), controllers(Contro_state, Contro_sendType));

void PanelSendMailDialog::Start()
{
    MailText->onChange.Add(this, &PanelSendMailDialog::OnMailChange);
    SetStart();
}

void PanelSendMailDialog::SetData(int32_t sendType, const std::string& receiverName)
{
    _sendType = sendType;
    _receiverName = receiverName;
    SkeinPanel::SetData();
}

void PanelSendMailDialog::UpdateView()
{
    SetPage("Contro_sendType", _sendType == Gang ? "alliance" : "personal");
    // Without a given name the field is left alone, so a redraw doesn't wipe what the player typed
    // or picked.
    if (!_receiverName.empty()) ReceiverText->SetText(_receiverName);
    ShowLength();
}

void PanelSendMailDialog::OnMailChange(ui::Event&)
{
    ShowLength();
}

void PanelSendMailDialog::ShowLength()
{
    SetPage("Contro_state", MailText->GetText().empty() ? "empty" : "filled");
    MailLimitWordText->Fill({qvio::Utf16Length(MailText->GetText())});
}

void PanelSendMailDialog::OnSelFriendClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelFriendsToSelectMain>()->SetData(
        [self = Ref(this)](const std::string& name, int64_t) {
            // The friends' window may outlast this one, hence the test. The name goes into the
            // field, which is where SendPersonal reads it.
            if (self) self->ReceiverText->SetText(name);
        });
}

void PanelSendMailDialog::OnCloseClick(ui::Event&)
{
    // The text alone decides whether there is something to lose; a title or receiver doesn't
    // count.
    ConfirmLoss(this, !MailText->GetText().empty(), [this] { Close(); });
}

// --- Sending

void PanelSendMailDialog::OnSenderMailClick(ui::Event&)
{
    // Any other type sends nothing, as does the initial 0 before SetData.
    if (_sendType == Gang) SendGang();
    if (_sendType == Personal) SendPersonal();
}

// The beginning of the mail stands for a title that is missing.
static std::string TitleOf(const std::string& content)
{
    constexpr uint32_t Longest = 10;
    // Besides keeping short texts whole, this ensures that the loop below ends: it needs more than
    // 10 units to pass its limit.
    if (qvio::Utf16Length(content) <= Longest) return content;
    // Steps over whole UTF-8 characters, so none is cut in half; bytes of the form 10xxxxxx belong
    // to the character before. One of four bytes counts as two UTF-16 units, and end moves on only
    // while the sum is at most 10. Nine letters and then an emoji make 11, so the title is the
    // nine letters and the dots.
    size_t end = 0;
    for (uint32_t units = 0; units <= Longest;) {
        size_t next = end + 1;
        while (next < content.size() && (content[next] & 0xC0) == 0x80)
            next++;
        units += next - end == 4 ? 2 : 1;
        if (units <= Longest) end = next;
    }
    return content.substr(0, end) + "...";
}

void PanelSendMailDialog::SendPersonal()
{
    const std::string content = ForbidenPhaseManager::ReplaceForbidenPhase(MailText->GetText());
    const std::string title = TitleText->GetText();
    // A missing title is made from the filtered text, so words that were replaced don't come back
    // through it.
    Ask<LobbySendPersionalMailReq, LobbySendPersionalMailRes>(this,
                                                              {._receiverName = ReceiverText->GetText(),
                                                               ._title = title.empty() ? TitleOf(content) : title,
                                                               ._content = content},
                                                              [this](const auto&) { OnSent(); });
}

void PanelSendMailDialog::SendGang()
{
    Ask<LobbySendGangMailReq, LobbySendGangMailRes>(
        this,
        {._title = TitleText->GetText(),
         ._content = ForbidenPhaseManager::ReplaceForbidenPhase(MailText->GetText()),
         .sendAllMembers = IsPushBtn->IsSelected()},
        [this](const auto&) { OnSent(); });
}

void PanelSendMailDialog::OnSent()
{
    Tell("MAIL_SEND_SUCCESS");
    Close();
}
