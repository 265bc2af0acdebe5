/*
 * Publishes a content folder, then checks the texts that the client's code asks for against the
 * same folder. What either step finds goes to stderr, and an exception ends the run with code 1.
 */
#include "tools/content/Code.h"
#include "tools/content/Publish.h"

#include <cstdio>
#include <exception>

int main(int count, char** arguments)
{
    if (count != 4) {
        std::puts("content FOLDER OUT CODE: turns content/ into what a file server hands out, and looks whether it has "
                  "the texts that the client's code asks for");
        return 2;
    }
    try {
        content::Faults faults;
        content::Publish(arguments[1], arguments[2], faults, true);
        for (const auto* each : {&faults.All(), &faults.Warnings()})
            for (const std::string& fault : *each)
                std::fprintf(stderr, "%s/%s\n", arguments[1], fault.c_str());
        content::Faults inCode;
        content::CheckTextsOfCode(arguments[3], arguments[1], inCode);
        for (const std::string& fault : inCode.All())
            std::fprintf(stderr, "%s\n", fault.c_str());
        // Warnings are printed but don't count: with two warnings and no fault the exit code is
        // still 0.
        return faults.All().empty() && inCode.All().empty() ? 0 : 1;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
