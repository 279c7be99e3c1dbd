#include "game/net/Probe.h"

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/net/Http.h"

void Probe::PingNetAddress() {
    constexpr float kLongest = 3;
    if (pingUrl.empty() || !Http::IsAllowed(pingUrl))
        return LogInfo("网络信号异常 no address, or an unprotected one");
    HttpRequest request;
    request.method = "GET";
    request.url = pingUrl;
    request.timeout = kLongest;
    Http::Send(std::move(request), [](const HttpAnswer& answer) {
        LogInfo("%s", answer.status > 0 ? "网络连接信号正常" : "网络连接无信号");
    });
}

std::string Probe::GetVesrionMd5Str(const std::string& bundname) {
    std::string text = Store::Text("localversionstr");
    std::erase(text, '\r');
    for (const std::string& line : Split(text, '\n')) {
        auto parts = Split(line, '|');
        if (parts.size() > 1 && parts[0] == bundname)
            return parts[1];
    }
    return "";
}

BundlerVersionList Probe::Bundles() {
    auto list = FromJson<BundlerVersionList>(Store::Text("versioninfo"));
    return list ? *list : BundlerVersionList();
}
