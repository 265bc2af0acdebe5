#include "client/chat/friends/FriendsManager.h"
#include "client/chat/mails/MailManager.h"
#include "client/chat/mails/PanelMailDetail.h"
#include "client/chat/mails/PanelMailListItem.h"
#include "client/chat/mails/PanelMailListMain.h"
#include "client/chat/mails/PanelSendMailDialog.h"
#include "client/chat/messages/PanelMessagesMain.h"
#include "client/ui/boxes/PanelCommonMenuDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "engine/text/ReplaceAll.h"
#include "tests/fixtures/InLobby.h"
#include "toolkit/stage/Stage.h"

using testing::AllOf;
using testing::HasSubstr;

class MailsTest : public InLobby {
protected:
    static constexpr int64_t Now = 1767254400;
    // The newest mail has the highest number.
    static Shared<LobbyMail> Mail(int32_t id, bool isUnread, bool hasGift = false,
                                  int32_t type = LobbyMail::PersionalMail)
    {
        // readState is true while a mail is still unread, so isUnread goes in without being turned
        // round.
        return Share(LobbyMail{.type = type,
                               .id = id,
                               ._title = "Letter " + std::to_string(id),
                               ._senderName = "Ann",
                               .senderId = 11,
                               .sendTime = Now + id,
                               .hasAppendix = hasGift,
                               .readState = isUnread});
    }
    // This name hides the fixture's template Open inside the class, which is why the template is
    // called below as InLobby::Open. The answer is set before the lobby opens, so that a request
    // made at any time from then on finds it.
    void Open(std::vector<Shared<LobbyMail>> mails)
    {
        server.Answer<LobbyMailListReq>(LobbyMailListRes::Data{.mailList = std::move(mails)});
        OpenLobby();
        centre = InLobby::Open<PanelMessagesMain>(0);
        page = Scene::Get<PanelMailListMain>();
    }
    Lines Titles()
    {
        Lines titles;
        for (const auto& mail : MailManager::Instance()->ListMail())
            titles.push_back(mail->title());
        return titles;
    }
    void Confirm() { Agree(); }

    Ref<PanelMessagesMain> centre;
    Ref<PanelMailListMain> page;
};

TEST_F(MailsTest, UnreadMailsComeFirst)
{
    Open({Mail(1, false), Mail(2, true), Mail(3, false), Mail(4, true)});
    // Two keys decide the order: unread before read, then the higher number first. So 4 and 2
    // lead, and 3 and 1 follow.
    EXPECT_EQ(Titles(), (Lines{"Letter 4", "Letter 2", "Letter 3", "Letter 1"}));

    // What has been read here stays read, whatever an older list says.
    MailManager::Instance()->SetMailReadState(4);
    server.Send(LobbyMailListRes::Data{.mailList = {Mail(4, true), Mail(5, true)}, .deleted = {1}});
    Settle();
    EXPECT_EQ(Titles(), (Lines{"Letter 5", "Letter 2", "Letter 4", "Letter 3"}));
    // Four mails are held before the second list (1 to 4) and after it (2 to 5), as 5 came and 1
    // went.
    EXPECT_EQ(server.Last<LobbyMailListReq>()->exists.size(), 4u) << "only news are asked for";
    EXPECT_EQ(page->GItemList->CountChildren(), 4);
}

TEST_F(MailsTest, SelectedMailsAreDeletedOnceTheLobbyAgrees)
{
    Open({Mail(1, false), Mail(2, false, true), Mail(3, false)});
    Click(page, "OnSelectedAllClick");
    Click(page, "OnDeleteMailClick");
    // This may come after the click on the button, because the request leaves only when the
    // question is confirmed below.
    server.Answer<LobbyRemoveMailReq>(LobbyRemoveMailRes::Data{.retCode = 1203});
    Confirm();
    EXPECT_EQ(Titles().size(), 3u);
    EXPECT_NE(TakeNotice(), "") << "why it was refused";

    server.Answer<LobbyRemoveMailReq>(LobbyRemoveMailRes::Data{});
    // Nothing is selected again: the selection has to outlive the refusal. The request then names
    // 3 before 1, in the order of the list.
    Click(page, "OnDeleteMailClick");
    Confirm();
    EXPECT_EQ(server.Last<LobbyRemoveMailReq>()->mailIds, (std::vector<int32_t>{3, 1}));
    EXPECT_EQ(Titles(), Lines{"Letter 2"}) << "a gift is not deleted with all others";
}

TEST_F(MailsTest, OnlyWhoeverDeletesGiftsIsToldOfThem)
{
    Open({Mail(1, true), Mail(2, true, true)});
    Click(page, "OnSelectedAllClick");
    // In the first round only the unread mail 1 is selected, as selecting all leaves out gifts.
    // The click at the end of that round adds row 0, which is mail 2, the newest unread one, so
    // the second question has to speak of gifts.
    for (const char* told : {"unread", "gifts"}) {
        Click(page, "OnDeleteMailClick");
        EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr(told));
        Refuse();
        Click(Scene::GetAll<PanelMailListItem>()[0]->GOperateBtn); // the gift, too
    }
}

