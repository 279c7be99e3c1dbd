#include "game/core/rows/TextRows.h"

#include <algorithm>
#include <filesystem>

#include "engine/data/Files.h"

static std::vector<std::filesystem::path> TextFiles() {
    std::vector<std::filesystem::path> files;
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder() + "/texts", none))
        if (file.path().extension() == ".csv")
            files.push_back(file.path());
    std::sort(files.begin(), files.end());
    return files;
}

// The language table is written by many hands: every file of content/texts is a part of it.
static FromTables<Dict<int, Rec<LanguageInfo>>> s_texts([] {
    Dict<int, Rec<LanguageInfo>> all;
    for (const auto& file : TextFiles()) {
        RowPlaces places;
        auto texts = ReadTable<LanguageInfo>(file.string(), &places);
        for (size_t i = 0; i < texts.size(); ++i)
            if (all.Has(texts[i]->id))
                WarnTwice(places.Of(i), "text " + std::to_string(texts[i]->id));
            else
                all[texts[i]->id] = texts[i];
    }
    return all;
});

const Dict<int, Rec<LanguageInfo>>& TextRows::languageDic() { return s_texts(); }
Rec<LanguageInfo> TextRows::GetLanguageInfoById(int id) { return languageDic().Get(id); }
