/*
 * This class plays the game by itself at a human pace and keeps account of what each kind of
 * action brought and cost. Play repeats an action until time or patience runs out. Act notes the
 * player's values, tries the ways of playing in order and books the differences under the name of
 * the first that did something. The helpers share static maps: m_later holds things back until a
 * time, and m_missed notes a lack of stamina or workers, which later ways of the same action
 * answer by refreshing or hurrying. SetUp has to clear these sums, since static members outlive a
 * single test.
 */
#pragma once

#include <iomanip>
#include <iostream>
#include <set>

#include "EagerPlayer.h"
#include "engine/core/Lists.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Button.h"
#include "game/board/CountTimeScript.h"
#include "game/board/Workers.h"
#include "game/calendar/FloatingPoints.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/PlayerRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/life/producers/FarmModel.h"
#include "game/life/tasks/TaskDialog.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/net/AdManager.h"
#include "game/shop/goods/BuyTiLiItem.h"
#include "game/shop/goods/GuaGuaCaiDialog.h"
#include "game/shop/goods/TiLiShop.h"
#include "game/story/Stories.h"
#include "tests/Setting.h"

// Somebody who plays an evening in honest time: three seconds an action, work takes as long as it takes, and the clock is never
// moved but between two visits. They merge three when three lie there, and five now and then.
class HonestPlayer : public EagerPlayer {
protected:
    enum Want { Stamina, Worker };
    static constexpr int kPictures[]{2, 5, 10, 20, 45, 90, 120, 150, 179};  // the minutes, with LOOK=FOLDER
    static constexpr int kReserve = 800;  // coins that they keep for what may come

