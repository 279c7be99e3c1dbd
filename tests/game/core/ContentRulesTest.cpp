// What those who use a list rely on, beyond numbers that lead somewhere.
#include <algorithm>
#include <filesystem>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "ContentFixture.h"
#include "engine/anim/Clips.h"
#include "engine/core/Strings.h"
#include "engine/data/Table.h"
#include "engine/world/Grid.h"
#include "game/core/ItemIds.h"
#include "game/core/ProgressRecords.h"
#include "game/core/rows/ArenaRankInfo.h"
#include "game/core/rows/ArenaRewardInfo.h"
#include "game/core/rows/BuildActInfo.h"
#include "game/core/rows/DailyTaskInfo.h"
#include "game/core/rows/FairytownConfig.h"
#include "game/core/rows/FairytownLanguage.h"
#include "game/core/rows/FreeExchangeInfo.h"
#include "game/core/rows/GuaGuaCaiInfo.h"
#include "game/core/rows/LandInfo.h"
#include "game/core/rows/NewbieTaskInfo.h"
#include "game/core/rows/ProductInfo.h"
#include "game/core/rows/RandomPlayerInfo.h"
#include "game/core/rows/SeasonRewardInfo.h"
#include "game/core/rows/SeasonUnLockInfo.h"
#include "game/core/rows/ShopInfo.h"
#include "game/core/rows/WeeklyTaskInfo.h"
#include "game/core/rows/ZooBoxInfo.h"
#include "game/core/rows/ZooDecorateInfo.h"
#include "game/core/rows/ZooHandbook.h"
#include "game/core/rows/ZooItemOpenInfo.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/core/rows/ZooRoomConfig.h"
#include "game/core/rows/ZooShopInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "server/Ranks.h"
#include "tests/game/Recipes.h"

using ContentRulesTest = ContentFixture;

// Lists with a column for each stage hold one entry more than this, so the checks below ask for
// kSeasonStages + 1, that is 8.
constexpr int kSeasonStages = 7;
constexpr int kTasksOpen = 6;  // the player level from which on there are tasks of the day and the week

// Those of most islands are called and drawn after others.
static bool IsBorrowed(const std::string& itemId) { return itemId.size() > 5; }

TEST_F(ContentRulesTest, NoTwoItemsLookAlike) {
    std::map<std::string, std::string> looks;
    for (const auto& [name, recipe] : Pictures())
        if (name.starts_with("itemIcon/")) {
            // The drawing recipe is the key. A second icon with an equal recipe isn't inserted,
            // and the message can name the first one that had it.
            auto [first, isNew] = looks.emplace(recipe, name);
            EXPECT_TRUE(isNew) << name << " looks like " << first->second;
        }
    const auto& items = tables().itemDic();
    // An item without an icon would slip through the loop above, so there must be at least as many
    // different looks as items that don't borrow theirs.
    EXPECT_GE(looks.size(), size_t(std::ranges::count_if(items, [](const auto& item) { return !IsBorrowed(item.first); })));
}

