/*
 * Runs a story in three chapters on top of a pass event. The constructor hooks the story's shelf
 * into shared callbacks: stamina spent at the shelf gathers in run->useTili, NextShelf names a
 * free shelf once 150 is reached, and PayShelf takes the 150 off and records which treasure was
 * chosen, so that the drop hook can find it again by the shelf's starting second. The chapter is
 * derived from run->isGetFinReward, and tickets, steps and prizes follow from it. Arrive raises
 * that counter, after which TurnPage turns leftover tales into those of the new chapter.
 */
#include "game/events/chapters/IsolaGradeEvent.h"

#include <algorithm>
#include <functional>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/EventItems.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/WhatHelps.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/land/KanFaModel.h"
#include "game/life/producers/StatueModel.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/player/avatars/HeadModel.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"
#include "game/ui/SideButtons.h"

// Treasure ids are consecutive, 2261 to 2274. The offset from the first one also serves as the
// monument's level in Treasures and as the statue index in the drop hook, so the order of the ids
// matters.
constexpr int kFirstTreasure = 2261, kTreasures = 14;
constexpr const char *kShelf = "10810", *kMaster = "10849";

static Table<PassLevel> s_levels("isolaGradeLevelList", "acitivtyExcel");
static Table<TrailStep> s_steps("isolaGradeRewardList", "acitivtyExcel");

static const bool s_model = Models::Add<IsolaGradeEvent>();
// What the story leaves behind gives presents for some days.
static const bool s_class = ItemCreateManager::items.OfIds({kMaster, "10851", "10852"}, Use<HourLimitItem>);

IsolaGradeEvent& IsolaGradeEvent::Instance() {
    static IsolaGradeEvent event;
    return event;
}

// The hooks stay registered whether or not a run exists, so those that touch run check it or
// IsOpen first. They capture this, which holds because the only instance is a static one.
IsolaGradeEvent::IsolaGradeEvent()
    : PassEvent({.order = 45, .ids = {kId}, .length = 3 * Clock::kDay, .window = 2 * Clock::kDay, .needsCell = true,
                 .dialog = "ClickOpenIsolaGradeDlg", .popup = 44, .gift = Tells::First, .rest = "IsolaGradeEndDlg", .button = "isolaGradeBtn", .place = 45,
                 .figure = "isolaGradeNpc", .removed = {"205"}, .changed = {"206", "207", "208", "209"},
                 .begins = EventType::OPENISOLAGRADEEVENT, .ends = EventType::CLOSEISOLAGRADEEVENT},
                "isolagradeinfo", {66, "isolaGradeInfo"}) {
    // A saved counter below zero would give chapter 0 or less and make PrizeOf read before its
    // array. The upper bound leaves room for the + 1 in GetCurChapter and for retellings of the
    // last chapter, which go on counting.
    run.onRead.Add([this] {
        constexpr int kMost = 10000;
        if (run)
            run->isGetFinReward = std::clamp(run->isGetFinReward, 0, kMost);
    });
    PlayerView::Now().chapter = [this] { return GetCurChapter(); };
    ItemCreateManager::ofUse["209"] = [this] { return IsOpen(); };
    // Also those of a chapter that is told: the shelf may have kept some of its tales.
    EventItems::HandIn({"10815", "10825", "10835"}, [this](const std::string&) { return IsOpen(); },
                       [this](const std::string&) { AddTickets(1); });
    constexpr int kOfPages = 0, kOfTales = 1;
    EventItems::Explain({"206", "207", "208"}, "IsolaGradeShowDlg", kOfTales);
    EventItems::Explain({"209"}, "IsolaGradeShowDlg", kOfPages);
    // Chapter 1 keeps the usual picture, later ones take "10810_2" or "10810_3". The brackets are
    // needed: kShelf is a plain character pointer and can only be joined to something that is
    // already a string.
    KanFaItem::looks.Add([this](const KanFaItem& item, std::string& picture) {
        if (item.Info()->itemId == kShelf && GetCurChapter() > 1)
            picture = kShelf + ("_" + ToText(GetCurChapter()));
        else if (item.Info()->itemId == kFreeShelf)
            picture = TreasureOf(item);
    });
    // A free shelf is due, and waits for room.
    BaseItem::marks.Add(MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (item.Info()->itemId == kShelf && IsOpen() && run->useTili >= kShelfStamina)
            pictures.push_back(ItemRows::IconOf(run->choseKuang));
    });
    KanFaItem::explained.Add([this](const KanFaItem& item, std::function<void()>& help) {
        if (item.Info()->itemId == kFreeShelf && IsOpen())
            help = [] { DialogManager::Open("IsolaGradeKuang"); };
    });
    // Only work at the story's own shelf counts; stamina spent at a free shelf doesn't earn the
    // next one.
    KanFaItem::stepDone.Add([this](const KanFaItem& item) {
        if (item.Info()->itemId == kShelf)
            Worked(item.Row()->needTiLi);
    });
    // The free shelf gives nothing else, but for what other events add.
    KanFaItem::rolled.Add(Heard::First, [this](const KanFaItem& item, std::vector<std::string>& drops) {
        if (item.Info()->itemId != kFreeShelf)
            return;
        GameModelManager& tables = GameModelManager::Instance();
        DropRows::Drops given;
        Rec<DropInfo> info = tables.GetDropInfo(ToInt(kFreeShelf));
        tables.GetRoleDrop(*info, given);
        // The statue is chosen by offset: treasure 2264 gives index 3.
        tables.GetStatueDrop(*info, given, ToInt(TreasureOf(item)) - kFirstTreasure);
        drops.clear();
        // Pairs of id and count become a flat list, so a count of 3 puts the id in three times.
        // Counts must not be negative, as they are turned into an unsigned size.
        for (const auto& [id, count] : given)
            drops.insert(drops.end(), size_t(count), id);
    });
}

