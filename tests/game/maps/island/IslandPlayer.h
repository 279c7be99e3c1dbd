/*
 * Plays an island step by step and checks that nothing of the player's gets lost on the way. Play
 * repeats Act, and Act lets Choose try the possible deeds in a fixed order until one reports
 * success. Everything counts the player's goods before and after the step, while each deed notes
 * in m_used what it may use up; any other loss fails the test. Visit has to come first, since it
 * sets up the island that all the rest reads. Return stands for a restart: it reads the saved
 * state back and expects the same goods.
 */
#pragma once

#include <algorithm>
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"
#include "game/board/BaseItem.h"
#include "game/board/FellingItem.h"
#include "game/board/OrdinaryItem.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/IsolaMapCreateCtl.h"
#include "game/maps/island/LandNpcItem.h"
#include "game/maps/island/OwnItems.h"
#include "game/ui/BaseDialog.h"
#include "tests/game/play/MapTest.h"

// Somebody who plays an island: answers what shows itself, helps whoever asks, takes what is ready, merges, opens clouds, and
// fells as long as there is stamina. SEED=3 tries other luck.
class IslandPlayer : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 12;
        player().isOverShowCollectTili = true;
        player().isOpenCollectTili = 1;
        GameData::Instance().playInfo.Save();
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        // Naming Dict picks the plain dictionary's Clear and passes by any that Saved has of its
        // own.
        Cells().Dict::Clear();
        // Without SEED the luck stays as MapTest left it. A value that is no number is read as 0.
        if (const char* seed = std::getenv("SEED"))
            Random::Seed(unsigned(std::atoi(seed)));
    }
    // These are global and would otherwise reach into the next test.
    void TearDown() override {
        CommondInfo::activityDic.Clear();
        data.isolaStateInfo.Clear();
        Cells().Clear();
        MapTest::TearDown();
    }
    static IsolaItemCreateCtl& Board() { return *Scene::Find<IsolaItemCreateCtl>(); }
    // The keys are the cells' local positions, as the board's GetItemByLocal takes them. Handed
    // out by reference, so that Clear and Read work on the game's own dictionary.
    static Saved<Dict<std::string, Rec<MapTileInfo>>>& Cells() { return GlobalManager::isolaMapCtl().m_openDic; }
    IsolaStateInfo& Info() { return *data.isolaStateInfo; }

    struct Run {
        int island, kind;
    };
    static constexpr Run kOfEachKind[] = {{402, LandActivityInfo::Stars}, {501, LandActivityInfo::Costumes},
                                          {608, LandActivityInfo::Trades}, {703, LandActivityInfo::Wide}};

    // An island has just come, and the player knows what islands are.
    void Visit(Run run) {
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        // Free cells of the island before must not be taken for cells of this one.
        GlobalManager::isolaMapCtl().ClearIdleList();
        Cells().Dict::Clear();
        m_spent = 0;
        auto visit = Info().landActivityInfo = std::make_shared<LandActivityInfo>();
        visit->activityId = run.island;
        visit->typindex = run.kind;
        visit->openTime = Clock::Now();
        // Four days, 345600 seconds, for the wide kind and three days, 259200, for the others.
        visit->gameTime = (run.kind == LandActivityInfo::Wide ? 4 : 3) * 86400;
        Info().firstEnter = 2;
        Info().tiLiNum = Info().GetIsolaMaxTili();
        Info().recoverTiLiTime = Clock::Now();
        // Comes last, because the scene is chosen by the island described above.
        Land();
    }
    void Land() {
        CommondInfo::NameScene = IsolaDataCtl::SceneOf(*data.Island());
        Scene::Load(CommondInfo::NameScene);
        Frames(30);
    }
    // The game has ended in the middle of whatever it was, and begins again with what is on the disk.
    void Return() {
        Ledger before = Everything();
        data.isolaStateInfo.Read();
        Cells().Read();
        GameData::Instance().ReadLocalData();
        // Compared before landing, as the frames of the new scene could already change something.
        // Whatever had not been saved shows up here as a difference.
        EXPECT_EQ(Everything(), before);
        Land();
    }

    // Everything that is the player's there: on the board, still inside something, in the bag, on its way, and counted.
    Ledger Everything() {
        Ledger all = Owned();
        auto add = [&](const std::vector<std::string>& items) {
            for (const std::string& item : items)
                ++all[item];
        };
        // A cell without an item id is empty and counts for nothing.
        for (const auto& [key, cell] : Cells())
            if (!cell->itemId.empty())
                ++all[cell->itemId];
        for (const auto& info : Info().felledStateList)
            add(info->dropList);
        for (const auto& info : Info().boxList)
            add(info->dropList);
        for (const auto& info : Info().dropInfoList)
            add(info->dropItemList);
        for (const auto& info : Info().tiLiItemInfos)
            add(info->dropList);
        for (const auto& info : Info().feijiList)
            add(info->itemList);
        if (auto island = data.Island()) {
            add(island->basedrops);
            for (const auto& person : island->landnpcinfos)
                add(person->dropList);
            for (int trader : {1, 2})
                if (const auto& task = island->TaskOf(trader))
                    add(task->dropList);
            for (const auto& fruit : island->landBagInfos)
                all[ToText(fruit->itemId)] += fruit->itemnum;
            all["pieces"] = island->headPieceNum;
            all["tasks"] = island->completetasknum;
        }
        all["stars"] = Info().starNum;
        all["level"] = Info().starLevel;
        // Entries of zero would make two equal holdings differ, for instance when a fruit is
        // listed with none left.
        std::erase_if(all, [](const auto& entry) { return entry.second == 0; });
        return all;
    }

    // One thing after another, the most rewarding first. False when there is nothing left to do. Nothing goes but what is used.
    bool Act() {
        Ledger before = Everything();
        // Remembered because the step itself may end the island or bring another.
        int island = data.Island()->activityId;
        // Begun anew at each step, so that leave to use something up doesn't last. Stars are
        // exempt throughout.
        m_used = {{"stars", kAll}};
        for (int waits : {81, 82})  // until somebody has gone
            m_used[ToText(OwnItems::FirstOf(island) + waits)] = kAll;
        // With the box's dialog open the chest has been tapped in an earlier step but may go in
        // this one, so one of each kind of chest is allowed for.
        if (Scene::Find("OpenBoxDlgNew"))
            for (const auto& [item, count] : before)
                if (auto info = ItemRows::GetItemInfoById(item); info && info->itemType == "2003")
                    m_used[item] = 1;
        bool acted = Choose();
        // Goods are not compared across islands, as most of what is counted belongs to the one
        // that has gone.
        if (!data.Island() || data.Island()->activityId != island || data.Island()->isColse)
            return false;
        Ledger after = Everything();
        // With seven of a kind before and three merged, at least 7 - 3 = 4 must be left. More is
        // fine, since a step may also bring something.
        for (const auto& [item, count] : before)
            EXPECT_GE(after[item], count - m_used[item]) << item << " is gone from island " << island;
        // Deeds that report success without changing the goods are borne for a while, as dialogs
        // and waiting need several steps.
        m_idle = after == before ? m_idle + 1 : 0;
        return acted && m_idle < kPatience;
    }
    bool Choose() {
        // The first that returns true ends the step, so the order is a ranking. Open dialogs come
        // first because they stand in the way of the rest, and waiting comes last, when there is
        // nothing else to do.
        return Answer() || Claim() || Unload() || Trade() || Build() || Take() || Mend() || Merge() || OpenClouds() || Blast() || Fell() || Wait();
    }
    bool Claim() {
        if (Info().AllRewardHasGet())
            return false;
        DialogManager::Call("OpenLandStarDlg");
        Frames(30);
        return Answer();
    }
    // What the stars have won comes by plane.
    bool Unload() {
        auto plane = Scene::Find("sceneFeiji");
        int free = GlobalManager::isolaMapCtl().ManyCellsLeft();
        // A plane without a collider can't be tapped yet, and on a full board its cargo would have
        // no place.
        if (!plane || !plane->Get<Collider>() || free == 0)
            return false;
        for (const auto& [key, cell] : Cells())  // somebody's wish may float before it
            MayGive(cell->itemId);
        // The view is centred on the plane, so that the point pressed next lies on the screen.
        View::Main()->Owner().SetPosition(Vec3(plane->Position().XY()));
        // A real press instead of a message to the plane: whatever lies in front gets it, which is
        // why the visitors' wishes were allowed for above.
        Input::Press(0, View::ToScreen(plane->Position()));
        Frames(2);
        Input::Release(0);
        Frames(2);
        // Cargo takes up cells, so a changed number of free ones tells that the tap has worked.
        return GlobalManager::isolaMapCtl().ManyCellsLeft() != free;
    }
    // What shows itself comes when nobody touches anything.
    static bool Wait() {
        Frames(90);
        return Answer();
    }
    // Reads, takes and closes whatever is open.
    static bool Answer() {
        if (auto story = Scene::Find("StroyDialogNew")) {
            story->Send("OnClickStep");
            Frames(40);
            return true;
        }
        // Deals with the first dialog that isn't closing already and leaves others to the next
        // step.
        for (BaseDialog* dialog : Scene::FindAll<BaseDialog>()) {
            if (dialog->Closing())
                continue;
            static const std::set<std::string> prizes{"IsolaDecorate", "IsolaHeadUnlock", "LandHeadPanel", "LandDressPanel"};
            // A message may destroy the dialog. The Ref becomes null then, and it is checked again
            // before each further message.
            Ref<BaseDialog> open = dialog;
            if (prizes.contains(dialog->Owner().Name()))
                dialog->Owner().Send("ClickGoBtn");
            // Rewards are taken before anything is confirmed or closed, since closing first could
            // lose them.
            for (const char* way : {"ClickGetReward", "ClickBtnEvent", "ClickOpenEvent", "ClickOkBtn",
                                    "ClickOkBtnEvent", "ClickBtn", "CloseEvent", "ClickCloseEvent", "ClickClose", "CickBtnCloseEvent"})
                if (open && !open->Closing())
                    open->Owner().Send(way);
            Frames(30);
            return true;
        }
        return false;
    }
    // Returns Refs because callers tap while they go through the list, and one tap may remove
    // things further down. They have to check for null.
    static std::vector<Ref<Object>> Free(const std::function<bool(const MapTileInfo& tile, const ItemInfo& info)>& fits) {
        auto items = Board().Where([&](const MapTileInfo& tile, const ItemInfo& info) { return !tile.limit && fits(tile, info); });
        return {items.begin(), items.end()};
    }
    // Whether a tap has changed anything.
    // Who gets what they wish for leaves.
    void MayGive(const std::string& itemId) {
        // Finds a row just for visitors, so other item ids can be passed without harm. The visitor
        // and all they ask for may then disappear within this step.
        auto person = IslandRows::GetNpcDExchangInfo(ToInt(itemId));
        if (!person)
            return;
        m_used[itemId] = kAll;
        for (const std::string& need : person->GetNeedItems())
            m_used[need] = kAll;
    }
    bool Tap(const Ref<Object>& item, const char* where = "ClickPrefaItem") {
        if (!item)
            return false;
        // Copied, because the tap may destroy the item and its id is needed afterwards.
        const ItemInfo info = *item->Get<BaseItem>()->Info();
        Ledger before = Everything();
        int stamina = Info().tiLiNum;
        ++m_used[info.itemId];
        for (const auto& [id, count] : before)  // those that are taken up together
            if (auto other = ItemRows::GetItemInfoById(id); other && other->itemType == info.itemType &&
                (info.itemType == "2023" || info.kindType == ItemInfo::Pickup))
                m_used[id] = kAll;
        MayGive(info.itemId);
        item->Send(where);
        Frames(3);
        // A new dialog or spent stamina counts as well, as neither shows in the goods.
        return Scene::Find<BaseDialog>() || Info().tiLiNum != stamina || Everything() != before;
    }
    // The next finer thing is a task, or still missing in the book: what it is made of isn't for sale.
    bool NeedsForNext(int itemId) const {
        auto info = ItemRows::GetItemInfoById(ToText(itemId));
        auto isNext = [&](const auto& task) { return !task->Done() && ToText(task->taskItemId) == info->composeId; };
        return info && (std::ranges::any_of(data.Island()->mainTaskIds, isNext) ||
                        (IslandFinds::IsInTuJianList(ToInt(info->composeId)) && !IslandFinds::GetHasReward(ToInt(info->composeId))));
    }
    std::vector<ItemReawrdInfo> Wishes(int trader) const {
        const auto& task = data.Island()->TaskOf(trader);
        auto row = task ? IslandTasks::GetLandExchangTaskInfo(task->taskid) : nullptr;
        auto needs = row ? row->GetNeedItems() : std::vector<ItemReawrdInfo>();
        // One thing that is needed elsewhere spoils the whole trade. The empty list makes Trade
        // pass the trader by and Merge hold nothing back for them.
        if (std::ranges::any_of(needs, [this](const auto& need) { return NeedsForNext(need.itemId); }))
            needs.clear();
        return needs;
    }
    bool Trade() {
        for (int trader : {1, 2})
            if (auto person = LandNpcItem::Find(trader); person && IslandTasks::UpdateNpcTaskByType(trader) && !Wishes(trader).empty()) {
                // Noted before the exchange begins, since the goods may leave at once.
                for (const auto& need : Wishes(trader))
                    m_used[ToText(need.itemId)] += need.itemNum;
                person->StartExchange();
                Frames(30);
                return true;
            }
        return false;
    }
    // What has a bubble is ready; chests, stamina, cargo, fruit and pieces of a statue are so at any time.
    bool Take() {
        static const std::set<std::string> ready{"2003", "2005", "2014", "2023"};
        bool isWide = data.Island()->typindex == LandActivityInfo::Wide, isFull = GlobalManager::isolaMapCtl().ManyCellsLeft() < 6;
        // With fewer than six free cells a merge is tried first, because taking things would fill
        // the board further.
        if (isFull && Merge())
            return true;
        // These are tapped without looking for a bubble. Pickups are left lying until room runs
        // short.
        for (const Ref<Object>& item : Free([&](const MapTileInfo&, const ItemInfo& info) {
                 return ready.contains(info.itemType) || (info.itemType == "2009" && isWide) || (info.kindType == ItemInfo::Pickup && isFull);
             }))
            if (Tap(item))
                return true;
        constexpr const char* kForAVideo = "9199";
        for (const Ref<Object>& item : Free([&](const MapTileInfo&, const ItemInfo& info) {
                 return info.itemType != "2011" && info.itemId != kForAVideo;
             })) {
            auto wish = item ? item->Find("LandDNpcTaskTips") : nullptr;
            // Traders are left to Trade. Other visitors are tapped on the wish itself, and just
            // when its arrow shows that all is there.
            bool isTrader = PartOf<LandNpcItem>(item), hasAll = wish && !isTrader && wish->Find("view/arrowUI")->Active();
            if (item && (hasAll || item->Find("ItemSceneTips")) && Tap(item, hasAll ? "ClickTips" : "ClickPrefaItem"))
                return true;
        }
        return false;
    }
    bool Build() {
        // The loop ends with the first site begun, so a change that this makes to the list does no
        // harm.
        for (const auto& site : Info().buildList)
            if (auto* item = PartOf<OrdinaryItem>(Board().GetItemByLocal(site->localPos));
                item && site->state == BuildInfo::Waiting && item->Info()->eatExp <= Info().tiLiNum) {
                m_spent += item->Info()->eatExp;
                item->StartJianZao();
                Frames(2);
                return true;
            }
        return false;
    }
    bool Mend() {
        for (const Ref<Object>& item : Free([](const MapTileInfo&, const ItemInfo& info) { return info.itemType == "2016"; })) {
            item->Send("ClickPrefaItem");
            // The tap opens a panel whose add button is active when the missing piece is at hand.
            // If it isn't, a second tap puts the panel away again.
            auto panel = item->Find("LandXiufuTips");
            bool fits = panel && panel->Find("view/addbtn")->Active();
            ++m_used[item->Get<BaseItem>()->Info()->itemId];
            if (fits)
                item->Send("ClickAddBtnEvent");
            else if (panel)
                item->Send("ClickPrefaItem");
            Frames(2);
            if (fits)
                return true;
        }
        return false;
    }
    // Five when there are five; what a trader waits for is kept.
    bool Merge() {
        std::map<std::string, std::vector<std::string>> lying;
        // Gathers the cells of each kind that can be merged. Locked cells and cells without an
        // object on the board are left out.
        for (const auto& [key, cell] : Cells())
            if (!cell->itemId.empty() && !cell->limit && Board().GetItemByLocal(key) && Board().GetItemByLocal(key)->Get<BaseItem>()->CanMerge())
                lying[cell->itemId].push_back(key);
        // Goods for the traders are held back while more than three cells are free; on a fuller
        // board room matters more. With six lying and two asked for, four remain and three of them
        // are merged.
        for (int trader : {1, 2})
            if (GlobalManager::isolaMapCtl().ManyCellsLeft() > 3)
                for (const auto& need : Wishes(trader))
                    if (auto& cells = lying[ToText(need.itemId)]; !cells.empty())
                        cells.resize(cells.size() - std::min(cells.size(), size_t(need.itemNum)));
        for (auto& [id, cells] : lying) {
            if (cells.size() < 3)
                continue;
            // Five make two and three make one. Four are treated as three, and seven as five.
            cells.resize(cells.size() >= 5 ? 5 : 3);
            auto info = ItemRows::GetItemInfoById(id);
            auto next = ItemRows::GetItemInfoById(info->composeId);
            int made = cells.size() == 5 ? 2 : 1;
            m_used[id] += int(cells.size());
            // Taken before anything is destroyed. The two kinds must come out exact, which is
            // stricter than the check in Act, and they are compared before any frame can add to
            // them.
            Ledger expected = Everything();
            expected[id] -= int(cells.size());
            expected[next->itemId] += made;
            for (const std::string& cell : cells)
                Board().GetItemByLocal(cell)->Send("DestroyItem");
            Board().CreateComposeEvent(info, next, cells, made, 0);
            Ledger after = Everything();
            for (const std::string& item : {id, next->itemId})
                EXPECT_EQ(after[item], expected[item]) << item;
            Frames(2);
            return true;
        }
        return false;
    }
    bool OpenClouds() {
        for (const auto& area : IsolaExcelData::isolaMapUnlockList.Rows())
            if (area->activityId == data.Island()->activityId && !IslandCells::MaptypeIsOpen(area->mapType)) {
                // The click may achieve nothing, so success is read from the area itself, and the
                // next closed one is tried otherwise.
                Scene::Find<IsolaMapCreateCtl>()->ClickClearFogEvent(area->mapType);
                if (IslandCells::MaptypeIsOpen(area->mapType)) {
                    Frames(2);
                    return true;
                }
            }
        return false;
    }
    bool Blast() {
        Object* bomb = Board().GetItemByItemType("2020");
        if (!bomb)
            return false;
        ++m_used[bomb->Get<BaseItem>()->Info()->itemId];
        for (const Ref<Object>& boulder : Free([](const MapTileInfo&, const ItemInfo& info) { return info.itemType == "2021"; }))
            if (*boulder->Get<FellingItem>()->Work().state == FellingItem::Progress::Idle) {
                ++m_used[boulder->Get<BaseItem>()->Info()->itemId];
                // The tap brings up the panel whose button starts the work, so the order of these
                // two matters.
                boulder->Send("ClickPrefaItem");
                boulder->Find("CollectUI")->Send("ClickCollectEvent");
                Frames(70);
                return true;
            }
        return false;
    }
    bool Fell() {
        // Felling drops things, so some cells are kept free for them.
        if (GlobalManager::isolaMapCtl().ManyCellsLeft() < 4)
            return false;
        for (const Ref<Object>& tree : Free([](const MapTileInfo&, const ItemInfo& info) {
                 return info.kindType == ItemInfo::Felling && info.itemType != "2021";
             })) {
            const auto& work = tree->Get<FellingItem>()->Work();
            // Looks for the row after the steps already done: with step 0 that is row 1. None is
            // found when the tree has no further step.
            auto step = IsolaExcelData::isolaFelledList.First([&](const IsolaFelledInfo& row) {
                return ToText(row.itemId) == tree->Get<BaseItem>()->Info()->itemId && row.step == *work.step + 1;
            });
            if (*work.state != FellingItem::Progress::Idle || !step || step->needTiLi > Info().tiLiNum)
                continue;
            // Keeps count of the stamina used for felling and building, for tests that want to
            // compare it.
            m_spent += step->needTiLi;
            tree->Send("ClickCaiJi");
            Frames(20);
            return true;
        }
        return false;
    }
    // As long as there is something to do
    void Play() {
        m_idle = 0;
        // The limit of 500 steps ends the game even if there is always something left to do.
        for (int i = 0; i < 500 && Act(); ++i)
            continue;
    }

    IsolaDataCtl& data = IsolaDataCtl::Instance();
    // 1048576, far more than the board holds of anything, so the check in Act can't fail for that
    // kind. It leaves an int enough room for small amounts added on top.
    static constexpr int kAll = 1 << 20;
    Ledger m_used;    // by what is done just now
    int m_spent = 0;  // stamina
    static constexpr int kPatience = 40;
    int m_idle = 0;  // how often in a row nothing has come of it
};