TEST_F(ContentRulesTest, LayoutsShowPicturesThatExist) {
    const auto pictures = Pictures();
    // Matches a folder and a name in a picture or icon attribute. Values that contain $ or | don't
    // match and are not checked.
    const std::regex shown("(?:picture|icon)=\"(\\w+/[^\"$|]+)\"");
    int found = 0;
    for (const char* folder : {"content/layouts", "content/scenes"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            std::string text;
            if (file.path().extension() != ".xml" || !ReadFile(file.path(), text))
                continue;
            for (std::sregex_iterator at(text.begin(), text.end(), shown), end; at != end; ++at, ++found)
                EXPECT_TRUE(pictures.contains((*at)[1])) << file.path() << " shows " << (*at)[1];
        }
    // Guards the test itself: if the pattern or the folders no longer matched, nothing would be
    // compared and the loop would pass. The lower bounds in the tests below do the same.
    EXPECT_GT(found, 500);
}

// Who taps what an arrow points at reads the buttons of its panel.
TEST_F(ContentRulesTest, NoArrowCoversAPanel) {
    const std::regex head("<canvas [^>]*>"), order("order=\"(\\d+)\"");
    // Gives the order on the canvas tag of a layout. The result is 0 if the file can't be read,
    // the tag doesn't name the script or no order is written there, so callers take 0 for "not
    // such a canvas".
    const auto orderOf = [&](const std::filesystem::path& file, const char* script) {
        std::string text;
        std::smatch canvas, found;
        const bool fits = ReadFile(file, text) && std::regex_search(text, canvas, head) && canvas.str().find(script) != std::string::npos;
        // The match refers to the characters of this string, so it has to stay alive until the
        // number has been read.
        const std::string first = fits ? canvas.str() : "";
        return std::regex_search(first, found, order) ? std::stoi(found[1]) : 0;
    };
    const std::filesystem::path layouts = "content/layouts";
    const int arrow = orderOf(layouts / "jianTou.xml", "ItemArrow");
    ASSERT_GT(arrow, 0);
    int panels = 0;
    for (const auto& file : std::filesystem::directory_iterator(layouts)) {
        const int panel = orderOf(file.path(), "ItemPanel");
        panels += panel > 0;
        // Equal orders are refused as well, since a panel has to be strictly above the arrow.
        EXPECT_TRUE(panel == 0 || panel > arrow) << file.path();
    }
    EXPECT_GT(panels, 10);
}

// Whoever is dressed in something that isn't drawn has no arms.
TEST_F(ContentRulesTest, FiguresAreMadeOfPicturesThatExist) {
    const auto pictures = Pictures();
    int found = 0;
    for (const auto& file : std::filesystem::directory_iterator("content/figures")) {
        std::string text;
        ReadFile(file.path(), text);
        for (const std::string& line : Split(text, '\n'))
            if (line.starts_with("figure "))
                for (const FigurePart& part : Clips::Figure(Split(line, ' ')[1])->parts) {
                    ++found;
                    EXPECT_TRUE(!part.mood.empty() || pictures.contains(part.picture))  // paws have no moods
                        << file.path() << ": " << line << " lacks " << part.picture;
                }
    }
    EXPECT_GT(found, 2000);
}

// It flies as the picture that is called after where it lands.
TEST_F(ContentRulesTest, WhatFliesToAnEventsButtonIsSeen) {
    const auto pictures = Pictures();
    const std::regex landing(" tag=\"(\\w+)\"");
    int found = 0;
    for (const auto& file : std::filesystem::directory_iterator("content/layouts")) {
        std::string text;
        const std::string name = file.path().stem();
        // Only layouts whose names end like those of buttons are looked at; a tag elsewhere isn't
        // held to be an icon.
        if (!(name.ends_with("btn") || name.ends_with("Btn")) || !ReadFile(file.path(), text))
            continue;
        for (std::sregex_iterator at(text.begin(), text.end(), landing), end; at != end; ++at, ++found)
            EXPECT_TRUE(pictures.contains("itemIcon/" + (*at)[1].str())) << file.path() << ": " << (*at)[1];
    }
    EXPECT_GT(found, 40);
}

// Drawn as they are here, most colours with a name are grey.
TEST_F(ContentRulesTest, DrawingsHaveColoursThatAreDrawn) {
    // The lookahead lets through none, url, rgb, tint and five named colours. Any other word in
    // lower case is reported, and so are rgba and patterns. A colour that begins with # doesn't
    // match. Only beginnings are compared, so a word like redder would pass as red does.
    const std::regex unknown("(?:fill|stroke|stop-color)(?:=\"|:) *(?!none|url|rgb\\(|tint|red|green|blue|white|black)[a-z]+|rgba\\(|<pattern");
    int drawings = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("content")) {
        std::string text;
        if (file.path().extension() != ".svg" || !ReadFile(file.path(), text))
            continue;
        ++drawings;
        // The line of a hit is one more than the number of line breaks before it.
        for (std::sregex_iterator at(text.begin(), text.end(), unknown), end; at != end; ++at)
            ADD_FAILURE() << file.path().string() << ":" << 1 + std::count(text.cbegin(), (*at)[0].first, '\n') << ": " << at->str()
                          << " can't be drawn; a colour is written #FFE08A";
    }
    EXPECT_GT(drawings, 500);
}

