#pragma once

#include "protocol/codec/Registry.h"
#include "standin/text/Facts.h"
#include "standin/text/Words.h"

#include <map>
#include <optional>

namespace standin {

// Messages that answer a request, as a file has them:
//
//     LobbyMailListReq -> LobbyMailListRes
//         mailList  { id 1, title "Supplies", sendTime seconds now-2h }
//
// The README beside the files tells all that can be written.
class AnswerText {
public:
    struct Reply {
        double after = 0; // seconds
        int32_t pid = 0;
        qvio::Octets body;
    };
    struct Answer {
        int conditions = 0; // of the request's fields, all of which hold
        std::vector<Reply> replies;
    };

    // The name is for messages.
    AnswerText(std::string name, std::string text) : name(std::move(name)), text(std::move(text)) {}

    // That with the most conditions. None when the text doesn't answer this request. Throws what is wrong.
    std::optional<Answer> To(const qvio::ProtocolItem& request, const void* body, const Facts& facts) const;

    // All that is wrong. `places` keeps where each request is answered, for other texts that answer it too.
    std::vector<std::string> Check(std::map<std::string, std::string>& places) const;

private:
    std::string name, text;
};

}
