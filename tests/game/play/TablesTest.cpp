/*
 * Reads what is written under content/tables and fails where an id, a number or an order in it
 * doesn't hold. Some tests go through AnyTable and its typed records: kColumns and kItemColumns
 * tell which fields hold ids, and Check looks these up in the game's dictionaries. Others take the
 * CSV text itself from AllColumns, to see cells as they were written. The rest compare lists with
 * the order of the picture book, roll the drops and read the products. Tables whose file doesn't
 * exist are left out by Written, so the tests can run while content is still being added.
 */
#include "tests/game/core/ContentFixture.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <regex>
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/DropTypeInfo.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/BookRows.h"
#include "game/core/rows/FairytownConfig.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/ProductInfo.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/rows/StatueAssisedInfo.h"

namespace {
// What the numbers in a column stand for. A cell holds one or many, each perhaps with a count or a weight behind it;
// of Items there is one for each stage of the season.
enum class Means { Item, FirstItem, Items, Task, Drop, ZooDrop, EitherDrop, Text, Speaker };

// Fields of one table that share a meaning. The names must be spelt as in the table's row type,
// since Check looks them up there and fails for one it can't find.
struct Column {
    Means means;
    std::vector<const char*> fields;
};
}

// The key is the table's Name(), and a table has one entry for each meaning, which is why this is
// a multimap. ItemExcel/itemList, for example, stands here three times: composeId is an item,
// itemName a text and dropId a drop of either kind. A field named here is left out of the later
// pass over kItemColumns, so an entry here also overrules the meaning its name would suggest.
static const std::multimap<std::string, Column> kColumns{
    {"recycledata/recycleRewards", {Means::Items, {"seasonreards"}}},
    {"recycledata/recycleConfigs", {Means::FirstItem, {"reward2"}}},
    {"ItemExcel/itemList", {Means::Item, {"composeId"}}},
    {"ItemExcel/itemList", {Means::Text, {"itemName"}}},
    {"ItemExcel/itemList", {Means::EitherDrop, {"dropId"}}},
    {"ItemExcel/itemLookList", {Means::Item, {"itemId"}}},
    {"ItemExcel/mapTileList", {Means::Item, {"itemId", "flagItemId"}}},
    {"ItemExcel/kanFaList", {Means::Item, {"itemId", "lastDropId"}}},
    {"ItemExcel/kanFaList", {Means::Drop, {"dropId"}}},
    {"ItemExcel/dropList",
     {Means::Item, {"fixedDrop", "randomDrop", "roleCaiLiaos", "diaoXiangCaiLiaos", "seasondropstr"}}},
    {"ItemExcel/storyList", {Means::Text, {"story"}}},
    {"ItemExcel/storyList", {Means::Speaker, {"speakId"}}},
    {"ItemExcel/speakerList", {Means::Text, {"nameId"}}},
    {"ItemExcel/castleList", {Means::Item, {"itemId"}}},
    {"ItemExcel/castleList", {Means::Drop, {"dorpIdNormal", "dropIdLast"}}},
    {"ItemExcel/tuJianList", {Means::Item, {"itemId"}}},
    {"ItemExcel/tuJianList", {Means::Text, {"bigName", "name"}}},
    {"ItemExcel/orderInfoList", {Means::Item, {"icon", "iconId", "yuandiId", "materialList", "rewardList"}}},
    {"ItemExcel/levelList", {Means::Item, {"rewardList"}}},
    {"ItemExcel/statueList", {Means::Item, {"itemId", "rewardList", "redAnimalList"}}},
    {"ItemExcel/statueList", {Means::Drop, {"dropId"}}},
    {"ItemExcel/shopList", {Means::FirstItem, {"forSell", "costList"}}},
    {"ItemExcel/shopList", {Means::Text, {"desc"}}},
    {"acitivtyExcel/buyDiamondAcivities", {Means::Item, {"rewards", "seasonrewards"}}},
    {"acitivtyExcel/endlessPayLevelList", {Means::Item, {"itemList"}}},
    {"acitivtyExcel/endlessPayPetLevelList", {Means::Item, {"itemList"}}},
    {"acitivtyExcel/finishNowList", {Means::Item, {"itemIds"}}},
    {"acitivtyExcel/findFaultLevelList", {Means::Item, {"reward"}}},
    {"acitivtyExcel/findFaultLevelList", {Means::Text, {"levelName", "midi", "chapterName", "chapterDesc"}}},
    {"acitivtyExcel/seaboardConfigs", {Means::Text, {"lanid1", "lanid2", "lanid3", "lantitle", "namestr"}}},
    {"acitivtyExcel/seaboardRewardInfos", {Means::Item, {"needitemid", "seasonrewards"}}},
    {"petexcelconfig/petConfigs", {Means::Text, {"nameid", "buffid", "descid"}}},
    {"petexcelconfig/petRewardConfigs", {Means::Item, {"replacereward", "replacepayreward"}}},
    {"mysteryshopdata/mySteryShopInfos", {Means::Item, {"itemid"}}},
    {"mysteryshopdata/mySteryShopInfos", {Means::Text, {"descid"}}},
    {"ItemExcel/boxList", {Means::Item, {"baoxiangId", "list1", "list2", "list3", "list4", "listTeShu"}}},
    {"ItemExcel/boxList", {Means::Text, {"maoshu"}}},
    {"ItemExcel/farmList", {Means::Item, {"itemId", "chanChuId"}}},
    {"ItemExcel/farmList", {Means::Drop, {"dropId1", "dropId2"}}},
    {"ItemExcel/storyList", {Means::Task, {"taskIds"}}},
    {"ItemExcel/taskList", {Means::Item, {"canshu", "rewards"}}},
    {"ItemExcel/taskList", {Means::Text, {"namestr", "wish"}}},
    {"ItemExcel/landList", {Means::Item, {"itemList"}}},
    {"ItemExcel/landList", {Means::Text, {"nameList"}}},
    {"ItemExcel/changeList", {Means::Item, {"oItemId", "nItemId", "nItemId2"}}},
    {"ItemExcel/headInfoList", {Means::Text, {"name", "desc"}}},
    {"ItemExcel/headKuangInfoList", {Means::Text, {"name", "desc"}}},
    {"ItemExcel/dailyTaskList", {Means::Item, {"icon", "rewards"}}},
    {"ItemExcel/dailyTaskList", {Means::Text, {"desc"}}},
    {"ItemExcel/weeklyTaskList", {Means::Item, {"icon", "rewards"}}},
    {"ItemExcel/weeklyTaskList", {Means::Text, {"desc"}}},
    {"ItemExcel/newbieTaskList", {Means::Item, {"icon", "rewards"}}},
    {"ItemExcel/newbieTaskList", {Means::Text, {"desc1", "desc2"}}},
    {"ItemExcel/taleList", {Means::Text, {"says", "truth"}}},
    {"ItemExcel/freeExchangeList", {Means::Item, {"itemID"}}},
    {"ItemExcel/heroSaleList", {Means::Item, {"roleId", "rewardstr"}}},
    {"ItemExcel/heroSaleList", {Means::Task, {"taskId"}}},
    {"ItemExcel/buildActList", {Means::Items, {"rewardItem1", "rewardItem2"}}},
    {"ItemExcel/mergeActList", {Means::Items, {"rewardItem1", "rewardItem2"}}},
    {"ItemExcel/boxActList", {Means::Items, {"rewardItem1", "rewardItem2"}}},
    {"ItemExcel/orderActList", {Means::Items, {"rewardItem1", "rewardItem2"}}},
    {"ItemExcel/useTiliActList", {Means::Items, {"rewardItem1", "rewardItem2"}}},
    {"ItemExcel/jumpSack", {Means::Item, {"itemID"}}},
    {"ItemExcel/mergeActStarList", {Means::Item, {"mergeId"}}},
    {"ItemExcel/boxActStarList", {Means::Item, {"boxId"}}},
    {"ItemExcel/seasonRewardList",
     {Means::Item, {"icon", "boxId", "itemList", "freeReward", "dailyPay", "freeRewards", "payRewards"}}},
    {"ItemExcel/seasonRewardList", {Means::Text, {"titleId", "descId", "desc2Id"}}},
    {"ItemExcel/nengliangList", {Means::FirstItem, {"costList"}}},
    {"ItemExcel/statueAssiseds", {Means::Item, {"statueId", "roleId", "factoryId", "items", "boxs"}}},
    {"ItemExcel/fairytownConfigs", {Means::Item, {"needid", "drops"}}},
    {"ItemExcel/fairytownlans", {Means::Text, {"areaname", "lan1", "lan2", "randomstr"}}},
    {"ItemExcel/hourLimiinfos", {Means::Item, {"itemId", "rewardstr", "srewardstr"}}},
    {"ItemExcel/helpInfoList", {Means::Text, {"title", "question", "answer"}}},
    {"ItemExcel/loadTipsList", {Means::Text, {"value"}}},
    {"acitivtyExcel/monthlyPassRewards", {Means::Items, {"normalrewards", "payrewards"}}},
    {"acitivtyExcel/monthlyTasks", {Means::Text, {"taskname"}}},
    {"acitivtyExcel/montyLyConfigs", {Means::Text, {"titlelan"}}},
    {"acitivtyExcel/dressListInfos", {Means::Item, {"roleId"}}},
    {"acitivtyExcel/dressListInfos", {Means::Text, {"dressname"}}},
    {"ZoomExcel/zooHandbookList", {Means::Item, {"itemId"}}},
    {"ZoomExcel/zooHandbookList", {Means::Text, {"descId"}}},
    {"ZoomExcel/zooShopList", {Means::FirstItem, {"forSell", "cost"}}},
    {"ZoomExcel/zooShopList", {Means::Text, {"language"}}},
    {"ZoomExcel/zooBoxList", {Means::Item, {"list"}}},
    {"ZoomExcel/zooBoxList", {Means::Text, {"red", "blue", "green", "qita"}}},
    {"ZoomExcel/zooZooList", {Means::Item, {"itemId"}}},
    {"ZoomExcel/zooZooList", {Means::Text, {"AnimalId"}}},
    {"ZoomExcel/zooLevelList", {Means::Item, {"rewardIdList"}}},
    {"ZoomExcel/zoomMapList", {Means::Item, {"itemId", "flagItemId"}}},
    {"ZoomExcel/zooMapUnLockList", {Means::Item, {"unLocalAnimal"}}},
    {"ZoomExcel/zooDropList", {Means::Item, {"fixedDrop", "randomDrop"}}},
    {"ZoomExcel/zooRoomList", {Means::Item, {"itemId", "activeId", "rewardId"}}},
    {"ZoomExcel/zooFarmList", {Means::Item, {"itemId", "yuandiId"}}},
    {"ZoomExcel/zooFarmList", {Means::ZooDrop, {"dropId"}}},
    {"ZoomExcel/zooDecorate", {Means::Item, {"itemId"}}},
    {"ZoomExcel/zooDecorate", {Means::Text, {"desc"}}},
    {"ZoomExcel/arenaRewardList",
     {Means::Item,
      {"firstNormalList", "firstSeasonList", "secondNormalList", "secondSeasonList", "thirdNormalList",
       "thirdSeasonList", "othersList"}}},
    {"ZoomExcel/arenaRewardList", {Means::Text, {"levelName"}}},
    {"explorexcle/explorTaskConfigs", {Means::Text, {"nameid"}}},
    {"explorexcle/storyList", {Means::Text, {"story"}}},
    {"explorexcle/explorobjs", {Means::Item, {"needitems"}}},
    {"explorexcle/explordrops", {Means::Item, {"dropitems"}}},
    {"explorexcle/explorLevelConfigs", {Means::Items, {"normalrewards", "payrewards"}}},
    {"explorexcle/explorSprintConfigs", {Means::Items, {"rewards"}}},
    {"explorexcle/explortaskprogressconfig", {Means::Item, {"rewards"}}},
    {"explorexcle/atlasconfigs", {Means::Item, {"itemid"}}},
    {"explorexcle/atlasconfigs", {Means::Text, {"languageid"}}},
    {"IsolaExcel/activityShopList", {Means::FirstItem, {"costList"}}},
    {"IsolaExcel/mainTaskInfos", {Means::Item, {"icon", "rewardnum"}}},
    {"IsolaExcel/landSellList", {Means::Item, {"sellItems"}}},
    {"acitivtyExcel/beastExchangeTaskInfos", {Means::Items, {"needItem", "reward"}}},
    {"acitivtyExcel/saveDragonTaskList", {Means::Items, {"needItem", "reward"}}},
    {"acitivtyExcel/saveWhalesTaskList", {Means::Items, {"needItem", "reward"}}},
    {"acitivtyExcel/magicRewardList", {Means::Items, {"rewardItem"}}},
    {"acitivtyExcel/potholingTaskList", {Means::Items, {"rewardItems"}}},
    {"acitivtyExcel/potholingTaskList", {Means::Item, {"need"}}},
    {"acitivtyExcel/potholingLevelList", {Means::Items, {"rewardSea"}}},
    {"acitivtyExcel/forgeTaskList", {Means::Items, {"rewardItem"}}},
    {"acitivtyExcel/forgeTaskList", {Means::Item, {"need"}}},
    {"acitivtyExcel/makeDrinkTaskList", {Means::Item, {"need"}}},
    {"acitivtyExcel/knockIceCubesRewardList", {Means::Items, {"reward4"}}},
    {"acitivtyExcel/whackMoleTaskList", {Means::Item, {"itemList"}}},
    {"acitivtyExcel/dressPumpkinKuangList", {Means::Item, {"rewardKuang"}}},
    {"acitivtyExcel/catRacingLevelList",
     {Means::Item, {"rankOne", "seasonOne", "rankTwo", "seasonTwo", "rankThree", "seasonThree"}}},
    {"acitivtyExcel/specialOrderList", {Means::Item, {"drop"}}},
    {"petexcelconfig/petCardDecksConfigs", {Means::Item, {"rewardlist"}}},
};