// Half a sign would move all that stands beside it.
TEST_F(ContentRulesTest, IslandsAreDrawnCellByCell) {
    int cells = 0;
    for (const auto& file : std::filesystem::directory_iterator("content/islands")) {
        std::string text;
        if (file.path().extension() != ".txt" || !ReadFile(file.path(), text))
            continue;
        size_t width = 0;
        bool isMap = false;
        int line = 0;
        for (const std::string& row : Split(text, '\n')) {
            ++line;
            // The word map is looked for at the end of the loop, so that its own line isn't taken
            // for a row of cells. From then on each line that isn't blank is one.
            if (isMap && !Trim(row).empty()) {
                std::istringstream signs(row);
                size_t count = 0;
                for (std::string sign; signs >> sign; ++count)
                    EXPECT_EQ(sign.size(), 2u) << file.path().string() << ":" << line << ": " << sign;
                // The width is 0 until the first row has been counted, and that row then sets the
                // measure for those after it.
                width = width > 0 ? width : count;
                EXPECT_EQ(count, width) << file.path().string() << ":" << line << ": so many cells as in the first row";
                cells += int(count);
            }
            isMap = isMap || Trim(row) == "map";
        }
    }
    EXPECT_GT(cells, 3000);
}

TEST_F(ContentRulesTest, NobodysWordsCoverTheirFace) {
    constexpr float kHigh = 96, kBeside = 187, kTall = 200, kAbove = 230;
    const std::regex host("<use template=\"host\"[^>]* figure=[^>]*>"), given(" (\\w+)=\"([^\"]*)\"");
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/layouts")) {
        std::string text;
        if (file.path().extension() != ".xml" || !ReadFile(file.path(), text))
            continue;
        for (std::sregex_iterator found(text.begin(), text.end(), host), end; found != end; ++found) {
            // With these defaults the lower edge of the words is at 230 - 96 / 2 = 182, which is
            // below the head at 200. Such a host needs words that stand more than 187 to one side,
            // or a height of at most 182. A saidx that isn't given counts as 0.
            std::map<std::string, float> values{{"height", kTall}, {"saidy", kAbove}, {"saidh", kHigh}};
            const std::string use = found->str();
            for (std::sregex_iterator value(use.begin(), use.end(), given), last; value != last; ++value)
                values[value->str(1)] = float(ToInt(value->str(2)));
            EXPECT_TRUE(std::abs(values["saidx"]) > kBeside || values["saidy"] - values["saidh"] / 2 >= values["height"]) << file.path() << ": " << use;
        }
    }
}

TEST_F(ContentRulesTest, TheRankingsBelieveAllThatCanBeReached) {
    // Finds a ranking by the field of the row it reads and gives the highest value it accepts.
    auto most = [](int RankRow::*value) { return std::ranges::find(kRankings, value, &RankingOf::value)->most; };
    // A row leads from one level to the next, so the highest level is one above the number of
    // rows.
    EXPECT_LE(int(tables().levelUpDic().Count()) + 1, most(&RankRow::player_level));
    EXPECT_LE(int(tables().ZooLevelInfo().size()) + 1, most(&RankRow::zoom_level));
}

TEST_F(ContentRulesTest, EachPackThatFinishesWorkCoversSomeThatTakesLong) {
    constexpr int kLong = 5400;
    std::string text;
    ASSERT_TRUE(ReadFile("content/tables/acitivtyExcel/finishNowList.csv", text));
    CsvReader rows(text);
    std::vector<std::string> row;
    // The first call reads the row of headings, and the loop starts with the second.
    for (rows.Next(row); rows.Next(row);) {
        const std::regex number("[0-9]+");
        std::sregex_iterator item(row[1].begin(), row[1].end(), number), end;
        // One item that takes 5400 seconds, an hour and a half, is enough for a pack. Ids are
        // found as runs of digits, whatever stands between them.
        EXPECT_TRUE(std::any_of(item, end, [&](const auto& id) { return tables().GetItemInfoById(id.str())->needTime >= kLong; })) << row[0];
    }
}