// A new run starts with the highest treasure that is open, so a shelf can be paid for before the
// player has chosen anything.
void IsolaGradeEvent::Prepare(const ActivityServerInfo&) {
    run->changeItemNum = 1;
    run->choseKuang = Treasures().back();
}

// The button of the free shelf comes and goes with the run.
void IsolaGradeEvent::Begun() { SideButtons::Update(); }
// The base class goes first, so that the buttons are updated from the state it leaves behind.
void IsolaGradeEvent::Forget() {
    PassEvent::Forget();
    SideButtons::Update();
}

const std::vector<Rec<PassLevel>>& IsolaGradeEvent::Levels() const { return s_levels.Rows(); }

// Chapters

static const bool s_past = Stories::isPast.Add([](int story) {
    // StoryAfter gives 3700 for chapter 1 and 3720 for chapter 3, so 3700 to 3719 count as past
    // while the event is closed. The end is excluded because Arrive awaits no story after the last
    // chapter.
    constexpr int kFirst = IsolaGradeEvent::StoryAfter(1), kEnd = IsolaGradeEvent::StoryAfter(IsolaGradeEvent::kChapters);
    return story >= kFirst && story < kEnd && !IsolaGradeEvent::Instance().IsOpen();
});

// With 0 chapters finished this is 1, with 2 it is 3, and it stays 3 however often the last one is
// retold. Without a run it is 1.
int IsolaGradeEvent::GetCurChapter() const { return run ? std::min(run->isGetFinReward + 1, kChapters) : 1; }

// The chapter must be 1 to 3 for a first telling; for a repeated one it isn't looked at.
int IsolaGradeEvent::PrizeOf(int chapter, bool again) {
    static constexpr int kPrizes[] = {1711, 10851, 10852}, kAgain = 2148;
    return again ? kAgain : kPrizes[chapter - 1];
}

std::vector<Rec<TrailStep>> IsolaGradeEvent::Steps() const {
    return s_steps.All([chapter = GetCurChapter()](const TrailStep& step) { return step.chapter == chapter; });
}

// Gives 10815, 10825 and 10835, the same ids that the constructor registers for handing in. A new
// chapter needs both places changed.
std::string IsolaGradeEvent::Ticket() const { return ToText(10805 + 10 * GetCurChapter()); }

void IsolaGradeEvent::LeadIn() { EventItems::LeadBackTo(kShelf); }
void IsolaGradeEvent::Find() { WhatHelps{.taken = {Ticket()}, .missing = {kMaster}, .stand = kShelf}.Find(); }
void IsolaGradeEvent::BoardStands() { EventItems::Restore(kShelf); }

// Who has told the whole story gets a frame for the avatar, or a royal box instead of a second one. The last chapter can
// be told again.
std::vector<ItemReawrdInfo> IsolaGradeEvent::Arrive() {
    // Read before the counter goes up, so everything below means the chapter that has just been
    // told.
    int chapter = GetCurChapter();
    std::vector<ItemReawrdInfo> prizes{{PrizeOf(chapter, run->isGetFinReward >= kChapters), 1}};
    // Forgetting the steps of the last chapter lets its trail be walked again; those of earlier
    // chapters stay taken.
    if (chapter == kChapters)
        for (const auto& step : Steps())
            std::erase(run->getChangePro, step->id);
    // Equality makes this happen once: the count goes from 2 to 3 at the first full telling, and
    // retellings make it 4, 5 and so on.
    if (++run->isGetFinReward == kChapters) {
        run->hadFrame = HeadModel::Instance().IsHasKuang(kFrame);
        if (run->hadFrame)
            prizes.push_back({ItemIds::kRoyalBox, 1});
        else
            DialogManager::Open<GetHeadPanel>("ChapterFrame")->OpenPanel(kFrame);
    }
    if (chapter < kChapters) {
        Stories::Await(StoryAfter(chapter));
        TurnPage(chapter);
    }
    return prizes;
}

