#include "game/net/Purchases.h"

#include <algorithm>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Registry.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/net/Received.h"

constexpr int kPacking = 1343, kNotBought = 95001, kComesLater = 95901, kHasCome = 95902;

namespace {
struct Purchase {
    int number = 0;
    std::string payid, goods, data;  // no goods where only the store knows of it
    std::string account;   // who pays, if that is known
    std::string story;     // for which it is, if that is known: whoever pays as a guest may play the story of an account that they have left
    std::string shown;     // the order, where another device has shown its receipt
    BuyGoodsInfo receipt;  // without an order's number until the store has sent it
    RECORD(Purchase, number, payid, goods, data, account, story, shown, receipt);

    const std::string& Order() const { return receipt.transaction_id; }
};

// Everything that was asked for on this device and hasn't been granted. Those that came to nothing stand first: a store may
// change its mind, and never says which purchase it means, only who has paid and how much.
struct PurchaseBook {
    int count = 0;
    std::vector<Purchase> open;
    RECORD(PurchaseBook, count, open);
};
}

constexpr const char* kBookKey = "pendingPurchase";

static PurchaseBook Book() {
    Rec<PurchaseBook> book = FromJson<PurchaseBook>(Store::Text(kBookKey));
    return book ? *book : PurchaseBook();
}

static void Keep(const PurchaseBook& book) { Store::SetText(kBookKey, ToJson(book)); }

using GrantGoods = std::function<void(const std::string& data)>;

namespace {
struct KnownGoods {
    GrantGoods grant;
    bool once = false;
};
}

static Registry<std::string, KnownGoods>& Goods() {
    static Registry<std::string, KnownGoods> goods("the goods");
    return goods;
}

bool Purchases::AddGoods(const std::string& name, GrantGoods grant, CodePlace code) {
    return Goods().Add(name, {std::move(grant)}, code);
}

bool Purchases::AddOffer(const std::string& name, GrantGoods grant, CodePlace code) {
    return Goods().Add(name, {std::move(grant), true}, code);
}

std::vector<std::string> Purchases::AllGoods() {
    std::vector<std::string> names;
    Goods().Each([&](const std::string& name, const KnownGoods&) { names.push_back(name); });
    return names;
}

std::string Purchases::NameOf(const std::string& goods, const std::string& data) {
    return goods + " " + data.substr(0, data.find(','));
}

bool Purchases::IsOnItsWay(const std::string& goods, const std::string& data) {
    return std::ranges::any_of(Book().open, [&](const Purchase& one) {
        return NameOf(one.goods, one.data) == NameOf(goods, data) && !one.Order().empty() && Received::IsFor(one.story);
    });
}

int Purchases::TimesBought(const std::string& goods, const std::string& data) {
    return Received::CountOffer(NameOf(goods, data));
}

// The newest purchase, whether the player waits to hear of it, and whether they do so under the cover.
static int s_newest = 0;
static bool s_waiting = false, s_isCovered = false;

static bool IsAwaited(const Purchase& purchase) { return s_waiting && s_newest == purchase.number; }

static void StopWaiting(int text) {
    s_waiting = false;
    if (std::exchange(s_isCovered, false))  // by now it may be somebody else's
        Platfrom::HideTopMask();
    if (text)
        Hooks::showTip(text);
}

void Purchases::LeaveCover() { s_isCovered = false; }

// The loading screen is gone too soon.
static void TellItHasCome() { (Scene::Name() == "LoadingScene" ? Hooks::showTipInPlay : Hooks::showTip)(kHasCome); }

static void AddToBook(Purchase purchase) {
    constexpr size_t kMostWithoutReceipt = 30;
    PurchaseBook book = Book();
    purchase.number = s_newest = ++book.count;
    book.open.push_back(std::move(purchase));
    auto forgotten = std::ranges::find_if(book.open, [](const Purchase& one) { return one.Order().empty(); });
    if (book.open.size() > kMostWithoutReceipt && forgotten->number != book.count)
        book.open.erase(forgotten);
    Keep(book);
    Store::Secure();
}

void Purchases::Buy(const std::string& money, const std::string& goods, const std::string& data) {
    const Rec<VEKUserInfo>& user = CommondInfo::vekUserInfo;
    const KnownGoods* known = Goods().Find(goods);
    if (known && known->once && IsOnItsWay(goods, data))
        return Hooks::showTip(kComesLater);
    if (user && known) {
        AddToBook({.payid = money, .goods = goods, .data = data, .account = user->id, .story = Received::Story()});
        s_waiting = s_isCovered = true;
        Platfrom::ShowTopMask(kPacking);
        if (AdManager::OpenStore(money))
            return;
    }
    LogWarn("%s can't be bought for %s", goods.c_str(), money.c_str());
    StopWaiting(kNotBought);
}

