// A small pack for a day. It can be bought three times, and each time another gift lies on top.

#include <algorithm>

#include "engine/core/Strings.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Texts.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"

constexpr int kPopup = 80;
constexpr const char *kOffer = "xiangou", *kPrice = "1.99";
static const std::vector<ItemReawrdInfo> kGoods{{ItemIds::kStamina, 120}, {ItemIds::kGems, 60}, {ItemIds::kCoins, 120}},
    kGifts{{ItemIds::kRedWorker, 1}, {ItemIds::kLuckyChest, 1}, {ItemIds::kStamina, 60}};

namespace {
struct XiangouData {
    // Also the name of the run in a payment: UpdateSlider sends it as text, and the handler of the
    // offer compares it.
    int64_t openTime = 0;
    int buyTime = 0;  // how often it was bought
    int param = 0;    // 1: it doesn't show itself
    // With a negative count no gift would be marked as ready, since UpdateSlider looks for the one
    // whose index equals it.
    void AfterLoad() { buyTime = std::max(0, buyTime); }
    RECORD(XiangouData, openTime, buyTime, param);
};

class Xiangou : public EventOf<XiangouData> {
public:
    Xiangou()
        : EventOf({.ids = {130}, .length = 86400, .window = 82800, .level = 7}, "xiangoudata", {111, "xiangouData"}) {}
    static Xiangou& Instance() {
        static Xiangou pack;
        return pack;
    }
    // The button, the opener and the countdown all ask here. The end is counted from the start of
    // the run, 86400 seconds later by the length set above, and the third purchase turns it to 0
    // at once.
    int64_t EndOfOffer() const { return IsOpen() && run->buyTime < int(kGifts.size()) ? OpenTime() + Length() : 0; }

protected:
    // Kept in the run, so that ShowPopup can decide without the calendar entry.
    void Prepare(const ActivityServerInfo& entry) override { run->param = ToInt(entry.activity_param); }
    void ShowPopup() const override {
        if (run->param != 1)
            TimedOffer::Show(kPopup);
    }
};

class XiangouDlg : public BaseDialog {
public:
    void InitUI() override;

private:
    void UpdateSlider();
    Task ClosePay();
};
}
static const bool s_model = Models::Add<Xiangou>();
COMPONENT(XiangouDlg, BaseDialog);

// May be empty, so whoever uses it checks it first.
static Saved<Rec<XiangouData>>& Run() { return Xiangou::Instance().run; }

// However late they are paid for, the gifts come one after another; who has paid too often gets the last one again. While the
// run lasts, it is the one that it shows.
static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& run) {
    // A copy, because the gift is added to it below.
    std::vector<ItemReawrdInfo> goods = kGoods;
    int gift = Purchases::TimesBought(kOffer, run);
    // A payment for an earlier run still brings goods and a gift, but leaves the count of this one
    // alone.
    if (Run() && Run()->openTime == ToInt64(run)) {
        // The higher count wins, so no gift of this run comes twice: with 0 from the purchases and
        // 1 in the run, it is the gift at index 1, and the run then stands at 2.
        gift = std::max(gift, Run()->buyTime);
        Run()->buyTime = gift + 1;
        Run().Save();
    }
    // Indexes end at 2, so a count of 5 gives the stamina at index 2 as well.
    goods.push_back(kGifts[std::min(size_t(gift), kGifts.size() - 1)]);
    Sold::Give(goods);
    TimedOffer::Update();
});

static const bool s_opener = DialogManager::Add("OpenXiangouDlg", {
    .layout = "XiangouPay", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return Xiangou::Instance().EndOfOffer() ? "XiangouPay" : ""; }});

static const bool s_offer = TimedOffer::Add({.button = "xiangouBtn", .place = 29, .popup = kPopup,
                                             .until = [] { return Xiangou::Instance().EndOfOffer(); },
                                             .open = [] { return DialogManager::Call("OpenXiangouDlg"); }});

void XiangouDlg::InitUI() {
    Rewards::Show(Owner().Find("view/goods"), kGoods, 0.3f);
    At<Countdown>("view/time").Until(Xiangou::Instance().EndOfOffer(), [this] { CloseAction(); });
    UpdateSlider();
}

// Runs when the dialog opens and again after each sale, to move the gifts on and to offer the next
// purchase.
void XiangouDlg::UpdateSlider() {
    constexpr int kBought = 8430;
    if (!Run())
        return;
    // After one purchase the first gift is taken, the second ready and the third waiting. The
    // cells in the layout are named from 1, the gifts count from 0.
    int bought = Run()->buyTime, all = int(kGifts.size());
    for (int i = 0; i < all; ++i)
        At<RewardCell>("view/gifts/" + ToText(i + 1)).Show(kGifts[size_t(i)], i < bought ? RewardCell::Taken : i == bought ? RewardCell::Ready : RewardCell::Waiting);
    At<Label>("view/num").SetText(Texts::Of(kBought) + "(" + ToText(bought) + "/" + ToText(all) + ")");
    auto& pay = At<PayButton>("view/buyBtn");
    // The start of the run goes along with the sale, and comes back to the handler of the offer as
    // its run.
    if (bought < all)
        return pay.Sell(kPrice, kOffer, [this] { UpdateSlider(); }, ToText(Run()->openTime));
    // Reached when all three are bought. The dialog stays for half a second, so that the last gift
    // is seen as taken.
    pay.SetSold();
    Start(ClosePay());
}

Task XiangouDlg::ClosePay() {
    co_await Seconds(0.5f);
    CloseAction();
}
