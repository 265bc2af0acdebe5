/*
 * Keeps the frame's time, both scaled and real, and reads the device's clocks. BeginFrame measures
 * the step since the last frame and adds it to the sums, which the getters hand out unchanged
 * until the next call. Once Take is called, the moments come from `passed` and the given device
 * time, and Pass moves them on; Release goes back to the system's clocks.
 */
#include "engine/Clock.h"

#include <chrono>
#include <ctime>

namespace engine {

namespace {

using Steady = std::chrono::steady_clock;

struct State {
    double now = 0;
    double real = 0;
    float frame = 0;
    float realFrame = 0;
    float scale = 1;
    int64_t count = 0;

    // Of the device's own clock.
    Steady::time_point begin = Steady::now();

    // In a test's hand.
    bool taken = false;
    // Seconds added by Pass. RealMoment, DeviceTime and Elapsed all build on it, so they move
    // together.
    double passed = 0;
    int64_t begun = 0;
    int64_t deviceTime = 0;
    int deviceZone = 0;
};

State clock;

}

double Clock::RealMoment()
{
    return clock.taken ? clock.passed : std::chrono::duration<double>(Steady::now() - clock.begin).count();
}

float Clock::FrameTime()
{
    return clock.frame;
}

float Clock::RealFrameTime()
{
    return clock.realFrame;
}

double Clock::Now()
{
    return clock.now;
}

double Clock::RealNow()
{
    return clock.real;
}

int64_t Clock::FrameCount()
{
    return clock.count;
}

bool Clock::HasCome(double moment)
{
    // The margin is a microsecond: steps of 0.1 added up may stop just short of 1.
    return clock.now >= moment - 1e-6;
}

float Clock::Scale()
{
    return clock.scale;
}

void Clock::SetScale(float scale)
{
    // Negative scales and NaN both fail the comparison and become 0, so scaled time can't run
    // backwards.
    clock.scale = scale > 0 ? scale : 0;
}

int64_t Clock::DeviceTime()
{
    using namespace std::chrono;
    if (clock.taken) return clock.deviceTime + int64_t(clock.passed * 1000);
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int64_t Clock::Elapsed()
{
    if (clock.taken) return clock.begun + int64_t(clock.passed * 1000);
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return int64_t{time.tv_sec} * 1000 + time.tv_nsec / 1000000;
}

int Clock::DeviceZone(int64_t time)
{
    if (clock.taken) return clock.deviceZone;
    const auto seconds = static_cast<time_t>(time / 1000);
    tm local{};
    localtime_r(&seconds, &local);
    // tm_gmtoff is in seconds east of UTC: 3600 gives 60.
    return int(local.tm_gmtoff / 60);
}

void Clock::Take(int64_t deviceTime, int deviceZone)
{
    // Fields not named here take their defaults, so frame count, sums and scale start again too.
    clock = State{.taken = true, .begun = deviceTime, .deviceTime = deviceTime, .deviceZone = deviceZone};
}

void Clock::Pass(double seconds)
{
    clock.passed += seconds;
}

void Clock::SetDeviceTime(int64_t time)
{
    // Shifts the base by the difference: with base 1000 and 2 seconds passed, the time is 3000;
    // setting 10000 makes the base 8000. `begun` stays, and so Elapsed doesn't jump.
    clock.deviceTime += time - DeviceTime();
}

void Clock::Release()
{
    clock = State{};
}

void Clock::BeginFrame()
{
    // Real time is the sum of the steps so far, so a long pause between frames arrives as one long
    // step.
    const double step = RealMoment() - clock.real;
    clock.real += step;
    clock.realFrame = float(step);
    clock.frame = float(step * clock.scale);
    clock.now += step * clock.scale;
    clock.count++;
}

}