// The order is noted in the frame in which the goods are saved: the disk has both or neither. Whoever calls sees to it that it has
// them before anybody says thank you. An update may have taken away what was sold.
static bool Deliver(const std::string& order, const std::string& goods, const std::string& data, const std::string& payid) {
    if (!Received::Note(Received::Orders, order))
        return false;
    const KnownGoods* known = Goods().Find(goods);
    const std::string name = Purchases::NameOf(goods, data);
    bool isGiven = false;
    if (known)
        Guard("purchase", [&] {
            known->grant(data);
            isGiven = true;
        });
    if (!isGiven) {
        LogWarn("order %s paid %s for %s, which can't be given: it comes in gems", order.c_str(), payid.c_str(), name.c_str());
        Purchases::comesInGems(payid);
    }
    if (known && known->once)
        Received::NoteOffer(name);
    Saved<Rec<PlayInfo>>& player = GameData::Instance().playInfo;
    if (player->firstPay == 0) {
        player->firstPay = 1;
        player.Save();
        AdManager::Report("first_purchase", {{"first_gift_id", payid}});
    }
    Purchases::hasCome(name);
    return true;
}

static bool s_asksForOrders = false;

// The server has noted it. What counts for another account, or was bought for another story, comes there.
static void Grant(const std::string& order, bool isOfThisPlayer) {
    PurchaseBook book = Book();
    auto found = std::ranges::find(book.open, order, &Purchase::Order);
    if (found == book.open.end())
        return;
    Purchase purchase = *found;
    book.open.erase(found);
    Keep(book);
    const bool isHere = isOfThisPlayer && !purchase.goods.empty() && Received::IsFor(purchase.story);
    const bool came = isHere && Deliver(order, purchase.goods, purchase.data, purchase.payid);
    if (came)
        Store::Secure();
    const bool isSeen = IsAwaited(purchase) && s_isCovered;
    if (IsAwaited(purchase))
        StopWaiting(0);
    if (came && !isSeen)
        TellItHasCome();
    s_asksForOrders |= !isHere;  // another device may have told the server for what it was
    if (isHere)
        NetManager::UpGameDataToServer([](bool) {}, true);
}

static void Forget(const Purchase& purchase) {
    PurchaseBook book = Book();
    std::erase_if(book.open, [&](const Purchase& one) { return one.Order() == purchase.Order(); });
    Keep(book);
    if (IsAwaited(purchase))
        StopWaiting(kNotBought);
}

// Whoever plays here shows it: it counts for who has paid. What can't be checked now is checked again after a pause, and at each
// sign-in.
static void Check(const Purchase& purchase) {
    if (!NetManager::IsSignedIn()) {
        if (IsAwaited(purchase))
            StopWaiting(kComesLater);
        return;
    }
    BuyGoodsInfo report = purchase.receipt;
    report.account = purchase.account;
    report.goods = purchase.goods;
    report.data = purchase.data;
    report.story = purchase.story;
    if (report.goods.empty() && CommondInfo::isLoginFoundOpen)  // or the player is yet to say which story goes on here
        report.story = Received::Story();
    NetManager::UpdateBuyGoodsInfo(report, [purchase](NetResult result, bool isOfThisPlayer) {
        constexpr float kPause = 30;
        if (result == NetResult::Good)
            return Grant(purchase.Order(), isOfThisPlayer);
        if (result == NetResult::Refused)
            return Forget(purchase);
        if (IsAwaited(purchase))
            StopWaiting(kComesLater);
        std::string again = "receipt " + purchase.Order();
        Tweens::KillId(again);
        After(nullptr, kPause, [purchase] {
            if (Scene::Name() != "LoadingScene")
                Check(purchase);
        }).SetId(again);
    });
}

// What was asked for here and is still without a receipt, the newest first
template <class Test>
static auto FindAsked(PurchaseBook& book, const std::string& payid, Test test) {
    return std::find_if(book.open.rbegin(), book.open.rend(),
                        [&](const Purchase& one) { return one.Order().empty() && one.payid == payid && test(one); });
}

