// Gems and energy for those who have just begun to know the land: for four days, once.

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/data/Store.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"

// Runs a single pack whose whole state is one stored start time. StarterBundle writes it when a
// certain task is completed, EndOfOffer derives the end from it, and either a purchase or the end
// of the four days deletes it. A look each second clears what has run out and brings the popup up
// once per session and player.
constexpr int kPopup = 73;
constexpr const char *kOffer = "starterBundle", *kStart = "starterBundletime", *kPrice = "character_completion_package_6.99";
static const std::vector<ItemReawrdInfo> kGoods{{ItemIds::kGems, 750}, {ItemIds::kEnergy, 300}};

static int64_t EndOfOffer() {
    constexpr int kLength = 4 * 86400;
    // Now minus the time since the start is the start itself, so the end stays put while the clock
    // runs: one day in, it lies three days ahead. Once time is up the result is in the past, not
    // 0, until Look deletes the key.
    return Store::Has(kStart) ? Clock::Now() + kLength - Store::Since(kStart) : 0;
}

static Object* Open() {
    constexpr int kTitle = 933, kLucky = 605, kAboutMagic = 92980;
    return PackDlg::Open({.name = "StarterBundle", .title = kTitle, .picture = "offers/starter", .praise = kLucky,
                          .words = kAboutMagic, .goods = kGoods, .price = kPrice, .offer = kOffer, .until = EndOfOffer(),
                          .scene = "scene/castle", .former = 12.99f});
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string&) {
    // Without the key EndOfOffer is 0, so it has to go before the update for the button to vanish.
    Store::Delete(kStart);
    Sold::Give(kGoods);
    AdManager::GameBuryingPoint("961");
    TimedOffer::Update();
});

static const bool s_offer =
    TimedOffer::Add({.button = "starterBundle", .place = 34, .popup = kPopup, .until = EndOfOffer, .open = Open});

namespace {
// It begins with a task of the story, and is brought up once more after each start of the game.
class StarterBundle : public Living {
public:
    StarterBundle() {
        EventManager::addEventListener(EventType::RECIVETASKCOMPLETE, {this, &StarterBundle::OnTask});
        Hooks::eachSecond.Add(Heard::Last, this, [this] { Look(); });  // and so before all other offers on the screen
        // Another player's offer hasn't been shown yet, though the game goes on running.
        Hooks::playerChanged.Add(this, [this] { m_shown = false; });
    }
    static StarterBundle& Instance() {
        static StarterBundle offer;
        return offer;
    }

private:
    void OnTask(const EventData& event) {
        constexpr const char* kTask = "2040";
        const auto* tasks = event.data.If<std::vector<std::string>>();
        // Event data of another type gives a null pointer and is passed over, like a list without
        // the task.
        if (!tasks || !Holds(*tasks, kTask))
            return;
        // The start must be stored before Show, since the popup's offer has no end without it.
        Store::SetInt(kStart, Clock::Now());
        Show();
    }
    void Look() {
        if (!EndOfOffer())
            return;
        // Deleting the key turns an end in the past into "no offer", so the next second returns at
        // the check above.
        if (EndOfOffer() <= Clock::Now())
            Store::Delete(kStart);
        else if (!m_shown)
            Show();
    }
    void Show() {
        // Also set when the task itself brings up the popup, so that Look doesn't repeat it a
        // second later.
        m_shown = true;
        TimedOffer::Show(kPopup);
    }
    bool m_shown = false;
};
}
static const bool s_model = Models::Add<StarterBundle>();
