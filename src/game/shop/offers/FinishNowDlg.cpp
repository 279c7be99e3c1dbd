// Packs for those who build something big: gems and coins, and what is being built is finished at once.

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "game/board/CountTimeScript.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/offers/Trial.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

// Sells packs of gems and coins that also end a wait on the map. FinishNowOffers hears of waits
// and opens the dialog, through the popup queue when a wait begins and directly when the player
// asks. A sale carries the item, its place and the pack's id; the purchase handler puts the first
// two on a list in the Store. FinishPaid works that list off against the clocks of the present
// scene, at the purchase and then each second, so a paid wait stays listed until a clock for it
// turns up.
constexpr int kPopup = 248;
constexpr const char *kOffer = "finishNow", *kPaid = "finishNowPaid";

namespace {
struct FinishNowInfo {
    int id = 0;
    std::vector<std::string> itemIds;  // whose waits it ends
    int zuanshi = 0, gold = 0;
    std::string android_id;  // the price key
    RECORD(FinishNowInfo, id, itemIds, zuanshi, gold, android_id);

    std::vector<ItemReawrdInfo> Goods() const { return {{ItemIds::kGems, zuanshi}, {ItemIds::kCoins, gold}}; }
};

class FinishNowDlg : public BaseDialog {
public:
    void InitUI() override;
    FinishNowOffer offer;

private:
    Task ShowTime();
};

// Offers them when a long wait begins, now and then, and whenever the player asks.
class FinishNowOffers : public Living {
public:
    FinishNowOffers();
    static FinishNowOffers& Instance() {
        static FinishNowOffers offers;
        return offers;
    }

private:
    void OnWaitBegins(const EventData& event);
    // Asking skips both the pause and the queue. The queued popup is dropped first, as the dialog
    // is opened right here.
    void OnAsked(const EventData& event) {
        PopupQueue::DropFromList(kPopup);
        Open(event.data.To<FinishNowOffer>());
    }
    static Object* Open(const FinishNowOffer& offer);

    // The wait last let through by OnWaitBegins. The queue's opener reads it only when the popup's
    // turn comes, and a later wait replaces it.
    FinishNowOffer m_next;
    std::string m_map;  // where it waits
};
}
COMPONENT(FinishNowDlg, BaseDialog);
static const bool s_model = Models::Add<FinishNowOffers>();
static KeyedTable s_packs("finishNowList", &FinishNowInfo::id, "acitivtyExcel");

FinishNowOffers::FinishNowOffers() {
    EventManager::Hear(true, this, {
        {EventType::OPENFINISHNOWDLG, &FinishNowOffers::OnWaitBegins},
        {EventType::OPNEFINISHDLGEVENT, &FinishNowOffers::OnAsked},
    });
    // The popup may have stood in the queue for a while. If the player is on another map by then,
    // or the wait is over, null is returned and no dialog is opened.
    PopupQueue::AddOpener(kPopup, [this](const DlgInfo&) {
        return m_map == Scene::Name() && m_next.left() > 0 ? Open(m_next) : nullptr;
    });
    // Tells the clocks which pack suits an item: the id of the first row that lists it, or 0 when
    // no row does.
    CountTimeScript::finishNowPack.Add([](const std::string& itemId) {
        auto pack = s_packs.First([&](const FinishNowInfo& one) { return std::ranges::count(one.itemIds, itemId); });
        return pack ? pack->id : 0;
    });
}

void FinishNowOffers::OnWaitBegins(const EventData& event) {
    constexpr const char* kLast = "openfinishnowtime";
    constexpr int kPause = 1800;
    // At most one offer in half an hour comes by itself. A wait that begins 600 seconds after the
    // last offer is passed over and does not move the mark, so the pause is not drawn out.
    if (Store::Since(kLast) < kPause)
        return;
    Store::SetInt(kLast, Clock::Now());
    m_next = event.data.To<FinishNowOffer>();
    m_map = Scene::Name();
    PopupQueue::AskFor({kPopup}, PopupQueue::kStays);
}

