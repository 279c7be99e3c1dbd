// Two packs for a day, and a treasure on top for those who buy both.

#include <algorithm>
#include <iterator>

#include "engine/core/Strings.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Seasons.h"
#include "game/core/Texts.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/OfferCard.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/BoxContents.h"
#include "game/ui/Countdown.h"
#include "game/ui/OrderText.h"
#include "game/ui/Rewards.h"

// Runs an offer of two paid packs, cells 0 and 1, with a free treasure as cell 2 that unlocks when
// both are taken. FastBuyDataCtl keeps the run and its taken cells, and the dialog draws its cards
// from them. Each sale carries a ticket with the run's opening time and the cell, by which the
// purchase handler finds out whether the payment belongs to the present run. If it does, Take
// marks the cell and gives the goods; if not, the handler gives them itself and leaves the run
// alone.
constexpr int kPopup = 66, kSold = 2, kCells = 3;
constexpr const char* kOffer = "fastBuy";
constexpr const char* kPrices[kSold] = {"value_pack_1", "value_pack_2"};

namespace {
struct FastBuyData {
    int64_t openTime = 0;
    std::vector<int> isBuy, getRewardList;  // the cells that are taken
    RECORD(FastBuyData, openTime, isBuy, getRewardList);

    bool Has(int cell) const { return std::ranges::count(getRewardList, cell); }
    // Only cells below 2 count, so {0, 1} unlocks the treasure and {0} does not. This relies on
    // Take refusing duplicates, as {0, 0} would count as two.
    bool IsUnlocked() const { return std::ranges::count_if(getRewardList, [](int cell) { return cell < kSold; }) == kSold; }
    bool IsDone() const { return getRewardList.size() >= kCells; }
};

class FastBuyDataCtl : public EventOf<FastBuyData> {
public:
    FastBuyDataCtl()
        : EventOf({.ids = {129}, .length = 86400, .window = 82800, .level = 10}, "fastbuydata", {99, "fastBuyData"}) {}
    static FastBuyDataCtl& Instance() {
        static FastBuyDataCtl packs;
        return packs;
    }
    // Zero stands for no offer, both for the dialog and for the button. It comes before the day is
    // over once all three cells are taken.
    int64_t EndOfOffer() const { return IsOpen() && !run->IsDone() ? OpenTime() + Length() : 0; }
    // IsOpen is not asked here, so the treasure still waits when the day is over, as long as the
    // run is kept.
    bool GiftWaits() const { return run && run->IsUnlocked() && !run->IsDone(); }
    void Take(int cell);

protected:
    void ShowPopup() const override { TimedOffer::Show(kPopup); }
    void PayRest() override;
};

class FastBuyDlg : public BaseDialog {
public:
    void InitUI() override;

private:
    void InitItems();
};
}
static const bool s_model = Models::Add<FastBuyDataCtl>();
COMPONENT(FastBuyDlg, BaseDialog);

static FastBuyDataCtl& Packs() { return FastBuyDataCtl::Instance(); }

static std::vector<ItemReawrdInfo> GoodsOf(int cell) {
    switch (cell) {
    case 0: return {{ItemIds::kGems, 500}, {ItemIds::kCoins, 500}, {12001, 10}};
    case 1: return {{ItemIds::kGems, 1000}, {ItemIds::kCoins, 1000}, {12002, 2}};
    default: return {{Seasons::Chest(), 2}, {1920, 3}, {20003, 1}};
    }
}

void FastBuyDataCtl::Take(int cell) {
    // A cell is taken at most once in a run, and without a run nothing is given. IsUnlocked and
    // IsDone count entries and need this.
    if (!run || run->Has(cell))
        return;
    run->isBuy.push_back(cell);
    run->getRewardList.push_back(cell);
    // The cell is marked and saved before its goods are given, so a second call finds it taken.
    run.Save();
    Sold::Give(GoodsOf(cell));
    TimedOffer::Update();
}

// The treasure is the buyer's, also when they forgot it.
void FastBuyDataCtl::PayRest() {
    if (GiftWaits())
        Take(kSold);
}

// Makes texts like "1000:1", for cell 1 of the run opened at 1000. With the opening time in it,
// purchases of different runs are counted apart.
static std::string Ticket(int64_t run, int cell) { return ToText(run) + ":" + ToText(cell); }

// When the day is over before a payment arrives, or both packs are paid for once more, the treasure comes with whichever is the second.
static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& ticket) {
    const OrderText sold(ticket, ":");
    const int64_t run = ToInt64(sold.Piece(0));
    const int cell = sold.Number(1, 0, kSold - 1);
    // The payment may belong to an earlier run, or to a cell that is taken already. Take would
    // then give nothing, so such goods are put together below.
    if (Packs().run && Packs().run->openTime == run && !Packs().run->Has(cell))
        return Packs().Take(cell);
    auto goods = GoodsOf(cell);
    // The other pack is 1 - cell. A count of 1 for it against 0 for this one adds the treasure,
    // while 1 against 1 does not.
    if (Purchases::TimesBought(kOffer, Ticket(run, 1 - cell)) > Purchases::TimesBought(kOffer, ticket))
        std::ranges::copy(GoodsOf(kSold), std::back_inserter(goods));
    Sold::Give(goods);
});

static const bool s_opener = DialogManager::Add("OpenFastBuyDlg", {
    .layout = "FastBuyDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return Packs().EndOfOffer() ? "FastBuyDlg" : ""; }});

static const bool s_offer = TimedOffer::Add({.button = "fastBuy", .place = 27, .popup = kPopup,
                                             .until = [] { return Packs().EndOfOffer(); },
                                             .open = [] { return DialogManager::Call("OpenFastBuyDlg"); },
                                             .waits = [] { return Packs().GiftWaits(); }});

void FastBuyDlg::InitUI() {
    At<Countdown>("view/time").Until(Packs().EndOfOffer(), [this] { CloseAction(); });
    InitItems();
}

// Runs again after each sale and after the treasure is taken, so that all three cards follow the
// new state.
void FastBuyDlg::InitItems() {
    constexpr int kOpensWithBoth = 5127;
    const auto& run = Packs().run;
    if (!run)
        return;
    for (int cell = 0; cell < kCells; ++cell) {
        auto& card = At<OfferCard>("view/" + ToText(cell));
        card.Show(GoodsOf(cell));
        if (run->Has(cell))
            card.SetTaken();
        else if (cell < kSold)
            card.Sell(kPrices[cell], kOffer, Ticket(run->openTime, cell), [this] { InitItems(); });
        else
            card.GiveAwayIf(run->IsUnlocked(), kOpensWithBoth, [this] {
                Packs().Take(kSold);
                InitItems();
            });
    }
    LockClosed(*m_baseView, At<Label>("view/words"), Texts::Of(kOpensWithBoth));
}