// Columns of these names hold items in every other list, but for a few.
static const std::vector<const char*> kItemColumns{
    "itemId", "needItem", "needItemId", "needitemId", "needitems", "reward", "reward1", "reward2", "reward3", "rewards",
    "rewarditems", "rewardItem", "rewardItem1", "rewardItem2", "rewardList", "rewardList1", "rewardList2", "levelReward",
    "rewardLevel", "fixrewards", "seasonrewards"};
// Each entry is the table's name, one space and the field, just as NumbersLeadSomewhere puts them
// together. It stops the check by name alone; an entry in kColumns would still be followed. Thus
// reward1 and reward3 of recycledata/recycleConfigs are passed over, while its reward2 is checked
// through kColumns.
static const std::set<std::string> kOtherwise{
    "ItemExcel/seasonRewardList rewardList", "ZoomExcel/zooBoxList itemId", "acitivtyExcel/dressPumpkinLevelList rewardItem1",
    "acitivtyExcel/isolaActRewardList reward1", "acitivtyExcel/isolaActRewardList reward2",
    "acitivtyExcel/isolaActRewardList reward3", "acitivtyExcel/isolaGradeRewardList reward1",
    "acitivtyExcel/isolaGradeRewardList reward2", "acitivtyExcel/isolaGradeRewardList reward3",
    "acitivtyExcel/knockIceCubesRewardList reward2", "acitivtyExcel/lotteryDrawRewardList reward",
    "acitivtyExcel/tiliConfigList rewardList", "acitivtyExcel/whackMoleRewardList reward",
    "recycledata/recycleConfigs reward1", "recycledata/recycleConfigs reward3"};

