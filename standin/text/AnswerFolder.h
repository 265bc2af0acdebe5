#pragma once

#include "standin/text/AnswerText.h"

#include <filesystem>

namespace standin {

// The written answers, one file a window. They are read again at each request: changing one needs no build.
class AnswerFolder {
public:
    explicit AnswerFolder(std::filesystem::path folder) : folder(std::move(folder)) {}

    // None when no file answers this request. Throws what is wrong.
    std::optional<std::vector<AnswerText::Reply>> To(const qvio::ProtocolItem& request, const void* body,
                                                     const Facts& facts) const;
    // One file, by its name without ending. Throws when there is none.
    AnswerText Read(const std::string& name) const;
    std::vector<std::string> Check() const;

private:
    std::vector<AnswerText> ReadAll() const;

    std::filesystem::path folder;
};

}
