/*
 * Sends the replies that the answer folder has for a request. When it has none or throws, the
 * fault is named and a lobby request still gets its plain end.
 */
#include "standin/world/WrittenAnswers.h"

#include "protocol/messages/lobby/common.h"
#include "tools/folders/Folders.h"

#include <cstdio>

namespace standin {

WrittenAnswers::WrittenAnswers() : folder(InSource("standin/answers"))
{
    for (const std::string& fault : folder.Check())
        Say(fault);
}

void WrittenAnswers::Say(const std::string& fault)
{
    // The insertion succeeds only for a new text, which keeps repeated faults off the console.
    if (said.insert(fault).second) std::fprintf(stderr, "Stand-in: %s\n", fault.c_str());
}

void WrittenAnswers::Give(const qvio::ProtocolItem& request, const qvio::Body& body, const Facts& facts, Peer& client)
{
    try {
        if (auto replies = folder.To(request, body.Get(), facts)) {
            for (AnswerText::Reply& reply : *replies)
                client.SendAfter(reply.after, reply.pid, std::move(reply.body));
            // Written replies stand alone: the closing LobbyRequestRes below is sent only without
            // them.
            return;
        }
        Say(std::string("nobody answers ") + request._name);
    } catch (const std::exception& fault) {
        Say(fault.what());
    }
    // The lobby's clients wait for the end of each request.
    if (request._id >> 16 == qv::LobbyRequestRes::PROTOCOL_TYPE >> 16)
        client.Send<qv::LobbyRequestRes>({.reqType = request._id});
}

}
