/*
 * Lets a simulated player spend an evening in the game and checks that they reach a level and
 * don't idle too long. Play() is the loop: it hashes the state, lets Act() try the ways in kWays
 * until one reports an action, compares the hash and waits until three seconds have passed. What
 * was tried in vain or just done rests in m_later, what was lacking goes to m_missed, and the
 * counters in m_idle and m_done end up in the printed Line(). These are static and so carry over
 * from one Play() to the next.
 */
#include <iomanip>
#include <iostream>
#include <set>

#include "EagerPlayer.h"
#include "engine/core/Lists.h"
#include "game/board/Workers.h"
#include "game/core/GameModelManager.h"
#include "game/land/FeiJIItem.h"

namespace {
// Somebody who plays an evening in honest time: three seconds an action, work takes as long as it takes, and the clock is never
// moved but between two visits. They merge three when three lie there, and five now and then.
class HonestPlayer : public EagerPlayer {
protected:
    // Why an action was refused. Act() empties the set of these, and Play() books a fruitless
    // round under what it then finds there.
    enum Want { Stamina, Worker };

    static bool Free() { return ItemCreateManager::Instance()->Staff().AnyFree(); }
    // Notes the lack as well as reporting it, so callers ask this last, when nothing else stands
    // in the way.
    static bool Has(int stamina) {
        if (player().tiLi < stamina) {
            m_missed.insert(Stamina);
            return false;
        }
        return true;
    }
    static bool Someone() {
        if (!Free())
            m_missed.insert(Worker);
        return Free();
    }
    // Tapping the item may remove it, so the Ref is tested before each button is looked for. The
    // first button found is tapped and the rest are left.
    static void Press(const Ref<Object>& item, std::initializer_list<const char*> buttons) {
        LookAt(item->Position());
        Tap(item);
        for (const char* button : buttons)
            if (Object* begin = item ? item->Find(button) : nullptr)
                return Tap(begin);
    }
    static bool Fell() {
        auto& board = *ItemCreateManager::Instance();
        // A copy, since pressing may change the list while info is still read.
        for (const auto& info : std::vector(KanFaModel::Instance().kanFaList)) {
            Ref<Object> tree = board.GetItemByLocal(info->localplace);
            if (!tree || info->state == KanFaStateInfo::Working || m_later[info->localplace] > Clock::Now())
                continue;
            const std::string& id = GlobalManager::mainMapCtl().GetMapTileInfoByLocal(info->localplace)->itemId;
            Rec<KanFaInfo> step = First(GameModelManager::Instance().listKanfa(), [&](const auto& row) {
                return row->itemId == id && row->step == info->step + 1;
            });
            // The order matters: step is tested before it is dereferenced, and stamina is asked
            // for after the worker. Trees that aren't idle go straight to the tap.
            if (info->state == KanFaStateInfo::Idle && (!step || !Someone() || !Has(step->needTiLi)))
                continue;
            int before = info->state;
            Press(tree, {"CaiJiTips/view/btn"});
            if (info->state == before && tree)  // something else lies before it
                m_later[info->localplace] = Clock::Now() + 300;
            return true;
        }
        return false;
    }
    static bool Build() {
        for (const auto& site : std::vector(BuildModel::Instance().m_buildList)) {
            Ref<Object> item = ItemCreateManager::Instance()->GetItemByLocal(site->localPos);
            if (!item || site->state == BuildInfo::Running || !Someone())
                continue;
            Press(item, {"JianZaoUi/view/btn"});
            // The tap may not have started the work; then the next site gets its turn in the same
            // call.
            if (site->state == BuildInfo::Running)
                return true;
        }
        return false;
    }
    static bool Produce() {
        auto& board = *ItemCreateManager::Instance();
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic) {
            Ref<Object> item = board.GetItemByLocal(key);
            Ref<ProducerItem> producer = PartOf<ProducerItem>(item);
            int hint = producer && !tile->limit ? producer->TapHint() : 0;
            // Someone() comes last and only for sendWorker, so a lack of workers is noted just
            // where one would have been sent.
            if (hint == 0 || m_later[key] > Clock::Now() || hint == Texts::workerIsBusy || (hint == Texts::sendWorker && !Someone()))
                continue;
            Object* goods = item->Find("Producer/ready");
            // Stamina matters when no worker is to be sent and no goods lie ready.
            if (hint != Texts::sendWorker && (!goods || !goods->Active()) && !Has(6))
                continue;
            int stamina = player().tiLi, things = ItemCreateManager::Instance()->Count();
            Press(item, {"JianZaoUi/view/btn", "CollectUI/view/collbtn", "CaiJiTips/view/btn"});
            Frames(120);
            // Nothing came of it if hint, stamina and number of things are as before. The place
            // then rests for 120 seconds, so that the loop doesn't return to it each time.
            if (producer && producer->TapHint() == hint && stamina == player().tiLi && things == ItemCreateManager::Instance()->Count()) {
                m_later[key] = Clock::Now() + 120;
                ++m_done["in vain"];
            }
            // Leaving at once matters, as the press may have changed the map that the loop walks
            // through.
            return true;
        }
        return false;
    }
    // Parts, animals and food go where they are wanted.
    static bool Bring(const std::string& what, const std::string& where) {
        auto& board = *ItemCreateManager::Instance();
        Object *bit = board.GetItemByItemId(what), *home = board.GetItemByItemId(where);
        if (!bit || !home || m_later[what] > Clock::Now())
            return false;
        // Set before the tap, so a thing that stays where it is isn't tried again for 30 seconds.
        // The key is the item's id, so others of its kind wait too.
        m_later[what] = Clock::Now() + 30;
        LookAt(bit->Position());
        Tap(bit);
        ++m_done["brought"];
        return true;
    }
    static bool Wanted() {
        for (const auto& statue : StatueModel::Instance().statueList)
            if ((statue->state == StatueStateInfo::WAITOPEN || statue->Built()) && Bring(statue->preItemId, statue->itemId))
                return true;
        for (const auto& farm : std::vector(LivesFarmsModel::Instance().liveFarmsStateList))
            for (const std::string& wanted : {farm->preItemId, LivesFarmsModel::AnimalOf(farm->itemId)})
                if (Object* bit = ItemCreateManager::Instance()->GetItemByItemId(wanted))
                    if (Object* home = ItemCreateManager::Instance()->GetItemByItemId(farm->itemId);
                        home && home->Get<ProducerItem>()->Wants(*bit->Get<BaseItem>()->Info()) && Bring(wanted, farm->itemId))
                        return true;
        return false;
    }
    // Friends whose wishes can be cooked, and meals that are done.
    static bool Cook() {
        for (const auto& order : std::vector(GameData::Instance().orderInfoList)) {
            if (order->state == OrderInfo::materialEnough && Orders::Cook(*order))
                return true;
            Object* friendly = ItemCreateManager::Instance()->GetItemByItemId(order->roleId);
            if (order->state != OrderInfo::complete || !friendly)
                continue;
            LookAt(friendly->Position());
            Tap(friendly);
            Frames(30);
            return true;
        }
        return false;
    }
    // Whatever says that it can be taken: the harvest, meals; juice only when they are tired.
    static bool Harvest() {
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic) {
            Ref<Object> item = ItemCreateManager::Instance()->GetItemByLocal(key);
            // At 41 stamina or more items of type 51 are left for later, at 40 they are taken.
            if (!item || tile->limit || m_later[key] > Clock::Now() || item->Get<BaseItem>()->TapHint() != Texts::tapToCollect ||
                (item->Get<BaseItem>()->Info()->itemType == "51" && player().tiLi > 40))
                continue;
            Press(item, {"CollectUI/view/collbtn"});
            Celebrate();
            m_later[key] = Clock::Now() + 60;
            return true;
        }
        return false;
    }
    // Something for the coins, now and then: juice when they are tired, orbs and fields else.
    static bool Buy() {
        if (m_nextShopping > Clock::Now() || player().gold < 500 || player().playerLevel < 5)
            return false;
        m_nextShopping = Clock::Now() + 600;
        DialogManager::Call("OpenShopDialg", int(DialogShop::Materials));
        Frames(60);
        auto* shop = Scene::Find<DialogShop>();
        if (!shop)
            return false;
        shop->ChangePage(DialogShop::Materials);
        Frames(30);
        // Judged by the coins: a click that costs nothing doesn't count, and the next ware that
        // sells the same id is tried.
        auto buy = [](const std::string& id) {
            for (auto* ware : Scene::FindAll<BuyCaiLiaoItem>())
                if (ware->Sells(id) && player().gold > 500) {
                    int coins = player().gold;
                    ware->ClickBuyBtn();
                    Frames(60);
                    if (player().gold < coins)
                        return ++m_done["bought"] > 0;
                }
            return false;
        };
        // Up to two of each; 2091 is skipped from 60 stamina on, which is looked at again before
        // each purchase.
        for (const char* id : {"2091", "2091", "1900", "1900"})
            if (std::string(id) == "1900" || player().tiLi < 60)
                buy(id);
        shop->ChangePage(DialogShop::Others);  // pieces of the next friend and of the next statue
        Frames(30);
        // The buying happens in the loop's condition, so the first refusal ends the up to three
        // purchases of that id.
        for (const char* id : {"90", "140", "200", "260", "321", "331", "341"})
            for (int i = 0; i < 3 && buy(id); ++i) {}
        shop->ChangePage(DialogShop::Statues);
        Frames(30);
        for (const char* id : {"330", "320", "430", "420", "530", "520", "630", "620", "720", "710"})
            for (int i = 0; i < 3 && buy(id); ++i) {}
        if (shop)
            shop->CloseAction();
        Frames(90);
        return true;
    }
    // What today asks for, once it is done
    static bool Claim() {
        auto& daily = DailyTaskModel::Instance();
        for (const auto& goal : daily.InOrder())
            if (goal->isReward == Goal::Done && daily.Claim(*goal, {}))
                return true;
        return false;
    }

    // What was bought or won comes by plane.
    static bool Unload() {
        Ref<FeiJIItem> plane = Scene::Find<FeiJIItem>();
        if (!plane || m_later["plane"] > Clock::Now())
            return false;
        m_later["plane"] = Clock::Now() + 20;
        LookAt(plane->Owner().Position());
        Frames(31);
        if (plane)
            Touch(plane->Owner().Position());
        Frames(60);
        return true;
    }
    // Those over the land, where players look
    static bool Sun() {
        for (Ref<SunItem> sun : Scene::FindAll<SunItem>()) {
            Vec3 place = sun->Owner().Position();
            const auto& land = GlobalManager::mainMapCtl().m_openDic;
            // A sun counts if some open cell's centre is less than 4 away across and less than 3
            // up or down: 3.5 and 2 will do, 3.5 and 3 won't.
            if (std::none_of(land.begin(), land.end(), [&](const auto& tile) {
                    Vec3 cell = Grid::Centre(Cell::Of(tile.first));
                    return std::abs(cell.x - place.x) < 4 && std::abs(cell.y - place.y) < 3;
                }))
                continue;
            LookAt(place);
            Frames(31);
            if (sun)
                Touch(sun->Owner().Position());
            Frames(30);
            return true;
        }
        return false;
    }

    // One action. False when there is nothing to do.
    static bool Act() {
        // Tried from first to last, so the order is the priority.
        static constexpr std::pair<const char*, bool (*)()> kWays[]{
            {"suns", Sun}, {"planes", Unload}, {"fogs", LiftFog}, {"gifts", Claim}, {"orders", Cook}, {"sites", Build}, {"felled", Fell},
            {"bringing", Wanted}, {"producers", Produce}, {"merges", Merge}, {"taps", Collect}, {"harvest", Harvest},
            {"shopping", Buy}};
        m_missed.clear();
        // True for actions 0, 3, 6 and so on. The counter is raised here, so the check before
        // Collect() below holds on actions 3, 7, 11.
        m_patient = m_actions++ % 3 == 0;
        // With fewer than 25 cells left merging goes before everything else, as it makes room.
        if (GlobalManager::mainMapCtl().ManyCellsLeft() < 25 && Merge())
            return ++m_done["merges"] > 0;
        if (m_actions % 4 == 0 && Collect())  // between whiles, what gives coins and energy for the next land
            return ++m_done["taps"] > 0;
        for (auto [name, way] : kWays)
            if (way()) {
                ++m_done[name];
                return true;
            }
        return false;
    }
    // What changes with everything that is worth doing
    static size_t State() {
        // Stamina isn't part of this, so an action that merely spends it counts as fruitless in
        // Play().
        const PlayInfo& owned = player();
        std::string all = ToText(owned.gold) + " " + ToText(owned.zuanShi) + " " + ToText(owned.nengLiang) + " " + ToText(owned.curExp);
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
            if (!tile->itemId.empty())
                all += key + tile->itemId;
        for (const auto& [item, count] : GameData::Instance().bagDic)
            all += item + ToText(count);
        for (const auto& tree : KanFaModel::Instance().kanFaList)
            all += char('a' + tree->state);
        return std::hash<std::string>()(all);
    }
    // Plays until nothing was to be done for so many seconds, or the time is up. Returns the seconds that they played.
    static int Play(int seconds, int patience) {
        int64_t begin = Clock::Now(), idleSince = 0;
        while (Clock::Now() < begin + seconds) {
            int64_t before = Clock::Now();
            size_t state = State();
            // An action counts only if it also changed the hash; one that returned true without
            // such a change is treated like none.
            bool busy = Act() && State() != state;
            // m_gathered is emptied in the same step, so the next fruitless round doesn't put the
            // same thing to rest again.
            if (!busy)  // somebody who sees that it doesn't work does something else first
                m_resting[std::exchange(m_gathered, "")] = Clock::Now() + 300;
            Celebrate();
            if (busy)
                idleSince = 0;
            else if (idleSince == 0)
                idleSince = before;
            if (!busy) {
                ++m_idle[m_missed.contains(Stamina) ? "stamina" : m_missed.contains(Worker) ? "workers" : "other"];
                // The closing lull isn't part of the result: idle since second 600 with a patience
                // of 180, they stop at 780 and 600 is returned.
                if (Clock::Now() - idleSince >= patience)
                    return int(idleSince - begin);
            }
            // Fills the action up to three seconds; a longer one is followed by the next at once.
            while (Clock::Now() < before + 3)
                Frames(10);
            Tell(int(Clock::Now() - begin));
        }
        return seconds;
    }
    static void Tell(int second) {
        // Reports just when the level has changed. m_level starts at 1, so a player who begins at
        // 1 isn't reported at the start.
        if (std::exchange(m_level, player().playerLevel) == player().playerLevel)
            return;
        Line(second);
        TakeLandPicture(m_level);
    }
    static int IdleMinutes() {
        int idle = 0;
        for (const auto& [why, times] : m_idle)
            idle += times;
        // A fruitless round lasts about three seconds, so 20 make a minute.
        return idle / 20;
    }
    static void Line(int second) {
        std::cout << "level " << std::setw(2) << player().playerLevel << " at " << std::setw(3) << second / 60 << " min, idle "
                  << std::setw(3) << IdleMinutes() << " min (";
        // Each cause is rounded down by itself: 19 and 19 print as 0 and 0, while their sum of 38
        // gives 1 idle minute.
        for (const auto& [why, times] : m_idle)
            std::cout << why << " " << times / 20 << " ";
        std::cout << "), stamina " << player().tiLi << ", coins " << player().gold << ", gems " << player().zuanShi << ", energy "
                  << player().nengLiang << ", lands " << player().openMapTypeList.size() << ", friends " << player().roleLevel
                  << ", free " << GlobalManager::mainMapCtl().ManyCellsLeft() << " |";
        for (const auto& [name, count] : m_done)
            std::cout << " " << name << " " << count;
        std::cout << std::endl;
    }

    // Times until which something is left alone, under cells, item ids or the word plane. A key
    // not yet there reads as 0 and so is free at once.
    static inline std::map<std::string, int64_t> m_later;
    static inline std::set<Want> m_missed;
    static inline std::map<std::string, int> m_idle, m_done;
    static inline int64_t m_nextShopping = 0;
    static inline int m_actions = 0, m_level = 1;
};
}

// With SEED=NUMBER in the environment another evening, with HOURS=3 a longer one.
TEST_F(HonestPlayer, HasAnEveningThatNobodyWantsToEnd) {
    auto setting = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
    Random::Seed(uint64_t(setting("SEED", 5)));
    int hours = setting("HOURS", 2);
    // The patience equals the whole evening, so no lull ends it early.
    Play(hours * 3600, hours * 3600);
    Line(hours * 3600);
    EXPECT_GE(player().playerLevel, 14);
    // Checked before the second Play(), which adds to the same counters.
    EXPECT_LE(IdleMinutes(), 15 * hours);
    Clock::Shift(8 * 3600);
    Enter();
    // Whole minutes: 359 seconds give 5 and fail, 360 give 6 and pass.
    int minutes = Play(1800, 180) / 60;
    std::cout << "the next morning lasts " << minutes << " minutes" << std::endl;
    EXPECT_GE(minutes, 6);
}
