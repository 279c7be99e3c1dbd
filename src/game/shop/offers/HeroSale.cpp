// A day's offer that helps to find the friend whom a new task asks for: rows of heroSaleList.

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/Saved.h"
#include "game/core/rows/HeroSaleInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ShopRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/Rewards.h"

// Offers a pack for one day when a new task asks for a friend who is not on the board. HeroSale
// hears of new tasks and keeps the sale in a saved list, and the side offer and the dialog read
// the latest entry. The sale ends through Remove, whether it is bought, its day is over or the
// friend has come. Goods are looked up in heroSaleList by the friend's id, which also travels with
// the purchase.
constexpr int kPopup = 7, kSale = 1;
constexpr const char* kOffer = "heroSale";

// Says no when there is no board at all, so a no alone doesn't prove that the friend is missing.
static bool IsHere(const std::string& friendId) {
    auto* board = ItemCreateManager::Instance();
    return board && board->GetItemByItemId(friendId);
}

namespace {
struct ActiveInfo {
    int activeId = kSale;
    int64_t startTime = 0;
    std::string heroId;
    RECORD(ActiveInfo, activeId, startTime, heroId);
};

class HeroSale : public Living {
public:
    HeroSale() {
        EventManager::addEventListener(EventType::RECIVETASKCOMPLETE, {this, &HeroSale::ReciveTask});
        EventManager::addEventListener(EventType::COMPOSEROLEISOK, {this, &HeroSale::FriendCame});
        // Ends the sale when its time is up, and also when the friend stands on the board without
        // FriendCame having been called.
        Hooks::eachSecond.Add(this, [this] {
            if (Running() && (EndOfOffer() <= Clock::Now() || IsHere(Running()->heroId)))
                Remove(Running()->heroId);
        });
    }
    static HeroSale& Instance() {
        static HeroSale sale;
        return sale;
    }
    // The latest one
    Rec<ActiveInfo> Running() const { return activeList.empty() ? nullptr : activeList.back(); }
    // Zero means that no sale is kept.
    int64_t EndOfOffer() const {
        return Running() ? Clock::End(Running()->startTime, Clock::kDay) : 0;
    }
    // Takes out all sales for this friend and leaves others running. An id that is not listed
    // removes nothing.
    void Remove(const std::string& heroId) {
        std::erase_if(activeList, [&](const auto& sale) { return sale->heroId == heroId; });
        activeList.Save();
        TimedOffer::Update();
    }

    Saved<std::vector<Rec<ActiveInfo>>> activeList{
        "ActiveList", WhenMissing::CreateEmpty, {26, "activeInfoList", "", WhenAbsent::Clear}};

private:
    void ReciveTask(const EventData& event);
    // Nobody needs help to find who is there.
    void FriendCame(const EventData& event) {
        if (auto* friendly = event.data.If<Rec<ItemInfo>>())
            Remove((*friendly)->itemId);
    }
};
}
static const bool s_model = Models::Add<HeroSale>();

// Gives null for an id without a row, as may happen to a saved sale after the table has changed.
static Rec<HeroSaleInfo> RowOf(const std::string& heroId) {
    return First(ShopRows::heroSaleList(), [&](const auto& row) { return row->roleId == heroId; });
}

void HeroSale::ReciveTask(const EventData& event) {
    const auto* tasks = event.data.If<std::vector<std::string>>();
    // Without a board IsHere would call every friend missing, and a sale could begin for one who
    // is already there.
    if (!tasks || !ItemCreateManager::Instance())
        return;
    for (const auto& row : ShopRows::heroSaleList())
        if (Holds(*tasks, ToText(row->taskId)) && !IsHere(row->roleId)) {
            // The new sale replaces whatever was listed. The loop goes on after a match, so when
            // two rows fit the new tasks, the later row's sale is the one that stays.
            activeList.assign(1, std::make_shared<ActiveInfo>(ActiveInfo{.startTime = Clock::Now(), .heroId = row->roleId}));
            activeList.Save();
            // The sale has to be listed by now, because the offer reads its end, picture and goods
            // from Running.
            TimedOffer::Show(kPopup);
        }
}

static Object* Open() {
    constexpr int kTitle = 932, kRoyal = 604, kBringsThem = 98200;
    Rec<ActiveInfo> sale = HeroSale::Instance().Running();
    Rec<HeroSaleInfo> row = sale ? RowOf(sale->heroId) : nullptr;
    if (!row)
        return nullptr;
    // The friend's id goes along as the data of the purchase, and the handler below gets the goods
    // from it.
    return PackDlg::Open({.name = "HeroSaleDlg", .title = kTitle, .praise = kRoyal, .words = kBringsThem, .goods = Rewards::Read(row->rewardstr),
                          .price = "4.99", .offer = kOffer, .data = row->roleId, .until = HeroSale::Instance().EndOfOffer(),
                          .scene = "scene/castle", .figure = CommonUtils::LoadRoleSpineAni(row->roleId)});
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& heroId) {
    // The goods come from the table row, not from the running sale. A payment that arrives after
    // the day is over, or after another sale has taken its place, still brings what was bought.
    Sold::Give(Rewards::Read(RowOf(heroId)->rewardstr));
    HeroSale::Instance().Remove(heroId);
    AdManager::GameBuryingPoint("962");
});

static const bool s_offer = TimedOffer::Add({
    .button = "herosalebtn", .place = 35, .popup = kPopup, .until = [] { return HeroSale::Instance().EndOfOffer(); }, .open = Open,
    .picture = [] { return ItemRows::IconOf(HeroSale::Instance().Running()->heroId); }});
