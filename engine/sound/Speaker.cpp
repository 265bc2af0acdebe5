/*
 * Plays samples through OpenAL. MakeSound copies them into a buffer, Start creates a source that
 * plays this buffer, and the source's name serves as the voice's number for Change and Stop. The
 * device is opened by the first call of IsOpen and stays open until the program ends. A 0 stands
 * for no sound or no voice, and the functions that take a number do nothing with it.
 */
#include "engine/sound/Speaker.h"

#include "engine/Log.h"

#include <AL/al.h>
#include <AL/alc.h>

namespace engine::speaker {

namespace {

class Device {
public:
    Device() : device(alcOpenDevice(nullptr)), context(device ? alcCreateContext(device, nullptr) : nullptr)
    {
        isOpen = context && alcMakeContextCurrent(context);
        if (!isOpen) Log::Info("there is no sound device: all runs silently");
        // The volume falls in a straight line between the two distances and stays level outside
        // them: from 1 to 500, half is left at 250.5.
        alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
        alDopplerFactor(0);
    }
    ~Device()
    {
        // A context must not be current when it is destroyed, and it has to go before its device.
        alcMakeContextCurrent(nullptr);
        if (context) alcDestroyContext(context);
        if (device) alcCloseDevice(device);
    }
    bool IsOpen() const { return isOpen; }

private:
    // Must be declared before `context`, whose initialiser uses it.
    ALCdevice* device;
    ALCcontext* context;
    bool isOpen;
};

}

bool IsOpen()
{
    static const Device device;
    return device.IsOpen();
}

uint32_t MakeSound(const Samples& samples)
{
    if (!IsOpen()) return 0;
    ALuint sound = 0;
    alGenBuffers(1, &sound);
    alBufferData(sound, samples.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.values.data(),
                 static_cast<ALsizei>(samples.values.size_bytes()), samples.rate);
    return sound;
}

void DeleteSound(uint32_t sound)
{
    if (sound) alDeleteBuffers(1, &sound);
}

uint32_t Start(uint32_t sound, bool loop, const Voice& voice)
{
    if (!sound) return 0;
    ALuint number = 0;
    // Clears any older error, so that the check below speaks of alGenSources alone.
    alGetError();
    alGenSources(1, &number);
    // The device plays only so many at once: what is too much isn't heard.
    if (alGetError() != AL_NO_ERROR) return 0;
    alSourcei(number, AL_BUFFER, static_cast<ALint>(sound));
    alSourcei(number, AL_LOOPING, loop);
    // Set before playing, so that not even the first moment is heard with default place and
    // volume.
    Change(number, voice);
    alSourcePlay(number);
    return number;
}

void Change(uint32_t number, const Voice& voice)
{
    if (!number) return;
    // A relative source is placed as seen from the listener. With the place 0 it sits right at the
    // listener, wherever that goes, and doesn't fade.
    alSourcei(number, AL_SOURCE_RELATIVE, !voice.hasPlace);
    // Its z points to the back.
    const Vector3 place = voice.hasPlace ? voice.place : Vector3(0);
    alSource3f(number, AL_POSITION, place.x, place.y, -place.z);
    alSourcef(number, AL_REFERENCE_DISTANCE, voice.nearest);
    alSourcef(number, AL_MAX_DISTANCE, voice.farthest);
    alSourcef(number, AL_GAIN, voice.volume);
}

void Stop(uint32_t number)
{
    if (!number) return;
    alSourceStop(number);
    alDeleteSources(1, &number);
}

void SetListener(Vector3 place)
{
    // Turned round in z just as in Change, so that the listener and the voices share one space.
    if (IsOpen()) alListener3f(AL_POSITION, place.x, place.y, -place.z);
}

}
