/*
 * Fills the gem shop from the shop table and the pack of the day, and hands over what was paid
 * for. A row's price, as text, runs through it all: it names the card, goes along with the pay
 * button, and comes back to the goods handler, which finds the row by it. That handler is
 * registered at start-up and works without the dialog; an open one only lends the place of the
 * card. The pack of the day is drawn again at every new day.
 */
#include "game/shop/goods/DiamondShopDialog.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "engine/widgets/FillRow.h"
#include "game/core/CommonUtils.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ShopInfo.h"
#include "game/land/Pickups.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/ShopModel.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TiLiShop.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"

COMPONENT(DiamondShopDialog, BaseDialog);

constexpr const char* kGoods = "gems";

static const bool s_opener = DialogManager::Add("OpenDiamondShop", {
    .layout = "DiamondShopDialog", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& missing) {
        // An empty order means that nothing in particular is lacking.
        dialog.Get<DiamondShopDialog>()->missing = missing.Empty() ? 0 : missing.To<int>();
        TiLiShop::AddOpenTimes();
    }});

// Must differ from row to row: with two rows of one price, the handler and CardOf would both find
// the first. Praise also compares it with written prices, so the form of the text matters.
static std::string KeyOf(const ShopInfo& row) { return ToText(row.dollar); }

// Place 1 of forSell is the gems, place 2 the coins. With "500" and "0" there is one reward of 500
// gems; with "500" and "200" there are two.
static std::vector<ItemReawrdInfo> GoodsOf(const ShopInfo& row) {
    std::vector<ItemReawrdInfo> goods{{ItemIds::kGems, ToInt(row.forSell.at(1))}};
    if (int coins = ToInt(row.forSell.at(2)))
        goods.push_back({ItemIds::kCoins, coins});
    return goods;
}

static const bool s_goods = Purchases::AddGoods(kGoods, [](const std::string& key) {
    constexpr int kFirstPoint = 909;
    auto rows = ShopModel::GetShowListByType(ShopInfo::Gems);
    auto row = std::ranges::find(rows, key, [](const auto& one) { return KeyOf(*one); });
    // A key without a row throws, so a purchase never ends quietly with nothing given.
    if (row == rows.end())
        throw std::out_of_range("the gem shop has nothing for " + key);
    auto card = DiamondShopDialog::CardOf(**row);
    if (card)
        Sold::Give(GoodsOf(**row), card->Position());
    else
        Sold::Give(GoodsOf(**row));
    // The number follows the row's place in the list: the first reports 909, the third 911.
    // Reordering the rows moves the numbers.
    AdManager::GameBuryingPoint(ToText(kFirstPoint + int(row - rows.begin())));
    Sold::Count();
});

// Relies on UpDateDiamondItem having named the card by the same key. Null when the shop is closed
// or has no such card.
Sought<Object> DiamondShopDialog::CardOf(const ShopInfo& row) {
    auto shop = Scene::Find<DiamondShopDialog>();
    return shop ? shop->Owner().Find("view/packs/" + KeyOf(row)) : nullptr;
}

// A heap is as large as what it stands for, or nearly: new amounts may have none of their own yet.
static void Pile(Object& pile, const std::string& of, int amount) {
    pile.SetActive(amount > 0);
    auto heap = [&](int pieces) { return "gemshop/" + of + "_" + ToText(pieces); };
    int drawn = amount;
    // Counts down to the nearest amount that has a picture: 503 is drawn as 500 if there is none
    // for 501 to 503. Amounts of 0 or less skip the search, and the pile is hidden.
    while (drawn > 0 && !Pictures::Find(heap(drawn)))
        --drawn;
    auto picture = pile.Get<Image>();
    picture->SetPicture(heap(drawn));
    picture->SetNativeSize();
}

