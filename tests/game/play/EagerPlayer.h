/*
 * Plays the game on behalf of tests, one small step at a time. A typical step looks for one thing
 * to do, points the camera at it with LookAt, taps or drags it, lets frames run and returns true;
 * false means that it found nothing, so a caller can go on to another step. The steps share static
 * fields: m_resting holds back what was just tried, and Gather leaves in m_kind what MergeWell
 * then judges. Time is measured by Clock, which several steps push forward instead of waiting.
 * Other helpers set up a full land or busy workers, or take pictures.
 */
#pragma once

#include "PlayTest.h"
#include "Shovel.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/input/Collider.h"
#include "game/board/BaseItem.h"
#include "game/board/ItemPanel.h"
#include "game/board/SignTap.h"
#include "game/core/BuildModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/land/FeiJIItem.h"
#include "game/land/KanFaModel.h"
#include "game/land/SunItem.h"
#include "game/life/people/Orders.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/ProducerItem.h"
#include "game/life/producers/StatueModel.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/player/display/MainUI.h"
#include "game/shop/goods/BuyCaiLiaoItem.h"
#include "game/shop/goods/DialogShop.h"
#include "game/ui/CostDiamond.h"
#include "game/ui/DialogManager.h"

// A player who collects what can be collected, merges whatever is there to merge, and lifts every fog.
class EagerPlayer : public PlayTest {
protected:
    // FillLand and KeepAllBusy create this item, and RemoveHouses takes away whatever has this id,
    // no matter who put it there.
    static constexpr const char* kHouse = "859";

