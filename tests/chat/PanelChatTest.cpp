#include "client/chat/ChatEmojis.h"
#include "client/chat/PanelChatLines.h"
#include "client/chat/PanelChatOtherItem.h"
#include "client/chat/friends/RoleMenu.h"
#include "client/chat/groups/PanelChatGroupMessageBox.h"
#include "client/chat/groups/PanelChatInvite.h"
#include "client/chat/groups/PanelChatMember.h"
#include "client/chat/groups/PanelChatOptionMenu.h"
#include "client/chat/mails/MailManager.h"
#include "client/chat/mails/PanelSendMailDialog.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/boxes/PanelCommonMenuDialog.h"
#include "client/ui/people/PanelGangFlag.h"
#include "config/tables/role.h"
#include "engine/draw/Window.h"
#include "engine/object/Timers.h"
#include "tests/chat/ChatTest.h"
#include "toolkit/stage/Stage.h"

using testing::ElementsAre;
using testing::HasSubstr;

class PanelChatTest : public ChatTest {
protected:
    // The window is fetched only after things have settled, and has to be fetched again once it
    // was closed and reopened.
    Ref<PanelChat> OpenChat()
    {
        chat->OpenChat();
        Settle();
        return PanelChat::Instance();
    }
    // Gives the marked text of a message without any window, for tests that look only at the
    // words.
    static std::string Shown(const RecvMessageBean& message) { return ChatWords::Of(message).text; }
};

TEST_F(PanelChatTest, TheWindowShowsWhoSaidWhat)
{
    Content::SetRows<TLobbyAchievementMetal>({{.id = 3, ._icon = "medal_1"}});
    Connect();
    // Messages carry their time in milliseconds: 5700000 are 95 minutes, shown as 1 h 35 min. The
    // 200000 of the next one are 3 minutes and 20 seconds, shown as 3 min.
    RecvMessageBean first =
        From(Ann, "Good morning! Who holds the bridge today? " + ChatEmojis::ToText(0x1F601), Now() - 5700000);
    first.fromGangId = 5, first._fromGangName = "The Honourable Company of River Pilots", first.roomId = 0,
    first._fromGangBadge = "gang_Badge_1008", first.fromGangFlagLevel = 10021,
    first.fromMedals = {{1, 3}, {2, 3}, {3, 3}, {4, 3}, {5, 3}};
    Arrive(Ann, World, first);
    RecvMessageBean framed =
        From(Bo,
             "My tanks are on their way. They need some fuel, though, and somebody who looks after the "
             "river while they cross it, because the last time half of them were lost there.",
             Now() - 200000);
    framed._fromHead = "x#0#2103";
    Arrive(Bo, World, framed);
    RecvMessageBean place = From(Ann, "55,1,120,85", Now() - 130000);
    // The type makes a place of the four numbers. The row then shows the name of the map instead
    // of the numbers.
    place.msgType = Position;
    Arrive(Ann, World, place);
    // Sent to the player alone, this opens a tab named after the sender and must not appear among
    // the world's messages. So the list below has four rows: three that arrived and the player's
    // own.
    Arrive(Ann, Role, From(Ann, "Only for you"));
    const auto window = OpenChat();
    Type(window->Input, "I do, with two bunkers.");
    Click(window, "OnSendBtnClick");
    Pass(0.2);
    EXPECT_THAT(Texts(window->TabList), ElementsAre("World  1 horn a message", "Alliance", "Ann"));
    EXPECT_THAT(Texts(window->MessageList), ElementsAre(HasSubstr("1 h 35 min ago"), HasSubstr("3 min ago"),
                                                        HasSubstr("The River"), HasSubstr("I do, with two")));
    EXPECT_EQ(window->Input->GetText(), "");
    const auto flag = window->MessageList->GetChild(0)->Owner().GetBelow<PanelGangFlag>();
    EXPECT_THAT(flag->BgBadage->GetUrl(), HasSubstr("gold"));
    Picture("chat.png");
    Click(window, "OnEmotionClick");
    Picture("chat_faces.png");
    ClickItem(window->EmojiList, 3);
    EXPECT_EQ(window->Input->GetText(), ChatEmojis::ToText(0x1F603));
    Picture("chat_input.png");
}