// What was bought is gone, and for a moment one sees who stood behind it; then he brings more.
static void DigMore(Object& goods) {
    // A second purchase may come while he is still digging; two sequences would pull at the same
    // scale. The last step ends at full size wherever the first began.
    Tweens::Kill(&goods);
    Sequence::On(&goods)
        .Append(ScaleTo(&goods, {1, 0, 1}, 0.5f).SetEase(Ease::InQuad))
        .Wait(1.2f)
        .Append(ScaleTo(&goods, 1, 0.5f).SetEase(Ease::OutBack));
}

// Two ledges have room for three dwarfs each. When there is more to sell, all are smaller.
static void MakeRoom(Object& packs, int count) {
    constexpr float kMiddle = 158, kLedge = 960, kEach = 320;
    const int places = packs.ChildCount();
    // Read before the loop, which copies and moves the very children these heights come from.
    const float upper = packs.ChildAt(0)->LocalPosition().y, lower = packs.ChildAt(places - 1)->LocalPosition().y;
    const int above = (count + 1) / 2;
    // With 7 packs, 4 stand above: 960 / 4 = 240 apart, scaled to 240 / 320 = 0.75. The upper ones
    // get x = -202, 38, 278, 518, the lower three -82, 158, 398. Up to 6 keep their full size.
    const float apart = kLedge / float(std::max(above, 1));
    for (int i = 0; i < count; ++i) {
        // Copies repeat the laid-out dwarfs in turn. Each must become the last child, as the next
        // line fetches it by its number.
        if (i >= places)
            packs.ChildAt(i % places)->Copy(&packs);
        Object* pack = packs.ChildAt(i);
        const bool isAbove = i < above;
        const int beside = isAbove ? above : count - above, place = isAbove ? i : i - above;
        pack->SetLocalScale(std::min(1.f, apart / kEach));
        pack->SetLocalPosition({kMiddle + apart * (float(place) - float(beside - 1) / 2), isAbove ? upper : lower});
    }
}

void DiamondShopDialog::InitUI() {
    ShowDayPack();
    Hooks::newDay.Add(Heard::Last, this, [this] { ShowDayPack(); });  // who waits for midnight sees the next one
    auto rows = ShopModel::GetShowListByType(ShopInfo::Gems);
    Object& packs = At<Object>("view/packs");
    // Comes before the filling, so that a placed pack is there for each row.
    MakeRoom(packs, int(rows.size()));
    FillRow(packs, rows, [this](Object& pack, const auto& row) { UpDateDiamondItem(pack, *row); });
    const std::string free = TellWhatLies(ItemIds::gems, missing);
    Owner().Find("view/free")->SetActive(!free.empty());
    At<Label>("view/free/text").SetText(free);
}

void DiamondShopDialog::UpDateDiamondItem(Object& pack, const ShopInfo& row) {
    const int coins = ToInt(row.forSell.at(2));
    // This is the name CardOf looks for.
    pack.SetName(KeyOf(row));
    auto goods = pack.Find("goods");
    Pile(*goods->Find("heap"), "gems", ToInt(row.forSell.at(1)));
    Pile(*goods->Find("coins"), "coins", coins);
    pack.At<Label>("amount/num").SetText(row.forSell[1]);
    pack.Find("amount/gold")->SetActive(coins > 0);
    pack.At<Label>("amount/gold/text").SetText("+" + row.forSell[2]);
    Praise(pack, row);
    // DigMore moves the goods alone, so amount and button stay in place while he digs.
    pack.At<PayButton>("Button").Sell(KeyOf(row), kGoods, [goods] { DigMore(*goods); }, KeyOf(row));
}

// Its price tells which one it is, wherever it stands.
void DiamondShopDialog::Praise(Object& pack, const ShopInfo& row) {
    // A flag is moved out of view/flags into the pack, so it isn't found there a second time; a
    // missing flag is passed over.
    for (auto [price, flag] : {std::pair{"9.99", "view/flags/hot"}, {"99.99", "view/flags/best"}})
        if (auto praise = KeyOf(row) == price ? Owner().Find(flag) : nullptr) {
            praise->SetParent(&pack, false);
            // Takes the place of the goods among the children, which puts the flag just before
            // them.
            praise->SetSiblingIndex(pack.Find("goods")->SiblingIndex());
            praise->SetActive(true);
        }
}

