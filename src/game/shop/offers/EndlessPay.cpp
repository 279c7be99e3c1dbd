// Two days with a chain of gifts: between those that are sold there is always something free.

#include <algorithm>

#include "engine/core/Strings.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/EndlessChain.h"
#include "game/shop/offers/Trial.h"
#include "game/ui/Rewards.h"

constexpr int kPopup = 51;
constexpr const char* kOffer = "endlessPay";

namespace {
struct EndlessPayData {
    int64_t openTime = 0;
    int type = 0;                    // which of the chains
    std::vector<int> getRewardList;  // the gifts that are taken
    int param = 0;                   // the look
    RECORD(EndlessPayData, openTime, type, getRewardList, param);
};

// The event side supplies the run and its times, and the chain side asks for them through the
// overrides below.
class EndlessPayDataCtl : public EventOf<EndlessPayData>, public EndlessChain {
public:
    EndlessPayDataCtl()
        : EventOf({.ids = {122}, .length = 172800, .window = 169200, .level = 8}, "endlesspaydata", {84, "endlessPayData"}),
          EndlessChain(kOffer) {}
    static EndlessPayDataCtl& Instance() {
        static EndlessPayDataCtl chain;
        return chain;
    }
    std::vector<Level> GetLevelList() const override;
    // Without a run nothing counts as taken.
    bool Has(int id) const override { return run && std::ranges::count(run->getRewardList, id); }
    int64_t EndOfOffer() const override { return IsOpen() ? OpenTime() + Length() : 0; }
    int Look() const override { return run->param; }

protected:
    // Goes into each ticket, so one from an earlier run is recognised by its different start.
    int64_t Start() const override { return OpenTime(); }
    void AddReward(int id) override;
    void Prepare(const ActivityServerInfo& entry) override;
    void ShowPopup() const override { TimedOffer::Show(kPopup); }
    // GiveOpened works from getRewardList, so the run must still be there when this is called.
    void PayRest() override { GiveOpened(); }
};
}
static KeyedTable s_levels("endlessPayLevelList", &EndlessPayLevelInfo::id, "acitivtyExcel");
static const bool s_model = Models::Add<EndlessPayDataCtl>();

static EndlessPayDataCtl& Chain() { return EndlessPayDataCtl::Instance(); }
// AddOpener wants a function that returns the base class; a pointer to Chain, which returns the
// derived one, wouldn't convert.
static EndlessChain& Shown() { return Chain(); }

std::vector<EndlessChain::Level> EndlessPayDataCtl::GetLevelList() const {
    // The table holds the chain as text, so type 2 finds the rows with "2". Without a run it looks
    // for "0".
    return s_levels.All([chain = ToText(run ? run->type : 0)](const auto& level) { return level.level == chain; });
}

void EndlessPayDataCtl::AddReward(int id) {
    // Keeps each id in the list once, even if a gift is added again.
    if (!Has(id))
        run->getRewardList.push_back(id);
    run.Save();
}

void EndlessPayDataCtl::Prepare(const ActivityServerInfo& entry) {
    constexpr int kGrown = 12;
    // Chosen once and kept in the run, so a player who begins at level 11 stays in chain 1 after
    // reaching 12.
    run->type = GameData::Instance().playInfo->playerLevel < kGrown ? 1 : 2;
    // Every value but 2 means the first look.
    run->param = ToInt(entry.activity_param) == 2 ? 2 : 1;
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& ticket) { Chain().Bought(ticket); });

static const bool s_opener = EndlessPayDlg::AddOpener("OpenEndlessPayDlg", "EndlessPayDlg", Shown);

// The end is 0 as soon as no gift is left, even if the event goes on. The function for waits uses
// Next unchecked, so it may be asked only while there is still a gift; it is true when that one is
// free.
static const bool s_offer = TimedOffer::Add({
    .button = "endlessPay", .place = 27, .popup = kPopup,
    .until = [] { return Chain().Next() ? Chain().EndOfOffer() : 0; },
    .open = [] { return DialogManager::Call("OpenEndlessPayDlg"); },
    .waits = [] { return !Chain().Next()->dangci; }});

// The sold gifts of a chain
static std::vector<Trial::Card> SoldOf(const char* chain) {
    constexpr size_t kCards = 6;
    // Price 3 has a key of its own here, "spin_pay1_3", where the chain itself sells under
    // "event_surprise_pack_5.99". The others are shared.
    auto price = [](int dangci) { return dangci == 3 ? "spin_pay1_3" : Chain().PriceKey(dangci); };
    std::vector<Trial::Card> cards;
    for (const auto& level : s_levels.Rows())
        if (level->level == chain && level->dangci && cards.size() < kCards)
            cards.push_back({Rewards::Read(level->itemList), price(level->dangci)});
    return cards;
}

static bool AddTrial(const char* key, const char* chain) {
    // Both trials share this id; the key and the chain tell them apart. The cards are read from
    // the table when asked for, not at registration.
    return Trial::Add({.id = 83, .key = key, .title = 497, .picture = "offers/endless",
                       .cards = [chain] { return SoldOf(chain); }, .length = 172800});
}
static const bool s_trials = AddTrial("endlesspay_test_84_1", "1") && AddTrial("endlesspay_test_84_2", "2");