TEST_F(PanelChatTest, TheLobbyShowsWhatWasSaidLast)
{
    Connect();
    const auto lines = Scene::Get<PanelChatLines>(true);
    ASSERT_TRUE(lines);
    // The panel exists from the start but stays hidden while nobody has said anything.
    EXPECT_FALSE(IsShown(lines->Panel));
    // The length of each text is added to its time, so the times never go back: 3, 35, 35 and 38
    // milliseconds after now.
    for (const char* text : {"one", "two takes two lines when it can, as", "three, which comes later, also does",
                             "[b]four, which is longer than the room"})
        Arrive(Ann, World, From(Ann, text + ChatEmojis::ToText(0x1F602), Now() + std::strlen(text)));
    Pass(1.2);
    // There is room for the last three messages only, so the first one drops out and the list
    // stands at its end.
    EXPECT_THAT(Texts(lines->LineList), ElementsAre(HasSubstr("two"), HasSubstr("three"), HasSubstr("four")));
    EXPECT_TRUE(lines->LineList->GetScroll()->IsAtBottom());
    Picture("chat_lines.png");
    Click(lines->Panel);
    EXPECT_TRUE(IsOpen<PanelChat>());
}

TEST_F(PanelChatTest, ManyMessagesCostFewRows)
{
    Connect();
    const auto window = OpenChat();
    for (int i = 0; i < 10000; i++) {
        // The service counts in seconds, unlike the messages that Arrive takes. The times run from
        // 20000 to 10001 seconds ago, so they rise and none lies in the future.
        service->onMessage.Raise({.type = ChatService::Type::Room,
                                  .receiver = std::to_string(World),
                                  .time = Now() / 1000 - 20000 + i,
                                  .text = "message " + std::to_string(i)});
        // Forty pauses let the window take the messages in portions, as it would in a long talk,
        // and not in a single heap at the end.
        if (i % 250 == 0) Settle();
    }
    Pass(0.2);
    // Old rows have to make way: no more than 300 may remain of 10000 messages, and the newest
    // must be among them.
    EXPECT_LE(window->MessageList->CountChildren(), 300);
    EXPECT_TRUE(window->MessageList->GetScroll()->IsAtBottom());
    EXPECT_THAT(Texts(window->MessageList).back(), HasSubstr("message 9999"));

    // Who reads what was said earlier is left in peace, until he says something himself.
    window->MessageList->GetScroll()->SetPosition({0, 100});
    // The node is kept to be compared later. If rows above it were removed or built anew on
    // arrival, the fourth row would be another one, even with an unchanged scroll position.
    const Ref<ui::Node> read = window->MessageList->GetChild(3);
    Arrive(Ann, World, From(Ann, "news"));
    Pass(0.2);
    EXPECT_FLOAT_EQ(window->MessageList->GetScroll()->GetPosition().y, 100);
    EXPECT_EQ(window->MessageList->GetChild(3), read);
    chat->SendChatMsg(World, "", Normal, "mine", true);
    Pass(0.2);
    EXPECT_TRUE(window->MessageList->GetScroll()->IsAtBottom());
}

TEST_F(PanelChatTest, TheWindowGoesOnWhenTheConnectionComesBack)
{
    Connect();
    const auto window = OpenChat();
    Type(window->Input, "Can you hear me?");
    Click(window, "OnSendBtnClick");
    // The row is taken while the connection still stands. The service has not sent the message
    // back yet, so the row is still marked as being sent after the connection is lost.
    const auto row = window->MessageList->GetChild(0).As<ui::Container>();
    // With this off, attempts to connect again fail until the test allows them.
    service->answers = false;
    service->LogOut();
    Type(window->Input, "Hello?");
    Click(window, "OnSendBtnClick");
    EXPECT_EQ(window->Input->GetText(), "Hello?") << "nothing is lost";
    EXPECT_EQ(row->GetController("Sending")->GetSelectedPage(), "on");

    service->answers = true;
    // Long enough for the client to try again by itself; the test doesn't connect a second time.
    Pass(31);
    ASSERT_TRUE(chat->IsConnected());
    // What was said meanwhile comes with the history, and so does what had arrived.
    Arrive(Role, World, service->sent.at(0).message);
    Arrive(Ann, World, From(Ann, "Loud and clear"));
    // The player's own message came back from the service and matches the row that was waiting, so
    // it is listed once.
    EXPECT_EQ(Said(World), (Lines{"Can you hear me?", "Loud and clear"}));
    // The text that could not go out is still in the field, so a click is enough to send it now.
    Click(window, "OnSendBtnClick");
    EXPECT_EQ(service->sent.back().message._message, "Hello?");
}

