#include "game/shop/offers/Trial.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "game/core/Calendar.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/OfferCard.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"

constexpr const char* kOffer = "trial";

static std::vector<Trial>& Known() {
    static std::vector<Trial> trials;
    return trials;
}

bool Trial::Add(Trial trial) {
    Known().push_back(std::move(trial));
    return true;
}

static std::vector<std::string> Taken(const Trial& trial) {
    std::string taken = Store::Text(trial.key);
    return taken.empty() ? std::vector<std::string>() : Split(taken, ',');
}

// The one that the calendar has now and that still has something for the player
static const Trial* Current() {
    constexpr int kFirstLevel = 2;
    if (GameData::Instance().playInfo->playerLevel < kFirstLevel)
        return nullptr;
    auto runs = [](const Trial& trial) {
        return Calendar::Begun(trial.id, trial.length) && Taken(trial).size() < trial.cards().size();
    };
    auto found = std::ranges::find_if(Known(), runs);
    return found == Known().end() ? nullptr : &*found;
}

static int64_t EndOfOffer() {
    const Trial* trial = Current();
    return trial ? Calendar::Begun(trial->id, trial->length) + trial->length : 0;
}

static void Grant(const Trial& trial, int card) {
    auto taken = Taken(trial);
    if (AddOnce(taken, ToText(card)))
        Store::SetText(trial.key, Join(taken, ","));
    if (trial.give)
        trial.give(card);
    else
        Sold::Give(trial.cards().at(size_t(card)).goods);
    TimedOffer::Update();
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    auto which = Split(data, '/');
    auto trial = std::ranges::find(Known(), which.at(0), &Trial::key);
    if (trial != Known().end())
        Grant(*trial, ToInt(which.at(1)));
});

namespace {
class TrialDlg : public BaseDialog {
public:
    void InitUI() override;

private:
    void UpdatePanel();

    const Trial* m_trial = Current();
    Ref<Object> m_content = Child("view/list/content");
};
}
COMPONENT(TrialDlg, BaseDialog);

static const bool s_opener = DialogManager::Add("OpenTrialDlg", {
    .layout = "TrialDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return Current() ? "TrialDlg" : ""; }});

// A single part is shown like any other pack.
static Object* Open() {
    const Trial& trial = *Current();
    auto cards = trial.cards();
    if (cards.size() > 1)
        return DialogManager::Call("OpenTrialDlg");
    return PackDlg::Open({.name = "TrialPack", .title = trial.title, .picture = trial.picture, .goods = cards[0].goods,
                          .price = cards[0].price, .offer = kOffer, .data = trial.key + "/0", .until = EndOfOffer()});
}

static const bool s_offer = TimedOffer::Add({.button = "trialBtn", .place = 4, .until = EndOfOffer, .open = Open,
                                             .picture = [] { return Current()->picture; }});

// Its button comes and goes with the calendar.
static const bool s_clock = [] {
    Hooks::eachSecond.Add(60, [] {
        static const Trial* shown = nullptr;
        const Trial* now = Current();
        if (std::exchange(shown, now) != now)
            TimedOffer::Update();
    });
    return true;
}();

void TrialDlg::InitUI() {
    if (!m_trial)
        return CloseAction();
    TextAt("view/caitiao/title")->SetText(CommonUtils::SetLanguageText(m_trial->title));
    At<Countdown>("view/time").Until(EndOfOffer(), [this] { CloseAction(); });
    At<Image>("view/icon").SetPicture(m_trial->picture);
    constexpr float kTwo = 640, kMany = 940, kMargins = 60;  // of many, a part of the fourth shows that there are more
    size_t cards = m_trial->cards().size();
    if (cards == 2)
        m_baseView->SetSize({kTwo, m_baseView->Size().y});
    if (cards > 3) {
        m_baseView->SetSize({kMany, m_baseView->Size().y});
        At<Object>("view/list").SetSize({kMany - kMargins, At<Object>("view/list").Size().y});
    }
    for (size_t i = 1; i < cards; ++i)
        m_content->ChildAt(0)->Copy(m_content);
    UpdatePanel();
}

void TrialDlg::UpdatePanel() {
    constexpr int kFirstBuy = 4098;
    auto taken = Taken(*m_trial);
    auto cards = m_trial->cards();
    for (int i = 0; i < int(cards.size()); ++i) {
        const auto& [goods, price, length] = cards[size_t(i)];
        auto& card = *m_content->ChildAt(i)->Get<OfferCard>();
        card.Show(goods);
        if (!length.empty())
            card.Owner().Find("goods/1/num")->Get<Text>()->SetText(length);
        if (Holds(taken, ToText(i)))
            card.SetTaken();
        else if (!price.empty())
            card.Sell(price, kOffer, m_trial->key + "/" + ToText(i), [this] { UpdatePanel(); });
        else
            card.GiveAwayIf(Holds(taken, "0"), kFirstBuy, [this, i] {
                Grant(*m_trial, i);
                UpdatePanel();
            });
    }
}
