/*
 * Turns a written text into encoded replies to one request, or into a list of its faults. To and
 * Check both move one Words cursor through the text: the request's name, its conditions, then one
 * or more replies, each behind an arrow. RecordText reads the field values from that same cursor,
 * so the order of the calls is the grammar. PassOver then takes the cursor to the next answer,
 * wherever the reading stopped.
 */
#include "standin/text/AnswerText.h"

#include "protocol/messages/client/common.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/ls/common.h"
#include "standin/text/RecordText.h"

#include <algorithm>

using qvio::Body;
using qvio::ProtocolConfig;
using qvio::ProtocolItem;
using qvio::Type;

namespace standin {

// The map is built at the first call and keeps pointers, so it needs the items of LoadPrococols to
// stay where they are for the whole run.
static const ProtocolItem* FindMessage(const std::string& name)
{
    static const auto items = [] {
        std::map<std::string, const ProtocolItem*, std::less<>> all;
        // A name with several ids belongs to the first.
        for (const ProtocolItem& item : ProtocolConfig::LoadPrococols())
            all.try_emplace(item._name, &item);
        return all;
    }();
    const auto found = items.find(name);
    return found == items.end() ? nullptr : found->second;
}

static const ProtocolItem& TakeMessage(Words& words)
{
    const std::string name = words.Take();
    const ProtocolItem* item = FindMessage(name);
    if (!item) words.Fail("there is no message " + name);
    return *item;
}

// Not from the pools: they are the client's, which may run in the same process.
static Body Make(const Type& type)
{
    return Body(type, type.make(false));
}

// The result of a request that has no reply of its own, or that failed.
template <class Message>
static AnswerText::Reply MakeResult(int32_t request, int32_t code)
{
    typename Message::Data result;
    result.reqType = request;
    result.ret = code;
    return {.pid = Message::PROTOCOL_TYPE, .body = qvio::ToBytes(result)};
}

static AnswerText::Reply MakeResult(int32_t request, int32_t code)
{
    // The upper 16 bits of an id are its group: 0x20005 and 0x20001 both give 2. A request in
    // neither of the two groups below gets the lobby's result.
    const auto isOfGroup = [request](int32_t type) { return request >> 16 == type >> 16; };
    if (isOfGroup(qv::RequestRes::PROTOCOL_TYPE)) return MakeResult<qv::RequestRes>(request, code);
    if (isOfGroup(qv::RequestPosRes::PROTOCOL_TYPE)) return MakeResult<qv::RequestPosRes>(request, code);
    return MakeResult<qv::LobbyRequestRes>(request, code);
}

static double ReadDelay(Words& words, RecordText& reader)
{
    return words.TakeIf("after") ? reader.ReadNumber() : 0;
}

// What stands behind the arrow; none for "nothing".
static std::optional<AnswerText::Reply> ReadReply(Words& words, const ProtocolItem& request, RecordText& reader)
{
    // These three words are tried before message names. "refused 5 after 2" becomes a result with
    // code 5, sent after 2 seconds; "done" has code 0.
    if (words.TakeIf("nothing")) return {};
    const bool isRefused = words.TakeIf("refused");
    if (isRefused || words.TakeIf("done")) {
        AnswerText::Reply result = MakeResult(request._id, isRefused ? static_cast<int32_t>(reader.ReadNumber()) : 0);
        result.after = ReadDelay(words, reader);
        return result;
    }
    const ProtocolItem& item = TakeMessage(words);
    // The delay stands between the message's name and its fields, so it must be taken before Read,
    // which would look for a field named "after".
    const double after = ReadDelay(words, reader);
    const Body body = Make(*item._p);
    const auto set = reader.Read(*item._p, body.Get());
    // Echo comes after Read because it needs the set of written fields, which it must leave alone.
    reader.Echo(*item._p, body.Get(), set);
    return AnswerText::Reply{after, item._id, item.Marshal(body)};
}

// Fields of the request between its name and the arrow. Gives back their number; -1 when one has another value.
static int ReadConditions(Words& words, const Type& type, const void* asked, RecordText& reader)
{
    // The conditions are read into a scratch message by the same reader as replies, so they can
    // hold sums and $ names too. All are read before the first is compared, which leaves the
    // cursor behind them even when one doesn't hold.
    const Body wanted = Make(type);
    const auto fields = reader.Read(type, wanted.Get());
    for (const qvio::Field* field : fields) {
        if (field->collection) words.Fail("a list is no condition");
        // A copy of the type with just this field lets Equals ignore all the others, which the
        // text didn't name.
        Type alone = type;
        alone.fields = {field, 1};
        if (!qvio::Equals(alone, wanted.Get(), asked)) return -1;
    }
    return static_cast<int>(fields.size());
}

// Stops at a word that starts a line and is no arrow. A line that begins with "->" thus still
// belongs to the answer before it.
static void PassOver(Words& words)
{
    while (!words.AtEnd() && (!words.Next().startsLine || words.Next().Is("->")))
        words.Take();
}

static std::vector<AnswerText::Reply> ReadReplies(Words& words, const ProtocolItem& request, RecordText& reader)
{
    std::vector<AnswerText::Reply> replies;
    // At least one arrow must follow. With "-> nothing" alone the list is empty, which still
    // counts as an answer and differs from finding none.
    words.Expect("->");
    do
        if (auto reply = ReadReply(words, request, reader)) replies.push_back(std::move(*reply));
    while (words.TakeIf("->"));
    return replies;
}

std::optional<AnswerText::Answer> AnswerText::To(const ProtocolItem& request, const void* body,
                                                 const Facts& facts) const
{
    // A cheap test first: a text that never mentions the name isn't split into words. The name may
    // also be found inside a longer one, so the loop compares whole words.
    if (text.find(request._name) == text.npos) return {};
    std::optional<Answer> best;
    for (Words words(name, text); !words.AtEnd(); PassOver(words)) {
        if (words.Take() != request._name) continue;
        RecordText reader(words, *request._p, body, facts);
        const int conditions = ReadConditions(words, *request._p, body, reader);
        // Starting from -1, an answer without conditions (0) wins at first, one with 2 replaces
        // it, and a later one with 2 doesn't. Replies that can't win are left to PassOver unread.
        if (conditions > (best ? best->conditions : -1)) best = {conditions, ReadReplies(words, request, reader)};
    }
    return best;
}

std::vector<std::string> AnswerText::Check(std::map<std::string, std::string>& places) const
{
    std::vector<std::string> faults;
    for (Words words(name, text); !words.AtEnd(); PassOver(words)) {
        // The try is inside the loop, so an answer gives its first fault and the check goes on
        // with the next one.
        try {
            const std::string place = words.Say("");
            if (!words.Next().startsLine) words.Fail("an answer begins at the edge, with the request's name");
            const ProtocolItem& request = TakeMessage(words);
            const Body body = Make(*request._p);
            // A fixed time keeps the check independent of the clock. In seconds it is
            // 1'700'000'000, which fits an int32_t field.
            const Facts facts{.now = 1'700'000'000'000};
            RecordText reader(words, *request._p, body.Get(), facts);
            std::string question = request._name;
            const size_t start = words.Place();
            // The result is dropped: the blank request needn't meet the conditions, they must only
            // be readable.
            ReadConditions(words, *request._p, body.Get(), reader);
            // The cursor goes back to gather the same words as text. Name and conditions together
            // are the question, so one request may be answered several times under different
            // conditions.
            for (words.Return(start); !words.AtEnd() && !words.Next().Is("->");)
                question += " " + words.Take();
            // An existing entry keeps its first place, which the message then names. The last two
            // characters of that place are cut so that it can end a sentence.
            const auto [other, isNew] = places.try_emplace(question, words.Say(""));
            if (!isNew)
                words.Fail(question + " is answered too in " + other->second.substr(0, other->second.size() - 2));
            ReadReplies(words, request, reader);
        } catch (const std::exception& fault) {
            faults.emplace_back(fault.what());
        }
    }
    return faults;
}

}