// The day's gems and coins stand in the cart, above their numbers.
void DiamondShopDialog::ShowHeaps(const Object& row, const std::vector<ItemReawrdInfo>& goods) {
    constexpr float kCell = 98;
    struct Heap { int itemId; const char *name, *of; };
    constexpr Heap kHeaps[]{{ItemIds::kGems, "heap", "gems"}, {ItemIds::kCoins, "coins", "cart_coins"}};
    for (const Heap& kind : kHeaps) {
        auto found = std::ranges::find(goods, kind.itemId, &ItemReawrdInfo::itemId);
        Object& heap = *Owner().Find("view/day/" + std::string(kind.name));
        Pile(heap, kind.of, found == goods.end() ? 0 : found->itemNum);
        // Counted from the middle of the row: of two goods the first is at -0.5, so x = -49 at
        // full scale. Goods that aren't in the pack get a place too, but Pile has hidden their
        // heap.
        const float place = float(found - goods.begin()) - float(goods.size() - 1) / 2;
        heap.SetLocalPosition({place * kCell * row.LocalScale().x, heap.LocalPosition().y});
    }
    // The heap replaces the icon of gems and coins; other rewards keep theirs.
    for (Object* cell : row.Children())
        cell->Find("icon")->SetActive(std::ranges::find(kHeaps, cell->Get<RewardCell>()->Reward().itemId, &Heap::itemId) == std::end(kHeaps));
}

// The day's ends at midnight, whoever looks at it. Once it is bought, its dwarf sleeps until the next one.
void DiamondShopDialog::ShowDayPack() {
    Rec<BuyDiamondAcivityInfo> pack = DayPack::OfToday();
    ShowSleeper(!pack);
    // Set before the early return, since the time also runs when there is no pack to sell. At its
    // end the dwarf sleeps until the new day calls this method again.
    At<Countdown>("view/day/until/time").Until(Clock::Now() + CommonUtils::GetDayFreshLeft(), [this] { ShowSleeper(true); });
    if (!pack)
        return;
    auto row = Owner().Find("view/day/goods");
    auto goods = pack->Goods();
    // Leaves the first cell and counts down, so that removing one doesn't shift those still to
    // come.
    for (int i = row->ChildCount() - 1; i > 0; --i)
        row->ChildAt(i)->Destroy();
    row->SetLocalScale(goods.size() > 3 ? 0.72f : 1);
    Rewards::Show(row, goods);
    // Must follow the scale and Rewards::Show, as it reads the row's scale and the reward in each
    // cell. It also hides again a heap that ShowSleeper has just shown for an amount of 0.
    ShowHeaps(*row, goods);
    // When the rewards are being shown, this dialog makes way for them; otherwise it stays open,
    // with the sleeper.
    auto bought = [this] {
        if (DialogManager::IsOpen("NewGetRewardDlg"))
            CloseAction();
        else
            ShowSleeper(true);
    };
    At<PayButton>("view/day/buyBtn").Sell(pack->productsIdAn, DayPack::goods, bought, ToText(pack->id));
}

void DiamondShopDialog::ShowSleeper(bool sleeps) {
    constexpr int kNewIn = 571;
    // Switches the heaps without regard to their amounts; ShowHeaps corrects that afterwards.
    for (const char* part : {"digger", "heap", "coins", "goods", "buyBtn"})
        Owner().Find("view/day/" + std::string(part))->SetActive(!sleeps);
    Owner().Find("view/day/sleeper")->SetActive(sleeps);
    At<Countdown>("view/day/until/time").lead = sleeps ? kNewIn : 0;
}
