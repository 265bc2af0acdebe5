#pragma once

#include "standin/net/Answers.h"
#include "standin/text/AnswerFolder.h"

#include <set>

namespace standin {

// Answers what no code answers, as the files in answers/ say. What nobody answers is named on the console, once.
class WrittenAnswers {
public:
    WrittenAnswers();

    void Give(const qvio::ProtocolItem& request, const qvio::Body& body, const Facts& facts, Peer& client);

private:
    void Say(const std::string& fault);

    const AnswerFolder folder;
    std::set<std::string> said;
};

}