TEST_F(ContentRulesTest, StoriesAreNumberedAndTheirSpeakersKnown) {
    std::map<int, int> lines;
    for (const auto& line : tables().listStory()) {
        SCOPED_TRACE(line->id);
        // The counter starts at 0 for a story not seen yet, so its lines must be numbered 1, 2, 3
        // in the order of the list.
        EXPECT_EQ(line->sortId, ++lines[line->id]);
        EXPECT_TRUE(tables().GetSpeaker(line->speakId)) << line->speakId;
        EXPECT_TRUE(line->position >= 1 && line->position <= 4);
        if (line->apperaType == "5" || line->apperaType == "6") {
            EXPECT_TRUE(line->apperaCanshu.starts_with("1;")) << "who has had such a thing for a level knows it";
        }
    }
}

TEST_F(ContentRulesTest, NoTwoChainsShareAName) {
    // Names are compared within one language at a time, so a word may mean one chain here and
    // another chain there.
    for (const RecordField& language : LanguageInfo::Fields().fields) {
        if (language.name == std::string("id"))
            continue;
        std::map<std::string, std::string> chains;
        for (const auto& [id, item] : tables().itemDic()) {
            bool isOfTheValley = item->itemType >= "2101" && item->itemType <= "2106";  // which has a book of its own
            if (IsBorrowed(id) || isOfTheValley || id == ItemIds::energy)  // the currency is called like the orbs that hold it
                continue;
            Rec<LanguageInfo> text = tables().GetLanguageInfoById(ToInt(item->itemName));
            ASSERT_TRUE(text) << "item " << id << " is called by text " << item->itemName;
            // The field gives an untyped pointer into the record. Reading it as a string needs the
            // columns other than id to be strings.
            const auto& name = *static_cast<const std::string*>(language.In(text.get()));
            // A name that is already known isn't replaced, and the type stored with it is
            // compared. Items of one chain may thus share a name, while the same name with another
            // itemType fails.
            EXPECT_EQ(chains.emplace(name, item->itemType).first->second, item->itemType) << id << " " << name;
        }
    }
}

// Whatever else a task promised, it would pay gems.
static bool PaysWhatItShows(const std::string& rewards) {
    static const std::set<std::string> kCoinsStaminaGems{"2015", "2078", "2075"};
    auto reward = Split(rewards, ',');
    // Wants exactly one gift, written as id and amount like 2015,50. A second gift would make four
    // parts and fail.
    return reward.size() == 2 && kCoinsStaminaGems.contains(reward[0]) && ToInt(reward[1]) > 0;
}

// One of each group is drawn: what stood in two could come twice.
template <class Tasks>
static void ExpectOneGroupEach(const Tasks& tasks) {
    std::map<int, int> groups;
    // The first row of a task decides its group, and later rows with the same taskId have to agree
    // with it.
    for (const auto& task : tasks)
        EXPECT_EQ(groups.try_emplace(task->taskId, task->taskType).first->second, task->taskType) << "task " << task->taskId;
}

TEST_F(ContentRulesTest, EveryDayAndWeekHasTasksThatCount) {
    ExpectOneGroupEach(tables().dailyTaskList());
    ExpectOneGroupEach(tables().weeklyTaskList());
    std::set<int> groups;
    for (const auto& task : tables().dailyTaskList()) {
        EXPECT_TRUE(task->taskId >= 1 && task->taskId <= 18 && task->taskType > 0 && task->needNum > 0) << task->desc;
        EXPECT_TRUE(PaysWhatItShows(task->rewards)) << task->rewards;
        // Only tasks that are open from the first level with tasks on count, as a player there has
        // no others to draw from.
        if (task->level <= kTasksOpen)
            groups.insert(task->taskType);
    }
    EXPECT_GE(groups.size(), 5u);

    std::map<int, int> points;  // the least that a group gives
    for (const auto& task : tables().weeklyTaskList()) {
        EXPECT_TRUE(task->taskId >= 1 && task->taskId <= 23 && task->taskId != 6 && task->needNum > 0) << task->desc;
        EXPECT_TRUE(PaysWhatItShows(task->rewards)) << task->rewards;
        if (task->level <= kTasksOpen) {
            auto [group, isNew] = points.try_emplace(task->taskType, task->rewardPoint);
            // Which task of a group is drawn isn't known here, so a group counts with its smallest
            // points. One with tasks of 30 and 50 points adds 30 to the sum below.
            group->second = std::min(group->second, task->rewardPoint);
        }
    }
    int sum = 0;
    for (const auto& [group, least] : points)
        sum += least;
    EXPECT_GE(sum, 200) << "all five rewards of the week can be reached";
}