// What stands in a cell, without all that separates it
static std::vector<std::string> Pieces(const std::string& cell) {
    // A piece is the longest run without brackets, quotes, commas, semicolons, bars, tildes or
    // spaces. "10,5;11,1~12,1" gives 10, 5, 11, 1, 12 and 1, and an empty cell gives no piece. The
    // expression is static because it is costly to build and the iterators below refer to it.
    static const std::regex piece("[^\\[\\]\",;|~ ]+");
    // The empty braces stand for a default iterator, which marks the end of the matches.
    return {std::sregex_token_iterator(cell.begin(), cell.end(), piece), {}};
}

namespace {
// Check is the way through these helpers: Ids takes the ids out of a field, Known looks each one
// up, and PlaceOf finds the line to name in the failure.
class TablesTest : public ContentFixture {
protected:
    // The tables whose file exists at the moment. It asks the disk at every call, and a table
    // without a file is passed over without a failure.
    static std::vector<AnyTable*> Written() {
        std::vector<AnyTable*> written;
        for (AnyTable* table : AnyTable::All())
            if (std::filesystem::exists(table->File()))
                written.push_back(table);
        return written;
    }
    // The ids in a field. Texts separate them by one of ; ~ | and put counts after a comma.
    static std::vector<std::string> Ids(const RecordField& field, const void* record, Means means) {
        // In gives the address of the field inside the record without its type. Each cast below is
        // therefore made after comparing kind with the kind of that very type.
        const void* value = field.In(record);
        // A number is one id by itself, so the meaning makes no difference to how it is read.
        if (field.kind == &KindOf<int>())
            return {ToText(*static_cast<const int*>(value))};
        // A text becomes a list of one, so that both kinds of field go the same way from here. A
        // field of another kind is reported, because its ids couldn't be read.
        std::vector<std::string> cell, ids;
        if (field.kind == &KindOf<std::string>())
            cell.push_back(*static_cast<const std::string*>(value));
        else if (field.kind != &KindOf<std::vector<std::string>>())
            ADD_FAILURE() << field.name << " holds neither texts nor a number";
        else
            cell = *static_cast<const std::vector<std::string>*>(value);
        // Here commas separate ids and not counts: "10,11,12" gives three ids, one for each stage.
        // Only the first text is read, and at() throws if there is none, so such a column needs a
        // text in each row.
        if (means == Means::Items)
            return Split(cell.at(0), ',');
        // In these lists the item comes first and its count after it, as in {"2075", "150"}.
        // Without the cut 150 would be looked up as an item too.
        if (means == Means::FirstItem)
            cell.resize(std::min(cell.size(), size_t(1)));
        // Each text is copied, because the next two lines change it. "[10,5]~[11,1]" becomes
        // "10,5;11,1", which splits into two entries and gives the ids 10 and 11.
        for (std::string text : cell) {
            std::erase_if(text, [](char c) { return c == '[' || c == ']'; });
            std::replace_if(text.begin(), text.end(), [](char c) { return c == '~' || c == '|'; }, ';');
            for (const std::string& entry : Split(text, ';'))
                ids.push_back(entry.substr(0, entry.find(',')));
        }
        return ids;
    }
    // Tells whether an id exists in the dictionary its meaning points to. Each meaning returns
    // from inside the switch, so a new one needs a case of its own or all its ids would count as
    // unknown.
    static bool Known(Means means, const std::string& id) {
        switch (means) {
            case Means::Item:
            case Means::FirstItem:
            case Means::Items: return tables().itemDic().Has(id);
            case Means::Task: return tables().taskDic().Has(ToInt(id));
            case Means::Drop: return tables().dropDic().Has(ToInt(id));
            case Means::ZooDrop: return bool(tables().GetZooDropInfo(ToInt(id)));
            // A drop id of an item may belong to the main game or to the zoo. Snow comes last
            // because it is the slow question: it goes through all items, while the other two are
            // look-ups.
            case Means::EitherDrop: return Known(Means::Drop, id) || Known(Means::ZooDrop, id) || FallsOutOfSnow(id);
            case Means::Speaker: return bool(tables().GetSpeaker(ToInt(id)));
            // A text is named by its number, so a cell with plain words in it fails here before
            // any look-up.
            case Means::Text: return IsInt(id) && tables().languageDic().Has(ToInt(id));
        }
        return false;
    }
    // What is merged out of snow names the very thing that falls out of it.
    static bool FallsOutOfSnow(const std::string& id) {
        // Two things must hold: the id is itself an item, and some item of type "234" has it as
        // its dropId. If such an item has dropId 700, then 700 is accepted for other items as
        // well, provided item 700 exists.
        return Known(Means::Item, id) && std::ranges::any_of(tables().itemDic(), [&](const auto& entry) {
            return entry.second->itemType == "234" && ToText(entry.second->dropId) == id;
        });
    }
    // File and line of the first row whose column holds it
    static std::string PlaceOf(const std::string& id, const AnyTable& table, const std::string& column) {
        // Records don't keep their line, so the text is read again and searched. That is slow but
        // happens just for ids that are about to be reported.
        for (const std::string& file : ListFiles(table.File())) {
            std::string text;
            ReadFile(file, text);
            CsvReader rows(std::move(text));
            std::vector<std::string> names, cells;
            rows.Next(names);
            // If the header lacks the column, find stops at the end and place equals the number of
            // names. A row can also be shorter than the header, hence the comparison with
            // cells.size() below.
            const auto place = size_t(std::ranges::find(names, column) - names.begin());
            while (rows.Next(cells))
                if (place < cells.size() && Holds(Pieces(cells[place]), Join(Pieces(id), "")))
                    return file + ":" + std::to_string(rows.Line());
        }
        // Without a matching cell the table's name has to do as the place.
        return table.Name();
    }
    // Tells each id that leads nowhere once, with an example of where it stands.
    static void Check(const AnyTable& table, const std::vector<const void*>& records, const Column& column) {
        // Shared by all fields of the column, so an id that is wrong in two of them is reported
        // once, for the first.
        std::set<std::string> told;
        for (const char* name : column.fields) {
            const RecordField* field = table.Type().Find(name);
            // This leaves Check at the first unknown name, so the fields after it in the same
            // column aren't looked at until the name is put right.
            ASSERT_TRUE(field) << table.Name() << " has no field " << name;
            // An empty id and "0" mean that there is nothing, so they pass. The insert stands last
            // in the condition, which keeps known ids out of told and lets a wrong one through a
            // single time.
            for (const void* record : records)
                for (const std::string& id : Ids(*field, record, column.means))
                    if (!id.empty() && id != "0" && !Known(column.means, id) && told.insert(id).second)
                        ADD_FAILURE() << PlaceOf(id, table, name) << ": " << name << " " << id << " leads nowhere";
        }
    }
};
}

