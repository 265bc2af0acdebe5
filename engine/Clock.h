#pragma once

#include <cstdint>

namespace engine {

// The one source of time. It stands still within a frame.
class Clock {
public:
    // Seconds that the last frame took, scaled.
    static float FrameTime();
    static float RealFrameTime();
    // Seconds since the start.
    static double Now();
    static double RealNow();
    // What RealNow would be if the frame began at this moment.
    static double RealMoment();
    static int64_t FrameCount();
    // Whether this moment of Now is there, give or take what adding up frames loses.
    static bool HasCome(double moment);

    // How fast the scaled time runs: 0 stands still.
    static float Scale();
    static void SetScale(float scale);

    // Milliseconds since 1970 (UTC), as the device has it now, also within a frame.
    static int64_t DeviceTime();
    // Milliseconds since some moment, also those that the device has slept. Whoever sets its time doesn't change them.
    static int64_t Elapsed();
    // Minutes that the device's time zone is ahead of UTC now.
    static int DeviceZone() { return DeviceZone(DeviceTime()); }
    // The same at another time, which summer time may have changed.
    static int DeviceZone(int64_t time);

    // A test takes the clock in its hand: time passes only when it says so.
    static void Take(int64_t deviceTime, int deviceZone = 0);
    static void Pass(double seconds);
    // As a player sets the time of his device.
    static void SetDeviceTime(int64_t time);
    // Back to the device's own time, from zero.
    static void Release();

    // The loop calls it once a frame.
    static void BeginFrame();
};

}
