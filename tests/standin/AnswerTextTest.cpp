#include "standin/text/AnswerText.h"

#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/social_mail.h"
#include "protocol/messages/ls/facilities.h"

#include <gmock/gmock.h>

using namespace qv;
using standin::AnswerText;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

namespace {

// In milliseconds; the text's "seconds now-2h" must therefore give Now / 1000 - 7200.
constexpr int64_t Now = 1'700'000'000'000;

template <class Request>
std::vector<AnswerText::Reply> Ask(const std::string& text, const typename Request::Data& request = {})
{
    // The request goes in as a bare pointer, and the protocol entry found by its type number says
    // how to read its fields. The two must belong together. No matching rule gives an empty list.
    const auto answer = AnswerText("Test.txt", text)
                            .To(*qvio::ProtocolConfig::Find(Request::PROTOCOL_TYPE), &request,
                                {.now = Now, .roleId = 7, .roleName = "Ann", .gold = 500});
    return answer ? answer->replies : std::vector<AnswerText::Reply>();
}

template <class Message>
typename Message::Data Read(const AnswerText::Reply& reply)
{
    // A wrong type is reported, but the body is still read as Message, so further failures may
    // follow from this one.
    EXPECT_EQ(reply.pid, Message::PROTOCOL_TYPE);
    typename Message::Data body;
    qvio::OctetsStream os(reply.body.View());
    body.Unmarshal(os);
    return body;
}

std::vector<std::string> Check(const std::string& text)
{
    std::map<std::string, std::string> places;
    return AnswerText("Test.txt", text).Check(places);
}

}

TEST(AnswerText, SaysRecordsListsMapsAndTimes)
{
    // One record and three copies make four mails. $n runs from 1 to 3, so the last has the id 100
    // + 3 * 10 = 130.
    const auto mails = Read<LobbyMailListRes>(Ask<LobbyMailListReq>(R"(
# The newest first.
LobbyMailListReq -> LobbyMailListRes
    mailList  { id 1, title "Welcome, $roleName", senderId $roleId, sendTime seconds now-2h, readState false }
              { id 100+$n*10, title "Letter $n" } * 3
    deleted 5 -6)",
                                                                    {.roleId = 7})[0]);
    ASSERT_THAT(mails.mailList, SizeIs(4));
    EXPECT_EQ(mails.mailList[0]->_title, "Welcome, Ann");
    EXPECT_EQ(mails.mailList[0]->senderId, 7);
    EXPECT_EQ(mails.mailList[0]->sendTime, Now / 1000 - 7200);
    EXPECT_FALSE(mails.mailList[0]->readState);
    EXPECT_EQ(mails.mailList[3]->id, 130);
    EXPECT_EQ(mails.mailList[3]->_title, "Letter 3");
    EXPECT_THAT(mails.deleted, ElementsAre(5, -6));

    // A record can also be the key of a map, and stands before the colon. A list with one entry
    // needs no further marks.
    const auto queue = Read<LogicFacilityBuildQueueRep>(
        Ask<LogicFacilityBuildQueueReq>("LogicFacilityBuildQueueReq -> LogicFacilityBuildQueueRep\n"
                                        " buildQueue { owner $roleId, instance 3 }: { queueItem { pos { x 1.5 } } }",
                                        {.taskId = 9})[0]);
    EXPECT_EQ(queue.taskId, 9) << "the request's fields come back by themselves";
    EXPECT_EQ(queue.buildQueue.at({7, 3})->queueItem[0]->pos.x, 1.5f);
}

TEST(AnswerText, ChoosesByTheRequestsFields)
{
    // The first rule holds for mail 4 alone; mail 5 falls through to the second. The last line
    // names no request and so adds a second reply to the rule above it.
    const std::string text = "LobbyReadMailReq mailId 4 -> refused 168\n"
                             "LobbyReadMailReq -> LobbyReadMailRes after 0.5\n"
                             "    id $mailId, appendixes 1: 500, 2001: 3\n"
                             "-> LobbyRemoveMailRes\n";
    const auto refusal = Read<LobbyRequestRes>(Ask<LobbyReadMailReq>(text, {.mailId = 4})[0]);
    EXPECT_EQ(refusal.ret, 168);
    EXPECT_EQ(refusal.reqType, LobbyReadMailReq::PROTOCOL_TYPE);
    const auto replies = Ask<LobbyReadMailReq>(text, {.mailId = 5});
    ASSERT_THAT(replies, SizeIs(2));
    EXPECT_EQ(replies[0].after, 0.5);
    EXPECT_EQ(Read<LobbyReadMailRes>(replies[0]).id, 5);
    EXPECT_EQ(Read<LobbyReadMailRes>(replies[0]).appendixes.at(2001), 3);
    EXPECT_THAT(Ask<LobbyMailListReq>(text), SizeIs(0));
}

TEST(AnswerText, NamesWhatIsWrongWithItsLine)
{
    const std::string answer = "\nLobbyMailListReq -> LobbyMailListRes\n ";
    const std::pair<std::string, std::string> cases[] = {
        {"LobbyMailReq -> done", "Test.txt:1: there is no message LobbyMailReq"},
        {answer + "mails { id 1 }", "Test.txt:3: LobbyMailListRes has no field mails"},
        {answer + "mailList { ids 1 }", "Test.txt:3: LobbyMail has no field ids"},
        {answer + "mailList { id now }", "Test.txt:3: 1700000000000 is too large"},
        {answer + "mailList { id one }", "Test.txt:3: one is no number"},
        {answer + "mailList { title $names }", "Test.txt:3: nothing has the name $names"},
        {answer + "mailList { id 1", "there is the end where } belongs"},
        {answer + "mailList { id 1 }\nLobbyMailListReq -> done", "Test.txt:4: LobbyMailListReq is answered too"},
    };
    for (const auto& [text, fault] : cases)
        EXPECT_THAT(Check(text), ElementsAre(HasSubstr(fault))) << text;
}
