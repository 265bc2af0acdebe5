#pragma once

#include "client/core/network/SocketWorker.h"

// How things stand after an order for which the player still waits. The order may be answered with a mere refusal, or
// not at all: then what comes for this request ends his wait. So nobody waits for this one: its asker would be left
// without an answer, and take that of the next.
template <class Request>
void AskForOutcome(const typename Request::Data& body)
{
    SocketWorker::Instance()->SendProtocol<Request>(body);
}
