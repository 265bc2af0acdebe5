#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <variant>

// What a report tells beside its name.
struct ReportTime {
    int64_t milliseconds = 0; // since 1970, as players read the servers' calendar
    bool operator==(const ReportTime&) const = default;
};
using ReportValue = std::variant<int32_t, int64_t, bool, std::string, ReportTime>;
using ReportValues = std::map<std::string, ReportValue>;

// The service that learns what players do. This plain form keeps nothing and sends nothing; a build that has one
// derives from it.
class AnalyticsService {
public:
    virtual ~AnalyticsService() = default;
    static AnalyticsService& Instance();
    // None takes it away again.
    static void Set(AnalyticsService* service);

    // Each time the client starts anew, with the address that receives the reports and the device's time zone in
    // minutes.
    virtual void Start(const std::string&, const std::string&, int32_t) {}
    // Events that the service notices by itself.
    enum Automatic { AppStart = 1, AppEnd = 2, AppCrash = 16, AppInstall = 32 };
    virtual void TrackAutomatically(int32_t) {}
    virtual void SetAccountId(const std::string&) {}
    virtual void SetUserProperties(const ReportValues&) {}
    // They go with every later event.
    virtual void SetSuperProperties(const ReportValues&) {}
    virtual void CalibrateTime(int64_t) {} // milliseconds since 1970
    virtual void Track(const std::string&, const ReportValues&) {}
};

// The social service, which learns of a few milestones.
class FacebookManager {
public:
    virtual ~FacebookManager() = default;
    static FacebookManager& Instance();
    static void Set(FacebookManager* service);

    virtual void LogAppEvent(const std::string&, std::optional<float>, const std::optional<ReportValues>&) {}
};
