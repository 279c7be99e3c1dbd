// A stamina pack for those who have never bought anything: on some days, from the first stamina they spend, for half a day. What
// they spend after that brings another one.

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/land/Pickups.h"
#include "game/net/Platfrom.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/OrderText.h"

namespace {
// openTime also tells one offer from another when a purchase arrives; type chooses the size of the
// pack.
struct FreePlayerTiliBagData {
    int64_t openTime = 0;
    bool isBuy = false;
    int type = 0;
    RECORD(FreePlayerTiliBagData, openTime, isBuy, type);
};

// Spending stamina sets m_spent, which lets the event begin; Begun clears it, so the next one
// needs new spending. The flag isn't part of the saved record, so it starts as false with each
// launch.
class FreePlayerTiliBag : public EventOf<FreePlayerTiliBagData> {
public:
    FreePlayerTiliBag()
        : EventOf({.ids = {149}, .length = 43200, .window = 86400, .level = 6, .inStages = true, .mayBegin = [this] { return m_spent && Platfrom::Instance().VipUser() == 1; }},
                  "freePlayertilibagdata", {96, "freePlayerTiliBagData"}) {
        // Stamina spent on the main map counts only if HasRun says no at that moment.
        Hooks::tiLiSpent.Add(MapKind::Main, [this](int) { m_spent = !HasRun(); });
    }
    static FreePlayerTiliBag& Instance() {
        static FreePlayerTiliBag bag;
        return bag;
    }

protected:
    void Prepare(const ActivityServerInfo& entry) override {
        run->openTime = Clock::Now();
        run->type = ToInt(entry.activity_param);
    }
    void Begun() override { m_spent = false; }
    void ShowPopup() const override;

private:
    bool m_spent = false;
};

struct Size {
    int stamina;
    const char *picture, *price;
};
}
static const bool s_model = Models::Add<FreePlayerTiliBag>();

constexpr const char* kOffer = "freeTiliBag";
constexpr int kPopup = 65;
static const Size kSizes[] = {{220, "shop/bag1", "stamina_supplement_pack_1"}, {550, "shop/bag2", "stamina_pack_2"}, {1000, "shop/bag3", "stamina_pack_3"}};

// Type 1 is 220 stamina, type 2 is 550; whatever else comes, 0 included, is 1000.
static const Size& SizeOf(int type) { return kSizes[type == 1 || type == 2 ? type - 1 : 2]; }
static Saved<Rec<FreePlayerTiliBagData>>& Run() { return FreePlayerTiliBag::Instance().run; }

// 0 when there is no offer or it has been bought; otherwise 43200 seconds after the opening.
static int64_t EndOfOffer() {
    FreePlayerTiliBag& bag = FreePlayerTiliBag::Instance();
    return Run() && !Run()->isBuy ? Run()->openTime + bag.GetPlan().length : 0;
}

static Object* Open() {
    constexpr int kTitle = 4073, kJustForYou = 617;
    const Size& size = SizeOf(Run()->type);
    // Opening time and type travel with the order as "time,type"; the goods handler below takes
    // them apart in this order.
    return PackDlg::Open({"FreePlayerTiliBag", kTitle, size.picture, kJustForYou, 0, {{ItemIds::kStamina, size.stamina}}, size.price, kOffer,
                          ToText(Run()->openTime) + "," + ToText(Run()->type), EndOfOffer(), "scene/harvest", 0, "", "",
                          TellWhatLies(ItemIds::stamina, 1)});
}

void FreePlayerTiliBag::ShowPopup() const { TimedOffer::Show(kPopup); }

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    const OrderText sold(data);
    // The size comes from the order, not from the current run, so a late purchase still brings
    // what was paid for.
    Sold::Give({{ItemIds::kStamina, SizeOf(sold.Number(1, 0, int(std::size(kSizes)))).stamina}});
    // Only the offer that was sold is marked as bought; a newer one, with another opening time,
    // stays on sale.
    if (Run() && Run()->openTime == ToInt64(sold.Piece(0))) {
        Run()->isBuy = true;
        Run().Save();
    }
    TimedOffer::Update();
});

static const bool s_offer = TimedOffer::Add({.button = "freeTiliBag", .place = 31, .popup = kPopup, .until = EndOfOffer, .open = Open,
                                             .picture = [] { return std::string(SizeOf(Run()->type).picture); },
                                             .forTheTired = true});
