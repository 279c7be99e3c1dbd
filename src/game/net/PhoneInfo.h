#pragma once

#include <string>

// The device as every request describes it. The keys are settings; the secret is never sent or logged.
struct PhoneInfo {
    std::string platform, timestamp, drivers = "android", uuid, version, country;
    std::string appkey, app_secret;
    std::string packageName = "mer";
    static PhoneInfo& Instance();
};
