#include "game/net/Purchases.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Registry.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/AdManager.h"
#include "game/net/CloudNotes.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/net/Received.h"

constexpr int kPacking = 1343, kNotBought = 95001, kComesLater = 95901, kHasCome = 95902;

namespace {
struct Purchase {
    int number = 0;
    std::string payid, goods, data;  // no goods where only the store knows of it
    std::string account;   // who pays, if that is known
    std::string heir;      // the account with which they have gone on since
    BuyGoodsInfo receipt;  // without an order's number until the store has sent it
    RECORD(Purchase, number, payid, goods, data, account, heir, receipt);
    const std::string& Order() const { return receipt.transaction_id; }
    const std::string& Owner() const { return heir.empty() ? account : heir; }
};

// Everything that was asked for on this device and hasn't been granted. Those that came to nothing stand first: a store may
// change its mind, and never says which purchase it means, only who has paid and how much.
struct PurchaseBook {
    int count = 0;
    std::vector<Purchase> open;
    std::vector<std::string> done;  // orders that older games noted here
    RECORD(PurchaseBook, count, open, done);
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

// An offer with what of it is sold once
static std::string NameOf(const std::string& goods, const std::string& data) {
    return goods + " " + data.substr(0, data.find(','));
}

// Only who has paid can show the receipt, and has a claim to the goods. Where nobody knows who that was, the server does.
static bool IsOfThisPlayer(const Purchase& purchase) {
    return CommondInfo::vekUserInfo && (purchase.Owner().empty() || CommondInfo::vekUserInfo->id == purchase.Owner());
}

bool Purchases::IsOnItsWay(const std::string& goods, const std::string& data) {
    return std::ranges::any_of(Book().open, [&](const Purchase& one) {
        return NameOf(one.goods, one.data) == NameOf(goods, data) && !one.Order().empty() && IsOfThisPlayer(one);
    });
}

int Purchases::TimesBought(const std::string& goods, const std::string& data) {
    return Received::CountOffer(NameOf(goods, data));
}

// The newest purchase, the display that asked for it, and whether the player waits for it under the cover.
static int s_newest = 0;
static std::function<void()> s_bought;
static bool s_waiting = false;

static bool IsAwaited(const Purchase& purchase) { return s_waiting && s_newest == purchase.number; }

static void StopWaiting(int text) {
    s_waiting = false;
    Platfrom::HideTopMask();
    if (text)
        Hooks::showTip(text);
}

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

void Purchases::Buy(const std::string& money, const std::string& goods, const std::string& data,
                    std::function<void()> bought) {
    const Rec<VEKUserInfo>& user = CommondInfo::vekUserInfo;
    const KnownGoods* known = Goods().Find(goods);
    if (known && known->once && IsOnItsWay(goods, data))
        return Hooks::showTip(kComesLater);
    if (user && known) {
        AddToBook({.payid = money, .goods = goods, .data = data, .account = user->id});
        s_bought = std::move(bought);
        s_waiting = true;
        Platfrom::ShowTopMask(kPacking);
        if (AdManager::OpenStore(money))
            return;
    }
    LogWarn("%s can't be bought for %s", goods.c_str(), money.c_str());
    StopWaiting(kNotBought);
}

// The order is noted in the frame in which the goods are saved: the disk has both or neither, and it has them before
// anybody says thank you. An update may have taken away what was sold.
static bool Deliver(const std::string& order, const std::string& goods, const std::string& data, const std::string& payid) {
    if (!Received::Note(Received::Orders, order))
        return false;
    const KnownGoods* known = Goods().Find(goods);
    bool isGiven = false;
    if (known)
        Guard("purchase", [&] {
            known->grant(data);
            isGiven = true;
        });
    if (!isGiven) {
        LogWarn("order %s paid %s for %s, which can't be given: it comes in gems", order.c_str(), payid.c_str(),
                goods.empty() ? "what nobody has noted" : NameOf(goods, data).c_str());
        Purchases::comesInGems(payid);
    }
    if (known && known->once)
        Received::NoteOffer(NameOf(goods, data));
    Saved<Rec<PlayInfo>>& player = GameData::Instance().playInfo;
    if (player->firstPay == 0) {
        player->firstPay = 1;
        player.Save();
        AdManager::Report("first_purchase", {{"first_gift_id", payid}});
    }
    Store::Secure();
    return true;
}

static void Grant(const std::string& order) {
    PurchaseBook book = Book();
    auto found = std::ranges::find(book.open, order, &Purchase::Order);
    if (found == book.open.end())
        return;
    Purchase purchase = *found;
    book.open.erase(found);
    Keep(book);
    const bool came = Deliver(order, purchase.goods, purchase.data, purchase.payid);
    if (IsAwaited(purchase))
        StopWaiting(0);
    else if (came)
        TellItHasCome();
    if (auto bought = s_newest == purchase.number ? std::exchange(s_bought, nullptr) : nullptr)
        bought();
    NetManager::UpGameDataToServer({}, true);
}

static void Forget(const Purchase& purchase) {
    PurchaseBook book = Book();
    std::erase_if(book.open, [&](const Purchase& one) { return one.Order() == purchase.Order(); });
    Keep(book);
    if (IsAwaited(purchase))
        StopWaiting(kNotBought);
}

// What can't be checked now is checked again after a pause, and whenever its player comes back.
static void Check(const Purchase& purchase) {
    if (!IsOfThisPlayer(purchase))
        return;
    BuyGoodsInfo report = purchase.receipt;
    report.account = purchase.account;
    report.goods = purchase.goods;
    report.data = purchase.data;
    NetManager::UpdateBuyGoodsInfo(report, [purchase](NetResult result) {
        constexpr float kPause = 30;
        if (!IsOfThisPlayer(purchase))
            return;
        if (result == NetResult::Good)
            return Grant(purchase.Order());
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

// For what is known here, or for what isn't
static void CheckReceipts(bool known) {
    for (const Purchase& purchase : Book().open)
        if (!purchase.Order().empty() && bool(Goods().Find(purchase.goods)) == known)
            Check(purchase);
}

// What was lost with its device or with the progress that the player has given up: the server knows of it. A newer game may
// sell more than this one.
static void BringBack(const std::vector<Rec<BuyGoodsInfo>>& orders) {
    const bool areOthers = Received::HasGivenUp(CommondInfo::vekUserInfo->id);
    bool came = false;
    for (const auto& paid : orders) {
        const bool isUnderWay = std::ranges::any_of(Book().open, [&](const Purchase& one) {
            return one.Order() == paid->transaction_id && Goods().Find(one.goods);
        });
        if (areOthers && !isUnderWay)
            Received::Note(Received::Orders, paid->transaction_id);
        else if (!isUnderWay && Goods().Find(paid->goods))
            came |= Deliver(paid->transaction_id, paid->goods, paid->data, paid->product_id);
    }
    if (areOthers) {  // another device that goes on from here gets what is paid for from now on
        Received::GiveUpOrders("");
        return NetManager::UpGameDataToServer([](bool) {}, true);
    }
    if (!came)
        return;
    TellItHasCome();
    NetManager::UpGameDataToServer({}, true);
}

// The player may have left a guest's account for this one.
static void Follow(const std::string& account) {
    PurchaseBook book = Book();
    for (Purchase& purchase : book.open)
        if (purchase.Owner() == account)
            purchase.heir = CommondInfo::vekUserInfo->id;
    Keep(book);
    CheckReceipts(true);
}

// While the game loads, the progress may still change: what is heard then is looked at when it is ready, or on the map.
static bool s_waitsForMap = false;

static bool WaitForMap() {
    bool loading = Scene::Name() == "LoadingScene";
    s_waitsForMap |= loading;
    return loading;
}

// What an account has paid for belongs to its story. Whoever signs in with another one may still be asked which of them goes on.
static bool s_waitsForStory = false;

static bool StoryIsChosen() { return CommondInfo::isLoginFoundOpen && CloudNotes::HasMet() && !CloudNotes::HasLeft(); }

static void AskForOrders() {
    if (!NetManager::IsSignedIn() || !CommondInfo::vekUserInfo || !StoryIsChosen())
        return;
    s_waitsForStory = false;
    NetManager::MoveIn([player = CommondInfo::vekUserInfo->id](const std::string& left) {
        auto isHere = [player] { return CommondInfo::vekUserInfo && CommondInfo::vekUserInfo->id == player; };
        if (!isHere())
            return;
        if (!left.empty())
            Follow(left);
        NetManager::GetOrders([isHere](const std::vector<Rec<BuyGoodsInfo>>& orders) {
            if (!isHere())
                return;
            BringBack(orders);
            CheckReceipts(false);
        });
    });
}

// Everything that this player has paid for and that isn't here
static void CheckAll() {
    if (!NetManager::IsSignedIn() || !CommondInfo::vekUserInfo)
        return;
    s_waitsForMap = false;
    s_waitsForStory = true;
    CheckReceipts(true);
    AskForOrders();
}

static void TakeOldNotes() {
    PurchaseBook book = Book();
    for (const std::string& order : std::exchange(book.done, {}))
        Received::Note(Received::Orders, order);
    Keep(book);
}

static void TakeReceipt(const BuyGoodsInfo& receipt) {
    PurchaseBook book = Book();
    const std::string& order = receipt.transaction_id;
    if (Received::Has(Received::Orders, order) || std::ranges::count(book.open, order, &Purchase::Order))
        return;
    auto paid = std::find_if(book.open.rbegin(), book.open.rend(), [&](const Purchase& one) {
        bool isTheirs = receipt.account.empty() || one.account == receipt.account;
        return one.Order().empty() && one.payid == receipt.product_id && isTheirs;
    });
    const bool isNoted = paid != book.open.rend();
    if (isNoted)
        paid->receipt = receipt;
    else  // on another device, perhaps: then the server knows for what
        book.open.push_back({.number = ++book.count, .payid = receipt.product_id, .account = receipt.account, .receipt = receipt});
    Keep(book);
    Store::Secure();  // the store won't send it again
    if (!isNoted)
        s_waitsForStory = true;
    else if (!WaitForMap())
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
    Hooks::gameReady.Add([] {
        TakeOldNotes();
        CheckAll();
    });
    // Also when the game began without the server, or somebody else's account goes on with it.
    NetManager::signedIn.Add([] {
        if (!WaitForMap())
            CheckAll();
    });
    Hooks::eachSecondAnywhere.Add([] {
        if (s_waitsForMap)
            CheckAll();
        else if (s_waitsForStory)
            AskForOrders();
    });
    return true;
}();
