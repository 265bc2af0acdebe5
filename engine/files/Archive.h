#pragma once

#include <cstddef>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

struct zip;

namespace engine {

// A zip archive that came from outside. Its files are read one by one, whole and as they were packed, or not at all.
class Archive {
public:
    // Throws when it is none. The bytes stay where they are and must outlive it.
    explicit Archive(std::string_view bytes);
    explicit Archive(const std::filesystem::path& file);
    Archive(const Archive&) = delete;
    Archive& operator=(const Archive&) = delete;
    ~Archive();

    // Paths, in their order, as UTF-8. Folders may stand among them: they end in "/" and hold nothing.
    const std::vector<std::string>& Names() const { return names; }
    // Throws when the file is damaged.
    std::string Read(size_t index) const;
    // What all files come to: those of a small archive can fill every memory.
    uint64_t CountBytes() const;

private:
    zip* opened = nullptr;
    std::vector<std::string> names;
};

}
