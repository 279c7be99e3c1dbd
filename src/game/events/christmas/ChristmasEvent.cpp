/*
 * Carries the event from the landing to the finished maiden. Stamina spent goes to Ring until
 * HasLanded; after that Bake decides how many cookies work brings, handing them in raises
 * binganNum, and piles asks WantedPile what may come and calls PayCookies when it does. Progress
 * is kept in run, with isOpenShowDlg and isComplete remembering scenes that still have to be seen.
 * BoardStands takes these up again when the player returns.
 */
#include "game/events/christmas/ChristmasEvent.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/calendar/ChainShow.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/SetOff.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/events/WorkBrings.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/story/Stories.h"

constexpr const char* kHelp = "ChristmasShowDlg";

static Table<ChosenGiftRow> s_gifts("christmasLevelList", "acitivtyExcel");
static Table<ChristmasKuang> s_piles("christmasKuangList", "acitivtyExcel");
static Table<ChristmasBingan> s_cookies("christmasBinganList", "acitivtyExcel");

static const bool s_model = Models::Add<ChristmasEvent>();
// The Snow Maiden gives presents for a week.
static const bool s_class = ItemCreateManager::items.OfIds({ChristmasEvent::kMaiden}, Use<HourLimitItem>);

const std::vector<std::string>& ChristmasEvent::Cookies() {
    static const std::vector<std::string> cookies{"11231", "11232", "11233", "11234", "11235"};
    return cookies;
}

// The finer a spark, the finer what it leaves.
static bool LightSpark(BaseItem& item) {
    constexpr int kGift = 8106, kOpen = 1190, kFirst = 11221, kSurprises = 48, kMerge = 2;
    // Each spark has its own surprise number, counted from the first: 11221 gives 48 and 11223
    // gives 50.
    SetOff::Offer(item, {.title = kGift, .act = kOpen, .surprises = kSurprises + ToInt(item.Info()->itemId) - kFirst,
                         .burst = [](const BaseItem&) {}, .help = [] { EventItems::Help(kHelp, kMerge); }});
    return true;
}

ChristmasEvent& ChristmasEvent::Instance() {
    static ChristmasEvent event;
    return event;
}

ChristmasEvent::ChristmasEvent()
    : TrackEvent({.order = 49, .ids = {kId}, .length = 2 * Clock::kDay, .window = 158400, .dialog = "ClickOpenChristmasDlg", .popup = 47,
                  .gift = Tells::First, .farewell = true, .rest = "ChristmasEndDlg", .button = "christmasbtn", .place = 49, .figure = "christmasNpc", .removed = {kPiles, "242"},
                  .changed = {"234"}},
                 "christmasdata", {76, "christmasData"}) {
    run.onRead.Add([this] {
        constexpr int kMost = 10000;
        if (!run)
            return;
        run->binganNum = std::clamp(run->binganNum, 0, kMost);
        run->tilinum = std::clamp(run->tilinum, 0, kMost);
        // NextPile uses this as an index into the piles, so a stored level beyond the table is
        // brought back to the last row. The table needs at least one row.
        run->kuangLevel = std::clamp(run->kuangLevel, 0, int(s_piles.Rows().size()) - 1);
    });
    Hooks::tiLiSpent.Add(MapKind::Main, [this](int stamina) { Ring(stamina); });
    // The same condition as in Ring, so stamina flies to the event only while it still counts
    // towards the landing.
    EventItems::StaminaFlies(kId, "christmasTili", MapKind::Main, [this] { return IsOpen() && !HasLanded(); });
    WorkBrings(*this, Cookies(), [this](int stamina) { return Bake(stamina); });
    EventItems::HandIn(Cookies(), [this](const std::string&) { return IsOpen(); }, [this](const std::string&) {
        // One cookie for each item handed in, whichever of the five looks it has.
        ++run->binganNum;
        SaveTrack();
    });
    ItemCreateManager::taps.OfFamily(kSparks, LightSpark, Texts::tapToCollect);
    ItemCreateManager::arrived.Add(kNew, [this](const ItemInfo& info, Object* item) {
        if (!IsOpen())
            return;
        // The item is checked first, so other arrivals don't use up the one arrow.
        if (Holds(Cookies(), info.itemId) && !std::exchange(run->isShowBgJt, 1)) {
            run.Save();
            item->Send("ShowJianTou", 3.f);
        }
        if (info.itemType == kPiles)
            FirstPile().Begin();
        if (info.itemType == kSparks)
            FirstSpark().Begin();
    });
}

std::vector<GiftTrack::Gift> ChristmasEvent::OwnGifts() const { return GiftsOf(s_gifts.Rows()); }

// He lands

