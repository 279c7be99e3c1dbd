#include "game/core/Language.h"

#include <map>

#include "engine/data/Store.h"
#include "engine/draw/Glyphs.h"
#include "game/core/GameData.h"

// A phone's code may have been stored by a game that didn't know it yet. Those that nobody knows stay as they are, and show English.
static std::string OwnCode(const std::string& code) {
    static const std::map<std::string, std::string> kCodes{{"ja", "ry"}, {"zh", "cn"}, {"de", "dy"},  {"fr", "fy"},
                                                           {"ko", "hy"}, {"it", "yy"}, {"pt", "pty"}, {"es", "xby"}};
    auto known = kCodes.find(code);
    return known == kCodes.end() ? code : known->second;
}

void Language::Choose(const std::string& code) {
    Store::SetText("language", OwnCode(code));
    Recall();
}

void Language::Recall() {
    const std::string stored = Store::Text("language");
    std::string& current = GameData::Instance().currentLanguage;
    current = stored.empty() ? "en" : OwnCode(stored);
    Glyphs::SetLanguage(current);
}