TEST_F(ContentRulesTest, ThirtyTasksLeadThroughTheFirstLevels) {
    std::set<int> pages;
    for (const auto& task : tables().newbieTaskList()) {
        pages.insert(task->level);
        EXPECT_TRUE(task->taskType >= 1 && task->taskType <= 26 && task->taskType != 4) << task->desc1;
        EXPECT_TRUE(PaysWhatItShows(task->rewards)) << task->rewards;
        // The text mixes words and items, parted by |. Parts that are whole numbers are taken for
        // item ids and have to exist. Only the English text is read.
        for (const std::string& part : Split(tables().GetLanguageInfoById(ToInt(task->desc2))->yingwen, '|'))
            EXPECT_TRUE(!IsInt(part) || tables().GetItemInfoById(part)) << task->desc2 << " shows no item " << part;
    }
    EXPECT_EQ(tables().newbieTaskList().size(), 30u);
    EXPECT_EQ(pages, (std::set{1, 2, 3, 4, 5, 6, 7}));
}

TEST_F(ContentRulesTest, OrdersWantWhatIsHarvestedAndGiveAMeal) {
    constexpr int kCrop = 1, kFarmProduct = 2, kMeal = 7;
    for (const auto& order : tables().listOrder()) {
        EXPECT_EQ(tables().GetItemInfoById(order->iconId)->kindType, kMeal) << order->orderId;
        // Entry for entry the two lists belong together, so they must be equally long; the same
        // goes for the rewards below.
        EXPECT_EQ(order->materialList.size(), order->materialNumList.size()) << order->orderId;
        EXPECT_EQ(order->rewardList.size(), order->rewardNumList.size()) << order->orderId;
        EXPECT_EQ(order->roleLevelList1.size(), 2u) << order->orderId;
        EXPECT_GT(tables().GetOrderActStarById(ToInt(order->iconId)), 0) << order->orderId;
        for (const std::string& material : order->materialList) {
            int kind = tables().GetItemInfoById(material)->kindType;
            EXPECT_TRUE(kind == kCrop || kind == kFarmProduct) << material;
        }
    }
    // Meals 2151 to 2156 come from magic, not from orders.
    for (const auto& [id, item] : tables().itemDic())
        EXPECT_TRUE(item->kindType != kMeal || (id >= "2151" && id <= "2156") || tables().GetOrderInfoByItemId(id))
            << "nobody orders " << id;
}

TEST_F(ContentRulesTest, ShopsAskForAPriceThatCanBePaid) {
    std::vector<float> gemPacks;
    int free = 0;
    for (const auto& offer : tables().shopInfoList()) {
        ASSERT_GE(offer->forSell.size(), 2u);
        const std::string& item = offer->forSell[0];
        free += offer->isfree;
        if (offer->type == 2) {
            gemPacks.push_back(offer->dollar);
            // Gem packs are sold for money and are looked up among the products by their price as
            // text. Whatever else isn't free names what it costs and an amount above 0.
            EXPECT_EQ(offer->forSell.size(), 3u) << item;
            EXPECT_TRUE(tables().GetProduct("android", ToText(offer->dollar))) << offer->dollar;
        } else if (!offer->isfree) {
            EXPECT_TRUE(offer->costList.size() == 2 && ToInt(offer->costList[1]) > 0) << item;
        }
        EXPECT_TRUE(offer->type != 4 || !tables().GetChangeInfo(item)) << item << " would turn to coins";
        EXPECT_TRUE(offer->type != 5 || tables().GetStatueAssisedInfo(ToInt(offer->openStatueId))) << item;
    }
    // The packs aren't sorted before they are compared, so they must also stand in this order in
    // the table.
    EXPECT_EQ(gemPacks, (std::vector{1.99f, 4.99f, 9.99f, 19.99f, 49.99f, 99.99f}));
    EXPECT_GT(free, 0);
}