TEST_F(TablesTest, EveryFileIsAListAndReadsWithoutAWarning) {
    // One set is what lies on the disk, the other what the tables claim. Written drops tables
    // without a file, so what the comparison chiefly finds is a file that no table reads.
    std::set<std::string> files, lists;
    // A folder is entered under the name a file would have: both taskList and taskList.csv become
    // taskList.csv. Other kinds of file are ignored.
    for (const char* asset : {"ItemExcel", "ZoomExcel"})
        if (std::filesystem::exists(std::string("content/tables/") + asset))
            for (const auto& file : std::filesystem::directory_iterator(std::string("content/tables/") + asset))
                if (file.is_directory() || file.path().extension() == ".csv")
                    files.insert(std::filesystem::path(file).replace_extension(".csv"));
    for (AnyTable* table : Written()) {
        if (table->Name().starts_with("ItemExcel/") || table->Name().starts_with("ZoomExcel/"))
            lists.insert(table->File());
        // The count runs on through the whole program, so it is the difference around each reading
        // that tells which table gave the warning. Records is called for its warnings alone.
        int before = WarningCount();
        table->Records();
        EXPECT_EQ(WarningCount(), before) << table->Name();
    }
    EXPECT_EQ(files, lists);
    int before = WarningCount();
    // The texts are no part of the loop above, so they are asked for here to have their warnings
    // counted in the same way.
    EXPECT_FALSE(GameModelManager::Instance().languageDic().Empty());
    EXPECT_EQ(WarningCount(), before) << "texts";
}

