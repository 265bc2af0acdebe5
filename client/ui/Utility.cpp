/*
 * Turns seconds into short texts, builds version texts and fills the clipboard. Both time methods
 * deal with zero and less themselves, then share TimeLeft for days and hours and hand it a
 * function for what is shorter than an hour.
 */
#include "client/ui/Utility.h"

#include "client/core/CommonConfig.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/time/TimeSpan.h"
#include "client/core/time/TimeText.h"
#include "engine/Log.h"
#include "engine/draw/Window.h"

#include <fmt/format.h>

// With the two largest parts. What is shorter than an hour is the caller's.
static std::string TimeLeft(double seconds, std::string (*ofMinutes)(const TimeSpan&))
{
    // Asked before the conversion, because llround gives no dependable result for what does not
    // fit its type.
    if (TimeSpan::IsTooLong(seconds)) {
        Log::Error("Nobody waits for {} seconds.", seconds);
        return "NA";
    }
    const TimeSpan time = TimeSpan::OfMilliseconds(std::llround(seconds * 1000));
    // Only neighbouring parts are shown and smaller ones dropped: 93900 seconds are 1D2H without
    // the 5 minutes, and 86700 seconds are just 1D.
    if (time.Days() > 0)
        return time.Hours() == 0 ? TimeText({{time.Days(), 'D'}}) : TimeText({{time.Days(), 'D'}, {time.Hours(), 'H'}});
    if (time.Hours() > 0)
        return time.Minutes() == 0 ? TimeText({{time.Hours(), 'H'}})
                                   : TimeText({{time.Hours(), 'H'}, {time.Minutes(), 'M'}});
    return ofMinutes(time);
}

std::string Utility::SecondsToTimeLeftString(double seconds)
{
    // Put as a negation so that NaN ends here as well.
    if (!(seconds > 0)) return "--";
    return TimeLeft(seconds, [](const TimeSpan& time) {
        return time.Minutes() == 0 ? TimeText({{time.Seconds(), 'S'}})
                                   : TimeText({{time.Minutes(), 'M'}, {time.Seconds(), 'S'}});
    });
}

std::string Utility::SecondsToTimeLeftMinuteString(double seconds)
{
    if (!(seconds > 0)) return "";
    return TimeLeft(seconds, [](const TimeSpan& time) {
        // Less than a whole minute reads <1M, and 150 seconds read 2M, as the seconds are dropped.
        return time.Minutes() == 0 ? "<" + TimeText({{1, 'M'}}) : TimeText({{time.Minutes(), 'M'}});
    });
}

static std::string WithPictures(const std::string& version)
{
    return fmt::format("V{} {}", version, ResourceLoader::IsHD() ? "HD" : "LD");
}

std::string Utility::GetBundleVersion()
{
    return WithPictures(CommonConfig::Instance().Version());
}

std::string Utility::GetDisplayVersion()
{
    return WithPictures(CommonConfig::Instance().DisplayVersion());
}

void Utility::CopyToClipborad(const std::string& text)
{
    // Without a current window the text goes nowhere.
    if (Window* window = Window::Current()) window->SetClipboard(text);
}