TEST_F(ContentRulesTest, ThereIsAlwaysSomethingToDraw) {
    for (int level = kTasksOpen; level <= 100; ++level) {
        int offers = 0;
        for (const auto& offer : tables().freeExchangeList()) {
            auto levels = Split(offer->appearLevelSection, ',');
            // The section is written as from,to, and both ends belong to it. An offer for 6,10
            // counts at level 10 but not at 11.
            offers += offer->weight > 0 && ToInt(levels.at(0)) <= level && level <= ToInt(levels.at(1));
        }
        EXPECT_GE(offers, 6) << "six different offers are drawn at level " << level;
    }
    std::set<int> amounts;
    // The set drops amounts that several cards share, so its size tells how many different ones
    // there are.
    for (const auto& card : tables().listGuaGuaCai())
        amounts.insert(card->tili);
    EXPECT_GT(amounts.size(), 12u) << "twelve cards, and no amount comes twice";
    EXPECT_GE(tables().randomPlayerList().size(), 40u) << "four new rivals for each of ten races";
}

TEST_F(ContentRulesTest, StarTracksHaveTwelveLevelsAndAColumnForEachStage) {
    for (const auto* track : {&tables().buildActList(), &tables().mergeActList(), &tables().boxActList(),
                              &tables().orderActList(), &tables().useTiliActList()}) {
        EXPECT_EQ(track->size(), 12u);
        for (const auto& level : *track) {
            EXPECT_GT(level->needStar, 0);
            for (const std::string* column :
                 {&level->rewardItem1, &level->rewardNum1, &level->rewardItem2, &level->rewardNum2})
                EXPECT_EQ(Split(*column, ',').size(), kSeasonStages + 1u) << *column;
        }
    }
}

TEST_F(ContentRulesTest, SeasonsHaveTreasuresGiftsAndLandOfTheirOwn) {
    for (int stage = 1; stage <= kSeasonStages; ++stage) {
        Rec<SeasonRewardInfo> season = tables().GetSeasonRewardList(stage);
        ASSERT_TRUE(season) << stage;
        EXPECT_EQ(season->rewardList.size(), season->itemList.size());
        EXPECT_EQ(Split(season->freeRewards, ';').size(), season->itemList.size()) << "a column for each treasure";
        EXPECT_EQ(Split(season->payRewards, ';').size() + 1, season->itemList.size()) << "the last one is the avatar";
        // Treasures of stage 1 have type 41 and those of stage 7 type 47.
        for (const std::string& item : season->itemList)
            EXPECT_EQ(tables().GetItemInfoById(item)->itemType, ToText(stage + 40)) << item;
    }
    constexpr int kSeasonLand = 100;
    for (const auto& cloud : tables().GetSeasonList())
        EXPECT_TRUE(tables().GetMapTileInfoByTypePos(kSeasonLand, cloud->positionStr)) << cloud->positionStr;
    auto hides = [](const auto& cell) { return !cell->itemId.empty(); };  // the others are its shore
    // The loop finds a cloud without a cell, and the count finds a cell with an item but without a
    // cloud. Shore cells are empty and stay out.
    EXPECT_EQ(std::ssize(tables().GetSeasonList()), std::ranges::count_if(tables().MainMapTypeTileDic().at(kSeasonLand), hides));
}

TEST_F(ContentRulesTest, TheFairyTownIsBuiltPartByPart) {
    std::set<int> wanted;
    for (int area = 1; area <= 14; ++area) {
        auto parts = tables().GetZuruvTownConfig(area);
        EXPECT_FALSE(parts.empty()) << area;
        EXPECT_TRUE(tables().GetZuruvTownLanguage(area)) << area;
        for (size_t i = 0; i < parts.size(); ++i) {
            // Parts are numbered from 1 and stand in order without a gap.
            EXPECT_EQ(parts[i]->partid, int(i) + 1) << area;
            EXPECT_EQ(Split(parts[i]->drops, ';').size(), 3u) << "for each of the town's three drops";
            // The set lives through all fourteen areas, so an item wanted in one area may not be
            // wanted in another.
            EXPECT_TRUE(wanted.insert(parts[i]->needid).second) << parts[i]->needid << " is wanted twice";
            EXPECT_FALSE(tables().GetChangeInfo(ToText(parts[i]->needid))) << "turns to coins too early";
        }
    }
}

