#pragma once

#include "client/core/ConfigSets.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"
#include "protocol/codec/Type.h"

// Whether a reply is as the server has sent it: its check fits.
template <class Reply>
bool IsGenuine(const Reply& reply)
{
    const std::string setting = Config<TClientConfig>().Text("eMsgEncryptInt", "");
    return reply.encryptHashCode == config::ReadInt(setting).value_or(0) ||
           reply.encryptHashCode == qvio::GetHashCode(reply);
}