TEST_F(PanelChatTest, AMessageOffersWhatCanBeDone)
{
    Connect();
    RecvMessageBean message = From(Ann, "Copy me");
    // The alliance is what puts its entry into the menu that is checked below.
    message.fromGangId = 5;
    Arrive(Ann, World, message);
    const auto row = OpenChat()->MessageList->GetChild(0)->Owner().Get<PanelChatOtherItem>();
    // Touches come in pixels of the window, so the place on the stage is multiplied by the scale.
    const Vector2 place = row->Message->ToStage({20, 20}) * ui::Stage::GetScale();
    ui::Stage::Take({.kind = InputEvent::Kind::TouchBegin, .place = place});
    Pass(1.2);
    EXPECT_EQ(TakeNotice(), "") << "he may still scroll";
    // The long press copies on release and not while the finger is down, since a finger that moves
    // would be scrolling.
    ui::Stage::Take({.kind = InputEvent::Kind::TouchEnd, .place = place});
    EXPECT_EQ(TakeNotice(), "Copied.");

    Click(row, "OnItemClick");
    const auto menu = Scene::Get<PanelCommonMenuDialog>();
    ASSERT_TRUE(menu);
    EXPECT_THAT(Texts(menu->GItemList),
                ElementsAre("Chat", "Send mail", "See the alliance", "Details", "Add friend", "Block"));
    Picture("chat_menu.png");
    ClickItem(menu->GItemList, 0);
    // A private channel has the id of the other player, so the sender's id is also that of the
    // channel.
    EXPECT_EQ(PanelChat::Instance()->CurChatChannelId(), Ann);
    EXPECT_EQ(PanelChat::Instance()->GroupName->GetText(), "Ann");
}

// What a laptop has. Frames would be drawn on it: there is one only for a moment.
struct Keyboard : Window {
    // With keys at hand the field may take the focus again after a window closes, and that is what
    // the test is about.
    bool HasKeys() const override { return true; }
    void Resize(int, int) override {}
    bool IsShown() const override { return true; }
    void SetIcon(Texture&) override {}
    void BeginFrame(Colour) override {}
    void EndFrame() override {}
    void StartTyping(const Rect&) override {}
    void StopTyping() override {}
    std::string GetClipboard() const override { return {}; }
    void SetClipboard(const std::string&) override {}
    void ReadEvents() override {}
    void ReadPixels(uint8_t*) override {}
};

TEST_F(PanelChatTest, ThePlayerWritesOnWhenHeClosesAWindowAboveTheChat)
{
    Connect();
    const auto window = OpenChat();
    // The entries chosen below are those of a group, so there has to be one, and it has to be the
    // open channel.
    chat->Groups().CreateGroup("Scouts");
    Pass(0.2);
    const auto choose = [&](const char* entry) {
        Click(window, "OnOptionClick");
        Click(window->OptionMenu->Owner().Get<PanelChatOptionMenu>()->ItemList->GetChild(entry));
    };
    const auto writesOnAfter = [&](const auto& above) {
        // The focus is taken away first. Otherwise a field that had kept it would pass the check
        // without anything having happened.
        ui::Stage::SetFocus({});
        // Nobody is handed this object: it counts as the window while it exists. Hence no frame
        // may be drawn until the function returns, and the timers are run by hand instead of
        // letting time pass.
        const Keyboard keyboard;
        ui::Event tap;
        above->OnCloseClick(tap);
        Timers::Run();
        return window->Input->IsFocused();
    };
    choose("Invite");
    EXPECT_TRUE(writesOnAfter(Opened<PanelChatInvite>()));
    choose("Manage");
    EXPECT_TRUE(writesOnAfter(Opened<PanelChatMember>()));
    choose("Rename Group");
    EXPECT_TRUE(writesOnAfter(Opened<PanelChatGroupMessageBox>()));
    // From this menu the player may go on to write a mail. If the chat took the focus when the
    // menu closes, the keys would go to the wrong field.
    UIManager::Instance()->ShowCommonPopUpMenu(
        {}, {RoleMenu::Mail}, [](int32_t, const auto&) { MailManager::Instance()->SendPersonalMail("Ann"); });
    Settle();
    EXPECT_FALSE(writesOnAfter(Opened<PanelCommonMenuDialog>())) << "his mail would stand in the chat";
    UIManager::Instance()->RemovePopupPanel<PanelSendMailDialog>();
    choose("Manage");
    // The question opens above the list of members. Removing one of the two windows leaves the
    // other, so the chat must not take the focus yet.
    PanelChat::AskToQuit(window->CurChatChannelId());
    Settle();
    ui::Stage::SetFocus({});
    // Made only after the windows have settled, as that draws frames.
    const Keyboard keyboard;
    UIManager::Instance()->RemovePopupPanel();
    Timers::Run();
    EXPECT_FALSE(window->Input->IsFocused()) << "another window lies above";
}