TEST_F(ContentRulesTest, PlotsTellWhatLiesOnThem) {
    for (const auto& plot : tables().landInfoList())
        EXPECT_EQ(plot->nameList.size(), plot->itemList.size()) << plot->mapType;
}

TEST_F(ContentRulesTest, AnimalsGrowUpAndFindAHome) {
    std::set<int> unlocked;
    for (const auto& level : tables().ZooLevelInfo()) {
        EXPECT_GT(level->experience, 0);
        EXPECT_EQ(level->rewardIdList.size(), level->rewardNumList.size());
        unlocked.insert(level->unlock);
    }
    for (const auto& [id, animal] : tables().ZooZooInfo()) {
        EXPECT_TRUE(unlocked.contains(animal->type)) << id << " never comes";
        Rec<ItemInfo> item = tables().GetItemInfoById(ToText(id));
        // An animal that grows into nothing further is the end of its chain. It must be the answer
        // when its own chain is asked for the highest level, and it needs a house. The others are
        // followed by one step, which is enough because the next animal has its own turn in this
        // loop.
        if (item->composeId.empty()) {
            EXPECT_EQ(tables().GetMaxLevelZooInfo(id), animal);
            EXPECT_TRUE(tables().GetZooRoomConfig(ToText(id))) << id << " has no house";
            continue;
        }
        Rec<ZooZooInfo> grown = tables().ZooZooInfo().Get(ToInt(item->composeId));
        ASSERT_TRUE(grown) << id;
        // Growing keeps type and quality and leads exactly one level up.
        EXPECT_TRUE(grown->type == animal->type && grown->quality == animal->quality) << id;
        EXPECT_EQ(grown->level, animal->level + 1) << id;
    }
}

TEST_F(ContentRulesTest, TheZoosLandOpensWithItsAnimals) {
    std::map<std::string, Rec<MapTileInfo>> cells;
    for (const auto& cell : tables().GetZoomMapTileList()) {
        // The cells gathered here serve the lookups below. A position that occurs twice fails,
        // since emplace inserts nothing then.
        EXPECT_TRUE(Cell::IsKey(cell->localPos) && cells.emplace(cell->localPos, cell).second) << cell->localPos;
        EXPECT_TRUE(cell->tileType <= 1 || tables().GetZooMapUnLockInfo(cell->tileType)) << cell->tileType;
    }
    for (const auto& area : tables().GetZooMapUnLockList()) {
        ASSERT_TRUE(cells.contains(area->position)) << area->maptype;
        EXPECT_EQ(cells[area->position]->tileType, area->maptype);
        // The checks after this line are for land that is opened by an animal, so land with a
        // price skips them.
        if (area->needMoney > 0)
            continue;
        // The animal that opens the land has to be the last of its chain.
        EXPECT_EQ(tables().GetMaxLevelZooInfo(area->unLocalAnimal)->itemId, area->unLocalAnimal) << area->maptype;
        if (Rec<ZooItemOpenInfo> magic = tables().GetZooItemOpenInfo(area->zooLevel))
            for (const std::string& cell : magic->openList) {
                ASSERT_TRUE(cells.contains(cell)) << cell;
                EXPECT_TRUE(cells[cell]->tileType == area->maptype && cells[cell]->tileSubType == 3) << cell;
            }
    }
    // Where the first lessons of the zoo point.
    for (auto [cell, item] : {std::pair("-5,-4,0", "4011"), {"-3,-3,0", "4011"}, {"-3,-4,0", "4011"},
                              {"-2,-3,0", "4012"}, {"-7,9,0", "3120"}, {"-7,10,0", ""}, {"4,7,0", ""}})
        EXPECT_EQ(cells[cell]->itemId, item) << cell;
}

