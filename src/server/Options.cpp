/*
 * Turns the words behind the program's name into settings, starting from defaults that options
 * overwrite. Words are read from the left; the first one without "--" begins the command and takes
 * all the rest with it, so options must stand before it. An option that is unknown or lacks its
 * value makes the whole result empty.
 */
#include "server/Options.h"

#include <cstdlib>

std::optional<Options> ReadOptions(const std::vector<std::string>& words) {
    Options options;
    ServerSettings& settings = options.settings;
    settings.port = 8080;
    settings.content = "content/server";
    settings.database = "fablemere-server.db";
    for (auto word = words.begin(); word != words.end(); ++word) {
        if (!word->starts_with("--")) {
            options.command.assign(word, words.end());
            break;
        }
        if (*word == "--all-events") {
            settings.allEvents = true;
        } else if (*word == "--test-users") {
            settings.testUsers = true;
        } else if (word + 1 == words.end() || word[1].empty() || word[1].starts_with("--")) {
            return std::nullopt;  // an empty variable leaves nothing, or the next option in its place
        } else if (*word == "--port") {
            settings.port = std::atoi((++word)->c_str());
        } else if (*word == "--address") {
            settings.address = *++word;
            // Others append to the address directly, as PictureFolder does with "pictures/".
            if (!settings.address.ends_with('/'))
                settings.address += '/';
        } else if (*word == "--database") {
            settings.database = *++word;
        } else if (*word == "--content") {
            settings.content = *++word;
        } else if (*word == "--offer-update") {
            settings.version = *++word;
            settings.offerUpdate = true;
        } else {
            return std::nullopt;
        }
    }
    return options;
}
