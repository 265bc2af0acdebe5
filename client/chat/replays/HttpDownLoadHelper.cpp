/*
 * Downloads files under a temporary name and gives them their real one once they are whole, so the
 * real name doesn't show up half filled. Two maps, keyed by the final path, hold the shared state:
 * the downloads that run, and the lengths the server has told. Progress comes from the running
 * download or, when there is none, from the size of the partial file and the remembered length.
 * The maps live only as long as the process, while partial files stay on the disk.
 */
#include "client/chat/replays/HttpDownLoadHelper.h"

#include "engine/Log.h"
#include "engine/assets/Download.h"

#include <fmt/format.h>

#include <map>

using std::filesystem::path;

static std::map<path, std::shared_ptr<engine::Download>>& Running()
{
    static std::map<path, std::shared_ptr<engine::Download>> running;
    return running;
}

// Of files whose length was told once, for those that stand still.
static std::map<path, int64_t>& Lengths()
{
    static std::map<path, int64_t> lengths;
    return lengths;
}

static path PartOf(const path& file)
{
    // Appends to the whole name, so 7.zip becomes 7.zip.part; replacing the extension would lose
    // the .zip.
    return path(file) += ".part";
}

static int64_t SizeOf(const path& file)
{
    std::error_code missing;
    const auto size = std::filesystem::file_size(file, missing);
    // A file that is missing counts as empty.
    return missing ? 0 : static_cast<int64_t>(size);
}

// Gives what went wrong, or an empty text.
static std::string Finish(const path& savePath, const engine::Download& download)
{
    std::error_code failure;
    if (download.Error().empty()) {
        std::filesystem::rename(PartOf(savePath), savePath, failure);
        return failure ? failure.message() : "";
    }
    // What is there can't be the beginning of the server's file.
    constexpr int NothingLeft = 416;
    // HTTP status 416 means that the requested range lies outside the file. The part goes, so the
    // next start begins at zero; after other errors it stays to be continued.
    if (download.Status() == NothingLeft) std::filesystem::remove(PartOf(savePath), failure);
    return download.Error();
}

void HttpDownLoadHelper::StartDownLoad(const std::string& url, const path& savePath,
                                       std::function<void(const std::string& error)> ended)
{
    if (IsRunning(savePath)) return;
    // The client was closed, or the player paused it, just as it ended.
    if (const int64_t there = SizeOf(PartOf(savePath)); there > 0 && there == Lengths()[savePath]) {
        // With 5000 of 5000 bytes there, only the rename is left. No request is made, and `ended`
        // runs before this method returns.
        std::error_code failure;
        std::filesystem::rename(PartOf(savePath), savePath, failure);
        return ended(failure ? failure.message() : "");
    }
    Running()[savePath] =
        engine::Download::Get(url, {.file = PartOf(savePath)}, [savePath, ended](engine::Download& download) {
            // The copy keeps the download alive after its map entry is erased, as Finish still
            // reads it. The entry goes before `ended` is called, which therefore finds the file no
            // longer running.
            const auto kept = Running()[savePath];
            Running().erase(savePath);
            const std::string error = Finish(savePath, download);
            if (!error.empty()) engine::Log::Info("{} is not there: {}", savePath.string(), error);
            if (ended) ended(error);
        });
}

void HttpDownLoadHelper::PauseDownLoad(const path& savePath)
{
    const auto found = Running().find(savePath);
    if (found == Running().end()) return;
    // Once the entry is erased, GetProgress has only this number for the whole. A length of 0 is
    // unknown and mustn't replace a known one.
    if (const int64_t told = found->second->Size(); told > 0) Lengths()[savePath] = told;
    found->second->Cancel();
    Running().erase(found);
}

void HttpDownLoadHelper::Delete(const path& savePath)
{
    PauseDownLoad(savePath);
    std::error_code missing;
    std::filesystem::remove(savePath, missing);
    std::filesystem::remove(PartOf(savePath), missing);
}

bool HttpDownLoadHelper::IsThere(const path& savePath)
{
    return SizeOf(savePath) > 0;
}

bool HttpDownLoadHelper::IsRunning(const path& savePath)
{
    return Running().contains(savePath);
}

HttpDownLoadHelper::Progress HttpDownLoadHelper::GetProgress(const path& savePath)
{
    const auto found = Running().find(savePath);
    if (found != Running().end()) return {found->second->Received(), found->second->Size()};
    // An unknown path gets an entry of 0 here, which reads as a length not known.
    return {SizeOf(PartOf(savePath)), Lengths()[savePath]};
}

void HttpDownLoadHelper::GetLength(const std::string& url, const path& savePath,
                                   std::function<void(int64_t length)> told)
{
    engine::Download::Head(url, [savePath, told = std::move(told)](engine::Download& download) {
        const int64_t length = download.Error().empty() ? download.Size() : 0;
        Lengths()[savePath] = length;
        told(length);
    });
}

std::string HttpDownLoadHelper::GetFileSize(int64_t bytes)
{
    if (bytes < 1024) return fmt::format("{}B", bytes);
    const char* unit = "KMGT";
    // 5242880 bytes are 5120 K, which is divided once more and gives 5.00M. The check of the next
    // letter stops at T, however large the number.
    double size = static_cast<double>(bytes) / 1024;
    for (; size >= 1024 && unit[1]; size /= 1024)
        unit++;
    return fmt::format("{:.2f}{}", size, *unit);
}