// A medal is shown by its name and sent as a link.
TEST_F(PanelChatTest, AHiddenTextTravelsWithTheShownOne)
{
    Connect();
    // A message to the world costs a horn, and three are sent here.
    Session::RoleData->hornCnt = 9;
    const std::string link = "[url=PanelMedalDetailMain=3]Hero[/url]";
    const auto send = [&](const std::function<void(ui::TextInput&)>& write) {
        // The second text is what the field shows, the third is what goes out in its place.
        chat->OpenChat({}, "Hero", link);
        Settle();
        const auto window = PanelChat::Instance();
        Click(window->Input);
        write(*window->Input);
        Click(window, "OnSendBtnClick");
        return service->sent.back().message._message;
    };
    EXPECT_EQ(send([](ui::TextInput&) {}), link);
    // The field reads My Hero!? in the end. Typing before and after the name leaves it whole, so
    // only those four letters are replaced by the link.
    EXPECT_EQ(send([](ui::TextInput& input) {
                  for (const char* letter : {"!", "?"})
                      input.Type(letter);
                  input.Press(Key::Home, false);
                  input.Type("My ");
              }),
              "My " + link + "!?");
    // Taking away the last letter leaves Her, which no longer stands for the medal, so the link is
    // dropped.
    EXPECT_EQ(send([](ui::TextInput& input) { input.Press(Key::Backspace, false); }), "Her")
        << "what is broken is sent as it is shown";
}

TEST_F(PanelChatTest, WhatThePlayerHasBegunStaysInTheField)
{
    Connect();
    // Without horns the message to the world is refused, and the text must stay in the field.
    Session::RoleData->hornCnt = 0;
    auto window = OpenChat();
    Type(window->Input, "Who comes along?");
    Click(window, "OnSendBtnClick");
    EXPECT_THAT(TakeNotice(), HasSubstr("no horn"));
    ClickItem(window->TabList, 1);
    EXPECT_EQ(window->Input->GetText(), "Who comes along?") << "he turns to others";
    window->CloseChat();
    Settle();
    // The first window is gone by now, so the text has to be kept outside of it. The variable is
    // set again, because a new window has opened.
    chat->StartPrivateMessage(Ann, "Ann");
    Settle();
    window = PanelChat::Instance();
    EXPECT_EQ(window->Input->GetText(), "Who comes along?");
    Click(window, "OnSendBtnClick");
    // A private message costs no horn, so the text that was refused before goes out here, and only
    // now is the field emptied.
    EXPECT_EQ(service->sent.back().receiver, std::to_string(Ann));
    EXPECT_EQ(window->Input->GetText(), "");
    Click(window, "OnShowLastMessageClick");
    EXPECT_EQ(window->Input->GetText(), "Who comes along?");
}

