/*
 * Gathers how the game was started into one GameSettings: Read starts from the player's usual
 * folder, lets the command line overrule it, and derives the progress path from the result.
 * ReadKeys comes after that, because the folder decides whether the keys are kept in a file or
 * made for this run alone. An empty folder stands for keeping nothing, and both steps respect it.
 */
#include "game/Settings.h"

#include <sys/stat.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "engine/assets/Layouts.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "game/core/CommondInfo.h"

constexpr const char* kHelp =
    "fablemere [options]\n"
    "  --headless            without a window, in stepped time\n"
    "  --plain               the same without the graphics library\n"
    "  --script FILE         plays the lines of a file, or of a pipe as they come (src/engine/app/Script.h tells the words)\n"
    "  --data FOLDER         where progress is kept; \"none\" keeps nothing\n"
    "  --server ADDRESS      an API server other than the game's own\n"
    "  --device A=B,C=D      how the device's stand-in behaves (src/device/DesktopDevice.h)\n"
    "  --size 1624x750       of the window\n"
    "  --scene NAME          begins there, for a look at it\n"
    "  --silent              no sound\n"
    "  --log                 tells what it does\n"
    "  --test                the same, with the testers' panel on each map\n";

// getenv gives null for an unset variable, which a std::string can't be built from. Unset and
// empty thus look the same to the callers.
static std::string Environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

static std::string PlayerFolder() {
    std::string base = Environment("XDG_DATA_HOME");
    if (base.empty())
        base = Environment("HOME") + "/.local/share";
    return base + "/fablemere";
}

// Such as 1624x750
static bool ReadSize(const std::string& text, AppOptions& app) {
    const auto size = Split(text, 'x');
    // "1624x750" gives 1624 and 750. A lone "1624" would fill both fields, so the count of parts
    // is checked as well as the signs. The fields are written even when the answer is false.
    app.width = ToInt(size.front());
    app.height = ToInt(size.back());
    return size.size() == 2 && app.width > 0 && app.height > 0;
}

// Stops at the first word it can't use and prints the help; settings may then be half filled.
bool GameSettings::Read(int count, char** arguments, GameSettings& settings) {
    settings.folder = PlayerFolder();
    bool isClear = true;
    for (int i = 1; i < count && isClear; ++i) {
        std::string word = arguments[i];
        // An empty variable leaves nothing, or the next option in its place.
        auto next = [&] {
            // Moves i on, so the loop doesn't take the value for an option. In "--data --log" the
            // value would be "--log", which is refused.
            std::string value = i + 1 < count ? arguments[++i] : "";
            isClear = !value.empty() && !value.starts_with("--");
            return value;
        };
        if (word == "--headless") {
            settings.app.headless = true;
        } else if (word == "--plain") {
            settings.app.headless = settings.app.plain = true;
        } else if (word == "--script") {
            settings.app.script = next();
            Layouts::checks = true;
        } else if (word == "--data") {
            settings.folder = next();
        } else if (word == "--server") {
            settings.server = next();
            if (!settings.server.ends_with('/'))
                settings.server += '/';
        } else if (word == "--device") {
            settings.device = next();
        } else if (word == "--size") {
            isClear = ReadSize(next(), settings.app);
        } else if (word == "--scene") {
            settings.scene = next();
        } else if (word == "--silent") {
            settings.app.silent = true;
        } else if (word == "--log" || word == "--test") {
            SetLogInfo(true);
            Layouts::checks = true;
            // With |= a later --log doesn't take back an earlier --test.
            CommondInfo::isintest |= word == "--test";
        } else {
            isClear = false;
        }
    }
    if (!isClear) {
        std::fputs(kHelp, stderr);
        return false;
    }
    // Decided after the loop, before a folder would be made on the disk.
    if (settings.folder == "none") {
        settings.KeepNothing();
        return true;
    }
    // With an error code the call doesn't throw, and a folder that is there already is no error.
    std::error_code error;
    std::filesystem::create_directories(settings.folder, error);
    settings.app.store = settings.folder + "/progress";
    return true;
}

void GameSettings::KeepNothing() {
    folder.clear();
    app.store.clear();
}

void GameSettings::ReadKeys() {
    appkey = Environment("FABLEMERE_APPKEY");
    appSecret = Environment("FABLEMERE_APP_SECRET");
    platformSecret = Environment("FABLEMERE_PLATFORM_SECRET");
    priceKey = Environment("FABLEMERE_PRICE_KEY");
    priceSecret = Environment("FABLEMERE_PRICE_SECRET");
    testAccount = ToInt(Environment("FABLEMERE_TEST_ACCOUNT"));
    testKey = Environment("FABLEMERE_TEST_KEY");
    webHost = Environment("FABLEMERE_WEB_HOST");
    socialLink = Environment("FABLEMERE_SOCIAL_LINK");
    pingUrl = Environment("FABLEMERE_PING_URL");
    // The app secret alone decides. With it the other keys stay as the environment gave them, even
    // if empty; without it all three are replaced below, an appkey from the environment too.
    if (!appSecret.empty())
        return;
    std::string file = folder + "/keys", text;
    // An empty folder is tested first, so no "/keys" at the root is touched. A file with fewer
    // than three lines counts as none, and new keys replace it.
    if (folder.empty() || !ReadFile(file, text) || Split(text, '\n').size() < 3) {
        text = RandomHex(13) + "\n" + RandomHex(19) + "\n" + RandomHex(32);
        if (!folder.empty()) {
            // The mask takes all rights from group and others when the file is created. It holds
            // for the whole process, so the former one is put back at once.
            mode_t before = umask(077);
            WriteFile(file, text);
            umask(before);
        }
    }
    auto lines = Split(text, '\n');
    appkey = lines[0];
    appSecret = lines[1];
    platformSecret = lines[2];
}