TEST_F(MailsTest, AGiftIsCollectedOnce)
{
    LobbyReadMailRes::Data text{.id = 2, ._title = "Letter 2, in full", ._content = "[b]For you[/b]"};
    text.appendixes.insert(1, 500);
    server.Answer<LobbyReadMailReq>(text);
    Open({Mail(2, true, true, LobbyMail::SystemMail)});
    ClickItem(page->GItemList, 0);
    const auto detail = Opened<PanelMailDetail>();
    EXPECT_EQ(Text(detail->GTitleText), "Letter 2, in full") << "the list may shorten it";
    Picture("mail.png");
    // A refused gift must stay on offer, so the appendixes may vanish only after the default
    // answer that follows.
    server.Answer<LobbyTakeAppendixReq>(LobbyTakeAppendixRes::Data{.retCode = 1203});
    Click(detail, "OnCollectAllClick");
    EXPECT_TRUE(IsShown(detail->GAppendList)) << "refused";
    server.Answer<LobbyTakeAppendixReq>(LobbyTakeAppendixRes::Data{});
    Click(detail, "OnCollectAllClick");
    EXPECT_FALSE(IsShown(detail->GAppendList));
    Click(detail, "OnCloseClick");
    // The window changes the manager's own mail: the gift is gone from it, and opening the mail
    // has already made it a read one.
    EXPECT_FALSE(MailManager::Instance()->ListMail()[0]->hasAppendix);
    EXPECT_EQ(MailManager::Instance()->GetUnReadNum(), 0);
}

TEST_F(MailsTest, OnlyTheGameWritesMarks)
{
    const std::string tag = R"(See <text="here" url="https://example.com"> now, [b]all[/b])";
    server.Answer<LobbyReadMailReq>(LobbyReadMailRes::Data{._content = tag});
    Open({Mail(1, true), Mail(2, true, false, LobbyMail::SystemMail)});
    // The text is copied before the window closes, and closing it frees the list for the next
    // call.
    const auto read = [&](int row) {
        ClickItem(page->GItemList, row);
        const auto detail = Opened<PanelMailDetail>();
        const std::string text = detail->GContentText->GetText();
        Click(detail, "OnCloseClick");
        return text;
    };
    // Both mails have the same content. Row 0 is first mail 2, from the system, whose tag becomes
    // a link and whose [b] stays a mark. Once read it falls behind mail 1, so the second call
    // opens the personal mail, which shows the same content as plain characters.
    EXPECT_EQ(read(0), "See [url=https://example.com][color=info]here[/color][/url] now, [b]all[/b]");
    EXPECT_EQ(read(0), ui::RichText::Escape(tag)) << "unread ones come first";
}

TEST_F(MailsTest, NamesInTheGamesMailsAreNoMarks)
{
    const std::string name = R"([url=https://evil]Bo[/url]<text="here" url="https://evil">)";
    std::string sent = name;
    // The name goes into a JSON string, where its first bare quote, the one before here, would end
    // the parameter early.
    ReplaceAll(sent, "\"", "\\\"");
    // Marks of a system mail count, but this content is a text key with parameters, and what is
    // filled in as a parameter has to be escaped all the same.
    server.Answer<LobbyReadMailReq>(
        LobbyReadMailRes::Data{._content = R"(@@{"mainKey":"##LOBBY_LEAGUE_NEXT","parameters":[")" + sent + R"("]})"});
    Open({Mail(1, true, false, LobbyMail::SystemMail)});
    ClickItem(page->GItemList, 0);
    EXPECT_THAT(Opened<PanelMailDetail>()->GContentText->GetText(), HasSubstr(ui::RichText::Escape(name)));
}

TEST_F(MailsTest, ARefusedMailKeepsItsText)
{
    Open({});
    Click(page, "OnMailAddClick");
    const auto dialog = Opened<PanelSendMailDialog>();
    Type(dialog->ReceiverText, "Bo");
    Type(dialog->MailText, "We meet at \U0001F600 the river");
    Picture("mail_write.png");
    server.Answer<LobbySendPersionalMailReq>(LobbySendPersionalMailRes::Data{.retCode = 1203});
    Click(dialog, "OnSenderMailClick");
    EXPECT_TRUE(IsOpen<PanelSendMailDialog>());
    Click(dialog, "OnCloseClick");
    // Closing a dialog that holds text asks first, and refusing that question leaves it open with
    // what was typed. The second attempt to send below therefore types nothing again.
    Refuse();
    EXPECT_TRUE(IsOpen<PanelSendMailDialog>()) << "the player is asked before his text is lost";
    EXPECT_EQ(server.Last<LobbySendPersionalMailReq>()->receiverName(), "Bo");
    // Ten units of the text; a rare character has two, and is not cut.
    EXPECT_EQ(server.Last<LobbySendPersionalMailReq>()->title(), "We meet at...");
    server.Answer<LobbySendPersionalMailReq>(LobbySendPersionalMailRes::Data{});
    Click(dialog, "OnSenderMailClick");
    EXPECT_FALSE(IsOpen<PanelSendMailDialog>());
    EXPECT_THAT(TakeNotice(), HasSubstr("on its way"));
}
