#pragma once

#include "client/ui/waiting/Ask.h"

// What something would cost. Nothing is done yet: after silence the player may just ask again.
template <class Request, class Reply, class Owner, class Answered>
void AskPrice(Owner* owner, typename Request::Data body, Answered answered)
{
    Ask<Request, Reply>(owner, std::move(body), std::move(answered), {}, NetChannelType::Battle, Asking::Data);
}