// Another device has shown the receipt, and only this one knows for what it was. It goes on knowing: another progress may take the
// place of the one that gets it now.
static void Recognise(BuyGoodsInfo& paid) {
    PurchaseBook book = Book();
    const std::string& order = paid.transaction_id;
    auto asked = FindAsked(book, paid.product_id, [&](const Purchase& one) { return one.shown == order; });
    if (asked == book.open.rend())
        asked = FindAsked(book, paid.product_id, [](const Purchase& one) { return one.shown.empty() && Received::IsFor(one.story); });
    if (asked == book.open.rend())
        return;
    paid.goods = asked->goods;
    paid.data = asked->data;
    paid.story = asked->story;
    asked->shown = order;
    Keep(book);
}

// Where nobody has told for which story it was, it is for the one that is played here: not before its player has said which one that is.
static bool IsForStoryHere(const BuyGoodsInfo& paid) { return paid.story.empty() ? CommondInfo::isLoginFoundOpen : Received::IsFor(paid.story); }

// What was bought for the story here and isn't in it: on another device, for a story that was given up for this one, or before a
// progress that was lost. A newer game may sell more than this one.
static void BringBack(const std::vector<Rec<BuyGoodsInfo>>& orders) {
    constexpr const char* kUnknown = "unknown";  // nobody has told the server for what it was
    bool came = false;
    for (const auto& paid : orders) {
        if (Received::Has(Received::Orders, paid->transaction_id))
            continue;
        if (paid->goods == kUnknown)
            Recognise(*paid);
        if (IsForStoryHere(*paid) && (paid->goods == kUnknown || Goods().Find(paid->goods)))
            came |= Deliver(paid->transaction_id, paid->goods, paid->data, paid->product_id);
    }
    if (!came)
        return;
    Store::Secure();
    TellItHasCome();
    NetManager::UpGameDataToServer([](bool) {}, true);
}

// While the game loads, the progress may still change: what is heard then is looked at when it is ready, or on the map.
static bool s_waitsForMap = false;

static bool WaitForMap() {
    bool loading = Scene::Name() == "LoadingScene";
    s_waitsForMap |= loading;
    return loading;
}

static void AskForOrders() {
    if (!NetManager::IsSignedIn() || !CommondInfo::vekUserInfo)
        return;
    s_asksForOrders = false;
    NetManager::MoveIn([] {
        NetManager::GetOrders([player = NetManager::WhoIsHere()](const std::vector<Rec<BuyGoodsInfo>>& orders) {
            if (player == NetManager::WhoIsHere() && !WaitForMap())
                BringBack(orders);
        });
    });
}

// All receipts that are here, and everything that was paid for and isn't
static void CheckAll() {
    if (!NetManager::IsSignedIn() || !CommondInfo::vekUserInfo)
        return;
    s_waitsForMap = false;
    for (const Purchase& purchase : Book().open)
        if (!purchase.Order().empty())
            Check(purchase);
    AskForOrders();
}

static void TakeReceipt(const BuyGoodsInfo& receipt) {
    PurchaseBook book = Book();
    const std::string& order = receipt.transaction_id;
    if (Received::Has(Received::Orders, order) || std::ranges::count(book.open, order, &Purchase::Order))
        return;
    auto paid = FindAsked(book, receipt.product_id, [&](const Purchase& one) {
        return (one.shown.empty() || one.shown == order) && (receipt.account.empty() || one.account == receipt.account);
    });
    if (paid == book.open.rend()) {  // on another device, perhaps
        book.open.push_back({.number = ++book.count, .payid = receipt.product_id, .account = receipt.account});
        paid = book.open.rbegin();
    }
    paid->receipt = receipt;
    Keep(book);
    Store::Secure();  // the store won't send it again
    if (!WaitForMap())
        Check(*paid);
}

static void CloseStore(bool bought) {
    if (!s_waiting)
        return Platfrom::HideTopMask();
    if (bought)
        return;  // its receipt tells the rest
    PurchaseBook book = Book();
    auto failed = std::ranges::find(book.open, s_newest, &Purchase::number);
    if (failed == book.open.end() || !failed->Order().empty())
        return;
    std::rotate(book.open.begin(), failed, failed + 1);
    Keep(book);
    StopWaiting(kNotBought);
}

static const bool s_hears = [] {
    AdManager::receiptCame.Add(TakeReceipt);
    AdManager::storeClosed.Add(CloseStore);
    Hooks::gameReady.Add(CheckAll);
    Received::joined.Add([] { s_asksForOrders = true; });
    // Also when the game began without the server, or somebody else's account goes on with it.
    NetManager::signedIn.Add([] {
        if (!WaitForMap())
            CheckAll();
    });
    Hooks::eachSecondAnywhere.Add([] {
        if (s_waitsForMap)
            CheckAll();
        else if (s_asksForOrders)
            AskForOrders();
    });
    return true;
}();
