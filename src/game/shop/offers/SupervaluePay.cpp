// A treasure ship that stays for two days: who buys its first chest gets two more for free, with a surprise in each.

#include <algorithm>

#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameModelManager.h"
#include "game/core/Models.h"
#include "game/core/Texts.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/OfferCard.h"
#include "game/shop/offers/Trial.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/BoxContents.h"
#include "game/ui/Countdown.h"
#include "game/ui/OrderText.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

// Runs a visiting offer of three chests, of which cell 0 is paid for and cells 1 and 2 are free
// afterwards. SupervaluePayEvent keeps the saved run: Prepare chooses a variant and draws the
// contents, Take hands out one cell, and PayRest gives a buyer what is left. The dialog reads that
// run and puts the run's start and all contents into the purchase data, so a payment can be
// honoured without the run. The same chests are sold as two trials, with amounts drawn and stored
// separately.
constexpr int kPopup = 52, kCells = 3;
constexpr const char* kOffer = "supervaluePay";

namespace {
struct Variant {
    // Both bounds can be drawn.
    int least, most;  // of the surprises
    int about;        // the texts that tell of them
    const char *price, *trialPrice;
};

struct SupervaluePayData {
    int64_t openTime = 0;
    bool isBuy = false;
    int type = 0;
    std::vector<std::string> reward1, reward2;  // what is in the chests of either type
    // The cells that were handed out: 0 the paid chest, 1 and 2 the free ones.
    std::vector<int> getRewardList;
    RECORD(SupervaluePayData, openTime, isBuy, type, reward1, reward2, getRewardList);

    // type 0 reads reward1 and type 1 reads reward2; both are filled, whichever is sold.
    const std::vector<std::string>& Rewards() const { return type ? reward2 : reward1; }
    bool Has(int cell) const { return std::ranges::count(getRewardList, cell); }
    // Counting is enough because Take and PayRest add a cell only when it isn't in the list yet.
    bool IsDone() const { return getRewardList.size() >= kCells; }
};

class SupervaluePayEvent : public EventOf<SupervaluePayData> {
public:
    SupervaluePayEvent()
        : EventOf({.ids = {123}, .length = 172800, .window = 169200, .level = 8}, "supervaluepaydata",
                  {86, "supervaluePayData"}) {
        run.onRead.Add([this] {
            if (!run)
                return;
            // type is used as an index into the two variants, so any other number that was saved
            // becomes 1.
            run->type = run->type != 0;
            // Cells 0 to 2 are read from these lists with at(), which throws when one is missing.
            // A saved run without three chests in both lists therefore gets new ones.
            if (run->reward1.size() != kCells || run->reward2.size() != kCells)
                Load();
        });
    }
    static SupervaluePayEvent& Instance() {
        static SupervaluePayEvent ship;
        return ship;
    }
    // A purchase alone doesn't end the offer: it stays until the free chests are taken too or time
    // is up.
    int64_t EndOfOffer() const { return IsOpen() && !run->IsDone() ? OpenTime() + Length() : 0; }
    void Take(int cell);

protected:
    void Prepare(const ActivityServerInfo&) override;
    void ShowPopup() const override { TimedOffer::Show(kPopup); }
    void PayRest() override;

private:
    void Load();
};

class SupervaluePay : public BaseDialog {
public:
    void InitUI() override;

private:
    void InitItems();
    void ShowSurprise(int cell);
};
}
static const Variant kVariants[] = {{10, 100, 4093, "character_completion_package_6.99", "value_pack_1"},
                                    {50, 150, 4095, "immediately_complete_the_package4_12.99", "value_pack_2"}};
static const bool s_model = Models::Add<SupervaluePayEvent>();
COMPONENT(SupervaluePay, BaseDialog);

static SupervaluePayEvent& Visit() { return SupervaluePayEvent::Instance(); }
// The + 1 lets the upper bound itself be drawn: variant 0 asks for 10 up to 101 and gets at most
// 100.
static int Surprise(int type) { return Random::Range(kVariants[type].least, kVariants[type].most + 1); }
static std::string Bounds(int type) { return ToText(kVariants[type].least) + "–" + ToText(kVariants[type].most); }

// One string for each cell, with "item,count" pairs parted by semicolons. The paid chest is fixed;
// the two drawn amounts go into the second and the third.
static std::vector<std::string> Chests(int type, int gems, int stamina) {
    if (type)
        return {"2075,988;2140,1;1910,5", "2075," + ToText(gems) + ";2015,500;2115,1", "2078," + ToText(stamina) + ";2090,3;20002,1"};
    return {"2075,588;1740,1;1910,3", "2075," + ToText(gems) + ";2015,300;2114,1", "2078," + ToText(stamina) + ";2080,3;20001,1"};
}

// Everybody's first ship is the small one.
void SupervaluePayEvent::Prepare(const ActivityServerInfo&) {
    constexpr const char* kMet = "isfirstsupervalue";
    // kMet is still 0 on the first visit, so the draw is skipped and type is 0; that is why it is
    // set afterwards. Later 50 to 99 give the large variant, an even chance.
    run->type = Store::Int(kMet) && Random::Range(0, 100) > 49;
    Store::SetInt(kMet, 1);
    Load();
}

void SupervaluePayEvent::Load() {
    run->reward1 = Chests(0, Surprise(0), Surprise(0));
    run->reward2 = Chests(1, Surprise(1), Surprise(1));
}

