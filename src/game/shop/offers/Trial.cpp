/*
 * Keeps a list of trial offers that other files register, and runs each of them by the calendar. A
 * trial is a row of cards: those with a price are sold, and those without one, after the first,
 * come free once card 0 is taken. The cards taken are stored as a list of numbers under the
 * trial's key, and from that list follow the offer's end, the dialog's state and what a buyer is
 * still owed. A clock compares the running trials each second and gives that rest when one is
 * over.
 */
#include "game/shop/offers/Trial.h"

#include <algorithm>
#include <deque>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/Calendar.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/OfferCard.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/BoxContents.h"
#include "game/ui/Countdown.h"
#include "game/ui/OrderText.h"

constexpr const char* kOffer = "trial";

// A deque, because Trial::Add hands out references to its elements and push_back leaves these
// valid, which a vector wouldn't. It lives inside a function so that it exists by the first Add,
// which other files call while their statics are set up, in no fixed order.
static std::deque<Trial>& Known() {
    static std::deque<Trial> trials;
    return trials;
}

static std::vector<std::string> Noted(const std::string& key) {
    std::string taken = Store::Text(key);
    return taken.empty() ? std::vector<std::string>() : Split(taken, ',');
}

static bool IsTaken(const Trial& trial, int card) {
    std::string same = trial.cards().at(size_t(card)).same;
    size_t slash = same.find('/');
    // A card may also be taken through another trial. With same "activity_test_96/3" it counts as
    // taken when 3 is noted under the key activity_test_96.
    return Holds(Noted(trial.key), ToText(card)) || (!same.empty() && Holds(Noted(same.substr(0, slash)), same.substr(slash + 1)));
}

// The calendar may say for how many days.
static int64_t LengthOf(const Trial& trial) {
    Rec<ActivityServerInfo> entry = Calendar::Find(trial.id);
    int days = entry ? ToInt(entry->activity_param) : 0;
    // A parameter of 3 means three days, whatever length the trial was registered with; 0 or no
    // entry leaves that length.
    return days > 0 ? int64_t(days) * Clock::kDay : trial.length;
}

// While the calendar has it and it still has something for the player; 0 otherwise
static int64_t EndOf(const Trial& trial) {
    constexpr int kFirstLevel = 2;
    const int64_t length = LengthOf(trial);
    int64_t begun = GameData::Instance().playInfo->playerLevel < kFirstLevel || !trial.isOfUse() ? 0 : Calendar::Begun(trial.id, length);
    if (!begun)
        return 0;
    // One card that is left keeps the trial open, be it for sale or free.
    for (int card = 0; card < int(trial.cards().size()); ++card)
        if (!IsTaken(trial, card))
            return begun + length;
    return 0;
}

static void Note(const Trial& trial, int card) {
    auto taken = Noted(trial.key);
    // Writes to the store only when the card is new, so noting it twice does no harm.
    if (AddOnce(taken, ToText(card)))
        Store::SetText(trial.key, Join(taken, ","));
}

static void Grant(const Trial& trial, int card) {
    // Noted before anything is given, so that the update below already sees the card as taken.
    Note(trial, card);
    // A trial with a give function of its own hands out the card itself, and its goods aren't
    // given here.
    if (trial.give)
        trial.give(card);
    else
        Sold::Give(trial.cards().at(size_t(card)).goods);
    TimedOffer::Update();
}

// Card 0 is the one whose payment frees the cards without a price.
static bool IsPaid(const Trial& trial) { return Holds(Noted(trial.key), "0"); }

// What comes free with the first card
static std::vector<int> FreeCards(const Trial& trial) {
    const auto cards = trial.cards();
    std::vector<int> free;
    // Starts at 1, as card 0 is what has to be paid.
    for (int card = 1; card < int(cards.size()); ++card)
        if (cards[size_t(card)].price.empty())
            free.push_back(card);
    return free;
}

static void GiveAll(const Trial& trial, const std::vector<int>& cards) {
    std::vector<ItemReawrdInfo> goods;
    // Gathers the goods of all cards first, so that they are given in one go.
    for (int card : cards)
        std::ranges::copy(trial.cards().at(size_t(card)).goods, std::back_inserter(goods));
    if (!goods.empty())
        Sold::Give(goods);
}

// Those that the buyer hasn't taken come when time is up, and with a payment that comes later still.
static void GiveRest(const Trial& trial) {
    if (!IsPaid(trial))
        return;
    std::vector<int> rest = FreeCards(trial);
    std::erase_if(rest, [&](int card) { return IsTaken(trial, card); });
    // All are noted before they are given. The clock calls this each second once a trial is over,
    // and the next call then finds nothing left.
    for (int card : rest)
        Note(trial, card);
    GiveAll(trial, rest);
}

