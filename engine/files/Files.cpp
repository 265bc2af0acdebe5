/*
 * Finds the program's folders, checks names from outside, and reads and writes files whole. Write
 * first puts the bytes into a new file beside the target and waits until the disk has them; only
 * then does it rename that file over the old one, so a reader meets either the old content or the
 * new.
 */
#include "engine/files/Files.h"

#include "engine/Log.h"

#include <SDL_filesystem.h>
#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <fstream>
#include <memory>

namespace engine {

namespace {

std::filesystem::path dataFolder = ".";

bool WriteAll(int file, std::string_view bytes)
{
    while (!bytes.empty()) {
        // write may take only a part, so the loop goes on with the rest. EINTR means that a signal
        // came before anything was written.
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        bytes.remove_prefix(size_t(written));
    }
    // Without this, a crash soon after the rename could leave the new name with bytes missing.
    return fsync(file) == 0;
}

}

const std::filesystem::path& Files::DataFolder()
{
    return dataFolder;
}

void Files::SetDataFolder(std::filesystem::path folder)
{
    dataFolder = std::move(folder);
}

std::filesystem::path Files::FolderOf(const std::string& program)
{
    const std::unique_ptr<char, void (*)(void*)> own(SDL_GetPrefPath(nullptr, program.c_str()), SDL_free);
    // It ends in a slash, behind which the path would have another part.
    return own ? std::filesystem::path(own.get()).parent_path() : ".";
}

std::optional<std::filesystem::path> Files::Inside(const std::filesystem::path& folder, std::string_view name)
{
    const std::filesystem::path path(name);
    // Whole parts are compared below: "a/../b" is refused even though it would stay inside, while
    // "a..b" passes.
    if (name.empty() || name.find('\0') != name.npos || name.find('\\') != name.npos || path.is_absolute()) return {};
    for (const auto& part : path)
        if (part == "..") return {};
    // Turns down "a/" and "a/.", which name a folder.
    if (!path.has_filename() || path.filename() == ".") return {};
    return folder / path;
}

std::optional<std::string> Files::Read(const std::filesystem::path& file)
{
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(file, error);
    if (error) return {};
    std::ifstream stream(file, std::ios::binary);
    if (!stream) return {};
    std::string bytes(size, '\0');
    stream.read(bytes.data(), std::streamsize(size));
    if (stream.bad()) return {};
    // Those in which the system tells of itself promise more than they hold.
    bytes.resize(size_t(stream.gcount()));
    return bytes;
}

bool Files::Write(const std::filesystem::path& file, std::string_view bytes, bool secret)
{
    static std::atomic<int> count = 0;
    std::error_code error;
    // A failure isn't looked at here: without the folder, open fails below.
    std::filesystem::create_directories(file.parent_path(), error);
    std::filesystem::path beside = file;
    // Process number and count keep writers apart: the first write of map.dat in process 812 goes
    // to map.dat.812-1.new.
    beside += fmt::format(".{}-{}.new", getpid(), ++count);

    const int opened = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, secret ? 0600 : 0644);
    bool written = opened >= 0 && WriteAll(opened, bytes);
    // close stands first so that it also runs after a failed write.
    if (opened >= 0) written = close(opened) == 0 && written;
    // A rename replaces the old file in one step only within one file system, hence the new file
    // in the same folder.
    if (written) std::filesystem::rename(beside, file, error);
    if (written && !error) return true;
    Log::Error("{} could not be written: {}", file.string(), error ? error.message() : std::strerror(errno));
    std::filesystem::remove(beside, error);
    return false;
}

}
