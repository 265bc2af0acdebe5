/*
 * Records the errors of the current run in one file and uploads that file on request. Init empties
 * the file, writes a description of the device at its head and only then registers the listener,
 * so no report can come before the header. From then on reports arrive on whatever thread logs
 * them, and a lock guards the writer and the counter. The upload reads the file back from disk,
 * and its address doubles as the mark that an upload is running.
 */
#include "client/core/LogHandler.h"

#include "client/core/CommonConfig.h"
#include "client/core/LocalTime.h"
#include "client/core/Session.h"
#include "client/core/SystemInfoConfig.h"
#include "engine/Log.h"
#include "engine/assets/Download.h"
#include "engine/device/Device.h"
#include "engine/draw/Gpu.h"
#include "engine/files/Files.h"

#include <fmt/chrono.h>

#include <fstream>
#include <mutex>
#include <thread>

#include <sys/utsname.h>

// 2097152 bytes, the bound both for recording and for uploading.
static constexpr size_t MostBytes = 2 << 20;
// Indexed by LogHandleType, so the order must follow the enum.
static constexpr const char* TypeNames[] = {"hlp", "pay", "dev", "dwn"};

namespace {

// Lives to the end of the process: other threads may still report something.
struct Recorder {
    std::mutex _lock;
    std::ofstream _writer;
    int32_t _logCount = 0;
    bool _initialized = false;
    std::string _uploadingUrl; // main thread only
};

}

static Recorder& GetRecorder()
{
    static Recorder& recorder = *new Recorder;
    return recorder;
}

static std::filesystem::path LogFile()
{
    return Files::DataFolder() / LogHandler::DEV_LOG;
}

static std::string DescribeDevice()
{
    constexpr const char* ByteOrderMark = "\xEF\xBB\xBF";
    const gpu::Card card = gpu::GetCard();
    utsname system{};
    uname(&system);
    const std::pair<const char*, std::string> lines[] = {
        {"Game Version", CommonConfig::Instance().Version()},
        {"Device Name", system.nodename},
        {"Platform", SystemInfoConfig::GetPlatform()},
        {"OS ", fmt::format("{} {}", system.sysname, system.release)},
        {"Device Model", Device::Model()},
        {"Device Type", SystemInfoConfig::GetPlatform() == "PC_CLIENT" ? "Desktop" : "Handheld"},
        {"CPU Count", std::to_string(std::thread::hardware_concurrency())},
        {"CPU MHZ", std::to_string(Device::Megahertz())},
        {"CPU Name", Device::Processor()},
        {"System Memory", std::to_string(Device::MemoryInMegabytes())},
        {"Gpu Name", card.name},
        {"GPU Vendor", card.maker},
        {"GPU Version", card.version},
        {"GPU Memory", ""}, // no driver tells it in a common way
    };
    std::string text = ByteOrderMark;
    for (const auto& [label, value] : lines)
        text += fmt::format("{}: {}\n", label, value);
    return text;
}

// On the thread that reports.
static void LogCallback(std::string_view message, std::string_view trace, LogLevel level)
{
    if (level < LogLevel::Error) return;
    Recorder& recorder = GetRecorder();
    // std::mutex is not recursive: an error logged while it is held would come back into this
    // function on the same thread.
    const std::scoped_lock lock(recorder._lock);
    // Counted before the size check, so LogCount includes reports that no longer fit into the
    // file.
    recorder._logCount++;
    const std::string report = fmt::format("{:%H:%M:%S}\n{}\n{}\n", LocalTime(), message, trace);
    // A longer file can't be uploaded, and what went wrong first tells most.
    if (static_cast<size_t>(recorder._writer.tellp()) + report.size() > MostBytes) return;
    // Flushed at once: the next thing may be the end of the process.
    recorder._writer << report << std::flush;
}

void LogHandler::Init()
{
    Recorder& recorder = GetRecorder();
    // Later calls end here and so can't truncate a file that is being recorded. The flag also
    // stays set when opening fails, so there is no second try.
    if (std::exchange(recorder._initialized, true)) return;
    std::filesystem::create_directories(Files::DataFolder());
    recorder._writer.open(LogFile(), std::ios::trunc);
    recorder._writer << DescribeDevice() << std::flush;
    // On failure the listener is not registered: nothing is recorded and LogCount stays 0.
    if (!recorder._writer) return Log::Error("Failed create log file, {}", LogFile().string());
    Log::Listen(LogCallback);
}

int32_t LogHandler::LogCount()
{
    const std::scoped_lock lock(GetRecorder()._lock);
    return GetRecorder()._logCount;
}

static void Upload(const std::string& server, const std::string& name, std::string bytes)
{
    const Download::Fields fields{{"action", "level upload"}, {"file", "file"}};
    Log::Info("begin update log");
    Download::PostFile(server + "upload.php", fields, {"file", name, "text/xml", std::move(bytes)}, {},
                       [name](const Download& upload) {
                           // Emptied on success and on failure alike, as UploadLastLog starts
                           // nothing new while an address stands here.
                           GetRecorder()._uploadingUrl.clear();
                           if (upload.Error().empty())
                               Log::Info("{} log file update suceess", name);
                           else
                               Log::Error("Upload log failed, {}", upload.Error());
                       });
}

std::string LogHandler::UploadLastLog(LogHandleType type)
{
    std::string& url = GetRecorder()._uploadingUrl;
    if (!url.empty()) return url;

    const std::string server = CommonConfig::Instance().Get("logUpload", "");
    // Works while the writer still has the file open, because each report was flushed.
    std::optional<std::string> bytes = Files::Read(LogFile());
    if (server.empty() || !bytes) {
        Log::Info("No log to upload");
        return {};
    }
    if (bytes->size() > MostBytes) {
        Log::Info("Too lardge log file");
        return {};
    }
    const int32_t userId = Session::EnterBattleData ? Session::EnterBattleData->userId : 0;
    // Type pay and user 42 on 31 January at 20:05:09 give pay_42_0131_200509.log. The user is 0
    // while there is no battle data.
    const std::string name = fmt::format("{}_{}_{:%m%d_%H%M%S}.log", TypeNames[int(type)], userId, LocalTime());
    // Set before the post starts, because the callback empties it: the other way round, a post
    // that had already ended would leave its address behind and block later uploads.
    url = server + "logs/" + name;
    Upload(server, name, std::move(*bytes));
    return url;
}