    // The fields are static and outlive a test. Resting times left by an earlier one would make
    // the steps pass over things that this one expects to be handled.
    void SetUp() override {
        PlayTest::SetUp();
        m_turn = 0;
        m_patient = true;
        m_resting.clear();
        m_inVain.clear();
        m_wished.clear();
    }
    // Whether today's tasks ask for more of it
    static bool IsAsked(int action) {
        const auto& tasks = DailyTaskModel::Instance().dailyStateInfo->m_dailyTaskList;
        return std::any_of(tasks.begin(), tasks.end(), [=](const auto& task) {
            return task->taskId == action && task->isReward == Goal::Running;
        });
    }
    // Spares such an item from CollectKind while fewer than nine are counted: with eight they stay
    // for merging, with nine they may be collected again.
    static bool KeepsForMerging(const ItemInfo& item) {
        constexpr int kMergeOrbs = 12, kEnough = 9;
        return item.itemType == "21" && !item.composeId.empty() && IsAsked(kMergeOrbs) &&
               ItemCreateManager::Instance()->GetObjsWithOutSelf(item.itemId, nullptr).size() < kEnough;
    }
    // Asked by Merge, so that chests aren't merged away while the task to open some is running.
    // Collecting them goes on as usual.
    static bool KeepsForOpening(const ItemInfo& item) {
        constexpr int kOpenChests = 4;
        return item.kindType == ItemInfo::Chest && IsAsked(kOpenChests);
    }
    // A smaller size brings the camera closer. Steps that drag pass kAllLand, so that both ends of
    // the way are in view.
    static void LookAt(Vec3 place, float size = 9) {
        if (Scene::Find("Canvas/guideDlg"))  // which holds the camera
            return;
        View::Main()->SetSize(size);
        View::Main()->Owner().SetPosition({place.x, place.y, 0});
    }
    // True if a sign that isn't part of the item would take a tap at this place. WhereSeen then
    // looks for another spot, since the tap wouldn't reach the item.
    static bool SignAnswers(Vec3 place, const Object& item) {
        return std::ranges::any_of(Scene::FindAll<SignTap>(), [&](const SignTap* sign) {
            return !sign->Owner().IsUnder(item) && sign->Takes(place, item);
        });
    }
    // Where nothing hangs before it, such as a friend's wish: mostly its foot, else higher up or its own bubble
    static Vec3 WhereSeen(const Object& item) {
        // Goes through the heights with the narrow offset before it tries the wider one, and at
        // each height takes the middle before left and right. The first spot that fits wins, so an
        // uncovered foot is tapped right at its middle.
        for (float side : {0.3f, 0.45f})
            for (float y = 0; y < 1.5f; y += 0.15f)
                for (float x : {0.f, -side, side}) {
                    Vec3 place = item.Position() + Vec3(x, y);
                    // The topmost collider may belong to the item or to something under it, so a
                    // tap on the item's own bubble counts as well.
                    if (Collider* top = Collider::Topmost(place);
                        top && (&top->Owner() == &item || top->Owner().IsUnder(item)) && !SignAnswers(place, item))
                        return place;
                }
        // With no free spot the caller still gets a place, but a tap there may land on whatever
        // covers the item.
        return item.Position();
    }
    static void Tap(Object* object) {
        // The object must exist, as it is dereferenced here. It may be gone after the frames, so
        // callers that go on using it hold a Ref and test that again.
        PlayTest::Tap(WhereSeen(*object));
        Frames(28);
    }
    // Paths below an item, for the buttons that a first tap may bring up. Produce taps those it
    // finds, in this order.
    static constexpr std::initializer_list<const char*> kWork{"JianZaoUi/view/btn", "CollectUI/view/collbtn",
                                                              "StatueCollectUI/view/collbtn", "CaiJiTips/view/btn"};
    // Taps the item and then the first of the buttons that it has; later ones in the list are left
    // alone. The item must exist at the start but may vanish through the tap, which is why the Ref
    // is tested again before each search.
    static void Press(const Ref<Object>& item, std::initializer_list<const char*> buttons) {
        // Noted before the tap, because afterwards there may be no item left to ask.
        if (auto* look = PartOf<BaseItem>(item))
            m_kind = look->Info()->itemId;
        LookAt(item->Position());
        PlayTest::Tap(WhereSeen(*item));
        Frames(28);
        for (const char* button : buttons)
            if (auto begin = item ? item->Find(button) : nullptr)
                return Tap(begin);
    }
    // Everybody builds a house.
    static void KeepAllBusy() {
        auto& board = *ItemCreateManager::Instance();
        // The house needs a free tile. On a full land the first mergeable thing makes way, so
        // there has to be at least one, and two frames pass before its place is used.
        if (!board.Map().hasIdleTile()) {
            board.GetMergeable().front()->Send("DestroyItem");
            Frames(2);
        }
        const Object* house = board.CreateItemByPosition(kHouse, {});
        // The workers share this one house: each gets state 1 and the cell of the house as its
        // position.
        for (const auto& worker : player().workers)
            std::tie(worker->state, worker->position) = std::pair(1, house->Get<BaseItem>()->Tile()->localPos);
    }
    // With houses. Whatever can be worked off is full, too.
    static void FillLand() {
        player().fufeidaoGuid = 1;  // an island that is for sale was shown already
        // The call is the whole loop: it goes on until no further house can be created.
        while (ItemCreateManager::Instance()->CreateItemByPosition(kHouse, {}))
            ;
        for (const auto& work : KanFaModel::Instance().kanFaList) {
            // Being Done with something to drop makes this work full, so Fell only has to tap it
            // to collect.
            std::tie(work->state, work->dropList) = std::pair(KanFaStateInfo::Done, std::vector<std::string>{"1710"});
            if (Object* tree = ItemCreateManager::Instance()->GetItemByLocal(work->localplace))
                tree->Get<BaseItem>()->updateCompose();  // what is full doesn't merge
        }
    }
    static void RemoveHouses() {
        // Undoes KeepAllBusy. The workers are released first, so that none is still assigned to a
        // house that is already gone.
        for (const auto& worker : player().workers)
            worker->ResetState();
        ItemCreateManager::Instance()->RemoveAllItemById(kHouse);
        Frames(2);
    }
    static bool LiftFog() {
        if (auto panel = Scene::Find<ItemPanel>())  // it may lie over the button
            panel->Owner().Destroy();
        // Lifts at most one area per call, the first in the rows whose button is in the scene. A
        // mapType of 3, for example, looks for "level3/open".
        for (const auto& area : LandRows::mainUnLockList())
            if (Ref<Object> open = Scene::Find("level" + ToText(area->mapType) + "/open")) {
                LookAt(open->Position());
                Frames(2);  // it keeps its size on the screen
                Tap(open);
                return true;
            }
        return false;
    }
    static bool Collect() {
        // The chain stops at the first kind that yields something, so one call collects one thing,
        // and chests go before pickups. Crops and farm goods aren't even looked for until function
        // 1 is open.
        return CollectKind(ItemInfo::Chest) || CollectKind(ItemInfo::Pickup) ||
               (player().FunIsOpen(1) && (CollectKind(ItemInfo::Crop) || CollectKind(ItemInfo::FarmGood)));
    }
    static bool CollectKind(int kind) {
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic) {
            Rec<ItemInfo> item = ItemRows::GetItemInfoById(tile->itemId);
            // A cell without an entry in m_resting reads as 0, which lies in the past, so it
            // counts as ready.
            if (!item || tile->limit || item->kindType != kind || KeepsForMerging(*item) || m_resting[key] > Clock::Now())
                continue;
            // Set before the tap, so that an item that can't be reached is passed over next time
            // and the following one gets its chance.
            m_resting[key] = Clock::Now() + 10;  // something may hide it
            m_touched = key;
            m_kind = tile->itemId;
            LookAt(Grid::Centre(Cell::Of(key)));
            Tap(ItemCreateManager::Instance()->GetItemByLocal(key));
            Celebrate();
            // Looked up anew, because the tap may have removed or replaced what stood on the cell.
            Object* touched = ItemCreateManager::Instance()->GetItemByLocal(key);
            if (auto open = Scene::Find("OpenBoxDlgNew/view/openBtn"))
                Tap(open);
            else if (auto collect = touched ? touched->Find("CollectUI/view/collbtn") : nullptr)
                Tap(collect);
            // Leaves the loop after one tap, as the tap may have changed the map that is being
            // walked. True says that something was tried, not that it was collected.
            return true;
        }
        return false;
    }
    // What was bought or won comes by plane. One that nobody may unload yet doesn't keep the others waiting.
    static bool Unload() {
        for (Ref<FeiJIItem> plane : Scene::FindAll<FeiJIItem>()) {
            if (plane->Owner().Name() != "sceneFeiji" || plane->Info()->itemList.empty())
                continue;
            // The prefix keeps planes apart from the cells and item ids in the same map. The
            // reference stays valid while frames run, since a std::map doesn't move its entries
            // when others are added.
            int64_t& later = m_resting["plane " + Grid::Write(plane->Owner().Position())];
            if (later > Clock::Now())
                continue;
            const size_t aboard = plane->Info()->itemList.size();
            LookAt(plane->Owner().Position());
            Frames(31);
            if (plane)
                Touch(WhereSeen(plane->Owner()));
            Frames(60);
            // Whether it worked shows in the load: with 3 things aboard before and 3 after, the
            // plane rests for 300 seconds; with 2 left, or with the plane gone, for 20.
            later = Clock::Now() + (plane && plane->Info()->itemList.size() == aboard ? 300 : 20);
            return true;
        }
        return false;
    }
    // They drift away from where they were.
    static bool CatchSun() {
        Ref<SunItem> sun = Scene::Find<SunItem>();
        if (!sun)
            return false;
        LookAt(sun->Owner().Position());
        Frames(31);
        // The position is read again after the frames, since the one the camera was sent to is out
        // of date by now. The sun may also have gone meanwhile.
        if (sun)
            Touch(sun->Owner().Position());
        Frames(30);
        return true;
    }
    // Works on a tree or a rock; with nothing left to spend, comes back hours later.
    static bool Fell() {
        // Walks a copy, so that info stays valid even if a tap takes the work off the list.
        for (const auto& info : std::vector(KanFaModel::Instance().kanFaList)) {
            Ref<Object> tree = ItemCreateManager::Instance()->GetItemByLocal(info->localplace);
            if (!tree)
                continue;  // the big mine stands on no cell
            LookAt(tree->Position());
            // Finished work needs one tap to collect. It costs no tiLi, so this comes before the
            // check for that.
            if (info->state == KanFaStateInfo::Done) {
                Tap(tree);
                return true;
            }
            // Below 20 the clock jumps five hours ahead so that tiLi can refill, and the display
            // is told to work out its times anew. m_visits counts these returns.
            if (GameData::Instance().playInfo->tiLi < 20) {
                Clock::Shift(5 * 3600);
                MainUI::RefreshLeftTime();
                ++m_visits;
            }
            Tap(tree);
            if (auto begin = tree ? tree->Find("CaiJiTips/view/btn") : nullptr)
                Tap(begin);
            // The clock jumps ahead by m_pause, then the frames give the game time to act on it.
            Clock::Shift(m_pause);
            Frames(200);
            return true;
        }
        return false;
    }
    static bool Build() {
        for (const auto& site : std::vector(BuildModel::Instance().m_buildList)) {
            Ref<Object> item = ItemCreateManager::Instance()->GetItemByLocal(site->localPos);
            if (!item || m_resting[site->localPos] > Clock::Now())
                continue;
            LookAt(item->Position());
            // A site that already runs or already shows its button isn't tapped again; the button
            // is looked for directly.
            if (site->state != BuildInfo::Running && !item->Find("JianZaoUi"))
                Tap(item);
            if (auto begin = item ? item->Find("JianZaoUi/view/btn") : nullptr)
                Tap(begin);
            if (site->state != BuildInfo::Running)
                m_resting[site->localPos] = Clock::Now() + 300;  // something hides it, or nobody has time
            // Jumps by whichever is longer. With a pause of 3600, a site that needs 7200 more gets
            // 7200, and one that needs 600 gets 3600.
            Clock::Shift(std::max(m_pause, site->Left()));
            Frames(60);
            return true;
        }
        return false;
    }
    // One within reach that isn't to be built first
    static Object* Loose(const std::string& itemId) {
        // Null if there is none. What counts as within reach depends on the present view, because
        // InReach asks which collider is topmost right now.
        return First(ItemCreateManager::Instance()->GetItemListByItemId(itemId), [](Object* item) {
            const std::string& cell = item->Get<BaseMoveCtl>()->Tile()->localPos;
            return !BuildModel::Instance().GetBuildinfoByLocalPos(cell) && InReach(Cell::Of(cell));
        });
    }
    // Brings parts to where they belong, and keeps statues, factories and farms at work.
    static bool Produce() {
        auto& board = *ItemCreateManager::Instance();
        // A statue's part needs just a tap, whereas the farms below get theirs by dragging. Both
        // come before the producers, so a part that lies about is used first.
        for (const auto& statue : StatueModel::Instance().statueList)
            if (Object* part = Loose(statue->preItemId);
                part && board.GetItemByItemId(statue->itemId) && (statue->state == StatueStateInfo::WAITOPEN || statue->Built())) {
                LookAt(part->Position());
                Tap(part);
                return true;
            }
        // For each farm the part it needs is tried before its animal. Wants has the last word on
        // whether the farm takes the thing at present.
        for (const auto& farm : std::vector(LivesFarmsModel::Instance().liveFarmsStateList))
            for (const std::string& wanted : {farm->preItemId, LivesFarmsModel::AnimalOf(farm->itemId)})
                if (Object *bit = Loose(wanted), *home = board.GetItemByItemId(farm->itemId);
                    bit && home && home->Get<ProducerItem>()->Wants(*bit->Get<BaseItem>()->Info())) {
                    LookAt(home->Position(), kAllLand);
                    Drag(Cell::Of(bit->Get<BaseMoveCtl>()->Tile()->localPos), Cell::Of(home->Get<BaseMoveCtl>()->Tile()->localPos));
                    return true;
                }
        // The cells are listed first because the turn below needs their number and an index.
        std::vector<std::string> cells;
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
            if (!tile->limit && PartOf<ProducerItem>(board.GetItemByLocal(key)))
                cells.push_back(key);
        for (size_t i = 0; i < cells.size(); ++i) {
            // m_turn also moves past producers that are skipped, and is kept between calls. With 3
            // cells and m_turn at 4 the order is 1, 2, 0, and the next call starts behind the one
            // that was served.
            Ref<Object> item = board.GetItemByLocal(cells[m_turn++ % cells.size()]);  // each has its turn
            auto producer = item->Get<ProducerItem>();
            int hint = producer->TapHint();
            // With no worker free, tapping would achieve nothing. Letting time pass counts as a
            // step, hence true.
            if (hint == Texts::workerIsBusy) {
                Clock::Shift(m_pause);
                Frames(90);
                return true;
            }
            auto goods = item->Find("Producer/ready");
            // Picking up ready goods costs nothing, nor does sending a worker to a producer that
            // doesn't ask for stamina. Such taps go ahead even when tiLi is below the 40 demanded
            // of the others.
            bool costs = (hint != Texts::sendWorker || producer->AsksForStamina()) && (!goods || !goods->Active());
            if (hint == 0 || hint == ProducerItem::kNotReadyYet || (costs && GameData::Instance().playInfo->tiLi < 40))
                continue;
            LookAt(item->Position());
            Tap(item);
            for (const char* button : kWork)
                if (auto begin = item ? item->Find(button) : nullptr)
                    Tap(begin);
            Frames(200);
            return true;
        }
        return false;
    }
    // Compares the text that a goal shows, where IsAsked compares its taskId. The two numbers
    // aren't interchangeable.
    static bool Wants(int task) {
        auto& daily = DailyTaskModel::Instance();
        auto goals = daily.InOrder();
        return std::any_of(goals.begin(), goals.end(), [&](const auto& goal) {
            return goal->isReward == Goal::Running && daily.TextOf(*goal) == task;
        });
    }
    // Takes what is free, and buys something small.
    static bool Shop() {
        DialogManager::Call("OpenShopDialg", int(DialogShop::Others));
        Frames(60);
        // The dialog must have opened within those frames, as it is used below without a test.
        auto shop = Scene::Find<DialogShop>();
        for (auto* ware : Scene::FindAll<BuyCaiLiaoItem>())
            if (ware->IsFree())
                ware->ClickBuyBtn();
        shop->ChangePage(DialogShop::Materials);
        // The wares are searched again because the page has changed. Gold is checked before each
        // purchase, since the one before may have used it up.
        for (auto [goods, coins] : {std::pair("1900", 80), std::pair("850", 250)})
            for (auto* ware : Scene::FindAll<BuyCaiLiaoItem>())
                if (ware->Sells(goods) && player().gold >= coins)
                    ware->ClickBuyBtn();
        // Two rounds at most, each begun only with 6 zuanShi in hand. A question about the cost is
        // confirmed if it comes up.
        for (int gems = 0; gems < 2 && player().zuanShi >= 6; ++gems)
            for (auto* ware : Scene::FindAll<BuyCaiLiaoItem>())
                if (ware->Sells("2080")) {
                    ware->ClickBuyBtn();
                    if (auto question = Scene::Find<CostDiamond>())
                        question->ClickBuyBtn();
                    Frames(40);
                }
        shop->CloseAction();
        Frames(120);
        return true;
    }
    // Serves one friend, with bought things and without waiting.
    static bool Serve() {
        for (const auto& order : std::vector(GameData::Instance().orderInfoList)) {
            Object* customer = ItemCreateManager::Instance()->GetItemByItemId(order->roleId);
            // Customers who aren't on the board and orders in the state incd are passed over, so
            // the first one that can be served gets the step.
            if (!customer || order->state == OrderInfo::incd)
                continue;
            // Adds just the amount that is missing of each material, before Cook is asked to use
            // them. Finish follows only if Cook succeeds.
            for (size_t i = 0; i < order->materialList.size(); ++i)
                GameData::Instance().AddToBagDic(order->materialList[i], Orders::Missing(*order, i));
            if (Orders::Cook(*order))
                Orders::Finish(*order);
            customer->Send("ClickPrefaItem");
            Frames(60);
            return true;
        }
        return false;
    }
    // Merges animals and takes up gifts that others have sent there.
    static bool VisitZoo() {
        // Three cells that touch: the second is a neighbour of both others, so a thing carried
        // from the first to the second lies next to the third.
        constexpr Cell kPlaces[]{{-3, -5}, {-2, -5}, {-2, -4}};
        Scene::Load("ZoomScene");
        Frames(60);
        Celebrate();
        auto board = Scene::Find<ZoomItemCreateCtl>();
        auto put = [&](const char* item) {
            // Clears each place before filling it, so what the previous merge or tap left there
            // isn't in the way of the next round.
            for (Cell place : kPlaces) {
                if (Object* old = board->GetItemByLocal(place.Key()))
                    old->Send("DestroyItem");
                board->CreateItemByIdLocal(item, place.Key());
            }
            // Dialogs that have come up are closed, since they could catch the drag or tap that
            // follows.
            for (BaseDialog* news : Scene::FindAll<BaseDialog>())
                news->CloseAction();
            Frames(60);
            LookAt(Grid::Centre(kPlaces[0]));
        };
        for (int times = 0; times < 5; ++times) {
            put("4011");
            Carry(kPlaces[0], kPlaces[1]);
            put("3150");
            Tap(board->GetItemByLocal(kPlaces[0].Key()));
        }
        Scene::Load("MainScene");
        Frames(60);
        return true;
    }
    // What lies there to be merged, by its item
    static std::map<std::string, std::vector<Cell>> Kinds() {
        std::map<std::string, std::vector<Cell>> kinds;
        // Locked tiles and building sites are left out, so the counts in Merge cover just what can
        // be moved. Ids without an item row are sorted out there, too.
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
            if (!tile->limit && !BuildModel::Instance().GetBuildinfoByLocalPos(key))
                kinds[tile->itemId].push_back(Cell::Of(key));
        return kinds;
    }
    // Bubbles keep their size on the screen: from far away they hide more.
    static void StepBack() {
        if (Scene::Find("Canvas/guideDlg"))
            return;
        View::Main()->SetSize(kAllLand);
        // Bubbles adapt to the new size with the next frame; before that InReach would judge by
        // the old picture.
        Frames(1);
    }
    // One step towards bringing three or, where there are, five of a kind together.
    static bool Merge() {
        StepBack();
        auto kinds = Kinds();
        for (auto& [id, cells] : kinds)  // to where most of them lie together already
            std::ranges::stable_sort(cells, std::greater{}, [all = cells](Cell cell) {
                return std::ranges::count_if(all, [=](Cell other) { return std::abs(cell.x - other.x) + std::abs(cell.y - other.y) == 1; });
            });
        // A map can't be reordered, so its entries go into a list. Wished kinds move to the front,
        // and within both parts the order by id remains.
        std::vector<std::pair<std::string, std::vector<Cell>>> inOrder(kinds.begin(), kinds.end());
        std::ranges::stable_partition(inOrder, [](const auto& kind) { return m_wished.contains(kind.first); });
        for (const auto& [id, cells] : inOrder) {
            Rec<ItemInfo> item = ItemRows::GetItemInfoById(id);
            // Gather comes last because it does the dragging: the checks before it must hold
            // first, and any_of stops at the first target for which something was moved.
            if (item && !item->composeId.empty() && cells.size() >= 3 && !KeepsForOpening(*item) && m_resting[id] <= Clock::Now() &&
                std::any_of(cells.begin(), cells.end(), [&](Cell target) { return Gather(id, cells, target); }))
                return true;
        }
        return false;
    }
    // Something may lie before it, or two kinds push each other away: then they leave it for a while.
    static bool MergeWell() {
        constexpr int kPatience = 10, kRest = 86400;
        const auto& cells = GlobalManager::mainMapCtl();
        // Counted before the move, for comparison afterwards.
        const int left = cells.ManyCellsLeft();
        if (!Merge())
            return false;
        // Read after Merge, since Gather writes the kind it has just moved into m_kind.
        int& inVain = m_inVain[m_kind];
        // Counts moves in a row that left the number of free cells as it was; any change starts
        // again at 0. The tenth such move puts the kind to rest for 86400 seconds, a day, under
        // its id, which is where Merge looks.
        inVain = cells.ManyCellsLeft() == left ? inVain + 1 : 0;
        if (inVain >= kPatience) {
            m_resting[m_kind] = Clock::Now() + kRest;
            inVain = 0;
        }
        return true;
    }
    // On a land without room the shovel takes what lies there alone.
    static bool DigOut() {
        if (GlobalManager::mainMapCtl().ManyCellsLeft() > 0)
            return false;
        auto& board = *ItemCreateManager::Instance();
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic) {
            Rec<ItemInfo> item = tile->limit ? nullptr : ItemRows::GetItemInfoById(tile->itemId);
            // Passes over things that can't be merged further and kinds with more than one on the
            // board, which may still find partners.
            if (!item || item->composeId.empty() || board.GetObjsWithOutSelf(item->itemId, nullptr).size() > 1 || m_resting[key] > Clock::Now())
                continue;
            // Set before digging, so that a thing the shovel refuses isn't tried again for an
            // hour. The loop then goes on to the next cell.
            m_resting[key] = Clock::Now() + 3600;
            if (auto* question = Dig(board.GetItemByLocal(key))) {
                question->ClickYes();
                Frames(120);
                return true;
            }
        }
        return false;
    }
    // Takes one to those that lie together with the target, or beside them where five shall come together. False where
    // there is no place for that.
    static bool Gather(const std::string& id, const std::vector<Cell>& cells, Cell target) {
        // group holds the cells connected with the target, apart those of the same kind elsewhere,
        // and room the cells beside the group where one could be put down.
        std::vector<Cell> group{target}, apart(cells), room;
        std::erase(apart, target);
        // The group grows while it is walked, so that neighbours of neighbours are found as well.
        // An index is needed here, since push_back may invalidate iterators.
        for (size_t i = 0; i < group.size(); ++i)
            for (Cell step : {Cell{1, 0}, Cell{0, 1}, Cell{-1, 0}, Cell{0, -1}}) {
                Cell next = group[i] + step;
                auto tile = GlobalManager::mainMapCtl().GetMapTileInfoByLocal(next.Key());
                if (!tile || tile->limit || !tile->flagItemId.empty())
                    continue;
                Rec<ItemInfo> other = ItemRows::GetItemInfoById(tile->itemId);
                // Erasing succeeds just once for a cell, so none enters the group twice and the
                // walk comes to an end.
                if (std::erase(apart, next))
                    group.push_back(next);
                else if (tile->itemId != id && (!other || other->kindType != 22))
                    room.push_back(next);
            }
        if (group.size() == 1 && room.empty())
            return false;
        // Five are wanted if the kind has at least five and m_patient is set. With 2 together, 2 +
        // 1 is less than 5, so the next one goes beside them into room; with 4 together, 4 + 1 is
        // enough and it goes onto the target. Without room it goes onto the target anyway.
        size_t wanted = cells.size() >= 5 && m_patient ? 5 : 3;
        bool merges = apart.empty() || group.size() + 1 >= wanted || room.empty();
        // If they all lie together already, the one found last is moved onto the target to set off
        // the merge.
        std::vector<Cell> from = apart.empty() ? std::vector{group.back()} : apart;
        // Judged in the view that StepBack has set, so Merge must call that first. Cells that
        // another step has put to rest are left alone here, too.
        auto free = std::ranges::find_if(from, [](Cell cell) { return InReach(cell) && m_resting[cell.Key()] <= Clock::Now(); });
        if (free == from.end())
            return false;
        LookAt(Grid::Centre(target), kAllLand);
        // Both are noted before the drag, which may change what lies on the cell.
        m_touched = free->Key();
        m_kind = id;
        Drag(*free, merges ? target : room[0]);
        return true;
    }
    // Nothing floats before it.
    static bool InReach(Cell cell) {
        // Stricter than WhereSeen: the collider must belong to the item itself, not to something
        // under it. An empty cell is out of reach, since no owner equals null.
        Collider* top = Collider::Topmost(Grid::Stand(cell));
        return top && &top->Owner() == ItemCreateManager::Instance()->GetItemByLocal(cell.Key());
    }
    static void TakePlayersPicture(int minute) {
        if (!LookFolder())
            return;
        View::Main()->SetSize(View::normalSize);
        Frames(60);
        // Pads the number to three digits so that the pictures sort by name: 7 becomes 1007 and
        // then "007". This holds for minutes from 0 to 999.
        TakePicture("minute" + ToText(1000 + minute).substr(1));
    }
    // The whole open land from above, without the display.
    static void TakeLandPicture(const std::string& name) {
        if (!LookFolder())
            return;
        // Starts with the limits the wrong way round, so that the first tile sets both of them.
        Vec3 low(1e9f, 1e9f), high(-1e9f, -1e9f);
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic) {
            Vec3 place = tile->GetWorldVec3();
            low = {std::min(low.x, place.x), std::min(low.y, place.y)};
            high = {std::max(high.x, place.x), std::max(high.y, place.y)};
        }
        auto display = Scene::Find("Canvas");
        // Made transparent rather than removed, so that it can be brought back after the picture.
        display->SetAlpha(0);
        // The larger of the two demands decides. A land 20 wide and 12 high asks for 5.8 and 6.24,
        // so the size is 6.24 + 0.6 = 6.84.
        LookAt({(low.x + high.x) / 2, (low.y + high.y) / 2 + 0.4f},
               std::max((high.x - low.x) * 0.29f, (high.y - low.y) * 0.52f) + 0.6f);
        Frames(60);
        TakePicture(name);
        display->SetAlpha(1);
        View::Main()->SetSize(View::normalSize);
    }
    static constexpr float kAllLand = 30;  // as much as no player sees at once: things may be carried far
    // If false, Gather is content with three even where five are there.
    static inline bool m_patient = true;  // brings five together where there are five
    static inline std::string m_touched;                     // the cell from which something was collected or moved last
    static inline std::string m_kind;                        // the thing itself
    // Three sorts of keys share it: cells, item ids and planes. The values are times of Clock, so
    // shifting the clock ends a rest early.
    static inline std::map<std::string, int64_t> m_resting;  // what isn't tried again until then
    static inline std::map<std::string, int> m_inVain;       // how often a kind was moved without making room
    // Merge moves these ids to the front but still applies its other conditions to them.
    static inline std::set<std::string> m_wished;            // what is merged before anything else
    static inline int m_visits = 0;
    static inline size_t m_turn = 0;  // the next producer's
    // Fell and Produce shift the clock by this much, and Build by at least this much.
    static inline int m_pause = 3600;  // seconds until somebody looks whether a tree is done
};
