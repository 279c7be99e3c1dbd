#include "game/events/chapters/IsolaGradeEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/EventItems.h"
#include "game/core/GameModelManager.h"
#include "game/core/HeadModel.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/KanFaItem.h"
#include "game/life/producers/StatueModel.h"
#include "game/ui/DialogManager.h"

constexpr int64_t kDay = 86400;
constexpr int kFirstTreasure = 2261, kTreasures = 14, kShelfStays = 1800;
constexpr const char* kShelf = "10810";

static Table<PassLevel> s_levels("isolaGradeLevelList", "acitivtyExcel");
static Table<TrailStep> s_steps("isolaGradeRewardList", "acitivtyExcel");

static const bool s_model = Models::Add<IsolaGradeEvent>(43);
// What the story leaves behind gives presents for some days.
static const bool s_class = ItemCreateManager::items.OfIds({"10849", "10851", "10852"}, Use<HourLimitItem>);

IsolaGradeEvent& IsolaGradeEvent::Instance() {
    static IsolaGradeEvent event;
    return event;
}

static bool HandInTales(BaseItem& tapped) {
    IsolaGradeEvent& event = IsolaGradeEvent::Instance();
    if (!event.IsOpen() || tapped.Info()->itemId != event.Ticket())
        return false;
    tapped.Board().CollectAll(
        &tapped.Owner(), tapped.Board().GetItemListByItemId(event.Ticket()),
        [&](const ItemInfo&, Vec3) { event.AddTickets(1); },
        [](const ItemInfo& info, Vec3 from) { Hooks::rewardFlies(info.itemId, from, 1); });
    return true;
}

IsolaGradeEvent::IsolaGradeEvent()
    : PassEvent({.order = 45, .ids = {kId}, .length = 3 * kDay, .window = 2 * kDay, .needsCell = true,
                 .dialog = "ClickOpenIsolaGradeDlg", .popup = 44, .button = "isolaGradeBtn", .place = 45,
                 .figure = "isolaGradeNpc", .removed = {"205"}, .changed = {"206", "207", "208", "209"},
                 .begins = EventType::OPENISOLAGRADEEVENT, .ends = EventType::CLOSEISOLAGRADEEVENT},
                "isolagradeinfo", {66, "isolaGradeInfo"}) {
    run.onRead.Add(0, [this] {
        if (run)
            run->isGetFinReward = std::max(0, run->isGetFinReward);
    });
    PlayerView::Now().chapter = [this] { return GetCurChapter(); };
    ItemCreateManager::taps.OfIds({"10815", "10825", "10835"}, HandInTales, Texts::tapToCollect);
    constexpr int kOfPages = 1, kOfTales = 2;
    EventItems::Explain({"206", "207", "208"}, "IsolaGradeShowDlg", kOfTales);
    EventItems::Explain({"209"}, "IsolaGradeShowDlg", kOfPages);
    ItemCreateManager::arrived.Add(45, [](const ItemInfo& info, Object* item) {
        if (info.itemId == kFreeShelf)
            item->Get<KanFaItem>()->StayFor(kShelfStays);
    });
    ItemCreateManager::composed.Add(45, [this](const ItemInfo& info, Object* item) {
        if (info.needTime == 0)
            Made(info, *item);
    });
    ItemPrefaScript::built.Add(45, [this](ItemPrefaScript& item) { Made(*item.Info(), item.Owner()); });
    KanFaItem::explained.Add(45, [this](const KanFaItem& item, std::function<void()>& help) {
        if (item.Info()->itemId == kFreeShelf && IsOpen())
            help = [] { DialogManager::Open("IsolaGradeKuang"); };
    });
    KanFaItem::stepDone.Add(45, [this](const KanFaItem& item) {
        if (item.Info()->itemId == kShelf)
            Worked(item.Row()->needTiLi);
    });
    KanFaItem::rolled.Add(45, [this](const KanFaItem& item, std::vector<std::string>& drops) {
        if (item.Info()->itemId != kFreeShelf || freeKuang.empty())
            return;
        GameModelManager& tables = GameModelManager::Instance();
        GameModelManager::Drops given;
        Rec<DropInfo> info = tables.GetDropInfo(ToInt(kFreeShelf));
        tables.GetRoleDrop(*info, given);
        tables.GetStatueDrop(*info, given, ToInt(freeKuang.front()->kuangId) - kFirstTreasure);
        drops.clear();
        for (const auto& [id, count] : given)
            drops.insert(drops.end(), size_t(count), id);
    });
    KanFaItem::usedUp.Add(45, [this](const KanFaItem& item, std::string&) {
        if (item.Info()->itemId != kFreeShelf)
            return;
        freeKuang.clear();
        freeKuang.Save();
    });
    Hooks::eachSecond.Add(45, [this] { LookAtShelf(); });
}

void IsolaGradeEvent::Prepare(const ActivityServerInfo&) {
    run->changeItemNum = 1;
    run->choseKuang = Treasures().back();
}

