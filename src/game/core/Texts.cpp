/*
 * Finds the text for a number in the column of the player's language. Current picks the language
 * each time it is asked, s_texts holds all texts of one column, and Of drops them when the
 * language has changed since its last call. WithSprites builds on Of and turns item ids inside a
 * text into pictures.
 */
#include "game/core/Texts.h"

#include <array>
#include <utility>

#include "engine/core/Strings.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/TextsIn.h"

namespace {
struct Language {
    const char* code;
    std::string LanguageInfo::*column;
    const char* country;
};
}
// English has to stay second: Current falls back on kLanguages[1].
static constexpr std::array<Language, 10> kLanguages{{{"cn", &LanguageInfo::zhongwen, "CN"},
                                                      {"en", &LanguageInfo::yingwen, "GB"},
                                                      {"dy", &LanguageInfo::deyu, "DE"},
                                                      {"ry", &LanguageInfo::riyu, "JP"},
                                                      {"ft", &LanguageInfo::fanti, "TW"},
                                                      {"fy", &LanguageInfo::fayu, "FR"},
                                                      {"hy", &LanguageInfo::hanyu, "KR"},
                                                      {"yy", &LanguageInfo::Italian, "IT"},
                                                      {"pty", &LanguageInfo::putaoya, "PT"},
                                                      {"xby", &LanguageInfo::xibanya, "ES"}}};

// English for every other code.
static const Language& Current() {
    std::string code = PlayerView::Now().language();
    for (const Language& language : kLanguages)
        if (code == language.code)
            return language;
    return kLanguages[1];
}

static FromTables<Dict<int, std::string>> s_texts([] { return TextsIn(Current().column); });

std::string Texts::Of(int id) {
    static const Language* s_language = nullptr;
    // std::exchange stores the new language and gives back the old one. Comparing addresses is
    // enough, because Current returns entries of the one static array.
    if (const Language* now = &Current(); std::exchange(s_language, now) != now)
        s_texts.Forget();
    const std::string* text = s_texts().Find(id);
    return text ? *text : "1";
}

std::string Texts::WithSprites(int id, const std::string& param1) {
    std::string text;
    for (std::string piece : Split(Of(id), '|')) {
        // "Use |10811|" turns the number into a picture. The word param1 is replaced only if an
        // item was given; otherwise it stays in the text as it is.
        bool given = piece == "param1" && !param1.empty();
        if (given)
            piece = param1;
        text += given || IsInt(piece) ? Sprite(piece) : piece;
    }
    return text;
}

std::string Texts::GetSysLanguage() { return Current().country; }
