#pragma once

#include "engine/object/Signal.h"

#include <cstdint>
#include <string>

namespace engine {

struct InputEvent;
enum class Key : uint8_t;

// What the client runs on.
class Device {
public:
    // 32 hexadecimal digits, made at the first start and kept apart from the preferences.
    static const std::string& Id();
    // The maker's name of it; "PC" where there is none.
    static std::string Model();
    static int MemoryInMegabytes();
    // The processor's name and its highest frequency; empty and 0 where the system doesn't tell.
    static std::string Processor();
    static int Megahertz();
    // As the system is set: "en" and "US". The country is empty when the system names none.
    static std::string Language();
    static std::string Country();

    // How far a camera reaches into the screen from its side, in pixels. Whoever starts the client knows it.
    static int CutOut;

    // Opens a web page or a store page outside the client. False for any other address, and without a browser.
    static bool Browse(const std::string& address);
    // Keeps the screen from going dark while nobody touches it.
    static void StayAwake(bool awake);

    // True when the client goes to the background, false when it comes back.
    static Signal<bool>& Paused();
    static Signal<>& BackKey();
    // Any other key that isn't typed into a text.
    static Signal<Key>& OtherKey();
    // Before the client ends.
    static Signal<>& Quitting();
    // Ends the client after this frame.
    static void Quit();
    static bool IsQuitting();

    // Whoever reads the window's events passes them on to here.
    static void Handle(const InputEvent& event);
};

}
