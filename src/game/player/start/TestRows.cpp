// What testers see of the network and of loading: the log tells it.

#include "engine/core/Log.h"
#include "game/core/AssetBundleManager.h"
#include "game/net/Downloads.h"
#include "game/net/Platfrom.h"
#include "game/net/Probe.h"
#include "game/ui/TestCtl.h"
#include "game/ui/UITipsManager.h"

static void TellDownloads() {
    LogInfo("downloads: %.0f %%%s", double(Downloads::ReturnLoadProgress() * 100), Downloads::IsLoadFairl() ? ", some failed" : "");
}

// Fetches the legal pages anew; whoever types 0 ends what is under way.
static bool Download(const std::string& typed) {
    if (typed == "0") {
        Downloads::CancelAllRequest();
        TellDownloads();
        return true;
    }
    const std::string& host = Platfrom::Instance().webHost;
    if (host.empty())
        return false;
    for (const char* page : {"v1/index/privacyPolicy", "v1/index/userAgreement"}) {
        HttpRequest request;
        request.method = "GET";
        request.url = host + page;
        Downloads::RemoveHttpList(request.url);
        Downloads::AddToLoadList(std::move(request), [](const HttpAnswer&) { TellDownloads(); });
    }
    return true;
}

static bool Ping(const std::string&) {
    Probe::PingNetAddress();
    return true;
}

static bool TellVersion(const std::string& typed) {
    auto newer = Probe::Bundles().GetMd5ByName(typed);
    std::string digest = newer ? newer->md5num : Probe::GetVesrionMd5Str(typed);
    if (!digest.empty())
        UITipsManager::ShowUiTips(typed + " " + digest);
    return !digest.empty();
}

// One asset of each kind: a figure, a dialog, an item's picture and one of the interface.
static bool LoadPreBundle(const std::string&) {
    for (const char* address : {"fairy.asset", "Dialog/EmailDlg.prefab", "itemIcon/60.png", "UIIcon/touxiang3.png"})
        AssetBundleManager::LoadAssetAsync(address, [=](const std::string& name) {
            LogInfo("%s: %s", address, name.empty() ? "missing" : "loaded");
        });
    return true;
}

static const bool s_rows = TestCtl::Add(61, {"prop/globe", "150660", Download}) && TestCtl::Add(62, {"prop/globe", "150661", Ping}) &&
                           TestCtl::Add(63, {"prop/wrench", "150662", TellVersion}) &&
                           TestCtl::Add(64, {"prop/wrench", "150663", LoadPreBundle});
