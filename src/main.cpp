/*
 * Starts the game on a desktop and takes it down again. Settings come first, since the window, the
 * server and the device are made from them; then device, texts and network are joined to the
 * engine, and only then the scene loads and App::Run() takes over. Without a server in the
 * settings the game starts one of its own and writes its address back into them, where the network
 * setup finds it. After the loop things end in a fixed order: network, app, device.
 */
#include <cstdio>
#include <cstdlib>

#include "device/DesktopDevice.h"
#include "engine/app/App.h"
#include "engine/assets/Layouts.h"
#include "engine/core/DeviceClock.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "engine/input/Input.h"
#include "game/Settings.h"
#include "game/Words.h"
#include "game/core/CommonUtils.h"
#include "game/core/LastSeen.h"
#include "game/core/rows/ItemRows.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/net/Probe.h"
#include "game/ui/BackKey.h"
#include "server/ApiServer.h"
#include "server/Database.h"

static DesktopSettings DeviceSettings(const GameSettings& settings) {
    DesktopSettings device;
    device.folder = settings.folder;
    device.platformSecret = settings.platformSecret;
    device.Read(settings.device);
    return device;
}

static std::unique_ptr<Device> MakeDevice(const GameSettings& settings) {
    auto device = std::make_unique<DesktopDevice>(DeviceSettings(settings));
    // Signing in needs the game's server, so the device is handed a function for it. An answer
    // without a record becomes an empty JSON object, so that answered() gets JSON either way.
    device->signInAtServer = [](const std::string& account, const std::string& proof, const auto& answered) {
        NetManager::Ask<LoginInfo>("v2/token/oauth", ToJson(LoginUserInfo{.sdk_id = account, .sdk_token = proof}), NetHeaders::Common,
                                   [answered](NetResult, const Rec<LoginInfo>& info) { answered(info ? ToJson(*info) : "{}"); });
    };
    return device;
}

// Without a display a new player's opening is played unseen, so that there is something to look at.
static bool OpenWindow(GameSettings& settings) {
    // Wayland's library calls it an error when nobody has said where a display would be. An address without one is silence.
    if (!std::getenv("XDG_RUNTIME_DIR"))
        setenv("WAYLAND_DISPLAY", "/dev/null", 0);
    if (App::Open(settings.app))
        return true;
    // It was without a display already, so a second try would differ in nothing.
    if (settings.app.headless)
        return false;
    std::printf("There is no display here: playing the opening without one.\n");
    // These changes stay in the caller's settings, so main() goes on with them too.
    settings.app.headless = true;
    settings.KeepNothing();
    settings.app.script = std::string(CONTENT) + "/scripts/opening.txt";
    return App::Open(settings.app);
}

// A damaged file of its progress is put aside: the player's own is on the device. Where none can be written it only tells what
// it knows.
static void StartOwnServer(ApiServer& server, GameSettings& settings) {
    ServerSettings own;
    own.database = settings.folder.empty() ? "" : settings.folder + "/server.db";
    own.isInGame = true;
    own.now = [] { return int64_t(DeviceClock::Now()); };
    own.diskIsFull = Store::Failing();
    own.reserve = 0;  // nobody else plays here
    own.content = settings.app.content + "/server";
    own.appkey = settings.appkey;
    own.appSecret = settings.appSecret;
    own.platformSecret = settings.platformSecret;
    own.priceKey = settings.priceKey;
    own.priceSecret = settings.priceSecret;
    own.testAccount = settings.testAccount;
    own.testKey = settings.testKey;
    // Up to three starts: with the file as it is, with it put aside, and at last as if the disk
    // were full. SetAside() is reached only when the first start fails, and the last one only when
    // that way has failed too.
    bool runs = server.Start(own) || (Database::SetAside(own.database) && server.Start(own));
    own.diskIsFull = true;
    // If even this start fails, the server's address stays empty.
    if (runs || server.Start(own))
        settings.server = server.Address();
    if (settings.webHost.empty())
        settings.webHost = settings.server;
}

int main(int count, char** arguments) {
    GameSettings settings;
    settings.app.title = "Fablemere";
    settings.app.content = CONTENT;
    settings.app.assets = ASSETS;
    if (!GameSettings::Read(count, arguments, settings))
        return 2;
    settings.ReadKeys();
    if (!OpenWindow(settings))
        return 1;
    if (!Layouts::SceneExists(settings.scene)) {
        std::fprintf(stderr, "There is no scene called \"%s\".\n", settings.scene.c_str());
        App::Close();
        return 2;
    }
    LastSeen::Begin(BUILT);

    // Lives until main() returns, so it can still answer while NetManager finishes.
    ApiServer server;
    // Has to come before SetServer(), which needs the address that this fills in; the web host and
    // the ping address can fall back on it too.
    if (settings.server.empty())
        StartOwnServer(server, settings);
    Device::Use(MakeDevice(settings));
    App::EachFrame([] { Device::Current()->Step(); });
    // From here to Scene::Load() things are set that the first scene should find in place.
    Layouts::SetTexts(CommonUtils::SetLanguageText);
    Label::SetSpriteNames([](const std::string& id) { return ItemRows::IconOf(id); });
    NetManager::SetServer(settings.server, settings.appkey, settings.appSecret);
    NetManager::SetPriceKeys(settings.priceKey, settings.priceSecret);
    NetManager::SetTestAccount(settings.testAccount, settings.testKey);
    Platfrom::Instance().webHost = settings.webHost;
    Platfrom::Instance().socialLink = settings.socialLink;
    Probe::pingUrl = settings.pingUrl.empty() ? settings.server : settings.pingUrl;
    Input::OnBack(BackKey::Press);
    AdManager::Listen();
    NetManager::Listen();
    Scene::Load(settings.scene);
    AddGameWords(server);
    int result = App::Run();
    NetManager::Finish(2);
    App::Close();
    Device::Use(nullptr);
    return result;
}