const std::vector<Rec<PassLevel>>& IsolaGradeEvent::Levels() const { return s_levels.Rows(); }

// Pages of the great tale

const std::vector<std::string>& IsolaGradeEvent::Pages() {
    static const std::vector<std::string> ids{"10841", "10842", "10843", "10844", "10845", "10846", "10847", "10848", "10849"};
    return ids;
}

// The first of them bring no points yet.
void IsolaGradeEvent::Made(const ItemInfo& info, const Object& item) {
    constexpr int kFirst = 10843;
    if (!IsOpen() || !Holds(Pages(), info.itemId))
        return;
    if (!Holds(run->isolaList, info.itemId))
        run->isolaList.push_back(info.itemId);
    if (ToInt(info.itemId) < kFirst || AllPassed())
        return SaveTrack();
    Hooks::rewardFlies("isolaGradeIcon", item.Position(), info.eatExp);
    AddPoints(info.eatExp);
}

// Chapters

int IsolaGradeEvent::GetCurChapter() const { return run ? std::min(run->isGetFinReward + 1, kChapters) : 1; }

int IsolaGradeEvent::PrizeOf(int chapter, bool again) {
    static constexpr int kPrizes[] = {1711, 10851, 10852}, kAgain = 2148;
    return again ? kAgain : kPrizes[chapter - 1];
}

std::vector<Rec<TrailStep>> IsolaGradeEvent::Steps() const {
    return s_steps.All([chapter = GetCurChapter()](const TrailStep& step) { return step.chapter == chapter; });
}

std::string IsolaGradeEvent::Ticket() const { return ToText(10805 + 10 * GetCurChapter()); }

void IsolaGradeEvent::FindSource() const { EventItems::Place(kShelf); }
void IsolaGradeEvent::BoardStands() { EventItems::Restore(kShelf); }

// Who has told the whole story gets a frame for the avatar, or a royal box instead of a second one. The last chapter can
// be told again.
std::vector<ItemReawrdInfo> IsolaGradeEvent::Arrive() {
    constexpr int kRoyalBox = 2139;
    int chapter = GetCurChapter();
    std::vector<ItemReawrdInfo> prizes{{PrizeOf(chapter, run->isGetFinReward >= kChapters), 1}};
    if (chapter == kChapters)
        for (const auto& step : Steps())
            std::erase(run->getChangePro, step->id);
    if (++run->isGetFinReward == kChapters) {
        if (HeadModel::Instance().IsHasKuang(kFrame))
            prizes.push_back({kRoyalBox, 1});
        HeadModel::Instance().AddHeadKuangToList(kFrame);
    }
    if (chapter < kChapters)
        TurnPage(chapter);
    return prizes;
}

// Tales of the old chapter that lie on the map go on in the new one.
void IsolaGradeEvent::TurnPage(int chapter) {
    constexpr int kFirstTale = 10801, kTales = 5;
    auto* board = ItemCreateManager::Instance();
    for (int id = kFirstTale + 10 * chapter, last = id + kTales; board && id < last; ++id)
        for (Object* item : board->GetItemListByItemId(ToText(id)))
            board->ChangeItem(item, ToText(id + 10));
}

// Free shelves

std::vector<std::string> IsolaGradeEvent::Treasures() {
    std::vector<std::string> ids;
    for (int i = 0; i <= std::min(StatueModel::Instance().GetHasOpenLevel(), kTreasures - 1); ++i)
        ids.push_back(ToText(kFirstTreasure + i));
    return ids;
}

void IsolaGradeEvent::ChooseTreasure(const std::string& kuangId) {
    run->choseKuang = kuangId;
    SaveTrack();
}

void IsolaGradeEvent::Worked(int stamina) {
    if (!IsOpen())
        return;
    run->useTili += stamina;
    OfferShelf();
    SaveTrack();
}

// One at a time; stamina is gathered meanwhile.
void IsolaGradeEvent::OfferShelf() {
    auto* board = ItemCreateManager::Instance();
    if (run->useTili < kShelfStamina || !freeKuang.empty() || !board || !board->Map().hasIdleTile())
        return;
    run->useTili -= kShelfStamina;
    freeKuang.push_back(std::make_shared<IsolaGradeFreeKuang>(
        IsolaGradeFreeKuang{kFreeShelf, run->choseKuang, Clock::Now()}));
    freeKuang.Save();
    EventItems::Place(kFreeShelf);
    SaveTrack();
}

// It also stays for its half an hour when the story is over.
void IsolaGradeEvent::LookAtShelf() {
    if (IsOpen())
        OfferShelf();
    if (freeKuang.empty() || Clock::Since(freeKuang.front()->startTime) < kShelfStays)
        return;
    if (auto* board = ItemCreateManager::Instance(); !board || board->GetItemByItemId(kFreeShelf))
        return;
    freeKuang.clear();
    freeKuang.Save();
}
