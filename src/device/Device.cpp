/*
 * Holds the program's one current device; Use destroys the one before.
 */
#include "device/Device.h"

static std::unique_ptr<Device> s_device;

Device* Device::Current() { return s_device.get(); }

void Device::Use(std::unique_ptr<Device> device) { s_device = std::move(device); }
