// Four packs for the explorers, each sold once. They stand as long as the expedition does.

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/ItemIds.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/OrderText.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

constexpr const char* kOffer = "firstRecharge";

namespace {
// `price` is the key that the pay button gets, while `coins` and `tili` are the amounts GoodsOf
// hands out.
struct Pack {
    const char* price;
    int coins, tili;
};

class FirstRechargeDlg : public BaseDialog {
public:
    void AwakeUI() override;
    void InitUI() override;

private:
    static std::string PageOf(int level) { return "view/pages/list/content/" + ToText(level); }
};
}
COMPONENT(FirstRechargeDlg, BaseDialog);

static const Pack kPacks[] = {{"spin_pay1_1", 100, 80}, {"spin_pay1_2", 350, 240}, {"spin_pay1_3", 520, 520}, {"spin_pay1_4", 1200, 850}};
constexpr int kLevels = int(std::size(kPacks));

static ExplorOpenCtl& Ctl() { return ExplorOpenCtl::Instance(); }

// Levels count from 1, and one that is in firstrecharges has been sold.
static bool IsOnSale(int level) { return Ctl().IsOpen() && !Holds(Ctl().openData->firstrecharges, level); }

// Zero stands for nothing to offer, either because the expedition is closed or because all four
// levels are sold. The opener, the timed offer and the countdowns on the pages all ask here, so
// they agree on when it is over.
static int64_t End() { return Ctl().IsOpen() && int(Ctl().openData->firstrecharges.size()) < kLevels ? Ctl().EndTime() : 0; }

// What is paid for too late is of use at home.
static std::vector<ItemReawrdInfo> GoodsOf(int level) {
    // Level 2 is the entry at index 1 and gives 350 coins and 240 stamina. The second item depends
    // on the moment of the call: the expedition's own stamina while it is open, the ordinary one
    // afterwards.
    const Pack& pack = kPacks[level - 1];
    return {{ItemIds::kCoins, pack.coins}, {Ctl().IsOpen() ? ToInt(ExplorOpenCtl::stamina) : ItemIds::kStamina, pack.tili}};
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& ticket) {
    const int level = OrderText(ticket).Number(0, 1, kLevels);
    Sold::Give(GoodsOf(level));
    // The goods above are given whether or not there is an expedition; only the mark that the
    // level is sold needs one. It is saved just when the level was not in the list before.
    if (Ctl().HasRun() && AddOnce(Ctl().openData->firstrecharges, level))
        Ctl().openData.Save();
    TimedOffer::Update();
});

static const bool s_opener = DialogManager::Add("OpenFirstRecharge", {
    .layout = "FirstRechargeDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return End() ? "FirstRechargeDlg" : ""; }});

static const bool s_offer = TimedOffer::Add({.button = "firstRechargeBtn", .place = 5, .until = End,
                                             .open = [] { return DialogManager::Call("OpenFirstRecharge"); },
                                             .rows = {"valleybtn"}});

void FirstRechargeDlg::AwakeUI() {
    // A sold pack loses its whole page here, and InitUI then skips the level because it finds no
    // page for it.
    for (int level = 1; level <= kLevels; ++level)
        if (!IsOnSale(level))
            Owner().Find(PageOf(level))->Destroy();
}

void FirstRechargeDlg::InitUI() {
    for (int level = 1; level <= kLevels; ++level) {
        auto page = Owner().Find(PageOf(level));
        if (!page)
            continue;
        Rewards::Show(page->Find("goods"), GoodsOf(level), 0.3f);
        // The pages share one end, so the first countdown to run out closes the whole dialog. A
        // purchase closes it as well, and the next opening leaves out the page just sold.
        page->At<Countdown>("time").Until(End(), [this] { CloseAction(); });
        page->At<PayButton>("buyBtn").Sell(kPacks[level - 1].price, kOffer, [this] { CloseAction(); }, ToText(level));
    }
}
