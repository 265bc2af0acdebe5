/*
 * Forks the process so that parent and child no longer share their places in files opened for
 * reading. The places are noted before the fork; the child then opens each file anew, seeks to its
 * place and puts it under the old number.
 */
#include "trial/Copy.h"

#include <filesystem>
#include <string>
#include <vector>

#include <fcntl.h>
#include <unistd.h>

struct OpenFile {
    int number;
    off_t place;
};

static std::vector<OpenFile> FindOpenFiles()
{
    std::vector<OpenFile> files;
    std::error_code error;
    for (const auto& each : std::filesystem::directory_iterator("/proc/self/fd")) {
        const int number = std::stoi(each.path().filename());
        const bool isRead = (fcntl(number, F_GETFL) & O_ACCMODE) == O_RDONLY;
        // This also leaves out the descriptor of the directory that is being walked.
        if (isRead && std::filesystem::is_regular_file(each, error))
            files.push_back({number, lseek(number, 0, SEEK_CUR)});
    }
    return files;
}

pid_t CopyProcess()
{
    const std::vector<OpenFile> files = FindOpenFiles();
    const pid_t copy = fork();
    if (copy != 0) return copy;
    for (const OpenFile& file : files) {
        // Not by its name, under which another copy may have put a new one.
        const int own = open(("/proc/self/fd/" + std::to_string(file.number)).c_str(), O_RDONLY | O_CLOEXEC);
        // dup3 replaces the shared descriptor under the same number, so code that holds the number
        // reads on unchanged. _exit leaves out the exit handlers and buffers inherited from the
        // parent.
        if (own < 0 || lseek(own, file.place, SEEK_SET) < 0 || dup3(own, file.number, O_CLOEXEC) < 0) _exit(1);
        close(own);
    }
    return copy;
}
