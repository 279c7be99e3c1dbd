// From what lies on the land, is sold and is given, merged, opened and felled further: whatever players are shown as theirs to
// find can be found.
#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>

#include "ContentFixture.h"
#include "engine/core/Strings.h"
#include "game/core/rows/KanFaInfo.h"

using Ids = std::set<std::string>;

namespace {
class SourcesTest : public ContentFixture {
protected:
    // The items that a list hands out. Some lists only tell about them.
    static Ids Given() {
        static const std::set<std::string> kDescribe{
            "itemList",    "itemLookList", "tuJianList",       "boxList",    "dropList",      "kanFaList", "changeList", "jumpSack",
            "storyList",   "taskList",     "activityAtlasList", "hourLimiinfos", "boxActStarList", "mergeActStarList", "zooHandbookList"};
        static const std::regex kNumber("\\d+");
        Ids given;
        for (const auto& file : std::filesystem::recursive_directory_iterator("content/tables")) {
            std::string text;
            if (file.path().extension() != ".csv" || kDescribe.contains(file.path().stem().string()) || !ReadFile(file.path(), text))
                continue;
            for (std::sregex_iterator number(text.begin(), text.end(), kNumber), end; number != end; ++number)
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
