/*
 * Reads zip archives through libzip, from bytes in memory or from a file on disk. Both
 * constructors open the archive for reading only and list its names once, so that a place in Names
 * is also the index Read takes. Read checks the promised size against a limit before it takes
 * memory, then checks that exactly this much comes out.
 */
#include "engine/files/Archive.h"

#include <zip.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace engine {

namespace {

// Larger than any picture, sound or map of ours: a small file can't claim all memory.
constexpr uint64_t LargestFile = 256 << 20;

zip_t* Open(zip_source_t* source, zip_error_t& error)
{
    zip_t* opened = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
    // From here on the archive owns the source. When opening fails it is still ours and has to be
    // freed.
    if (opened) return opened;
    zip_source_free(source);
    // The text belongs to error, so it is copied before error is cleared.
    const std::string reason = zip_error_strerror(&error);
    zip_error_fini(&error);
    throw std::runtime_error("no zip archive: " + reason);
}

std::vector<std::string> NamesIn(zip_t* opened)
{
    std::vector<std::string> names;
    for (int64_t i = 0; i < zip_get_num_entries(opened, 0); i++) {
        const char* name = zip_get_name(opened, uint64_t(i), ZIP_FL_ENC_RAW);
        // A missing name still takes its place, or later names would no longer match their
        // indices.
        names.push_back(name ? name : "");
    }
    return names;
}

}

Archive::Archive(std::string_view bytes)
{
    zip_error_t error{};
    opened = Open(zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error), error);
    names = NamesIn(opened);
}

Archive::Archive(const std::filesystem::path& file)
{
    zip_error_t error{};
    opened = Open(zip_source_file_create(file.c_str(), 0, -1, &error), error);
    names = NamesIn(opened);
}

Archive::~Archive()
{
    // Nothing was changed, so there is nothing to write back.
    zip_discard(opened);
}

uint64_t Archive::CountBytes() const
{
    uint64_t bytes = 0;
    for (size_t i = 0; i < names.size(); i++)
        if (zip_stat_t about; zip_stat_index(opened, i, 0, &about) == 0) bytes += std::min(about.size, LargestFile);
    return bytes;
}

std::string Archive::Read(size_t index) const
{
    zip_stat_t about;
    if (zip_stat_index(opened, index, 0, &about) != 0 || about.size > LargestFile)
        throw std::runtime_error("a packed file is broken or too large");
    std::string read(about.size, '\0');
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(opened, index, 0), zip_fclose);
    // A file shorter than promised fails the first read below; a longer one puts a byte in here
    // and fails the second.
    char beyond;
    // Only a read beyond the end tests the file's check number.
    if (!file || zip_fread(file.get(), read.data(), read.size()) != int64_t(read.size()) ||
        zip_fread(file.get(), &beyond, 1) != 0)
        throw std::runtime_error("a packed file is broken");
    return read;
}

}