static const Trial* Find(const std::string& key) {
    auto trial = std::ranges::find(Known(), key, &Trial::key);
    return trial == Known().end() ? nullptr : &*trial;
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    const OrderText sold(data, "/");
    // The data is the trial's key, a slash and the card's number, as in "activity_test_85_1/2".
    const Trial* trial = Find(sold.Piece(0));
    if (!trial)
        throw std::out_of_range("nobody tries " + data);
    const int card = sold.Number(1, 0, int(trial->cards().size()) - 1);
    // Has to be asked before Grant, which notes card 0 and would make every first payment look
    // like a second.
    const bool isPaidAgain = card == 0 && IsPaid(*trial);
    Grant(*trial, card);
    // Given on top of card 0, whether or not the first payment's free cards were taken.
    if (isPaidAgain)  // those that can be taken are the first payment's
        GiveAll(*trial, FreeCards(*trial));
});

namespace {
class TrialDlg : public BaseDialog {
public:
    void InitUI() override;
    const Trial* m_trial = nullptr;

private:
    void UpdatePanel();

    // The row that UpdatePanel fills with one place for each card.
    Ref<Object> m_content = Child("view/list/content");
};
}
COMPONENT(TrialDlg, BaseDialog);

static const bool s_opener = DialogManager::Add("OpenTrialDlg", {
    .layout = "TrialDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& key) { dialog.Get<TrialDlg>()->m_trial = Find(key.To<std::string>()); }});

// A single part is shown like any other pack.
static Object* Open(const Trial& trial) {
    auto cards = trial.cards();
    // Several cards need the dialog of this file; one alone fits the common pack dialog, and its
    // data names card 0.
    if (cards.size() > 1)
        return DialogManager::Call("OpenTrialDlg", trial.key);
    return PackDlg::Open({.name = "TrialPack", .title = trial.title, .picture = trial.picture, .goods = cards[0].goods,
                          .price = cards[0].price, .offer = kOffer, .data = trial.key + "/0", .until = EndOf(trial), .scene = "scene/orchard"});
}

// Each has a button, which comes and goes with the calendar.
bool Trial::Add(Trial added) {
    Known().push_back(std::move(added));
    // The lambdas below keep this reference for as long as the button exists, so trials must not
    // be removed from the list.
    const Trial& trial = Known().back();
    return TimedOffer::Add({.button = "trialBtn " + trial.key, .place = 4, .until = [&trial] { return EndOf(trial); },
                            .open = [&trial] { return Open(trial); }, .picture = [&trial] { return trial.picture; },
                            .layout = "trialBtn"});
}

static const bool s_clock = Hooks::eachSecond.Add([] {
    static std::vector<std::string> shown;
    std::vector<std::string> now;
    for (const Trial& trial : Known())
        if (EndOf(trial))
            now.push_back(trial.key);
        else if (Calendar::IsKnown())
            GiveRest(trial);
    // exchange stores the new list and returns the old one, so the buttons are updated only in a
    // second in which a trial came or went.
    if (std::exchange(shown, now) != now)
        TimedOffer::Update();
});

void TrialDlg::InitUI() {
    // The trial may be over, or its last card taken, by the time the dialog opens.
    if (!m_trial || !EndOf(*m_trial))
        return CloseAction();
    At<Label>("view/caitiao/title").SetText(Texts::Of(m_trial->title));
    At<Countdown>("view/time").Until(EndOf(*m_trial), [this] { CloseAction(); });
    At<Image>("view/icon").SetPicture(m_trial->picture);
    constexpr float kTwo = 640, kMany = 940, kMargins = 60;  // of many, a part of the fourth shows that there are more
    size_t cards = m_trial->cards().size();
    // Three cards keep the width of the layout; two make it narrower, and four or more widen it to
    // 940 with a list of 880.
    if (cards == 2)
        m_baseView->SetSize({kTwo, m_baseView->Size().y});
    if (cards > 3) {
        m_baseView->SetSize({kMany, m_baseView->Size().y});
        At<Object>("view/list").SetSize({kMany - kMargins, At<Object>("view/list").Size().y});
    }
    UpdatePanel();
}

void TrialDlg::UpdatePanel() {
    constexpr int kFirstBuy = 4098;
    // Runs again after each sale or gift, so that taking card 0 unlocks the free cards at once.
    FillRow(*m_content, m_trial->cards(), [this](Object& place, const Trial::Card& sold, int i) {
        auto& card = *place.Get<OfferCard>();
        bool isTaken = IsTaken(*m_trial, i);
        card.Show(sold.goods);
        // Until it is taken, a card with a surprise shows its range; afterwards, or without one,
        // it shows the length if there is any. With neither, the number from Show stays.
        if (std::string number = isTaken || sold.surprise.empty() ? sold.length : sold.surprise; !number.empty())
            card.At<Label>("goods/1/num").SetText(number);
        if (isTaken)
            card.SetTaken();
        else if (!sold.price.empty())
            card.Sell(sold.price, kOffer, m_trial->key + "/" + ToText(i), [this] { UpdatePanel(); });
        else
            card.GiveAwayIf(IsTaken(*m_trial, 0), kFirstBuy, [this, i] {
                // Free cards don't pass through the purchase handler, so they are noted and given
                // here.
                Grant(*m_trial, i);
                UpdatePanel();
            });
    });
    At<Label>("view/closed").SetText(Join(LockClosed(*m_content), "\n"));
}
