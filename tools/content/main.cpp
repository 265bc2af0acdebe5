#include "tools/content/Panels.h"

#include <cstdio>
#include <exception>
#include <string>

// content FOLDER OUT: turns content/ into what a file server hands out.
int main(int count, char** arguments)
{
    if (count != 3) {
        std::puts("content FOLDER OUT");
        return 2;
    }
    try {
        content::Bundles bundles;
        content::Faults faults;
        content::MakePanels(arguments[1], bundles, faults);
        for (const std::string& fault : faults.All())
            std::fprintf(stderr, "%s/%s\n", arguments[1], fault.c_str());
        if (!faults.All().empty()) return 1;
        content::WriteBundles(bundles, arguments[2]);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
