/*
 * Reads the texts from all CSV files of one folder and joins them into one dictionary by id. One
 * path keeps whole records with every language for TextRows, the other builds a dictionary of a
 * single language for whoever calls TextsIn. Both go through ReadTexts, so they treat duplicates
 * and unreadable rows alike.
 */
#include "game/core/rows/TextRows.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "engine/data/Files.h"
#include "game/core/rows/TextsIn.h"

static std::vector<std::filesystem::path> TextFiles() {
    std::vector<std::filesystem::path> files;
    // With an error code, a folder that can't be opened gives no files instead of an exception.
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder() + "/texts", none))
        if (file.path().extension() == ".csv")
            files.push_back(file.path());
    // A directory is listed in no certain order; sorting settles which of two equal ids comes
    // first and wins.
    std::sort(files.begin(), files.end());
    return files;
}

// The language table is written by many hands: every file of content/texts is a part of it.
template <class Value, class Take>
static Dict<int, Value> ReadTexts(Take take) {
    Dict<int, Value> all;
    RowPlaces places;
    std::vector<int> ids;
    for (const auto& file : TextFiles())
        for (const auto& text : ReadTable<LanguageInfo>(file.string(), &places)) {
            // Noted before any row is skipped, so that ids and places keep the same numbering.
            ids.push_back(text->id);
            if (text->yingwen.empty())  // its file couldn't be understood
                continue;
            if (!all.Has(text->id)) {
                all[text->id] = take(text);
                continue;
            }
            // With ids 7, 9, 7 the warning names place 2 and, as the first, place 0.
            const size_t first = size_t(std::ranges::find(ids, text->id) - ids.begin());
            WarnTwice(places.Of(ids.size() - 1) + ": text " + std::to_string(text->id), places.Of(first));
        }
    return all;
}

static FromTables<Dict<int, Rec<LanguageInfo>>> s_texts([] {
    return ReadTexts<Rec<LanguageInfo>>([](const Rec<LanguageInfo>& text) { return text; });
});

Dict<int, std::string> TextsIn(std::string LanguageInfo::*language) {
    // The string can be moved out because the record was read just for this call and isn't the one
    // that s_texts keeps.
    return ReadTexts<std::string>([=](const Rec<LanguageInfo>& text) { return std::move((*text).*language); });
}

const Dict<int, Rec<LanguageInfo>>& TextRows::languageDic() { return s_texts(); }
Rec<LanguageInfo> TextRows::GetLanguageInfoById(int id) { return languageDic().Get(id); }
