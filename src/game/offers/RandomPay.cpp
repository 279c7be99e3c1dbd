// A trial that the server opens for some players: the gem packs of all days side by side, or a single one of them.

#include <ranges>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "game/core/Calendar.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/SaveSlot.h"
#include "game/net/Purchases.h"
#include "game/shop/DayPack.h"
#include "game/shop/Sold.h"
#include "game/shop/TimedOffer.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

// Both forms are calendar entries and last 345600 seconds, four days, from their start.
constexpr int kAll = 96, kSingle = 95, kLength = 4 * 86400;
constexpr const char* kOffer = "randomPay";

namespace {
class RandomPay {
public:
    static RandomPay& Instance() {
        static RandomPay trial;
        return trial;
    }
    // Ids of the packs bought in the form that shows all. The dialog leaves them out, and their
    // number decides when that form is done.
    Saved<std::vector<int>> bought{"RandomPay", WhenMissing::CreateEmpty, {}};
};

class RandomPayTest : public BaseDialog {
public:
    void InitUI() override;

private:
    void AddActivityInfoItem(const Rec<BuyDiamondAcivityInfo>& row, Object& card);
};
}
static const bool s_model = Models::Add<RandomPay>(45);
COMPONENT(RandomPayTest, BaseDialog);

// Form 96 has the key "activity_test_96"; any text stored there ends the form for this player.
static std::string DoneKey(int form) { return "activity_test_" + ToText(form); }

// Which form runs, and since when; 0 for none
static std::pair<int, int64_t> TrialNow() {
    constexpr int kFirstLevel = 2;
    if (GameData::Instance().playInfo->playerLevel >= kFirstLevel)
        for (int form : {kAll, kSingle})
            if (int64_t start = Calendar::Begun(form, kLength); start && Store::Text(DoneKey(form)).empty())
                return {form, start};
    return {};
}

// 0 while nothing runs, which the dialog also reads as over.
static int64_t EndOfOffer() { return TrialNow().first ? TrialNow().second + kLength : 0; }

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    constexpr size_t kEnough = 9;
    // "96:40" means pack 40 bought in form 96. The form comes from the sale and not from
    // TrialNow(), which may answer differently by the time the purchase arrives. Both parts must
    // be there, as at() throws without them.
    auto which = Split(data, ':');
    int form = ToInt(which.at(0)), id = ToInt(which.at(1));
    auto& bought = RandomPay::Instance().bought;
    if (form == kAll) {
        bought.push_back(id);
        bought.Save();
    }
    // A single pack ends its form with one purchase; the form with all packs ends once nine are
    // noted, the one just added included.
    if (form == kSingle || bought.size() >= kEnough)
        Store::SetText(DoneKey(form), "isbuy");
    if (auto pack = DayPack::Find(id))
        Sold::Give(pack->Goods());
    // Comes after the done mark, so that the offers are judged by the new state.
    TimedOffer::Update();
});

static const bool s_opener =
    DialogManager::Add("OpenRandomPayTest", {.layout = "RandomPayTest", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

static const bool s_offer = TimedOffer::Add({.button = "randomPay_96", .place = 5, .until = EndOfOffer,
                                             .open = [] { return DialogManager::Call("OpenRandomPayTest"); }});

// The calendar says nothing when it changes.
static const bool s_watch = [] {
    Hooks::eachSecond.Add(54, [] {
        static int shown = 0;
        // The exchange stores the form of this second and returns that of the last one, so the
        // offers update only on a change. Since it starts from 0, a trial already running is
        // noticed on the first tick.
        if (std::exchange(shown, TrialNow().first) != TrialNow().first)
            TimedOffer::Update();
    });
    return true;
}();

void RandomPayTest::InitUI() {
    constexpr int kTheOne = 40;
    int form = TrialNow().first;
    At<Countdown>("view/time").Until(EndOfOffer(), [this] { CloseAction(); });
    Object* content = Owner().Find("view/list/content");
    // The layout's first child serves as the pattern for each card and is destroyed only after the
    // last copy is made.
    Object* model = content->ChildAt(0);
    for (const auto& row : std::views::reverse(DayPack::Rows()))  // the largest come first
        if ((form == kAll || row->id == kTheOne) && !Holds(RandomPay::Instance().bought, row->id))
            AddActivityInfoItem(row, *model->Copy(content));
    model->Destroy();
}

// What it brings to the map is unpacked first.
void RandomPayTest::AddActivityInfoItem(const Rec<BuyDiamondAcivityInfo>& row, Object& card) {
    card.Find("icon")->Get<Image>()->SetPicture(row->icons);
    Rewards::Show(card.Find("goods"), row->Goods());
    // The dialog closes when the trial has ended or a reward dialog is open; otherwise only the
    // bought card goes and the rest stay for sale. The data is put together when the card is made,
    // so it names the form under which the card was shown.
    card.Find("buyBtn")->Get<PayButton>()->Sell(row->productsIdAn, kOffer, [this, &card] {
        if (!EndOfOffer() || DialogManager::IsOpen("NewGetRewardDlg"))
            CloseAction();
        else
            card.Destroy();
    }, ToText(TrialNow().first) + ":" + ToText(row->id));
}
