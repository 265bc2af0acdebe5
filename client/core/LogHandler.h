#pragma once

#include <cstdint>
#include <string>

// Why a log is uploaded. The names begin the uploaded files' names.
enum class LogHandleType : int32_t { hlp, pay, dev, dwn };

// Keeps the errors of this run in a file, which players can send to the makers.
class LogHandler {
public:
    static constexpr const char* DEV_LOG = "output.log";

    // Empties the file and begins to record. Once.
    static void Init();
    // Of this run.
    static int32_t LogCount();
    // Gives the address under which the log will stand; empty when there is nothing to upload. One at a time: while an
    // upload runs its address is given again.
    static std::string UploadLastLog(LogHandleType type);
};
