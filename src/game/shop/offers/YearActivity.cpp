// The pack of the anniversary: once in a player's life, for as many days as the server says.

#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/Calendar.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/Trial.h"

constexpr int kPopup = 21;
// The stored time says everything: 0 means that it hasn't begun yet, a time to come is its end,
// and a past one means that it ran out or was bought.
constexpr const char *kOffer = "yearActivity", *kEnd = "yearActivityClosetime";
static const std::vector<ItemReawrdInfo> kGoods{{ItemIds::kGems, 500}, {ItemIds::kCoins, 500}, {2014, 2}, {2081, 1}};

static int64_t EndOfOffer() { return Store::Int64(kEnd); }

static Object* Open() {
    constexpr int kTitle = 307, kBest = 609, kThanks = 98201;
    return PackDlg::Open({.name = "YearActivity", .title = kTitle, .picture = "offers/anniversary", .praise = kBest, .words = kThanks,
                          .goods = kGoods, .price = "9.99", .offer = kOffer, .until = EndOfOffer(),
                          .scene = "scene/fair"});
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string&) {
    // Ends the offer by moving its end to this moment. As the time isn't 0, UpdateYearActivityOpen
    // won't begin it again either. It is stored before the update, which would otherwise still
    // find the old end.
    Store::SetInt(kEnd, Clock::Now());
    Sold::Give(kGoods);
    TimedOffer::Update();
    EventManager::dispatchEvent(EventType::CLOSEYEARACTIVITY);
});

static const bool s_offer =
    TimedOffer::Add({.button = "yearActivityBtn", .place = 36, .popup = kPopup, .until = EndOfOffer, .open = Open});

// The same goods as a trial under a number of its own, for 604800 seconds, which are seven days.
// It doesn't touch the stored end above.
static const bool s_trial = Trial::Add({.id = 97, .key = "activity_test_97", .title = 307, .picture = "offers/anniversary",
                                        .cards = [] { return std::vector<Trial::Card>{{kGoods, "anniversary_gift_pack"}}; },
                                        .length = 604800});

// True when it begins now.
static bool UpdateYearActivityOpen() {
    constexpr int kEvent = 51, kFirstLevel = 9;
    // A player below the first level loses nothing: no time is stored, so the next second asks
    // again.
    if (Store::Int64(kEnd) || GameData::Instance().playInfo->playerLevel < kFirstLevel)
        return false;
    Rec<ActivityServerInfo> entry = Calendar::Find(kEvent);
    // The server gives days: "3" becomes three times Clock::kDay. Without an entry, or with 0 or
    // less, the length isn't positive and nothing begins.
    int64_t length = entry ? int64_t(ToInt(entry->activity_param)) * Clock::kDay : 0;
    int64_t start = length > 0 ? Calendar::Begun(kEvent, length) : 0;
    if (!start)
        return false;
    // Counted from the start in the calendar, not from now: who reaches the level on the second of
    // three days has what is left of them.
    Store::SetInt(kEnd, start + length);
    TimedOffer::Update();
    EventManager::dispatchEvent(EventType::OPENYEARACTIVITY);
    return true;
}

namespace {
// It shows itself to those who come to the land, or when the server has just told of it, and interrupts nobody else.
class YearActivity : public Living {
public:
    YearActivity() {
        // Both kinds of news do the same, they set m_came. The beginning itself is left to the
        // next second.
        for (EventType news : {EventType::INITMAINITEMCOMPLETE, EventType::UPDATEACTIVITYEVENT})
            EventManager::addEventListener(news, {this, &YearActivity::OnNews});
        Hooks::eachSecond.Add(this, [this] {
            // Taken back each second, whether or not the offer begins. If it begins later, for
            // instance because the player has reached the level, it does so without the popup.
            bool came = std::exchange(m_came, false);
            // The call has to stand first: it starts the offer, and must run even when there was
            // no news.
            if (UpdateYearActivityOpen() && came)
                TimedOffer::Show(kPopup);
        });
    }
    static YearActivity& Instance() {
        static YearActivity pack;
        return pack;
    }

private:
    void OnNews(const EventData&) { m_came = true; }
    bool m_came = false;
};
}
static const bool s_model = Models::Add<YearActivity>();
