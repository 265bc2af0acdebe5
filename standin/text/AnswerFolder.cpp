/*
 * Picks the replies to a request from the .txt files of one folder and checks those files against
 * each other. Both ways start at ReadAll, which reads the folder through Read; each text names its
 * own best answer, and the folder then compares these by their number of conditions.
 */
#include "standin/text/AnswerFolder.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>

namespace standin {

AnswerText AnswerFolder::Read(const std::string& name) const
{
    const std::string file = name + ".txt";
    std::ifstream in(folder / file, std::ios::binary);
    if (!in) throw std::runtime_error("there are no answers " + file);
    return {file, std::string(std::istreambuf_iterator<char>(in), {})};
}

std::vector<AnswerText> AnswerFolder::ReadAll() const
{
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".txt") names.push_back(entry.path().stem());
    // A directory is listed in no fixed order. Sorted names make ties and the order of faults the
    // same on each run.
    std::ranges::sort(names);
    std::vector<AnswerText> all;
    for (const std::string& name : names)
        all.push_back(Read(name));
    return all;
}

std::optional<std::vector<AnswerText::Reply>> AnswerFolder::To(const qvio::ProtocolItem& request, const void* body,
                                                               const Facts& facts) const
{
    std::optional<AnswerText::Answer> best;
    // Only a greater count replaces the best, so of two files with one condition each the first by
    // name wins.
    for (const AnswerText& text : ReadAll())
        if (auto answer = text.To(request, body, facts); answer && (!best || answer->conditions > best->conditions))
            best = std::move(answer);
    if (!best) return {};
    return std::move(best->replies);
}

std::vector<std::string> AnswerFolder::Check() const
{
    std::map<std::string, std::string> places;
    std::vector<std::string> faults;
    // One map goes through all texts, so a question answered in two files is found as well.
    for (const AnswerText& text : ReadAll())
        std::ranges::move(text.Check(places), std::back_inserter(faults));
    return faults;
}

}
