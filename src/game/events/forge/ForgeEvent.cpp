/*
 * Drives the smith's event from the drawn wish to the delivered goods. Metal that arrives leads to
 * Look(), which tells the listeners and may open the dialog; HandIn() then trades the metal for
 * points and queues the forged items in run->kuangDropList. DropKuang() puts them on the land
 * after the first story, once the board stands, or at the end. Needs() and Forges() read the
 * current wish, so what belongs to the old one has to be read before SetForgeCurTask() replaces
 * it.
 */
#include "game/events/forge/ForgeEvent.h"

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Trade.h"
#include "game/calendar/Wish.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/events/WhatHelps.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"

constexpr const char* kHelp = "ForgeShowDlg";

static bool IsForged(const ItemInfo& info) { return info.itemType == "203" || info.itemType == "204"; }

static Table<ForgeTaskInfo> s_wishes("forgeTaskList", "acitivtyExcel");
static Table<ChosenGiftRow> s_gifts("forgeLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<ForgeEvent>();
static const bool s_opener = DialogManager::Add("OpenForgeDlg", {
    .layout = "ForgeActDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

ForgeEvent& ForgeEvent::Instance() {
    static ForgeEvent event;
    return event;
}

ForgeEvent::ForgeEvent()
    : TrackEvent({.order = 44, .ids = {kId}, .length = Clock::kDay, .window = 75600, .needsCell = true, .dialog = "OpenForgeDlg",
                  .popup = 42, .story = 3680, .button = "forgebtn", .place = 44, .figure = "forgeNpc", .removed = {"201"},
                  .changed = {kMetal}, .begins = EventType::OPENFORGEEVENT, .ends = EventType::CLOSEFORGEEVENT},
                 "forgeinfo", {63, "forgeInfo"}) {
    // A run that was read with a wish without needs gets a new one, so that the smith has
    // something to ask for.
    run.onRead.Add([this] {
        if (run && Needs().empty())
            SetForgeCurTask();
    });
    ItemCreateManager::arrived.Add(kNew, [this](const ItemInfo& info, Object* item) {
        constexpr int kCoolsDown = 1800;  // also when the smith has moved on
        if (IsForged(info))
            item->Get<KanFaItem>()->StayFor(kCoolsDown);
        if (info.itemType == kMetal)
            Look();
    });
    EventItems::Explain({kMetal}, kHelp);
    KanFaItem::explained.Add([](const KanFaItem& item, std::function<void()>& help) {
        constexpr int kWhatHeForges = 1;
        if (IsForged(*item.Info()))
            help = [] { EventItems::Help(kHelp, kWhatHeForges); };
    });
    BaseItem::marks.Add(MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (item.Info()->itemType == kMetal && GetForgeItemIsNeed(ToInt(item.Info()->itemId)))
            pictures.push_back("forge/wanted");
    });
}

// Once the event is over the story counts as past, as its sequel belongs to the event.
static const bool s_past = Stories::isPast.Add([](int story) { return story == ForgeEvent::kFirstWork && !ForgeEvent::Instance().IsOpen(); });
static const bool s_firstWork = Stories::AddSequel(ForgeEvent::kFirstWork, [] { ForgeEvent::Instance().DropKuang(); });

std::vector<GiftTrack::Gift> ForgeEvent::OwnGifts() const { return GiftsOf(s_gifts.Rows()); }

// His wishes

void ForgeEvent::SetForgeCurTask() {
    // No wish yet counts as step 0, so the first draw is from step 1; after step 4 comes one from
    // step 5.
    run->curTask = DrawStep(s_wishes.Rows(), &ForgeTaskInfo::taskId, (run->curTask ? run->curTask->taskId : 0) + 1);
}

std::vector<ItemReawrdInfo> ForgeEvent::Needs() const { return ParseRewards(run->curTask->need); }

std::vector<std::string> ForgeEvent::Forges() const {
    const std::string& items = run->curTask->rewardItem;
    return items.empty() ? std::vector<std::string>() : Split(items, ',');
}

bool ForgeEvent::IsEnoughCurTask() const { return Trade::CanGive(Needs()); }

bool ForgeEvent::GetForgeItemIsNeed(int itemId) const {
    // IsOpen() goes first because Needs() reads the run. The id of the need that was found is the
    // answer, so an id of 0 never counts as needed.
    return IsOpen() && First(Needs(), [=](const auto& need) { return need.itemId == itemId; }).itemId;
}

// The dialog opens by itself when a wish can be fulfilled for the first time.
void ForgeEvent::Look() {
    if (!IsOpen())
        return;
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    changed();
    // The flag lets this happen once for each wish, and it is saved before the dialog opens.
    if (!run->isOpenDlg && IsEnoughCurTask()) {
        run->isOpenDlg = true;
        run.Save();
        ShowNow();
    }
}

// For the first wish there is a story, also for whoever closes the game before they have heard it.
bool ForgeEvent::HandIn() {
    if (!IsOpen() || !IsEnoughCurTask())
        return false;
    if (run->curTask->taskId == 1)
        Stories::Await(kFirstWork);
    Trade::Take(Needs());
    for (const std::string& item : Forges())
        run->kuangDropList.push_back(item);
    int points = run->curTask->rewardJf;
    // By now the old wish has been paid, and its items and points are read. Drawn any earlier, the
    // new wish would be charged and rewarded instead.
    SetForgeCurTask();
    // If the next wish can be fulfilled at once, the flag is already set and Look() doesn't open
    // the dialog for it.
    run->isOpenDlg = IsEnoughCurTask();
    AddPoints(points);
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    return true;
}

bool ForgeEvent::HasToTell() const { return Holds(Stories::Due(), int{kFirstWork}); }

void ForgeEvent::DropKuang() {
    auto* board = ItemCreateManager::Instance();
    if (!board || !run || run->kuangDropList.empty())
        return;
    const EventFigure* smith = EventFigure::Of(*this);
    const Vec3 from = smith ? smith->Owner().Position() : Vec3();
    IsOpen() ? EventItems::LeadTo(from) : EventItems::PointOut(from);
    board->CreateItemByList(run->kuangDropList, Grid::At(from).Key(), from, [this](Object* item) {
        // The exchange returns the old value, so only the first item of the whole run shows the
        // arrow.
        if (!std::exchange(run->isShowkKuangJt, true))
            item->Send("ShowJianTou", 3.f);
    });
    // Whatever is still in the list is kept with the run, for a later call or for Ending().
    run.Save();
}

// What he has forged is the player's, whether there is room or not.
void ForgeEvent::Ending() {
    // The story is dropped first, as nobody will wait for it now. DropKuang() then puts down what
    // it can, and only the rest of the list is delivered.
    Stories::Drop(kFirstWork);
    DropKuang();
    EventItems::Deliver(run->kuangDropList);
    run.Save();
}

void ForgeEvent::LeadIn() { EventItems::LeadBackTo(kSmithy); }
void ForgeEvent::Find() { WhatHelps{.asked = Needs(), .stand = kSmithy}.Find(); }

// It lands where one sees it: whoever comes back may be welcomed first.
void ForgeEvent::BoardStands() {
    EventItems::Restore(kSmithy);
    // While the story is still due, its sequel does the dropping, so nothing is queued here.
    if (HasToTell() || run->kuangDropList.empty())
        return;
    PopupQueue::OpenDiaogByName("forged", 0, [this] {
        DropKuang();
        return nullptr;
    });
}