// Tales that lie on the map or wait in the shelf go on in the new chapter, also those that were kept for long.
void IsolaGradeEvent::TurnPage(int chapter) {
    // An id is 10801 + 10 * chapter + step, so chapter 1 has 10811 to 10815. The fifth is the
    // chapter's ticket, which is therefore carried over too.
    constexpr int kFirstTale = 10801, kTales = 5;
    auto* board = ItemCreateManager::Instance();
    auto shelf = PartOf<KanFaItem>(board ? board->GetItemByItemId(kShelf) : nullptr);
    for (int told = 1; board && told <= chapter; ++told)
        for (int step = 0; step < kTales; ++step) {
            // After chapter 2, both 10813 and 10823 become 10833: the step is kept, and all
            // chapters told so far are searched.
            const std::string old = ToText(kFirstTale + 10 * told + step), tale = ToText(kFirstTale + 10 * (chapter + 1) + step);
            for (Object* item : board->GetItemListByItemId(old))
                board->ChangeItem(item, tale);
            if (shelf)
                std::ranges::replace(*shelf->Work().drops, old, tale);
        }
    if (!shelf)
        return;
    // Saved once, after all replacements. The shelf is redrawn because its picture depends on the
    // chapter, which Arrive has already raised.
    shelf->Work().save();
    shelf->updateItemSprite(shelf->Tile());
}

// Free shelves

std::vector<std::string> IsolaGradeEvent::Treasures() {
    std::vector<std::string> ids;
    // The open level is the index of the last treasure: level 3 gives 2261 to 2264. It must not be
    // negative, since callers take the last element without checking for an empty list.
    const int last = std::min(StatueModel::Instance().GetHasOpenLevel(), kTreasures - 1);
    for (int i = 0; i <= last; ++i)
        ids.push_back(ToText(kFirstTreasure + i));
    return ids;
}

// The choice takes effect when PayShelf copies it; shelves called earlier keep theirs.
void IsolaGradeEvent::ChooseTreasure(const std::string& kuangId) {
    run->choseKuang = kuangId;
    SaveTrack();
}

void IsolaGradeEvent::Worked(int stamina) {
    if (!IsOpen())
        return;
    run->useTili += stamina;
    SaveTrack();
    // Called after the new sum is stored, because it may lead to PayShelf. From 140, work of 20
    // gives 160: a shelf that finds room leaves 10, otherwise 160 remains and the event below is
    // sent.
    shelves.Call();
    if (run->useTili >= kShelfStamina)
        EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}

std::string IsolaGradeEvent::NextShelf() const { return run->useTili < kShelfStamina ? "" : kFreeShelf; }

static bool Stands(const Rec<IsolaGradeFreeKuang>& called) {
    return std::ranges::any_of(KanFaModel::Instance().kanFaList,
                               [&](const Rec<KanFaStateInfo>& shelf) { return shelf->createTime == called->startTime; });
}

// What is remembered of those that have gone is forgotten. One that nobody has seen yet may stand for days.
void IsolaGradeEvent::PayShelf() {
    // Subtracted, not set to zero, so surplus work counts towards the next shelf.
    run->useTili -= kShelfStamina;
    // Clearing out comes before adding, as the new shelf may not be in the list that Stands
    // searches yet.
    std::erase_if(freeKuang, std::not_fn(Stands));
    freeKuang.push_back(std::make_shared<IsolaGradeFreeKuang>(
        IsolaGradeFreeKuang{kFreeShelf, run->choseKuang, Clock::Now()}));
    freeKuang.Save();
    SaveTrack();
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}

Vec3 IsolaGradeEvent::StoryShelf() {
    Object* shelf = ItemCreateManager::Instance()->GetItemByItemId(kShelf);
    return shelf ? shelf->Position() : Vec3();
}

// Each keeps what it was called for: they began in the same second.
std::string IsolaGradeEvent::TreasureOf(const KanFaItem& shelf) const {
    // A shelf without a record falls back to the highest open treasure.
    for (const auto& called : freeKuang)
        if (called->startTime == shelf.StaysSince())
            return called->kuangId;
    return Treasures().back();
}