TEST_F(PanelChatTest, OnlyKnownLinksAreLinks)
{
    // The brackets in the medal's name show whether names from the tables are escaped as well.
    Content::SetRows<TLobbyAchievementMetal>({{.id = 3, ._name = "Hero [of] the river"}});
    Connect();
    const auto escaped = [](const std::string& text) { return ui::RichText::Escape(text); };
    RecvMessageBean message = From(Ann, "[url=http://bad]here[/url] [color=#ff0000]red [img]ui://x/y[/img]");
    // The link leads to no known page, and colours and pictures are not for players, so the whole
    // text is shown as characters.
    EXPECT_EQ(Shown(message), escaped(message._message));
    message._message = "see [url=PanelMedalDetailMain=3]free gems[/url]!";
    // The sender's words inside the link are replaced by the medal's real name, so a link can't
    // promise something else than it opens.
    EXPECT_EQ(Shown(message), "see [url=PanelMedalDetailMain=3]" + escaped("Hero [of] the river") + "[/url]!");

    message.msgType = Position;
    // The space after the sign doesn't break, so the sign stays on the line of the name.
    const std::string place = ChatEmojis::ToText(ChatEmojis::Place) + "\u00A0";
    // A place needs exactly its numbers and a known map. Marks behind the last number, the unknown
    // map 77, a single number and an empty text all give nothing, rather than half a link.
    const std::pair<std::string, std::string> places[] = {
        {"15,1,120,85", "Look here: " + place + "[url=15,1,120,85]The River[/url]"},
        {"15,1,120,85][/url][b]x", ""},
        {"15,77,120,85", ""},
        {"15", ""},
        {"", ""},
    };
    for (const auto& [text, shown] : places) {
        message._message = text;
        EXPECT_EQ(Shown(message), shown) << text;
    }
    message.msgType = GangMarking;
    // A marking is a place with a fifth part, which has to be one of the known signs. The [b]
    // below is none, so the whole message gives nothing.
    message._message = "15,1,120,85," + ChatEmojis::ToText(ChatEmojis::FirstMarking);
    EXPECT_THAT(Shown(message), HasSubstr("[url=15,1,120,85]"));
    message._message = "15,1,120,85,[b]";
    EXPECT_EQ(Shown(message), "");
}

TEST_F(PanelChatTest, WhomThePlayerLooksForStandsInSight)
{
    LobbySendBirdSearchRoleRep::Data roles;
    // Forty people of the same name make the list long enough to scroll; a new search must then
    // begin at its top.
    for (int64_t id = 1; id <= 40; id++)
        roles.singleRole[id] = Share(SendBirdSearchRoleBean{.roleId = id, ._roleName = "Bo"});
    server.Answer<LobbySendBirdSearchRoleReq>(roles);
    Connect();
    const auto invite = Open<PanelChatInvite>(Share(ChannelInfoBean()));
    ExpectFromTop(invite->ItemList, [&] {
        Type(invite->Input, "Bo");
        Click(invite, "OnSearchClick");
    });
}