    void SetUp() override {
        EagerPlayer::SetUp();
        for (auto* sums : {&m_idle, &m_done, &m_earned, &m_spent, &m_gems, &m_rested, &m_tired, &m_lit, &m_came, &m_learnt, &m_vain,
                           &m_hidden, &m_cards})
            sums->clear();
        m_new.clear();
        // The listener is added once per process, however often SetUp runs. A second registration
        // would count each arrival twice.
        [[maybe_unused]] static const bool s_watches = [] {
            ItemCreateManager::arrived.Add(1000, kNew, [](const ItemInfo& item, Object*) { m_new.push_back(item.itemId); });
            return true;
        }();
        m_later.clear();
        m_seen.clear();
        m_nextShopping = 0;
        m_actions = m_hour = m_minute = 0;
        m_level = 1;
        m_pace = 3;
    }
    static bool Free() { return ItemCreateManager::Instance()->Staff().AnyFree(); }
    // More than a question: a refusal is noted in m_missed, which Refresh reads later in the same
    // action and Play uses to name the reason for idling. Ask only when the stamina would really
    // be spent.
    static bool Has(int stamina) {
        if (player().tiLi < stamina) {
            m_missed.insert(Stamina);
            return false;
        }
        return true;
    }
    // Like Has, this notes the lack, and Hurry acts upon it. Free asks the same without leaving a
    // trace.
    static bool Someone() {
        if (!Free())
            m_missed.insert(Worker);
        return Free();
    }
    // Where "Go" leads on the card that they see: they see to that first, and to things of its kind.
    static std::set<std::string> WishedFor() {
        m_goal.clear();
        const auto cards = Scene::Find("PrefabmainPanel/tasks")->Children();
        // Only the first active card counts. Without one, or when its task is complete, the goal
        // stays empty and nothing is wished for.
        const auto seen = std::ranges::find_if(cards, [](const Object* card) { return card->Active(); });
        const auto state = seen == cards.end() ? nullptr : TaskModel::Instance().taskStateDic.Get(ToInt((*seen)->Name()));
        if (state && !TaskModel::Instance().IsComplete(*state)) {
            ++m_cards[(*seen)->Name()];
            m_goal = TaskDialog::GoalOf(*TaskModel::RowOf(state->taskId));
        }
        // The goal is a cell, but the wish is for the kind of thing that lies there, so other
        // things of that kind get the same preference.
        const auto tile = GlobalManager::mainMapCtl().m_openDic.Get(m_goal);
        return tile ? std::set{tile->itemId} : std::set<std::string>();
    }
    static bool Fell() {
        auto& board = *ItemCreateManager::Instance();
        int tries = 0;
        // A copy, because a press can change the model's list during the loop. The stable
        // partition puts the tree at the goal first and leaves the others in their order.
        std::vector trees(KanFaModel::Instance().kanFaList);
        std::ranges::stable_partition(trees, [](const auto& tree) { return tree->localplace == m_goal; });
        for (const auto& info : trees) {
            Ref<Object> tree = board.GetItemByLocal(info->localplace);
            if (!tree || info->state == KanFaStateInfo::Working || m_later[info->localplace] > Clock::Now())
                continue;
            auto tile = GlobalManager::mainMapCtl().GetMapTileInfoByLocal(info->localplace);
            if (tile->limit)
                continue;
            const std::string& id = tile->itemId;
            // The row of the next step tells what the work costs: a tree at step 1 needs the row
            // of its kind with step 2. An idle tree without such a row is left alone.
            Rec<KanFaInfo> step = First(ProducerRows::listKanfa(), [&](const auto& row) {
                return row->itemId == id && row->step == info->step + 1;
            });
            // Worker and stamina are asked for only when new work would begin. A tree in another
            // state that isn't being worked on is pressed without them.
            if (info->state == KanFaStateInfo::Idle && (!step || !Someone() || !Has(step->needTiLi)))
                continue;
            int before = info->state;
            Press(tree, {"CaiJiTips/view/btn"});
            if (info->state != before || !tree)
                return true;
            // The press changed nothing, so this cell is left alone for five minutes. Otherwise
            // the same covered tree would be tried again and again.
            m_later[info->localplace] = Clock::Now() + 300;  // something else lies before it
            if (WayOn() || Scene::Find("Canvas/guideDlg"))
                return true;
            Collider* top = Collider::Topmost(tree->Position());
            ++m_hidden[top ? top->Owner().Name() : "nothing"];
            // Three covered trees are enough for one action. It then returns true although nothing
            // was felled, and Play finds out by comparing the state.
            if (++tries == 3)
                return true;
        }
        return false;
    }
    static bool Build() {
        // Copied for the same reason as the trees, with the wished kinds in front. One site is
        // pressed per action, whether or not the work begins.
        std::vector sites(BuildModel::Instance().m_buildList);
        std::ranges::stable_partition(sites, [](const auto& site) { return m_wished.contains(site->itemId); });
        for (const auto& site : sites) {
            Ref<Object> item = ItemCreateManager::Instance()->GetItemByLocal(site->localPos);
            if (!item || site->state == BuildInfo::Running || m_later[site->localPos] > Clock::Now() || !Someone())
                continue;
            Press(item, {"JianZaoUi/view/btn"});
            if (item && site->state != BuildInfo::Running)
                m_later[site->localPos] = Clock::Now() + 300;  // a friend's wish hangs before it, and that has opened instead
            return true;
        }
        return false;
    }
    // What it gives for stamina is no more than trees do: they run one when the story asks for it.
    static bool IsIdleMill(Object* item, const std::string& itemId) {
        // Such a workshop is passed over only while it has nothing ready and isn't wished for.
        // Finished goods are still collected.
        auto* producer = PartOf<ProducerItem>(item);
        auto goods = producer ? item->Find("Producer/ready") : nullptr;
        return producer && producer->AsksForStamina() && (!goods || !goods->Active()) && !m_wished.contains(itemId) &&
               producer->Info()->kindType == ItemInfo::Workshop;
    }
    static bool SeeToWish() { return Produce(true); }
    static bool ProduceAny() { return Produce(false); }
    static bool Produce(bool onlyWished) {
        // The cells are copied before anything is pressed, since a press may add or remove entries
        // of the map that is being walked through.
        std::vector<std::pair<std::string, Rec<MapTileInfo>>> cells;
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
            cells.emplace_back(key, tile);
        std::ranges::stable_partition(cells, [](const auto& cell) { return m_wished.contains(cell.second->itemId); });
        for (const auto& [key, tile] : cells) {
            // The wished cells stand in front, so the first one that isn't wished for ends the
            // search.
            if (onlyWished && !m_wished.contains(tile->itemId))
                break;
            Ref<Object> item = ItemCreateManager::Instance()->GetItemByLocal(key);
            Ref<ProducerItem> producer = PartOf<ProducerItem>(item);
            int hint = producer && !tile->limit ? producer->TapHint() : 0;
            if (hint == 0 || hint == ProducerItem::kNotReadyYet || IsIdleMill(item, tile->itemId) || m_later[key] > Clock::Now() || hint == Texts::workerIsBusy ||
                (hint == Texts::sendWorker && !Someone()))
                continue;
            auto goods = item->Find("Producer/ready");
            // Goods that are ready cost nothing to take. Otherwise six stamina must be there,
            // unless the hint only asks for a worker and the producer needs no stamina.
            if ((hint != Texts::sendWorker || producer->AsksForStamina()) && (!goods || !goods->Active()) && !Has(6))
                continue;
            int stamina = player().tiLi, things = ItemCreateManager::Instance()->Count();
            Press(item, kWork);
            Frames(120);
            // Same hint, same stamina and same number of things: the press had no effect, and the
            // cell rests for two minutes. The producer is checked first because the press may have
            // removed it.
            if (producer && producer->TapHint() == hint && stamina == player().tiLi && things == ItemCreateManager::Instance()->Count())
                m_later[key] = Clock::Now() + 120;
            return true;
        }
        return false;
    }
    // Parts, animals and food go where they are wanted.
    static bool Bring(const std::string& what, const std::string& where, bool animal = false) {
        // Needs a loose piece and a place of the wanted kind, and does nothing when either is
        // missing. The wait is kept under the kind of the piece, so other pieces of that kind wait
        // too: 30 seconds for animals, 6 for the rest.
        auto& board = *ItemCreateManager::Instance();
        Object *bit = Loose(what), *home = board.GetItemByItemId(where);
        if (!bit || !home || m_later[what] > Clock::Now())
            return false;
        m_later[what] = Clock::Now() + (animal ? 30 : 6);
        // Animals are dragged from cell to cell, so the view must show both ends. Other parts need
        // only a tap and find their own way.
        if (animal) {
            LookAt(home->Position(), kAllLand);
            Drag(Cell::Of(bit->Get<BaseMoveCtl>()->Tile()->localPos), Cell::Of(home->Get<BaseMoveCtl>()->Tile()->localPos));
        } else {
            LookAt(bit->Position());
            Tap(bit);
        }
        return true;
    }
    static bool Wanted() {
        for (const auto& statue : StatueModel::Instance().statueList)
            if ((statue->state == StatueStateInfo::WAITOPEN || statue->Built()) && Bring(statue->preItemId, statue->itemId))
                return true;
        // For each shed two kinds are tried, its missing part and its animal. The shed itself
        // decides through Wants whether the piece is welcome now, and only then is it dragged.
        for (const auto& farm : std::vector(LivesFarmsModel::Instance().liveFarmsStateList))
            for (const std::string& wanted : {farm->preItemId, LivesFarmsModel::AnimalOf(farm->itemId)})
                if (Object* bit = ItemCreateManager::Instance()->GetItemByItemId(wanted))
                    if (Object* home = ItemCreateManager::Instance()->GetItemByItemId(farm->itemId);
                        home && home->Get<ProducerItem>()->Wants(*bit->Get<BaseItem>()->Info()) && Bring(wanted, farm->itemId, true))
                        return true;
        return false;
    }
    // Friends whose wishes can be cooked, and meals that are done.
    static bool Cook() {
        // An order with enough material is cooked at once. A finished one is handed over by a tap
        // on the friend, and is skipped while that friend isn't on the land.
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
    static bool IsCrowded() {
        constexpr int kAFifth = 5;
        // Crowded means that free cells are less than a fifth of the open ones. With 100 open
        // cells, 19 free give 95 and count as crowded, while 20 give 100 and don't.
        return GlobalManager::mainMapCtl().ManyCellsLeft() * kAFifth < int(GlobalManager::mainMapCtl().m_openDic.Count());
    }
    // Whatever says that it can be taken: the harvest, meals; juice only when they are tired, or need its room. One tap follows the
    // other.
    static bool Harvest() {
        bool any = false;
        int64_t begin = Clock::Now();
        std::vector<std::pair<std::string, Rec<MapTileInfo>>> cells;
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
            cells.emplace_back(key, tile);
        for (const auto& [key, tile] : cells) {
            Ref<Object> item = ItemCreateManager::Instance()->GetItemByLocal(key);
            if (!item || tile->limit || m_later[key] > Clock::Now() || item->Get<BaseItem>()->TapHint() != Texts::tapToCollect ||
                (item->Get<BaseItem>()->Info()->itemType == "51" && player().tiLi > 40 && !IsCrowded()) ||
                IsIdleMill(item, tile->itemId))
                continue;
            auto* producer = PartOf<ProducerItem>(item);
            if (producer && producer->AsksForStamina() && !Has(20))
                continue;
            size_t state = State();
            Press(item, kWork);
            Celebrate();
            // A cell whose tap changed nothing rests ten minutes, one that gave something only one
            // minute, so that it is soon asked again.
            m_later[key] = Clock::Now() + (State() == state ? 600 : 60);
            any = true;
            // One action may hold several taps, but no new one starts once the time of an action
            // is used up.
            if (Clock::Now() >= begin + m_pace)
                break;
        }
        return any;
    }
    // Withered ones make room again, and nobody looks at them for long.
    static bool ClearField() {
        for (const auto& field : std::vector(FarmModel::Instance().farmStateList)) {
            Ref<Object> item = ItemCreateManager::Instance()->GetItemByLocal(field->localplace);
            if (!item || field->state != FarmStateInfo::Withered || m_later[field->localplace] > Clock::Now())
                continue;
            // Without a worker or stamina the search ends here, and m_missed tells the later ways
            // what was lacking.
            if (!Someone() || !Has(field->Row()->needTiLi))
                return false;
            m_later[field->localplace] = Clock::Now() + 120;
            Press(item, {"CaiJiTips/view/btn"});
            return true;
        }
        return false;
    }
    // Where land is scarce the shovel takes those that they can't look after.
    static bool DigField() {
        const auto fields = std::vector(FarmModel::Instance().farmStateList);
        // Digging starts only above the limit: with m_fields at 6 a seventh field may go, and six
        // stay even on crowded land.
        if (fields.size() <= m_fields || !IsCrowded())
            return false;
        for (const auto& field : fields) {
            Ref<Object> item = ItemCreateManager::Instance()->GetItemByLocal(field->localplace);
            if (!item || m_later[field->localplace] > Clock::Now())
                continue;
            m_later[field->localplace] = Clock::Now() + 600;
            // No question means that the shovel found no way to this field. It is then held back
            // for ten minutes and the next one is tried.
            if (auto* question = Dig(item)) {
                question->ClickYes();
                Frames(120);
                return true;
            }
        }
        return false;
    }
    // Most buy no field, and no chest with one, when they have as many as they can look after.
    static bool HasEnoughOf(Object* goods) {
        static const std::set<std::string> kWithFields{"850", "920", "990", "1690", "1700", "1710"};
        std::string picture = goods->At<Image>("icon").PictureName();
        // The number after the slash names the goods: "itemIcon/850" becomes "850". A name without
        // a slash stays whole, because npos + 1 wraps to 0. Buying stops at exactly the number of
        // fields that DigField still tolerates, so the two don't work against each other.
        return kWithFields.contains(picture.substr(picture.find('/') + 1)) && FarmModel::Instance().farmStateList.size() >= m_fields;
    }
    // Buys whatever is sold for coins there, as long as they have some to spare.
    static void BuyHere(Object* goods, const char* buttonName) {
        for (int i = 0; goods && i < goods->ChildCount(); ++i)
            for (auto button = goods->ChildAt(i)->Find(buttonName); button && button->Shown();) {
                int price = ToInt(button->At<Label>("row/text").GetText()), coins = player().gold;
                // The reserve must remain after the purchase. With 1000 coins a price of 200 is
                // paid, since 800 are left, and one of 201 isn't.
                if (button->At<Image>("row/icon").PictureName() != "itemIcon/2015" || coins - price < kReserve ||
                    HasEnoughOf(goods->ChildAt(i)))
                    break;
                button->Get<Button>()->Click();
                Frames(31);
                // No coins were spent, so another click would do no better. Without this the loop
                // might never end.
                if (player().gold == coins)
                    break;
                ++m_done["bought"];
            }
    }
    // With coins to spare they look into the shops: what their friends and statues are made of, and what grows.
    static bool Buy() {
        // Starts at 1500 coins, the reserve and 700 more, so that a visit is worth its time.
        if (m_nextShopping > Clock::Now() || player().gold < kReserve + 700 || player().playerLevel < 5)
            return false;
        m_nextShopping = Clock::Now() + 900;
        DialogManager::Call("OpenShopDialg", int(DialogShop::Others));
        Frames(60);
        // The shop is looked up again for each page, since a purchase may have closed it.
        for (int page : {DialogShop::Others, DialogShop::Materials, DialogShop::Statues})
            if (auto shop = Scene::Find<DialogShop>()) {
                shop->ChangePage(page);
                Frames(30);
                auto counter = Scene::Find("DialogShop/view/list/content");
                for (int part = 0; part < counter->ChildCount(); ++part)
                    BuyHere(counter->ChildAt(part), "buybtn");
            }
        if (Press("DialogShop/view/mysteryshopbtn")) {
            BuyHere(Scene::Find("MysteryShpDlg/view/list").Get(), "buyBtn");
            Press("MysteryShpDlg/view/close");
        }
        Press("DialogShop/view/close");
        Frames(90);
        return true;
    }
    using EagerPlayer::Press;
    // The inherited overloads would be hidden by this one without the using line above. It returns
    // false only when there was no visible button at the start. The button is checked again after
    // the wait, because it may vanish meanwhile.
    static bool Press(const char* path) {
        Ref<Object> button = Scene::Find(path);
        if (!button || !button->Shown())
            return false;
        Frames(31);
        if (button)
            Touch(button->Position());
        Frames(60);
        return true;
    }
    // Tired, they come to the stamina shop: a pack and a card are free, and coins buy more where there are plenty.
    static void TakeStamina() {
        for (Ref<BuyTiLiItem> way : Scene::FindAll<BuyTiLiItem>()) {
            // Each click can remove the entry it belongs to, so the reference is tested before
            // each question.
            auto shows = [&](const char* button) { return way && way->Owner().Find(button)->Shown(); };
            int coins = player().gold;
            if (shows("lingqu")) {
                way->ClickGetGuaGuaCai();
                Frames(60);
                if (auto card = Scene::Find<GuaGuaCaiDialog>())
                    card->OnClickEvent(0);
                Frames(60);
                Press("GuaGuaCaiDialog/view/close");
            } else if (shows("freebtn") || (shows("buybtn") && coins > TiLiShop::Here()->PackPrice() + kReserve)) {
                way->ClickBuyBtn();
                Frames(60);
                // Play also comes here after an action has been booked, so the coins are counted
                // at once under a name of their own.
                m_spent["stamina"] += coins - player().gold;
            }
        }
        Press("StrengthShopDlg/view/close");
    }
    static bool Refresh() {
        // Acts only when an earlier way of this action was short of stamina. That is why it stands
        // near the end of kWays, behind those that ask for it.
        if (!m_missed.contains(Stamina) || player().playerLevel < 4)
            return false;
        DialogManager::Call("OpenStrengthShop");
        Frames(60);
        TakeStamina();
        return true;
    }
    // Nobody watches the last half minute of a job, and a few gems end a short one.
    static bool Hurry() {
        if (!m_missed.contains(Worker))
            return false;
        for (const auto& worker : std::vector(player().workers)) {
            Ref<Object> item = ItemCreateManager::Instance()->GetItemByLocal(worker->position);
            auto clock = item ? item->GetDown<CountTimeScript>() : nullptr;
            // At most six gems, with thirty kept: a price of 6 needs 36 gems. Workers without a
            // job, or whose place shows no clock, are passed over.
            int price = CommonUtils::GetCostByTime(worker->leftTime);
            if (worker->state == 0 || !clock || price > 6 || player().zuanShi < price + 30)
                continue;
            LookAt(item->Position());
            // Play writes this beside the name of the way when nothing has changed, so the sums
            // tell which job and price it was.
            m_kind = ToText(price) + " " + item->Get<BaseItem>()->Info()->itemId;
            clock->ClickForFree();
            Frames(90);
            Press("CdDialog/view/ways/payBtn");
            return true;
        }
        return false;
    }
    // The islands that are sold for gems
    static bool Settle() {
        for (int land : {25, 26}) {
            Rec<MapUnLockInfo> row = LandRows::GetMainUnLock(land);
            auto keeper = Scene::Find("isle" + ToText(land));
            // Without its keeper in the scene an island isn't for sale, or no longer. Level and
            // gems are checked before the dialog is opened.
            if (!keeper || player().playerLevel < row->needLevel || player().zuanShi < row->needGem)
                continue;
            LookAt(keeper->Position());
            keeper->Send("OnMouseClickEvent");
            Frames(60);
            Press("BuyLandDialog/view/shore/board/gemBtn");
            if (auto question = Scene::Find<CostDiamond>())
                question->ClickBuyBtn();
            Frames(120);
            return true;
        }
        return false;
    }
    // With gems to spare they buy the energy that the next land lacks, when it isn't much.
    static bool BuyEnergy() {
        constexpr int kKeep = 150, kPrice = 60, kEnough = 100, kMost = 300;  // gems, and the energy of the smaller bottle and of both
        // The next land is the first row that costs energy, whose level has been reached and whose
        // type isn't open yet.
        Rec<MapUnLockInfo> next = First(LandRows::mainUnLockList(), [](const auto& row) {
            return row->needMagic > 0 && row->needLevel <= player().playerLevel && !Holds(player().openMapTypeList, row->mapType);
        });
        int missing = next ? next->needMagic - player().nengLiang : 0, gems = player().zuanShi;
        // Nothing is bought when no energy is missing, when more than 300 is, or with fewer than
        // 210 gems.
        if (missing <= 0 || missing > kMost || gems < kKeep + kPrice)
            return false;
        // The same key is the name of this way in kWays, so Act itself skips it for an hour. It is
        // set before the purchase, so a failed one isn't repeated at once either.
        m_later["energy"] = Clock::Now() + 3600;
        DialogManager::Open("NengliangShop");
        Frames(60);
        // Lacking 100 or less leads to the pack at index 3, more to the one at index 4. With 380
        // of 500 energy, 120 are missing and it is the latter.
        Object* pack = Scene::Find("NengliangShop/view/packs")->ChildAt(missing > kEnough ? 4 : 3);
        if (auto button = pack->Find("buyBtn"); button->Shown())
            button->Get<Button>()->Click();
        Frames(40);
        if (auto question = Scene::Find<CostDiamond>())
            question->ClickBuyBtn();
        Frames(60);
        Press("NengliangShop/view/close");
        // Fewer gems are the proof of a purchase. Otherwise Act goes on to the next way.
        return player().zuanShi < gems;
    }
    // What today asks for, once it is done
    static bool Claim() {
        auto& daily = DailyTaskModel::Instance();
        // One goal for each action. A goal whose claim fails doesn't stop the search for another.
        for (const auto& goal : daily.InOrder())
            if (goal->isReward == Goal::Done && daily.Claim(*goal, {}))
                return true;
        return false;
    }

    // The story asks for a name and a face, and invites them to the game's page.
    static bool Introduce() {
        if (TaskModel::Instance().taskStateDic.Has(18010)) {
            AdManager::OpenFaceBook();
            return true;
        }
        for (int task : {18020, 18030})
            if (TaskModel::Instance().taskStateDic.Has(task) && m_later[ToText(task)] <= Clock::Now()) {
                // The wait is set before the task is finished, so a task that stays in the list
                // isn't tried again for five minutes.
                m_later[ToText(task)] = Clock::Now() + 300;
                TaskModel::Instance().Finish(task);
                return true;
            }
        return false;
    }

    // What the fairy town calls home goes there, and they build it as soon as they look in.
    static bool SendHome() {
        constexpr int kArrival = 10002, kMostHouses = 4;
        auto& town = FairytownDataCtl::Instance();
        if (!town.FairytownIsOpen())
            return false;
        // The first visit is played without its scene: the first area is opened and the story of
        // the arrival counts as told. Later calls then go past this.
        if (!Holds(player().storyList, kArrival)) {
            town.fairytownData->AddFairytownAreaInfo(1)->mapisopen = true;
            Stories::Told(kArrival);
            return true;
        }
        if (const int street = town.AreaToBuild()) {
            // A whole street is built in one action, with house numbers 0 to 4.
            for (int house = 0; house <= kMostHouses; ++house)
                town.BuildPartCompete(street, house);
            return true;
        }
        const std::string wanted = ToText(town.GetCurActivityItem());
        // Bring wants a thing and a place. Here both are the same kind, so the thing itself serves
        // as the place and is simply tapped.
        return m_later[wanted] <= Clock::Now() && Bring(wanted, wanted);
    }

    // Beside a shed stand its animals, each with what it has ready. One that has given all is sent home.
    static bool Milk() {
        using Stall = LivesFramsInfo;
        for (const auto& farm : std::vector(LivesFarmsModel::Instance().liveFarmsStateList)) {
            Ref<Object> shed = ItemCreateManager::Instance()->GetItemByItemId(farm->itemId);
            auto stalls = shed ? shed->Find("LiveFarmStalls") : nullptr;
            // A shed that isn't on the land, or has no stalls beside it, gives an empty list and
            // is passed over.
            for (const auto& stall : stalls ? std::vector(farm->liveFarmsList) : std::vector<Rec<Stall>>()) {
                // Each stall has its own wait, under the shed's kind and the position. The
                // reference stays valid while other keys are added, because a std::map doesn't
                // move its entries.
                int64_t& later = m_later[farm->itemId + " " + ToText(stall->position)];
                const bool isReady = stall->state == Stall::Ready || stall->state == Stall::Cleared;
                // Worker and stamina are asked for only at a spent stall, so one with something
                // ready never reports a lack.
                const bool mayGo = stall->state == Stall::Spent && Someone() && Has(stall->Row()->needTiLi);
                if (later > Clock::Now() || (!isReady && !mayGo))
                    continue;
                later = Clock::Now() + 60;
                Press(stalls->ChildAt(stall->position), {"CaiJiTips/view/btn"});
                return true;
            }
        }
        return false;
    }
    // The Wild Crystal stands in for the third of what is worth most.
    static bool UseCrystal() {
        const auto kinds = Kinds();
        auto crystals = kinds.find(ItemIds::wildcard);
        if (crystals == kinds.end() || m_later["crystal"] > Clock::Now())
            return false;
        StepBack();
        auto crystal = std::ranges::find_if(crystals->second, InReach);
        const std::pair<const std::string, std::vector<Cell>>* pair = nullptr;
        int most = 0;
        for (const auto& kind : kinds) {
            Rec<ItemInfo> item = ItemRows::GetItemInfoById(kind.first);
            Rec<ItemInfo> next = item ? ItemRows::GetItemInfoById(item->composeId) : nullptr;
            // Only a kind with exactly two pieces can use the crystal as its third. Among those
            // the one whose product gives the most experience wins, and crystals themselves are
            // left out.
            if (next && kind.second.size() == 2 && item->kindType != ItemInfo::Crystal && next->addExp > most) {
                most = next->addExp;
                pair = &kind;
            }
        }
        if (!pair || crystal == crystals->second.end())
            return false;
        m_later["crystal"] = Clock::Now() + 10;
        const Cell one = pair->second.front(), other = pair->second.back();
        // The two must lie side by side, or the crystal would join only one of them. Cells (3,4)
        // and (4,4) are 1 apart and will do; (3,4) and (4,5) are 2 apart, so this action only
        // brings them together and a later one uses the crystal.
        if (std::abs(one.x - other.x) + std::abs(one.y - other.y) > 1)
            return Gather(pair->first, pair->second, one) || Gather(pair->first, pair->second, other);
        LookAt(Grid::Centre(one), kAllLand);
        Drag(*crystal, one);
        Frames(60);
        Celebrate();
        return true;
    }
    // What events and seasons leave over the land
    static bool TakePoints() {
        for (Ref<FloatingPoints> points : Scene::FindAll<FloatingPoints>()) {
            // The cell serves as the key, so new points that appear at the same place within a
            // minute have to wait as well.
            std::string place = Grid::Write(points->Owner().Position());
            if (m_later[place] > Clock::Now())
                continue;
            m_later[place] = Clock::Now() + 60;
            LookAt(points->Owner().Position());
            Tap(&points->Owner());
            return true;
        }
        return false;
    }
    // Those over the land, where players look
    static bool Sun() {
        for (Ref<SunItem> sun : Scene::FindAll<SunItem>()) {
            Vec3 place = sun->Owner().Position();
            const auto& land = GlobalManager::mainMapCtl().m_openDic;
            // Only a sun within 4 units sideways and 3 up or down of some open cell is noticed.
            // Others drift where nobody would be looking.
            if (std::none_of(land.begin(), land.end(), [&](const auto& tile) {
                    Vec3 cell = Grid::Centre(Cell::Of(tile.first));
                    return std::abs(cell.x - place.x) < 4 && std::abs(cell.y - place.y) < 3;
                }))
                continue;
            LookAt(place);
            Frames(31);
            // It may have moved or vanished during the wait, so it is checked and its position is
            // asked again.
            if (sun)
                Touch(sun->Owner().Position());
            Frames(30);
            return true;
        }
        return false;
    }

    // All experience since the beginning
    static int Learnt() {
        // The full need of each level left behind is added to the present experience. At level 3
        // that is the need of levels 1 and 2 plus curExp, so a difference between two moments
        // stays right across a level-up.
        int sum = player().curExp;
        for (int level = 1; level < player().playerLevel; ++level)
            sum += PlayerRows::GetLevelUpInfo(level)->needExp;
        return sum;
    }
    // One action. False when there is nothing to do.
    static bool Act() {
        // The order is the priority, as the first way that returns true ends the action. Refresh
        // and Hurry come last because they depend on what the others have missed. Plain function
        // pointers work here since the ways are static.
        static constexpr std::pair<const char*, bool (*)()> kWays[]{
            {"suns", Sun}, {"points", TakePoints}, {"planes", Unload}, {"fogs", LiftFog}, {"islands", Settle}, {"energy", BuyEnergy},
            {"gifts", Claim}, {"names", Introduce}, {"homes", SendHome}, {"shopping", Buy}, {"wishes", SeeToWish}, {"orders", Cook},
            {"fields", ClearField}, {"shovel", DigField}, {"stalls", Milk}, {"crystals", UseCrystal}, {"sites", Build}, {"felled", Fell},
            {"parts", Wanted}, {"producers", ProduceAny}, {"merges", Merge}, {"taps", Collect}, {"harvest", Harvest},
            {"refreshments", Refresh}, {"hurry", Hurry}};
        m_missed.clear();
        m_touched.clear();
        m_wished = WishedFor();
        // Every third action is a patient one, starting with the first. The counter has moved on
        // by one afterwards, so the tests below see 1 during the first action.
        m_patient = m_actions++ % 3 == 0;
        m_kind.clear();
        // Taken before anything is done, so that did can book the difference as the work of a
        // single way.
        int learnt = Learnt(), coins = player().gold, gems = player().zuanShi, stamina = player().tiLi, energy = player().nengLiang;
        auto did = [&](const char* name) {
            for (const std::string& item : std::exchange(m_new, {}))
                ++m_came[item + " by " + name];
            m_learnt[name] += Learnt() - learnt;
            // Gains and losses go into separate sums, each cut off at 0, so a way that costs
            // stamina doesn't lower what another has restored.
            m_rested[name] += std::max(0, player().tiLi - stamina);
            m_tired[name] += std::max(0, stamina - player().tiLi);
            m_lit[name] += std::max(0, player().nengLiang - energy);
            m_way = name;
            m_earned[name] += std::max(0, player().gold - coins);
            m_spent[name] += std::max(0, coins - player().gold);
            m_gems[name] += std::max(0, gems - player().zuanShi);
            // True in any case, as the count has just been raised. This lets Act book and return
            // in one statement.
            return ++m_done[name] > 0;
        };
        // Odd actions begin with merging, and so does any action with fewer than 25 free cells.
        // These four early tries don't look at m_later under their names, so a way that rests in
        // the list below may still run here.
        if ((m_actions % 2 == 1 || GlobalManager::mainMapCtl().ManyCellsLeft() < 25) && Merge())  // what most people like best
            return did("merges");
        if (m_actions % 8 == 0 && player().tiLi > 60 && Fell())  // what comes back by itself isn't left to lie idle
            return did("felled");
        if (m_actions % 4 == 0 && Collect())  // between whiles, what gives coins and energy for the next land
            return did("taps");
        if (m_actions % 8 == 2 && Harvest())
            return did("harvest");
        for (auto [name, way] : kWays)
            if (m_later[name] <= Clock::Now() && way())
                return did(name);
        return false;
    }
    // What changes with everything that is worth doing
    static size_t State() {
        // Also fills m_seen on the way, so each comparison of states adds to the record of what
        // has lain on the land.
        std::string all = Progress();
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
            if (!tile->itemId.empty()) {
                all += key + tile->itemId;
                m_seen.insert(tile->itemId);
            }
        return std::hash<std::string>()(all);
    }
    // The same without what lies on the land
    static std::string Progress() {
        // Stamina isn't part of it, so an action that does no more than spend or restore stamina
        // counts as no change.
        const PlayInfo& owned = player();
        std::string all = ToText(owned.gold) + " " + ToText(owned.zuanShi) + " " + ToText(owned.nengLiang) + " " + ToText(owned.curExp);
        for (const auto& [item, count] : GameData::Instance().bagDic)
            all += item + ToText(count);
        for (const auto& tree : KanFaModel::Instance().kanFaList)
            all += char('a' + tree->state);
        for (const auto& worker : owned.workers)
            all += char('a' + worker->state);
        for (const auto& order : GameData::Instance().orderInfoList)
            all += char('a' + order->state);
        return all;
    }
    // Plays until nothing was to be done for so many seconds, or the time is up. Returns the seconds that they played.
    static int Play(int seconds, int patience, bool (*act)() = Act) {
        int64_t begin = Clock::Now(), idleSince = 0;
        while (Clock::Now() < begin + seconds) {
            int64_t before = Clock::Now();
            size_t state = State();
            // Both are needed: the action must claim success, and something must really have
            // changed. A tap that had no effect counts as idling.
            bool busy = act() && State() != state;
            if (!busy)
                ++m_vain[m_way + " " + m_kind];
            if (!busy) {  // somebody who sees that it doesn't work does something else first
                // What was touched in vain rests for five minutes, the way itself for only half a
                // minute, so the same way may soon be tried on something else.
                m_resting[m_touched] = Clock::Now() + 300;
                m_later[std::exchange(m_way, "nothing")] = Clock::Now() + 30;
            }
            // An action may leave the stamina shop open, so it is used here, whoever opened it.
            if (Scene::Find("StrengthShopDlg"))
                TakeStamina();
            Press("SettingDlg/view/close");
            Celebrate();
            if (busy)
                idleSince = 0;
            else if (idleSince == 0)
                idleSince = before;
            if (!busy) {
                // Each idle action gets one reason. Stamina goes before workers when both were
                // lacking.
                ++m_idle[m_missed.contains(Stamina) ? "stamina" : m_missed.contains(Worker) ? "workers" : "other"];
                if (Clock::Now() - idleSince >= patience)
                    return int(idleSince - begin);
            }
            // A quick action is filled up to the full pace, which keeps the evening honest. One
            // that took longer is followed by no wait.
            while (Clock::Now() < before + m_pace)
                Frames(10);
            Tell(int(Clock::Now() - begin));
        }
        return seconds;
    }
    static void Tell(int second) {
        // The exchange stores the new value and hands back the old one, so the comparison is true
        // only once for each change.
        bool newHour = std::exchange(m_hour, second / 3600) != second / 3600;
        bool newLevel = std::exchange(m_level, player().playerLevel) != player().playerLevel;
        if (newHour || newLevel)
            Line(second);
        // Adding 100 and dropping the first digit keeps two places: level 7 gives "land07", so the
        // pictures sort by level.
        if (newLevel)
            TakeLandPicture("land" + ToText(100 + m_level).substr(1));
        if (second / 60 <= m_minute)  // of the evening, not of the morning after
            return;
        m_minute = second / 60;
        // Reached once for each new minute. A minute that a long action has jumped over gets no
        // picture, even if it is in the list.
        if (std::ranges::count(kPictures, m_minute))
            TakePlayersPicture(m_minute);
    }
    static int IdleMinutes() {
        int idle = 0;
        for (const auto& [why, times] : m_idle)
            idle += times;
        // The sums hold idle actions, and at three seconds each twenty of them make a minute: 50
        // give 2.
        return idle / 20;
    }
    static void Line(int second) {
        const PlayInfo& owned = player();
        std::cout << "minute " << std::setw(3) << second / 60 << " level " << std::setw(2) << owned.playerLevel << " idle " << std::setw(2)
                  << IdleMinutes() << " stamina " << std::setw(3) << owned.tiLi << " coins " << std::setw(5) << owned.gold << " gems "
                  << std::setw(3) << owned.zuanShi << " energy " << std::setw(4) << owned.nengLiang << " lands "
                  << owned.openMapTypeList.size() << " friends " << owned.roleLevel << " free "
                  << GlobalManager::mainMapCtl().ManyCellsLeft() << std::endl;
    }
    // Sums below the unit are left out and the others are rounded down. With a unit of 60, 59
    // isn't shown and 150 appears as 2.
    static void Sums(const char* what, const std::map<std::string, int>& sums, int unit = 1) {
        std::cout << what << ":";
        for (const auto& [name, sum] : sums)
            if (sum >= unit)
                std::cout << " " << name << " " << sum / unit;
        std::cout << std::endl;
    }

    // Times before which something isn't tried again. Cells, kinds of things, places, tasks and
    // names of ways share this one map. An unknown key reads as 0, which lies in the past, so
    // nothing has to be entered beforehand.
    static inline std::map<std::string, int64_t> m_later;
    // Valid for one action: Act empties it at the start, and Play reads it after the action has
    // ended.
    static inline std::set<Want> m_missed;
    static inline std::set<std::string> m_seen;  // all things that have ever lain on their land
    static inline int m_pace = 3;                // seconds for each action
    // HasEnoughOf stops buying at this number, and DigField removes only what goes beyond it.
    static inline size_t m_fields = 6;           // that they look after
    static inline std::map<std::string, int> m_idle, m_done, m_earned, m_spent, m_gems, m_rested, m_tired, m_lit, m_came, m_learnt,
        m_vain,    // what was done and changed nothing
        m_hidden,  // what has taken the taps that were meant for trees
        m_cards;   // the wishes that they saw, and for how many actions
    static inline std::string m_goal;  // the cell to which the one that they see leads
    // The listener from SetUp fills it, and did empties it while booking. What comes between two
    // actions is therefore booked under the next way that succeeds.
    static inline std::vector<std::string> m_new;  // what has come during this action
    // Names the way that did something last. Play takes it from here when nothing has changed, and
    // puts "nothing" back.
    static inline std::string m_way = "nothing";
    static inline int64_t m_nextShopping = 0;
    static inline int m_actions = 0, m_level = 1, m_hour = 0, m_minute = 0;
};