// One is soon deleted by mistake. Lists that share their kind of row leave out what they don't need, and all leave out what
// only play fills in.
TEST_F(TablesTest, NoColumnIsMissing) {
    // Fields that have no column because they get their value in play. A name in this set is
    // excused in every table, so it shouldn't be one that another table needs to have written.
    static const std::set<std::string> kInPlay{"canGetReward", "cdTime", "curentTime", "isRed", "lastTime", "leftTime", "position",
                                               "rewardItems", "roleId", "sortIndex", "state", "watchTvTime", "wish"};
    // Counts the written tables for each row type, known by its address. The count must be
    // complete before the second loop, which excuses a missing column wherever more than one table
    // shares the type.
    std::map<const RecordType*, int> lists;
    for (AnyTable* table : Written())
        ++lists[&table->Type()];
    for (AnyTable* table : Written()) {
        std::string text;
        ReadFile(table->File(), text);
        CsvReader rows(std::move(text));
        std::vector<std::string> names;
        // The first row holds the names, and nothing after it is needed here.
        rows.Next(names);
        for (const RecordField& field : table->Type().fields)
            EXPECT_TRUE(lists[&table->Type()] > 1 || Holds(names, field.name) || kInPlay.contains(field.name))
                << table->File() << " lacks the column " << field.name;
    }
}

TEST_F(TablesTest, NumbersLeadSomewhere) {
    // Without the items nearly every id below would lead nowhere, and the failures would tell
    // nothing.
    if (!std::filesystem::exists("content/tables/ItemExcel/itemList.csv"))
        GTEST_SKIP() << "no items are written yet";
    for (AnyTable* table : Written()) {
        auto records = table->Records();
        // The fields that kColumns has already dealt with for this table. They are kept by name,
        // so that the pass over kItemColumns doesn't check them again as plain items.
        std::set<std::string> told;
        // The pair marks the entries for this table. For a table that isn't in kColumns both ends
        // are equal, and just the columns with a telling name are checked.
        auto [column, end] = kColumns.equal_range(table->Name());
        for (; column != end; ++column) {
            Check(*table, records, column->second);
            told.insert(column->second.fields.begin(), column->second.fields.end());
        }
        // A name counts if the row type has such a field, kColumns hasn't covered it and
        // kOtherwise doesn't except it for this table.
        for (const char* name : kItemColumns)
            if (table->Type().Find(name) && !told.contains(name) && !kOtherwise.contains(table->Name() + " " + name))
                Check(*table, records, {Means::Item, {name}});
    }
}

