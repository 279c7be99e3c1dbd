// While the stoves burn, magic is sold that orders would bring.

#include <algorithm>
#include <climits>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/events/TimedEvent.h"
#include "game/net/Purchases.h"
#include "game/offers/Trial.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

// kSize stores the pack's number counted from 1, with 0 for none offered yet; kBought turns to 1
// with the purchase, and End() gives 0 from then on.
constexpr const char *kGoods = "orderSpeedPack", *kSize = "orderSpeedState", *kBought = "isBuyOrderSpeed";

namespace {
struct Pack {
    // Exclusive: at level 11 a player is already past the first pack.
    int untilLevel;  // of the player, to whom the pack is offered
    const char* price;
    std::vector<ItemReawrdInfo> goods;
    int praise;
};
}
// The levels must rise, since Size() counts the packs outgrown. The place in this list is also the
// number that is stored, sent with a purchase and used in the picture's name, so inserting or
// moving a row changes what a stored number means.
static const Pack kPacks[] = {{11, "4.99", {{1955, 350}, {2015, 1000}}, 603},
                              {15, "9.99", {{1955, 650}, {2075, 500}}, 603},
                              {20, "19.99", {{1955, 1350}, {2078, 550}}, 602},
                              {INT_MAX, "49.99", {{1955, 3000}, {2081, 1}}, 602}};

// The offer goes half an hour before the day is over.
static int64_t End() {
    constexpr int kEarlier = 1800;
    const TimedEvent* event = TimedEvent::Of(42);
    // With 1000 seconds left the result lies 800 seconds in the past, so the offer counts as over.
    // The 0 for no event or a finished purchase works the same way in each comparison with the
    // clock.
    return event && !Store::Int(kBought) ? Clock::Now() + event->LeftTime() - kEarlier : 0;
}

// A player who grows meanwhile still finds the pack that was offered.
static int Size() {
    int level = GameData::Instance().playInfo->playerLevel;
    // Level 10 gives 1, level 11 gives 2, level 15 gives 3 and level 20 gives 4. The clamp below
    // keeps a stored number inside the list, as the callers index with it.
    int fitting = 1 + int(std::ranges::count_if(kPacks, [=](const Pack& pack) { return level >= pack.untilLevel; }));
    int offered = Store::Int(kSize);
    return std::clamp(offered ? offered : fitting, 1, int(std::size(kPacks)));
}

// The pack comes from the number sent with the purchase, not from Size(), so the player gets what
// was paid for. kBought must be set before the side buttons update, because their condition asks
// End().
static const bool s_goods = Purchases::AddGoods(kGoods, [](const std::string& size) {
    const auto& goods = kPacks[std::clamp(ToInt(size), 1, int(std::size(kPacks))) - 1].goods;
    Rewards::Grant(goods);
    Rewards::Fly(goods, View::ShownNow().Centre());
    Store::SetInt(kBought, 1);
    Sounds::Play("gift_open");
    SideButtons::Update();
});

static const bool s_button = SideButtons::Add({"btns", 42, "orderSpeedPayBtn", [] { return End() > Clock::Now(); }});
static const bool s_opener = DialogManager::Add("OpenOrderSpeedPayDlg", {
    .layout = "OrderSpeedPay", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

// The trial shows all four packs at once, whatever the player's level.
static const bool s_trial = Trial::Add({.id = 91, .key = "orderspeediostest", .title = 4086, .picture = "energy/1", .cards = [] {
    std::vector<Trial::Card> cards;
    for (const Pack& pack : kPacks)
        cards.push_back({pack.goods, pack.price});
    return cards;
}});

static void ShowSize(Object& picture) { picture.Get<Image>()->SetPicture("energy/" + ToText(Size())); }

namespace {
class OrderSpeedPay : public BaseDialog {
public:
    void InitUI() override;
};

class OrderSpeedPayBtn : public Component {
public:
    void UpdateView();
    void ClickOffer() { DialogManager::Call("OpenOrderSpeedPayDlg"); }
};
}
COMPONENT(OrderSpeedPay, BaseDialog);
COMPONENT(OrderSpeedPayBtn, Component, UpdateView, ClickOffer);

void OrderSpeedPay::InitUI() {
    int size = Size();
    // Opening the dialog settles the size. Until then the button's picture follows the level; a
    // player who opens it at level 10 still finds pack 1 at level 12.
    Store::SetInt(kSize, size);
    const Pack& pack = kPacks[size - 1];
    ShowSize(At<Object>("view/icon"));
    TextAt("view/dzTf")->SetText(CommonUtils::SetLanguageText(pack.praise));
    Rewards::Show(Owner().Find("view/row"), pack.goods, 0.35f);
    At<Countdown>("view/time").Until(End(), [this] { CloseAction(); });
    // The size travels as text to the handler registered under kGoods, which turns it back into a
    // pack.
    At<PayButton>("view/buyBtn").Sell(pack.price, kGoods, [this] { CloseAction(); }, ToText(size));
}

void OrderSpeedPayBtn::UpdateView() {
    if (End() <= Clock::Now())
        return;
    ShowSize(*Owner().Find("icon"));
    auto* time = Owner().Find("time")->Get<Countdown>();
    time->format = TimeUtil::FormaTimeToEntrance;
    // When the time runs out the side buttons ask their conditions again, and this one's no longer
    // holds.
    time->Until(End(), [] { SideButtons::Update(); });
}
