/*
 * Turns a try into one line with tabs between its fields, and back.
 */
#include "trial/Try.h"

#include "config/tables/Lists.h"

#include <fmt/format.h>

#include <algorithm>

static constexpr char LineEnd = '\v';

std::string Try::Write() const
{
    constexpr size_t Longest = 4000; // so that those of several processes don't mix
    std::string line = fmt::format("{}\t{}\t{}\t{}\t{}\t{}", road, number, step, request, fault, found);
    std::ranges::replace(line, '\n', LineEnd);
    // What was found comes last, so a cut takes the end of that first and not the fields that name
    // the try.
    return line.substr(0, Longest) + "\n";
}

Try Try::Read(const std::string& line)
{
    const std::vector<std::string> fields = config::Split(line, '\t');
    Try read{fields.at(0), std::stoi(fields.at(1)), fields.at(2), fields.at(3), fields.at(4), fields.at(5)};
    std::ranges::replace(read.found, LineEnd, '\n');
    return read;
}