namespace {
struct WrittenCell {
    std::string place, text;  // file, line and column
};
}

// Gives every column of every CSV file in the folder and its subfolders, each file by itself.
// Columns of the same name in two files stay apart, because each is later judged by what is usual
// within it.
static std::vector<std::vector<WrittenCell>> AllColumns() {
    std::vector<std::vector<WrittenCell>> all;
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/tables")) {
        std::string text;
        if (file.path().extension() != ".csv" || !ReadFile(file.path(), text))
            continue;
        CsvReader rows(std::move(text));
        std::vector<std::string> names, cells;
        rows.Next(names);
        // Made by the header, so a column without any rows is there too, but empty. Those who use
        // the result must ask before taking its first cell.
        std::vector<std::vector<WrittenCell>> columns(names.size());
        // Rows may be shorter or longer than the header. Missing cells are left out, and those
        // beyond the last name are dropped because they belong to no column.
        while (rows.Next(cells))
            for (size_t i = 0; i < std::min(cells.size(), names.size()); ++i)
                columns[i].push_back({file.path().string() + ":" + std::to_string(rows.Line()) + ", " + names[i], cells[i]});
        std::ranges::move(columns, std::back_inserter(all));
    }
    return all;
}

// Where nearly all that stands in a column has one form, the rest is misspelt.
static void ExpectOneForm(int usual, int fewest, const std::vector<WrittenCell>& others) {
    // The others count as misspelt if they are at most one for each 25 usual ones, with one
    // allowed in any case. For 200 usual entries that is 8; a ninth means that the column really
    // has two forms, and nothing is reported. Below the fewest there is too little to tell what is
    // usual.
    if (usual >= fewest && others.size() <= size_t(std::max(1, usual / 25)))
        for (const WrittenCell& other : others)
            ADD_FAILURE() << other.place << ": " << other.text;
}

// "12OO"
TEST_F(TablesTest, NumbersAreNumbers) {
    // The whole piece has to match, with a sign and a decimal part allowed: "-3" and "0.25" are
    // numbers, "1.2.3" and "5%" aren't.
    const std::regex number("[-+]?[0-9]+(\\.[0-9]+)?");
    for (const auto& column : AllColumns()) {
        int numbers = 0;
        std::vector<WrittenCell> others;
        // Pieces are counted, not cells, so "10,5;11,1" adds four numbers. One wrong letter in a
        // long cell is thus weighed against all the numbers around it.
        for (const WrittenCell& cell : column)
            for (const std::string& piece : Pieces(cell.text))
                if (std::regex_match(piece, number))
                    ++numbers;
                else
                    others.push_back({cell.place, piece});
        ExpectOneForm(numbers, 3, others);
    }
}

// "2075,150,2078,60;2015,300" would be the coins alone.
TEST_F(TablesTest, GoodsArePairs) {
    // The example above fails the first expression because a third number follows a comma where a
    // semicolon must stand. The second also matches an empty cell; such cells and lone numbers
    // count neither for pairs nor against them.
    const std::regex goods("[0-9]+,[0-9]+(;[0-9]+,[0-9]+)*"), oneNumber("[0-9]*");  // which means something else
    int columns = 0;
    for (const auto& column : AllColumns()) {
        // A place ends with the name of its column, so the first cell speaks for all of them.
        if (!column.empty() && column.front().place.ends_with("ids"))  // a list of tasks
            continue;
        int pairs = 0;
        std::vector<WrittenCell> others;
        for (const WrittenCell& cell : column)
            if (std::regex_match(cell.text, goods))
                ++pairs;
            else if (!std::regex_match(cell.text, oneNumber))
                others.push_back(cell);
        ExpectOneForm(pairs, 4, others);
        // Adds one for each column that has at least 4 cells of pairs and nothing out of form.
        columns += pairs >= 4 && others.empty();
    }
    // If the folder or the reader gave nothing, no failure would arise above. This makes sure that
    // there was enough to judge.
    EXPECT_GT(columns, 50);
}

// What costs less than it says is given away: "1,200" would be one coin.
TEST_F(TablesTest, PricesAreOneWholeNumber) {
    // Counted so that the test can't pass by finding no prices at all.
    int prices = 0;
    for (AnyTable* table : Written())
        for (const char* name : {"cost", "costList"})
            if (const RecordField* field = table->Type().Find(name); field && field->kind == &KindOf<std::vector<std::string>>())
                for (const void* record : table->Records())
                    if (const auto& price = *static_cast<const std::vector<std::string>*>(field->In(record)); !price.empty()) {
                        // The list is the item and then its count. {"2075", "150"} is right, while
                        // {"2075", "1", "200"} has a third text and fails. An empty list has been
                        // passed over, since there is no price to judge.
                        EXPECT_TRUE(price.size() == 2 && IsInt(price[1]) && ToInt(price[1]) > 0)
                            << table->File() << ": " << name << " " << Join(price, " ");
                        ++prices;
                    }
    EXPECT_GT(prices, 100);
}