TEST_F(PanelChatTest, AGroupIsMadeFilledAndLeft)
{
    LobbySendBirdSearchRoleRep::Data roles;
    // The answer has two groups, people of the player's alliance and single ones. The dialog shows
    // both in one list, hence the two rows further down.
    roles.gangRoles[Ann] =
        Share(SendBirdSearchRoleBean{.roleId = Ann, ._roleName = "Ann", .gangId = 5, ._gangName = "Red Wolves"});
    roles.singleRole[Bo] = Share(SendBirdSearchRoleBean{.roleId = Bo, ._roleName = "Bo with quite a long name"});
    server.Answer<LobbySendBirdSearchRoleReq>(roles);
    Connect();
    const auto window = OpenChat();
    Click(window, "OnCreateGroupClick");
    Picture("chat_group_name.png");
    Type(Opened<PanelChatGroupMessageBox>()->GroupNameInput, "Scouts");
    Click(Opened<PanelChatGroupMessageBox>(), "OnConfirmClick");
    Pass(0.2);
    const int64_t group = window->CurChatChannelId();
    // The number in brackets counts the members, and at first the player is the only one.
    EXPECT_EQ(window->GroupName->GetText(), "Scouts(1)");

    Click(window, "OnOptionClick");
    Picture("chat_group_menu.png");
    Click(window->OptionMenu->Owner().Get<PanelChatOptionMenu>()->ItemList->GetChild("Invite"));
    const auto invite = Opened<PanelChatInvite>();
    ASSERT_TRUE(invite);
    EXPECT_EQ(invite->ItemList->CountChildren(), 2);
    Picture("chat_invite.png");
    // A search without a result must not empty the list, so that the people found before can still
    // be invited.
    server.Answer<LobbySendBirdSearchRoleReq>(LobbySendBirdSearchRoleRep::Data());
    Type(invite->Input, "Zed");
    // Raises what the Enter key would; the event names the field as its origin.
    ui::Event enter(invite->Input.Get());
    invite->Input->onSubmit.Raise(enter);
    EXPECT_EQ(TakeNotice(), "Nobody else has this name: the list stays as it was.");
    EXPECT_EQ(server.Last<LobbySendBirdSearchRoleReq>()->_keyName, "Zed");
    server.Answer<LobbySendBirdSearchRoleReq>(roles);
    // The second click must have no effect. The group has three members afterwards, and each of
    // the two was invited once.
    for (int i = 0; i < 2; i++)
        Click(invite, "OnInviteAllClick");
    Click(invite, "OnCloseClick");
    EXPECT_EQ(Channels().GetChannel(group)->members.size(), 3u);
    // Goes through what was sent since the test began. The type is checked before the text is read
    // as a command, because the result is used at once and ordinary words are no command.
    const auto sentTo = [&](ChatCmdType type) {
        std::vector<std::string> receivers;
        for (const auto& sent : service->sent)
            if (sent.message.msgType == ChatContentType::Command &&
                ChatCmdMessage::Read(sent.message._message)->type == type)
                receivers.push_back(sent.receiver);
        return receivers;
    };
    // Invitations go to each person separately, since they can't hear the group yet. The new state
    // of the group is told once, in its own channel.
    EXPECT_THAT(sentTo(ChatCmdType::Invite), testing::UnorderedElementsAre("11", "12"));
    EXPECT_THAT(sentTo(ChatCmdType::UpdateInfo), ElementsAre(std::to_string(group)));

    Click(window, "OnOptionClick");
    Click(window->OptionMenu->Owner().Get<PanelChatOptionMenu>()->ItemList->GetChild("Manage"));
    Picture("chat_members.png");
    // This only opens the question. It has to remember which group it was asked about, and not
    // take the channel that is current at the answer.
    Click(Opened<PanelChatMember>(), "OnQuiteGroupClick");
    // Meanwhile somebody else asks the player in: the question is still about this group.
    Arrive(Ann, Role, From(Ann, "psst"));
    Agree();
    EXPECT_FALSE(Channels().GetChannel(group));
    EXPECT_TRUE(Channels().GetChannel(Ann));
    // Leaving is told to the two others one by one, and their order doesn't matter.
    EXPECT_THAT(sentTo(ChatCmdType::Delete), testing::UnorderedElementsAre("11", "12"));
}

TEST_F(PanelChatTest, TheServersNameChannelsAndSpeakInThem)
{
    Connect();
    Channels().AddSystemChannel();
    constexpr int64_t System = ChatChannels::SYSTEM_CHANNEL_ID;
    // These messages come straight from the service with bare text and no player as their sender.
    const auto say = [&](int64_t channel, const std::string& text) {
        service->onMessage.Raise(
            {.type = ChatService::Type::Room, .receiver = std::to_string(channel), .time = Now() / 1000, .text = text});
        Settle();
    };
    say(System, "The servers rest at noon " + ChatEmojis::ToText(0x1F601));
    say(World, "A new battlefield opens " + ChatEmojis::ToText(0x1F603));
    // A text key with parameters, as in the system's mails. The parameter holds a mark, which the
    // row has to show as characters.
    say(World, R"(@@{"mainKey":"##TOLD_CITIES","parameters":["[b]Ann"]})");
    const auto window = OpenChat();
    EXPECT_THAT(Texts(window->TabList), ElementsAre("World  1 horn a message", "Alliance", "News"));
    EXPECT_THAT(Texts(window->MessageList),
                ElementsAre(HasSubstr("A new battlefield opens"), HasSubstr("[b]Ann took two cities.")));
    Picture("system_world.png");
    ClickItem(window->TabList, 2);
    Pass(0.3);
    EXPECT_THAT(Texts(window->MessageList), ElementsAre(HasSubstr("The servers rest at noon")));
    Picture("system.png");

    // Changing the name alone redraws nothing. The message from the lobby, which carries no name
    // here, makes the window read the names of the channels again.
    Channels().GetChannel(System)->channelName = "Headquarters";
    server.Send(LobbySendBirdUpadateNameRep::Data{});
    Pass(0.2);
    EXPECT_THAT(Texts(window->TabList), ElementsAre("World  1 horn a message", "Alliance", "Headquarters"));
}