TEST_F(ContentRulesTest, TheZoosShopAndHandbookAreInOrder) {
    const auto& groups = tables().ZooShopInfo();
    ASSERT_EQ(groups.size(), 4u);
    std::set<std::string> shelves;
    for (size_t group = 0; group < groups.size(); ++group)
        for (const auto& offer : groups[group]) {
            EXPECT_EQ(offer->type, int(group) + 1);
            EXPECT_TRUE(offer->isFree || offer->cost.size() == 2) << offer->forSell[0];
            // Collects what the shop can offer, by pool or by the quality of an animal. The
            // comparison below is exact, so a shelf that is missing fails as well as one too many.
            if (offer->type > 2)
                shelves.insert("pool " + ToText(offer->goods));
            else if (offer->gridType >= 4)
                shelves.insert("animal of colour " +
                               ToText(tables().ZooZooInfo().Get(ToInt(offer->forSell[0]))->quality));
        }
    EXPECT_EQ(shelves, (std::set<std::string>{"animal of colour 2", "animal of colour 3", "pool 1", "pool 2", "pool 3",
                                              "pool 4"}));
    // The first three offers of the second group have to be boxes; those after them aren't looked
    // at here.
    for (int box : {0, 1, 2})
        EXPECT_TRUE(tables().ZooBoxInfo().Has(ToInt(groups[1][size_t(box)]->forSell[0]))) << "boxes come first";
    const std::regex fromTo("([0-9]+-[0-9]+)?");  // which spreadsheets take for a date
    // The whole text has to match: 2-5 passes, as does an empty text, but 5 alone or 2-5-1
    // doesn't.
    for (const auto& [id, box] : tables().ZooBoxInfo())
        for (const std::string& count : {box->greenNum, box->blueNum, box->redNum})
            EXPECT_TRUE(std::regex_match(count, fromTo)) << "zooBoxList, " << id << ": " << count;
    EXPECT_EQ(tables().ZooDecorateList().Get(5290)->type, 2) << "the guide shows it on the second page";

    const auto& book = tables().ZooHandbook();
    // Pages and rows are counted from 0 here and from 1 in the entries, so an entry in book[0][2]
    // must have bigType 1 and type 3.
    for (size_t page = 0; page < book.size(); ++page)
        for (size_t row = 0; row < book[page].size(); ++row)
            for (const auto& entry : book[page][row])
                EXPECT_TRUE(entry->bigType == int(page) + 1 && entry->type == int(row) + 1) << entry->itemId;
    for (const auto& animal : tables().GetZooInfoList())
        EXPECT_TRUE(tables().GetZooHandBookByItemId(ToText(animal->itemId))) << animal->itemId;
}

TEST_F(ContentRulesTest, LeaguesPayFiveGiftsAndMovePlayersOn) {
    std::set<std::pair<int, int>> levels;
    for (const auto& league : tables().GetArenaRankList()) {
        levels.emplace(league->type, league->level);
        EXPECT_LT(league->upRank, league->keepRank);
        EXPECT_EQ(league->scoreRewardList.size(), 5u);
        int before = 0;
        for (const std::string& gift : league->scoreRewardList) {
            auto parts = Split(gift, ',');
            ASSERT_EQ(parts.size(), 3u) << gift;
            // The points needed rise strictly from gift to gift, and the first must be above 0.
            // Steps of 10, 20 and 20 would fail at the third.
            EXPECT_GT(ToInt(parts[0]), before) << gift;
            EXPECT_TRUE(tables().GetItemInfoById(parts[1]) && ToInt(parts[2]) > 0) << gift;
            before = ToInt(parts[0]);
        }
    }
    // The set holds a pair of type and level only once, so rows that occur twice don't help to
    // reach the 28 combinations.
    EXPECT_EQ(levels.size(), 4u * 7u);
    EXPECT_EQ(tables().GetArenaRewardList().size(), 7u);
    for (const auto& prize : tables().GetArenaRewardList())
        for (const auto* season : {&prize->firstSeasonList, &prize->secondSeasonList, &prize->thirdSeasonList})
            EXPECT_EQ(season->size(), kSeasonStages + 1u) << prize->level;
}