// What a cell lists, one after another
static std::vector<std::string> Entries(const RecordField& field, const void* record) {
    // Fields that hold neither a text nor a list of texts give no entries, so the caller passes
    // over them.
    const void* cell = field.In(record);
    std::vector<std::string> entries;
    if (field.kind == &KindOf<std::string>())
        entries.push_back(*static_cast<const std::string*>(cell));
    else if (field.kind == &KindOf<std::vector<std::string>>())
        entries = *static_cast<const std::vector<std::string>*>(cell);
    // The semicolon is tried first, and the comma just where that left a single entry. "10,5;11,1"
    // becomes "10,5" and "11,1" with their counts kept, while "10,11,12" becomes three entries. A
    // list that already has several texts stays as it is.
    for (char separator : {';', ','})
        if (entries.size() == 1)
            entries = Split(entries.front(), separator);
    return entries;
}

constexpr int kFriends = 1, kMonuments = 2;  // tabs of the picture book
constexpr int kLast = 14;                    // of both

// An entry for each friend or monument is found by its place, so it must be theirs in the picture book.
TEST_F(TablesTest, WhatIsForEachFriendAndMonumentFollowsTheBook) {
    // A list is taken to go by friends or monuments if its entries belong to at least this many
    // different numbers. Nothing else marks such lists, so shorter or more uniform ones aren't
    // judged.
    constexpr size_t kMany = 8;
    // These lists have nothing for the first friends. In ItemExcel/boxList the first entry must
    // belong to friend 2, the second to friend 3. It applies to the page of friends; monuments
    // start at 1 everywhere.
    static const std::map<std::string, int> kBeginLater{{"ItemExcel/boxList", 2}, {"acitivtyExcel/christmasLevelList", 3},
                                                        {"acitivtyExcel/fishLevelList", 3}, {"acitivtyExcel/streetLevelList", 3}};
    int lists = 0;
    for (int page : {kFriends, kMonuments}) {
        std::map<std::string, int> numbers;  // whose part it is
        for (const auto& row : BookRows::GetTuJianBuyBigType(page))
            numbers[row->itemId] = row->type;
        // Cuts off the count, so "10,5" is looked up as 10. A thing that isn't on this page gets
        // number 0, which matches no place since places start at 1.
        auto numberOf = [&](const std::string& thing) { return numbers[thing.substr(0, thing.find(','))]; };
        for (AnyTable* table : Written())
            for (const RecordField& field : table->Type().fields)
                for (const void* record : table->Records()) {
                    const std::vector<std::string> entries = Entries(field, record);
                    std::set<int> found;
                    for (const std::string& entry : entries)
                        found.insert(numberOf(entry));
                    if (found.size() < kMany)
                        continue;
                    ++lists;
                    auto later = kBeginLater.find(table->Name());
                    int number = page == kFriends && later != kBeginLater.end() ? later->second : 1;
                    // An entry may itself hold several things between semicolons, and all of them
                    // must belong to the same number. Entries beyond number 14 may hold anything.
                    for (const std::string& entry : entries) {
                        for (const std::string& thing : Split(entry, ';'))
                            EXPECT_TRUE(numberOf(thing) == number || number > kLast)
                                << table->Name() << ", " << field.name << ": " << thing << " stands in the place of number " << number;
                        ++number;
                    }
                    // The number has gone one past the last entry. A list that starts at 1 needs
                    // 14 entries to reach 15, and one that starts at 3 needs 12.
                    EXPECT_GT(number, kLast) << table->Name() << ", " << field.name << " ends with " << entries.back();
                }
    }
    EXPECT_GT(lists, 100);
}

// The same holds for rows, and for what counts friends and monuments itself.
TEST_F(TablesTest, FriendsAndMonumentsStandInTheBooksOrder) {
    // The rows of each page come grouped by their number in the book, so place i in either list
    // stands for number i + 1.
    const auto friends = BookRows::GetTuJianTypeList(BookRows::GetTuJianBuyBigType(kFriends));
    const auto monuments = BookRows::GetTuJianTypeList(BookRows::GetTuJianBuyBigType(kMonuments));
    const auto& rows = ProducerRows::statueAssiseds();
    // These two must stop the test, because the loop uses the same index for all the lists and
    // would read past the end of a shorter one.
    ASSERT_EQ(rows.size(), monuments.size());
    ASSERT_EQ(GameData::statueIds.size(), monuments.size());
    for (size_t i = 0; i < monuments.size(); ++i) {
        const int number = int(i) + 1;
        SCOPED_TRACE(number);
        // The last row of a group is the finished friend or monument, and those before it are the
        // steps towards it.
        const std::string &who = friends[i].back()->itemId, &monument = monuments[i].back()->itemId;
        std::vector<std::string> parts;
        for (const auto& part : monuments[i])
            parts.push_back(part->itemId);
        // Takes the monument itself away again: from the group a, b, c the parts are a and b, and
        // c is the monument.
        parts.pop_back();
        // Joined into one text, so that a failure shows both ids side by side.
        EXPECT_EQ(ToText(rows[i]->statueId) + " " + ToText(rows[i]->roleId), monument + " " + who);
        EXPECT_EQ(rows[i]->items, parts);
        EXPECT_EQ(GameData::statueIds[i], monument);
        EXPECT_EQ(CommonUtils::GetRoleItemIdByRoleLv(number), who);
        // This counts from 0, while the line above counts from 1: the third friend has number 3
        // and level 2.
        EXPECT_EQ(GameData::GetRoleLevel(ToInt(who)), int(i));
        // What a street drops and what it needs are put into one list, and each of these things
        // must be a part of the monument with the same number.
        for (const auto& house : SeasonRows::GetZuruvTownConfig(number))
            for (const std::string& thing : Split(house->drops + ";" + ToText(house->needid), ';'))
                EXPECT_TRUE(Holds(parts, thing)) << thing << " isn't of this street";
    }
}

