#pragma once

#include "standin/net/Answers.h"
#include "standin/world/Now.h"
#include "standin/world/Published.h"

#include <functional>

namespace standin {

// Recorded battles, of alliances that never were: each battlefield has one.
class Replays {
public:
    // `files` gives the address of the file server.
    Replays(const Published& content, std::function<std::string()> files) : content(content), files(std::move(files)) {}

    void Answer(Answers& answers) const;
    // By its path on the file server.
    std::optional<std::string> File(const std::string& path) const;

private:
    const Published& content;
    std::function<std::string()> files;
    const int64_t begun = Now();
};

}
