#pragma once

#include "tools/content/Publish.h"
#include "tools/folders/Folders.h"

#include <cstdio>
#include <filesystem>

#include <unistd.h>

// The folder with the game's own content, made once for all tests of the servers and gone with them.
inline const std::filesystem::path& TestContent()
{
    struct Folder {
        const std::filesystem::path path =
            std::filesystem::temp_directory_path() / ("published-" + std::to_string(::getpid()));

        Folder()
        {
            content::Faults faults;
            content::Publish(InSource("content"), path, faults);
            for (const std::string& fault : faults.All())
                std::fprintf(stderr, "content/%s\n", fault.c_str());
        }
        ~Folder() { std::filesystem::remove_all(path); }
    };
    static const Folder folder;
    return folder.path;
}
