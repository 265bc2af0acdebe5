#include "tools/content/Publish.h"

#include <cstdio>
#include <exception>

int main(int count, char** arguments)
{
    if (count != 3) {
        std::puts("content FOLDER OUT: turns content/ into what a file server hands out");
        return 2;
    }
    try {
        content::Faults faults;
        content::Publish(arguments[1], arguments[2], faults);
        for (const std::string& fault : faults.All())
            std::fprintf(stderr, "%s/%s\n", arguments[1], fault.c_str());
        return faults.All().empty() ? 0 : 1;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
