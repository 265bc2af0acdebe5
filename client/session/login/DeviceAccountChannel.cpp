/*
 * Logs in a guest at once: done runs inside Login itself, with "D@" and the device's id.
 */
#include "client/session/login/DeviceAccountChannel.h"

#include "client/session/reports/Monitor.h"
#include "engine/device/Device.h"
#include "engine/object/Object.h"

COMPONENT(DeviceAccountChannel);

void DeviceAccountChannel::Login(LoggedIn done)
{
    Monitor::BeginLogin("Device");
    done(true, {}, "D@" + engine::Device::Id());
}
