/*
 * Answers a login at once with success and the device's id behind "D@".
 */
#include "client/session/DeviceAccountChannel.h"

#include "engine/device/Device.h"
#include "engine/object/Object.h"

COMPONENT(DeviceAccountChannel);

void DeviceAccountChannel::Login(LoggedIn done)
{
    done(true, {}, "D@" + engine::Device::Id());
}