// They name a place in the book, and each friend and monument must have something there.
TEST_F(TablesTest, ChosenBoxesHaveSomethingForEachFriendAndMonument) {
    // The view is shared by the whole program, so it is kept here and put back at the end. An
    // ASSERT in between would return without doing that, which is why the check below is an
    // EXPECT.
    const PlayerView before = std::exchange(PlayerView::Now(), {});
    int come = 0;
    // Both questions get the same answer, and the function refers to come instead of copying it.
    // Each step of the loop therefore changes what the boxes see without setting the view again.
    PlayerView::Now().roleLevel = PlayerView::Now().statueOpenLevel = [&] { return come; };
    for (come = 0; come < kLast; ++come)
        for (int box : {ItemIds::kRoyalBox, 2141, 2142, 2143, 2149}) {
            // A multiset, so that a friend who is in the box twice shows up as a failure.
            std::multiset<int> holds;
            // Things that aren't in the book, or are on a later page of it, are left out. The rest
            // become one number: page 2, place 5 is 205.
            for (const DropTypeInfo& line : tables().GetDropTypeList(box))
                if (auto page = BookRows::GetTuJIanInfoByItemId(ToText(line.itemdId)); page && page->bigType <= kMonuments)
                    holds.insert(page->bigType * 100 + page->type);
            // The box must hold exactly one thing for the next friend and one for the next
            // monument. With 4 who have come that is 105 and 205, and with 13 it is 114 and 214.
            EXPECT_EQ(holds, (std::multiset{kFriends * 100 + come + 1, kMonuments * 100 + come + 1})) << "box " << box << " with " << come << " friends";
        }
    PlayerView::Now() = before;
}

// "10,5;11,1": ids, each with a count or a weight.
static void CheckEntries(const std::string& entries, int dropId) {
    for (const std::string& entry : Split(entries, ';')) {
        auto parts = Split(entry, ',');
        // This looks at the form and the count alone. Whether the id exists is a matter for
        // NumbersLeadSomewhere, which has these fields in kColumns.
        EXPECT_TRUE(parts.size() == 2 && IsInt(parts[1]) && ToInt(parts[1]) > 0) << "drop " << dropId << ": " << entry;
    }
}

// "1,2~0,3" and "10,5;11,1~12,1": a range for each group, and something to win in each.
static void CheckGroups(const std::string& ranges, const std::string& groups, int dropId) {
    // Ranges and groups belong together by their place, so there must be as many of one as of the
    // other.
    EXPECT_EQ(Split(ranges, '~').size(), Split(groups, '~').size()) << "drop " << dropId;
    for (const std::string& range : Split(ranges, '~')) {
        auto ends = Split(range, ',');
        // Both ends may be equal: "2,2" is a fixed number, while "3,1" fails.
        EXPECT_TRUE(ends.size() == 2 && IsInt(ends[0]) && IsInt(ends[1]) && ToInt(ends[0]) <= ToInt(ends[1]))
            << "drop " << dropId << ": " << range;
    }
    for (const std::string& group : Split(groups, '~'))
        CheckEntries(group, dropId);
}

TEST_F(TablesTest, DropsCanBeRolled) {
    if (!std::filesystem::exists("content/tables/ItemExcel/dropList.csv"))
        GTEST_SKIP() << "no drops are written yet";
    for (const auto& [id, drop] : tables().dropDic()) {
        if (!drop->fixedDrop.empty())
            CheckEntries(drop->fixedDrop, id);
        if (!drop->randomDrop.empty())
            CheckGroups(drop->randomDropNum, drop->randomDrop, id);
        // Each stage of the season has its own groups, but all share the ranges of the ordinary
        // drop. Every stage must therefore have as many groups as randomDropNum has ranges.
        if (!drop->seasondropstr.empty())
            for (const std::string& stage : Split(drop->seasondropstr, '|'))
                CheckGroups(drop->randomDropNum, stage, id);
        // One real roll for each drop, which also catches a drop with all three texts empty.
        EXPECT_FALSE(tables().GetDropItemList(id).Empty()) << "drop " << id << " gives nothing";
    }
}

TEST_F(TablesTest, ProductsCostWhatTheirKeysSay) {
    std::string rows;
    ASSERT_TRUE(ReadFile("content/tables/qx_recharge_product.json", rows));
    // The file is a bare list, while the reader wants an object with a field for it, so one is put
    // around the text.
    auto products = FromJson<RechargeProductArray>("{\"products\":" + rows + "}");
    ASSERT_TRUE(products && !products->products.empty());
    for (const auto& product : products->products) {
        const std::string& key = product->product_id;
        // The look-up goes by drivers and key together. Where two rows share both, it can give
        // back just one of them, and the other fails here. The same key under different drivers is
        // allowed.
        EXPECT_EQ(products->GetProductInfo(product->drivers, key), product) << key << " stands there twice";
        EXPECT_GT(ToDouble(product->money), 0) << key;
        // A key with a point in it ends with its price: "gems.4.99" must have the money "4.99".
        // Keys without a point carry no price and pass.
        EXPECT_TRUE(key.find('.') == std::string::npos || key.ends_with(product->money)) << key;
        EXPECT_FALSE(product->name.empty()) << key;
    }
}
