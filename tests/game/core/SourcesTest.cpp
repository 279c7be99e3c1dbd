// From what lies on the land, is sold and is given, merged, opened and felled further: whatever players are shown as theirs to
// find can be found.
#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>

#include "ContentFixture.h"
#include "engine/core/Strings.h"
#include "engine/data/Table.h"
#include "game/core/rows/KanFaInfo.h"

using Ids = std::set<std::string>;

namespace {
class SourcesTest : public ContentFixture {
protected:
    // What is given and sold, and what lies, grows, is built or cooked. Other columns only tell about things, or ask for them; what
    // drops is followed from where it drops.
    static bool HoldsGoods(const std::string& list, const std::string& column) {
        static const std::set<std::string> kLie{"mapTileList", "islandTreasureList"};
        static const std::regex kGoods("reward|forsell|drop|iconid|mineids|kuang|chanchu|flagitem", std::regex::icase);
        static const std::regex kNumbers("num|jf|score|point|icon$|type|need|tili|coin|dropid", std::regex::icase);
        return column == "itemId" ? kLie.contains(list)
                                  : list != "dropList" && std::regex_search(column, kGoods) && !std::regex_search(column, kNumbers);
    }
    static Ids Given() {
        static const std::regex kNumber("\\d+");
        Ids given;
        for (const auto& file : std::filesystem::recursive_directory_iterator("content/tables")) {
            std::string text;
            if (file.path().extension() != ".csv" || !ReadFile(file.path(), text))
                continue;
            CsvReader rows(std::move(text));
            const auto path = file.path().lexically_relative("content/tables");  // some lists lie in a folder of their own
            const std::string list = std::next(path.begin())->stem().string();
            std::vector<std::string> names, cells;
            rows.Next(names);
            std::vector<bool> gives;
            for (const std::string& name : names)
                gives.push_back(HoldsGoods(list, name));
            while (rows.Next(cells))
                for (size_t i = 0; i < std::min(cells.size(), names.size()); ++i)
                    for (std::sregex_iterator number(cells[i].begin(), cells[i].end(), kNumber), end; gives[i] && number != end; ++number)
                        if (tables().itemDic().Has(number->str()))
                            given.insert(number->str());
        }
        return given;
    }
    static void AddDrops(int dropId, Ids& ids) {
        Rec<DropInfo> drop = tables().GetDropInfo(dropId);
        if (!drop)
            return;
        std::vector<std::string> lists = drop->roleCaiLiaos;
        lists.insert(lists.end(), drop->diaoXiangCaiLiaos.begin(), drop->diaoXiangCaiLiaos.end());
        lists.insert(lists.end(), {drop->fixedDrop, drop->randomDrop, drop->seasondropstr});
        for (std::string list : lists) {
            std::ranges::replace_if(list, [](char c) { return c == '~' || c == '|'; }, ';');
            for (const std::string& entry : Split(list, ';'))
                ids.insert(entry.substr(0, entry.find(',')));
        }
    }
    // What an item leads to
    static Ids After(const ItemInfo& item) {
        Ids next{item.composeId};
        AddDrops(item.dropId, next);
        for (const auto& step : tables().GetKanFaInfoByItemId(item.itemId)) {
            AddDrops(step->dropId, next);
            next.insert(step->lastDropId);
        }
        if (item.itemId == "1021")  // when the frog is there
            next.insert("1031");
        return next;
    }
    static Ids Reached() {
        Ids reached = Given();
        std::vector<std::string> front(reached.begin(), reached.end());
        while (!front.empty()) {
            Rec<ItemInfo> item = tables().GetItemInfoById(front.back());
            front.pop_back();
            for (const std::string& id : item ? After(*item) : Ids())
                if (tables().itemDic().Has(id) && reached.insert(id).second)
                    front.push_back(id);
        }
        return reached;
    }
};
}

TEST_F(SourcesTest, WhatTheBookListsCanBeFound) {
    constexpr const char* kWonders = "903";
    const Ids kOfEvents{"10961", "11051"};  // the pumpkins' ball gives one, the dice to come the other
    const Ids reached = Reached();
    for (const auto& page : tables().listTuJian())
        EXPECT_TRUE(reached.contains(page->itemId)) << page->itemId << " has no source";
    for (const auto& [id, item] : tables().itemDic())
        EXPECT_TRUE(item->itemType != kWonders || kOfEvents.contains(id) || reached.contains(id)) << id << " has no source";
}