// What is in a trial's chests is drawn when the player first looks.
static std::vector<std::string> TrialChests(const std::string& key, int type) {
    // The cards are built anew at each call, so the two amounts are stored under the trial's key
    // at the first. "37,82" then puts 37 into the second chest and 82 into the third every time,
    // and what was shown is what is given.
    std::string drawn = Store::Text(key + "_drawn");
    if (drawn.empty())
        Store::SetText(key + "_drawn", drawn = ToText(Surprise(type)) + "," + ToText(Surprise(type)));
    auto amounts = Split(drawn, ',');
    return Chests(type, ToInt(amounts.front()), ToInt(amounts.back()));
}

static std::vector<Trial::Card> CardsOf(const std::string& key, int type) {
    std::vector<Trial::Card> cards;
    // The first chest carries the price. The others have none, which makes them free cards of the
    // trial, and they show the range instead of the amount.
    for (const std::string& chest : TrialChests(key, type))
        if (cards.empty())
            cards.push_back({Rewards::Read(chest), kVariants[type].trialPrice});
        else
            cards.push_back({.goods = Rewards::Read(chest), .surprise = Bounds(type)});
    return cards;
}

static bool AddTrial(const char* key, int type) {
    return Trial::Add({.id = 82, .key = key, .title = 7037, .picture = "offers/ship",
                       .cards = [key, type] { return CardsOf(key, type); }, .length = 172800});
}
// Both share one calendar id but have separate keys, so what is taken from one isn't marked in the
// other.
static const bool s_trials = AddTrial("activity_test_82_1", 0) && AddTrial("activity_test_82_2", 1);

void SupervaluePayEvent::Take(int cell) {
    // A cell is given once: a second tap or a repeated call ends here.
    if (!run || run->Has(cell))
        return;
    // Cells 1 and 2 can be taken only after the payment, so setting this for them changes nothing.
    run->isBuy = true;
    run->getRewardList.push_back(cell);
    // Saved before the goods are given, so that a chest that was handed out can't be taken again
    // after a restart.
    run.Save();
    Sold::Give(Rewards::Read(run->Rewards().at(size_t(cell))));
    TimedOffer::Update();
}

// The free chests are the buyer's, also when they forgot them.
void SupervaluePayEvent::PayRest() {
    // Starts at 1, because the payment itself brings cell 0. For a run that wasn't bought the loop
    // doesn't begin.
    for (int cell = 1; run->isBuy && cell < kCells; ++cell)
        if (!run->Has(cell)) {
            auto goods = Rewards::Read(run->Rewards().at(size_t(cell)));
            run->getRewardList.push_back(cell);
            Rewards::Give(goods);
        }
}

// If the ship has left before the payment arrived, or was paid for already, all three chests come at once.
static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    // The data is the start time, a comma, and the three chests. The chests contain commas
    // themselves, so only the first one is a divider: in "1000,2075,588;..." the goods begin at
    // 2075.
    const size_t comma = data.find(',');
    const auto goods = OrderText::Goods(data.substr(comma + 1));
    // The start time ties the payment to this very run. Take(0) then gives the first chest and
    // leaves the others to be opened in the dialog.
    if (Visit().run && Visit().run->openTime == ToInt64(data.substr(0, comma)) && !Visit().run->isBuy)
        return Visit().Take(0);
    Sold::Give(goods);
});

static const bool s_opener = DialogManager::Add("OpenSupervaluePayDlg", {
    .layout = "SupervaluePay", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return Visit().EndOfOffer() ? "SupervaluePay" : ""; }});

static const bool s_offer = TimedOffer::Add({.button = "supervaluePayBtn", .place = 28, .popup = kPopup,
                                             .until = [] { return Visit().EndOfOffer(); },
                                             .open = [] { return DialogManager::Call("OpenSupervaluePayDlg"); },
                                             .waits = [] { return Visit().run->isBuy; }});

void SupervaluePay::InitUI() {
    At<Countdown>("view/time").Until(Visit().EndOfOffer(), [this] { CloseAction(); });
    InitItems();
}

void SupervaluePay::InitItems() {
    constexpr int kFirstBuy = 4098, kTwoSurprises = 4097;
    const auto& run = Visit().run;
    if (!run)
        return;
    for (int cell = 0; cell < kCells; ++cell) {
        auto& card = At<OfferCard>("view/" + ToText(cell));
        card.Show(Rewards::Read(run->Rewards().at(size_t(cell))));
        if (run->Has(cell)) {
            card.SetTaken();
        } else if (cell == 0) {
            // All three chests go into the data, not just the paid one, since the handler may have
            // to give them without the run. After the sale InitItems runs again and unlocks the
            // free ones.
            card.Sell(kVariants[run->type].price, kOffer, ToText(run->openTime) + "," + Join(run->Rewards(), ";"), [this] { InitItems(); });
        } else {
            ShowSurprise(cell);
            card.GiveAwayIf(run->isBuy, kFirstBuy, [this, cell] {
                Visit().Take(cell);
                InitItems();
            });
        }
    }
    LockClosed(*m_baseView, At<Label>("view/words"), Texts::Of(kTwoSurprises));
}

// How much it is shows when it has been taken; between what, everybody may know.
void SupervaluePay::ShowSurprise(int cell) {
    const Variant& variant = kVariants[Visit().run->type];
    // The label gets the range, for example 10–100, in place of the amount that Show has just put
    // there.
    std::string path = "view/" + ToText(cell) + "/goods/1";
    At<Label>(path + "/num").SetText(Bounds(Visit().run->type));
    // Each variant has two texts in a row: cells 1 and 2 use 4093 and 4094 for type 0, 4095 and
    // 4096 for type 1. The number is copied into the lambda, which runs after this function has
    // ended.
    At<RewardCell>(path).wait = [text = variant.about + cell - 1] {
        UITipsManager::ShowTextTips(Texts::Of(text), 2);
    };
}