Object* FinishNowOffers::Open(const FinishNowOffer& offer) {
    if (DialogManager::IsOpen("FinishNowDlg"))
        return nullptr;
    auto dialog = DialogManager::Open<FinishNowDlg>("FinishNowDlg");
    // InitUI and ShowTime read the offer, so it has to be set before they run.
    dialog->offer = offer;
    return &dialog->Owner();
}

// Names a wait in the text of a purchase, where a comma ends the name.
static std::string Ticket(const FinishNowOffer& offer) { return Replace(offer.itemId + "@" + offer.localPos, ",", "/"); }

// What is paid for is finished as soon as its map is there: the very thing, or one like it if that has been moved.
static void FinishPaid() {
    // The list looks like "tree@3/4;mill@5/6", with a semicolon between waits.
    auto paid = Split(Store::Text(kPaid), ';');
    auto isDone = [](const std::string& wait) {
        size_t at = wait.find('@');
        // Ticket wrote the commas of the place as slashes, and they are turned back here before
        // the clocks are asked.
        std::string item = wait.substr(0, at), cell = Replace(wait.substr(at + 1), "/", ",");
        auto clocks = Scene::FindAll<CountTimeScript>();
        auto clock = std::ranges::find_if(clocks, [&](auto* one) { return one->IsFor(item, cell); });
        // No clock for this item stands at the old place, so the first clock for the same item is
        // taken instead.
        if (clock == clocks.end())
            clock = std::ranges::find_if(clocks, [&](auto* one) { return one->IsFor(item); });
        // False keeps the wait on the list for a later try, for example when another map is open.
        if (clock == clocks.end())
            return false;
        (*clock)->FinishNow();
        return true;
    };
    // The predicate does the finishing itself and runs once for each wait. The list is written
    // back only if something was finished.
    if (std::erase_if(paid, isDone))
        Store::SetText(kPaid, Join(paid, ";"));
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    // In "tree@3/4,7" the wait comes before the comma and the pack's id, 7, after it. The first
    // comma is the right one because Ticket leaves none in the wait.
    const size_t comma = data.find(',');
    const auto goods = s_packs.Find(ToInt(data.substr(comma + 1)))->Goods();
    std::string before = Store::Text(kPaid);
    // The wait is added to those still listed, since several may be paid for before their maps are
    // opened.
    Store::SetText(kPaid, (before.empty() ? "" : before + ";") + data.substr(0, comma));
    FinishPaid();
    Sold::Give(goods);
});

static const bool s_late = Hooks::eachSecond.Add([] {
    if (!Store::Text(kPaid).empty())
        FinishPaid();
});

void FinishNowDlg::InitUI() {
    auto pack = s_packs.Find(offer.id);
    // An id without a row, such as one from a table that has changed, leaves nothing to sell.
    if (!pack)
        return CloseAction();
    At<Image>("view/icon").SetPicture(ItemRows::IconOf(offer.itemId));
    Rewards::Show(Owner().Find("view/goods"), pack->Goods(), 0.3f);
    At<PayButton>("view/buyBtn").Sell(pack->android_id, kOffer, [this] { CloseAction(); }, Ticket(offer) + "," + ToText(pack->id));
    Start(ShowTime());
}

// Nothing is left to sell when the work is done.
Task FinishNowDlg::ShowTime() {
    // The time left is asked anew every half second, so the dialog also closes soon after the wait
    // has been ended in some other way.
    for (int left = offer.left(); left > 0; left = offer.left()) {
        At<Label>("view/time/time").SetText(TimeUtil::FormatTime(left));
        co_await Seconds(0.5f);
    }
    CloseAction();
}

// Without a wait, only what comes with its end is sold.
static const bool s_trial = Trial::Add({.id = 92, .key = "FinishiNowTestPay", .title = 4063, .picture = "shop/bonus_pack", .cards = [] {
    std::vector<Trial::Card> cards;
    for (const auto& pack : s_packs.Rows())
        cards.push_back({pack->Goods(), pack->android_id});
    return cards;
}});