void ChristmasEvent::Ring(int stamina) {
    if (!IsOpen() || HasLanded())
        return;
    run->tilinum += stamina;
    // Set before the save, so that a player who leaves before seeing the landing still gets it
    // from BoardStands. With 18 bells and 5 stamina the sum is 23, which passes the 20 needed.
    if (HasLanded())
        run->isOpenShowDlg = -1;
    SaveTrack();
    if (HasLanded())
        Land();
}

// One sees him come down, hears what he says, and then looks around at his stop.
void ChristmasEvent::Land() {
    constexpr int kStory = 3780;
    constexpr float kComesDown = 1.8f;
    auto* board = ItemCreateManager::Instance();
    // Ring and BoardStands can both ask for the landing. While one is under way on this board a
    // second is ignored, but another board has another owner and may show it.
    if (!board || m_landing == &board->Owner())
        return;
    m_landing = &board->Owner();
    if (const EventFigure* winter = EventFigure::Of(*this))
        EventItems::PointOut(winter->Owner().Position());
    After(&board->Owner(), kComesDown, [this] {
        m_landing = nullptr;
        // The event can close during the delay, so it is asked again before the dialog and the
        // story.
        if (!IsOpen())
            return;
        ShowNow();
        Stories::Play(kStory);
    });
}

// Also for whoever was away when he did, or when somebody of snow has opened her eyes
void ChristmasEvent::BoardStands() {
    if (run->isOpenShowDlg < 0)
        Land();
    Celebrate();
    FirstPile().GoOn();
    FirstSpark().GoOn();
}

// Cookies

int ChristmasEvent::Bake(int stamina) const {
    // Nothing is baked before the landing, nor while the player has switched cookies off.
    if (!IsOpen() || !HasLanded() || run->isCloseGetBg)
        return 0;
    Rec<ChristmasBingan> row = s_cookies.Last([=](const ChristmasBingan& cookies) {
        auto range = Split(cookies.tili, ',');
        // Both ends belong to the range: "5,9" takes 5 and 9, but not 10.
        return ToInt(range.at(0)) <= stamina && stamina <= ToInt(range.at(1));
    });
    // Stamina that fits no row brings 0 cookies. Repeating a number in the list makes it likelier:
    // "0,1,1" gives one cookie two times in three.
    auto counts = row ? Split(row->num, ',') : std::vector<std::string>{"0"};
    return ToInt(counts[size_t(Random::Range(0, int(counts.size())))]);
}

void ChristmasEvent::SwitchCookies() {
    run->isCloseGetBg = !run->isCloseGetBg;
    SaveTrack();
}

const ChristmasKuang& ChristmasEvent::NextPile() const { return *s_piles.Rows().at(size_t(run->kuangLevel)); }

// HasLanded also vouches for run, so it has to stand before the reads through it.
std::string ChristmasEvent::WantedPile() const { return HasLanded() && run->binganNum >= NextPile().needBg ? NextPile().kuangId : ""; }

void ChristmasEvent::PayCookies() {
    // The price is taken before the level rises, because NextPile looks at kuangLevel. With 12
    // cookies and a pile for 10, 2 are left. At the last row the level stays, so that pile is
    // offered again and again.
    run->binganNum -= NextPile().needBg;
    run->kuangLevel = std::min(run->kuangLevel + 1, int(s_piles.Rows().size()) - 1);
    run->kuangStartTime = Clock::Now();
    SaveTrack();
}

// The Snow Maiden

void ChristmasEvent::Celebrate() {
    // Called when something is merged and again when the board stands. isComplete is set only in
    // the callback, so a show that was missed is asked for again.
    if (maiden.IsMade(kMaiden) && !run->isComplete)
        ChainShow::Await("ChristmasComplete", [this] {
            // The show may come much later, so run is tested anew.
            if (!run)
                return;
            run->isComplete = true;
            run.Save();
        });
}

// Lessons

static Object* FirstOf(const char* family) {
    auto* board = ItemCreateManager::Instance();
    Object* item = board ? board->GetItemByItemType(family) : nullptr;
    return item ? EventItems::Spot(*item) : nullptr;
}

static bool IsOn() { return ChristmasEvent::Instance().IsOpen(); }

Guide& ChristmasEvent::FirstPile() {
    // The pile is looked up whenever the guide calls find, so this static keeps no pointer to an
    // object that may be gone.
    static Guide guide(Guide::Kept("christmasguid"), IsOn,
                       {{.mark = 2, .find = [] { return FirstOf(kPiles); }, .text = 8094, .ends = Guide::AnyTouch, .away = 56}});
    return guide;
}

Guide& ChristmasEvent::FirstSpark() {
    static Guide guide(Guide::Kept("christmassparkguid"), IsOn,
                       {{.mark = 1, .find = [] { return FirstOf(kSparks); }, .text = 8105, .ends = Guide::AnyTouch, .away = 56}});
    return guide;
}
