/*
 * Opens the real content folder headless and checks that its parts fit together: layouts, texts in
 * ten languages, items, lands and levels. The fixture opens the app anew for each test and
 * compares the count of warnings before and after, so a test also fails when reading the content
 * gives a warning. Some checks ask the table singletons through tables(), others read the CSV
 * files row by row and hold them against those lookups.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <map>
#include <regex>
#include <set>

#include "engine/anim/Clips.h"
#include "engine/app/App.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/draw/Label.h"
#include "engine/draw/Pictures.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemLookInfo.h"
#include "game/core/rows/LanguageInfo.h"
#include "game/core/rows/StatueInfo.h"

namespace {
// Everything that designers edit, looked over as a whole.
class ContentTest : public testing::Test {
protected:
    // What an earlier test left in the singletons is dropped before the app opens. Warnings are
    // counted before App::Open, so those that come while it opens count against the test as well.
    void SetUp() override {
        GameModelManager::Reset();
        Clips::Forget();
        m_warnings = WarningCount();
        ASSERT_TRUE(App::Open({.content = "content", .assets = ASSETS, .headless = true, .plain = true, .blind = true}));
        Layouts::SetTexts(CommonUtils::SetLanguageText);
    }
    void TearDown() override {
        EXPECT_EQ(WarningCount(), m_warnings) << "tables, texts and layouts read without a warning";
        App::Close();
        GameModelManager::Reset();
    }
    GameModelManager& tables() { return GameModelManager::Instance(); }

private:
    int m_warnings = 0;
};
}

TEST_F(ContentTest, LayoutsAreWhole) {
    for (const std::string& name : Layouts::All())
        for (const std::string& fault : Layouts::Check(name))
            ADD_FAILURE() << name << ": " << fault;
    // The warnings raise the count that TearDown compares. The switch is shared by the whole
    // process, so it has to go back to false at the end.
    Layouts::checks = true;  // scenes warn of their faults
    for (const auto& file : std::filesystem::directory_iterator("content/scenes")) {
        EXPECT_TRUE(Layouts::BuildScene(file.path().stem())) << file.path();
        Scene::Clear();
    }
    Layouts::checks = false;
}

// Joins the CSV files that lie directly in content/texts; the iterator doesn't enter folders, so
// texts/terms stays out. The order of the files is up to the file system, so an index into the
// result means something only beside the places filled in the same call.
static std::vector<Rec<LanguageInfo>> AllTexts(RowPlaces* places = nullptr) {
    std::vector<Rec<LanguageInfo>> texts;
    for (const auto& file : std::filesystem::directory_iterator("content/texts"))
        if (file.path().extension() == ".csv")
            std::ranges::copy(ReadTable<LanguageInfo>(file.path(), places), std::back_inserter(texts));
    return texts;
}

constexpr std::string LanguageInfo::*kLanguages[] = {
    &LanguageInfo::zhongwen, &LanguageInfo::yingwen, &LanguageInfo::deyu,    &LanguageInfo::riyu,    &LanguageInfo::fanti,
    &LanguageInfo::fayu,     &LanguageInfo::hanyu,   &LanguageInfo::Italian, &LanguageInfo::putaoya, &LanguageInfo::xibanya};

// What the game fills in: "|param1|"
static std::set<std::string> Gaps(const std::string& text) {
    // A set, because a language may put the gaps in another order or use one twice.
    std::set<std::string> gaps;
    // The closing bar may be missing: "|param1" is then found as a gap of its own, differs from
    // "|param1|" and fails the comparison with the English.
    const std::regex gap("\\|[\\w ]+\\|?");
    if (text.find('|') != text.npos)
        for (std::sregex_iterator at(text.begin(), text.end(), gap), end; at != end; ++at)
            gaps.insert(at->str());
    return gaps;
}

// Beside the map there is little room for a name.
TEST_F(ContentTest, NamesBelowButtonsBreakInNoWord) {
    std::map<int, std::string> named;
    for (const std::string& name : Layouts::All()) {
        std::string text;
        const std::regex called("called=\"([0-9]+)\"");
        if (ReadFile("content/layouts/" + name + ".xml", text))
            for (std::sregex_iterator found(text.begin(), text.end(), called), end; found != end; ++found)
                named[ToInt((*found)[1].str())] = name;
    }
    // Had the pattern found no names, the loops below would pass without looking at anything.
    EXPECT_GT(named.size(), 50u);
    Label& label = Layouts::Create("weekendFun")->At<Label>("called");
    for (const auto& text : AllTexts())
        if (auto button = named.find(text->id); button != named.end())
            for (auto language : {&LanguageInfo::yingwen, &LanguageInfo::deyu, &LanguageInfo::fayu, &LanguageInfo::Italian,
                                  &LanguageInfo::putaoya, &LanguageInfo::xibanya}) {
                label.SetText((*text).*language);
                // A name may break at its spaces alone: two spaces allow three lines. Three lines
                // also come about when two short words share one and a long word breaks in two, so
                // below each word must fit on one line by itself.
                EXPECT_LE(label.LineCount(), std::ranges::count(label.GetText(), ' ') + 1) << button->second << ": " << label.GetText();
                for (const std::string& word : Split((*text).*language, ' ')) {
                    label.SetText(word);
                    EXPECT_EQ(label.LineCount(), 1) << button->second << ": " << word;
                }
            }
}

// Saved in another encoding, these languages turn to question marks.
static bool HasLettersOfAsia(const std::string& text) {
    // In UTF-8 these bytes begin the three-byte sequences of kana, Chinese characters and Hangul,
    // while bytes that continue a letter lie below 0xC0. The cast is needed because char may be
    // signed, and 0xE3 would then be negative.
    return std::ranges::any_of(text, [](char byte) { return uint8_t(byte) >= 0xE3 && uint8_t(byte) <= 0xED; });
}

TEST_F(ContentTest, TextsAreWrittenInEveryLanguage) {
    RowPlaces places;
    auto texts = AllTexts(&places);
    for (size_t row = 0; row < texts.size(); ++row) {
        const LanguageInfo& text = *texts[row];
        SCOPED_TRACE(places.Of(row));
        ASSERT_FALSE(text.yingwen.empty());
        const auto gaps = Gaps(text.yingwen);
        for (auto language : kLanguages) {
            EXPECT_FALSE((text.*language).empty());
            EXPECT_EQ(Gaps(text.*language), gaps) << text.*language;
        }
        // Without a small letter, as in "100%", nothing has to be translated. The name in a gap
        // counts too: "|param1|" alone has small letters, and passes because the other languages
        // equal the English.
        const bool hasWords = std::ranges::any_of(text.yingwen, [](char letter) { return letter >= 'a' && letter <= 'z'; });
        for (auto language : {&LanguageInfo::zhongwen, &LanguageInfo::riyu, &LanguageInfo::fanti, &LanguageInfo::hanyu})
            ASSERT_TRUE(!hasWords || HasLettersOfAsia(text.*language) || text.*language == text.yingwen)
                << text.*language << ": the file is saved as UTF-8";
    }
    EXPECT_GT(texts.size(), 2000u);
    EXPECT_NE(Texts::Of(90001), "1") << "and read as one table";
}

// Only the text is made small, so names.csv must hold its words in small letters. A part of a word
// is enough: "cat" is also found in "Cats".
static bool Says(std::string text, const std::string& word) {
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return text.find(word) != text.npos;
}

// Where the English speaks of one of these, each language does so in its own word, or in one of two.
TEST_F(ContentTest, AThingHasOneName) {
    auto texts = AllTexts();
    // names.csv lies in a folder that AllTexts doesn't enter, so a name can't count as its own
    // user in the check at the end.
    for (const auto& name : ReadTable<LanguageInfo>("content/texts/terms/names.csv")) {
        int users = 0;
        for (const auto& text : texts) {
            if (!Says(text->yingwen, name->yingwen))
                continue;
            ++users;
            for (auto language : kLanguages) {
                auto words = Split(*name.*language, '/');
                EXPECT_TRUE(std::ranges::any_of(words, [&](auto& word) { return Says(*text.*language, word); }))
                    << "text " << text->id << " calls \"" << name->yingwen << "\" something else than " << *name.*language << ": "
                    << *text.*language;
            }
        }
        EXPECT_GT(users, 0) << name->yingwen;
    }
}

TEST_F(ContentTest, ItemsHaveNamesPicturesAndAWayOn) {
    std::set<std::string> next;
    auto items = ReadTable<ItemInfo>("content/tables/ItemExcel/itemList.csv");
    for (const auto& item : items) {
        const std::string& id = item->itemId;
        EXPECT_EQ(tables().GetItemInfoById(id)->itemName, item->itemName) << id << " stands there twice";
        EXPECT_TRUE(tables().GetLanguageInfoById(ToInt(item->itemName))) << id << " has no name";
        EXPECT_TRUE(Pictures::Find("itemIcon/" + item->pic)) << id << " has no picture";
        // Up to 1, or from 30 on in steps of five: 45 passes, 20 and 32 don't.
        EXPECT_TRUE(item->needTime <= 1 || (item->needTime >= 30 && item->needTime % 5 == 0)) << id;
        if (item->composeId.empty())
            continue;
        EXPECT_TRUE(tables().GetItemInfoById(item->composeId)) << id << " becomes nothing";
        EXPECT_TRUE(next.insert(item->composeId).second) << "two items become " << item->composeId;
    }
}

TEST_F(ContentTest, SpecialItemsMoveAndShine) {
    for (const auto& look : ReadTable<ItemLookInfo>("content/tables/ItemExcel/itemLookList.csv")) {
        EXPECT_TRUE(look->clip.empty() || Clips::Has({}, look->clip)) << look->itemId << " can't " << look->clip;
        EXPECT_TRUE(look->figure.empty() || Clips::Knows(look->figure)) << look->itemId << " can't be " << look->figure;
        // Effects are parted by ';', and what stands before the first ',' of each is a layout:
        // "a,1;b" asks for the layouts a and b.
        for (const std::string& effect : Split(look->effects, ';'))
            EXPECT_TRUE(effect.empty() || Layouts::Exists(Split(effect, ',')[0])) << look->itemId << " has no " << effect;
    }
}

// One walks from what is open, or along a road, into each new land, and to everything in it.
TEST_F(ContentTest, LandsOpenSideBySide) {
    std::set<Cell> open;
    // A flood fill that starts from the neighbours of all open cells, moves each cell it reaches
    // from land to open, and returns how many were left. Only the four sides count: a single cell
    // that touches the rest by a corner stays behind and makes the result 1.
    auto grow = [&](std::set<Cell> land) {
        std::vector<Cell> work;
        auto enter = [&](Cell from) {
            for (Cell edge : {Cell{1, 0}, Cell{-1, 0}, Cell{0, 1}, Cell{0, -1}})
                if (auto cell = land.find(from + edge); cell != land.end()) {
                    // Read before it is erased, since erasing ends the iterator. Once erased, the
                    // cell can't enter the work a second time.
                    work.push_back(*cell);
                    land.erase(cell);
                }
        };
        for (Cell cell : std::set<Cell>(open))
            enter(cell);
        while (!work.empty()) {
            Cell cell = work.back();
            work.pop_back();
            open.insert(cell);
            enter(cell);
        }
        return land.size();
    };
    auto cells = [&](int type) {
        std::set<Cell> land;
        for (const auto& tile : tables().MainMapTypeTileDic().at(type))
            land.insert(Cell::Of(tile->localPos));
        return land;
    };
    open = cells(1);
    // Lands are taken in the order of the table, so one that can be reached only through a later
    // one fails.
    for (const auto& area : tables().mainUnLockList()) {
        if (area->needRole < 0)
            continue;  // an island
        // Roads are offered again before each land, for the land opened last may lead to more of
        // them. Roads still out of reach are no fault, so the result is dropped.
        grow(cells(0));
        EXPECT_EQ(grow(cells(area->mapType)), 0u) << "out of reach in land " << area->mapType;
    }
}

// What can't be used at a player's level is left out of every present.
TEST_F(ContentTest, StatuesSoonGiveWhatTheyAreFor) {
    constexpr int kSoon = 6;
    for (const auto& statue : tables().statueInfo()) {
        Rec<MapUnLockInfo> land = tables().GetMainUnLock(tables().GetItemMapConfigPos(statue->itemId));
        ASSERT_TRUE(land) << statue->itemId;
        for (const auto& gift : tables().GetItemInfoListByType(tables().GetItemInfoById(statue->itemId)->itemType))
            EXPECT_LE(gift->level, land->needLevel + kSoon) << gift->itemId << " of statue " << statue->itemId;
    }
}

TEST_F(ContentTest, TheMainMapHasNoHolesInItsTables) {
    std::set<std::string> cells;
    for (const auto& [type, tiles] : tables().MainMapTypeTileDic())
        for (const auto& tile : tiles) {
            EXPECT_TRUE(Cell::IsKey(tile->localPos) && cells.insert(tile->localPos).second) << tile->localPos;
            EXPECT_TRUE(tile->itemId.empty() || tables().GetItemInfoById(tile->itemId)) << tile->localPos;
            EXPECT_TRUE(Pictures::Find("world/" + tile->openIcon + "0")) << tile->openIcon;
            EXPECT_TRUE(Pictures::Find("world/" + tile->limitIcon + "0")) << tile->limitIcon;
        }
    for (int level = 1; level <= 100; ++level) {
        Rec<LevelInfo> row = tables().GetLevelUpInfo(level);
        ASSERT_TRUE(row) << "levelList has no level " << level;
        EXPECT_EQ(row->rewardList.size(), row->rewardNumList.size());
        // The experience needed must rise with each level; where no row comes before, it has to be
        // above 0.
        Rec<LevelInfo> before = tables().GetLevelUpInfo(level - 1);
        EXPECT_GT(row->needExp, before ? before->needExp : 0) << "levelList, level " << level;
    }
}
