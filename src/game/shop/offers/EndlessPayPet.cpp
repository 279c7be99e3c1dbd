// What is sold beside the pet cards, for as long as these are on: a chain of gifts, and two packs that stand for a day.

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/events/petcards/PetAlbum.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/EndlessChain.h"
#include "game/shop/offers/Trial.h"

// Both packs, and the trial at the end, are sold at this one price.
constexpr const char *kChain = "endlessPayPet", *kPack = "petPack", *kPrice = "event_surprise_pack_5.99";

namespace {
// One record for all three
struct EndlessPayPetData {
    int64_t openTime = 0;
    int type = 0;                    // which of the chains
    std::vector<int> getRewardList;  // the gifts that are taken
    // The fields with 1 belong to PetPayOne and those with 2 to PetPayTwo; the ones above are the
    // chain's. Each offer must change only its own, since they are saved together.
    int64_t openTime1 = 0;
    int param1 = 0, isBuy1 = 0;
    int64_t openTime2 = 0;
    int param2 = 0, isBuy2 = 0;
    RECORD(EndlessPayPetData, openTime, type, getRewardList, openTime1, param1, isBuy1, openTime2, param2, isBuy2);
};

struct PetPack {
    const char *name, *button;
    int id, popup, title;
    // Pointers to members say which fields of the record belong to the pack, so PetPackOffer needs
    // no case for either of them.
    int64_t EndlessPayPetData::*openTime;
    int EndlessPayPetData::*param, EndlessPayPetData::*isBuy;
    std::vector<ItemReawrdInfo> goods;
};

// Until when the pet cards are on; 0 when they aren't
int64_t EndOfCards() {
    const TimedEvent* cards = TimedEvent::Of(1200);
    // Counted from now, so the result follows whatever time the cards have left.
    return cards && cards->IsOpen() ? Clock::Now() + cards->LeftTime() : 0;
}

class PetOffer : public TimedEvent {
public:
    PetOffer(int id, int64_t length, int64_t window)
        : TimedEvent({.ids = {id}, .length = length, .window = window, .level = 8, .mayBegin = [] { return EndOfCards() > 0; }}) {}

protected:
    // None of them stays longer than the cards. A start that lies ahead was now, before the clock was put back.
    int64_t Length() const override {
        // For a pack of 86400 seconds that began 2 hours ago, with 10 hours of cards left, this
        // gives 43200, and it ends with the cards. Had it begun 20 hours ago, the sum of 108000
        // would be cut to 86400. Without cards the difference is negative and becomes 0.
        return std::clamp<int64_t>(EndOfCards() - std::min(OpenTime(), Clock::Now()), 0, GetPlan().length);
    }
};

// Its times and taken gifts lie in the shared record, so it has to override how the start is read,
// moved and forgotten.
class PetChain : public PetOffer, public EndlessChain {
public:
    PetChain() : PetOffer(128, 172800, 169200), EndlessChain(kChain) {}

    std::vector<Level> GetLevelList() const override;
    bool Has(int id) const override;
    // Length is already cut to the cards, so this is the earlier of their end and two days after
    // the start.
    int64_t EndOfOffer() const override { return IsOpen() ? OpenTime() + Length() : 0; }

protected:
    int64_t OpenTime() const override;
    void MoveStart(int64_t now) override;
    int64_t Start() const override { return OpenTime(); }
    void AddReward(int id) override;
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void ShowPopup() const override;
    // Has to come before Forget, which clears the list from which GiveOpened sees what was bought.
    void PayRest() override { GiveOpened(); }
    void Forget() override;
};

class PetPackOffer : public PetOffer {
public:
    explicit PetPackOffer(const PetPack& pack) : PetOffer(pack.id, 86400, 75600), m_pack(pack) {}

    int64_t EndOfOffer() const;
    Object* Show() const;

protected:
    int64_t OpenTime() const override;
    void MoveStart(int64_t now) override;
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void ShowPopup() const override;
    void Forget() override;

private:
    // Only a reference, so the row must outlive the offer; those in kPacks last as long as the
    // program.
    const PetPack& m_pack;
};

// Owns the record and the three offers that work on it. The constructors of the offers must not
// call Offers() or Run(), because Instance would be entered again while it is still being built.
class EndlessPayPetDataCtl {
public:
    static EndlessPayPetDataCtl& Instance() {
        static EndlessPayPetDataCtl offers;
        return offers;
    }
    Saved<Rec<EndlessPayPetData>> run{"endlesspaypetdata", WhenMissing::CreateEmpty, {95, "endlessPayPetData"}};
    PetChain chain;
    PetPackOffer one, two;

private:
    EndlessPayPetDataCtl();
};
}
// Stands above s_model because the statics of a file are set up from top to bottom, and building
// the offers reads the ids from these rows. The order also counts: row 0 goes with one, row 1 with
// two.
static const PetPack kPacks[] = {
    {"PetPayOne", "petPayOne", 126, 62, 8236, &EndlessPayPetData::openTime1, &EndlessPayPetData::param1, &EndlessPayPetData::isBuy1,
     {{ItemIds::kStamina, 300}, {12016, 1}, {12015, 1}}},
    {"PetPayTwo", "petPayTwo", 127, 63, 8237, &EndlessPayPetData::openTime2, &EndlessPayPetData::param2, &EndlessPayPetData::isBuy2,
     {{ItemIds::kStamina, 350}, {12014, 1}, {12015, 1}}}};
static KeyedTable s_levels("endlessPayPetLevelList", &EndlessPayLevelInfo::id, "acitivtyExcel");
static const bool s_model = Models::Add<EndlessPayPetDataCtl>();

EndlessPayPetDataCtl::EndlessPayPetDataCtl() : one(kPacks[0]), two(kPacks[1]) {}

static EndlessPayPetDataCtl& Offers() { return EndlessPayPetDataCtl::Instance(); }
static Saved<Rec<EndlessPayPetData>>& Run() { return Offers().run; }

// The chain

std::vector<EndlessChain::Level> PetChain::GetLevelList() const {
    return s_levels.All([chain = ToText(Run()->type)](const auto& level) { return level.level == chain; });
}

// The record is created empty when it is missing, so it isn't checked for null here.
bool PetChain::Has(int id) const { return std::ranges::count(Run()->getRewardList, id); }

int64_t PetChain::OpenTime() const { return Run()->openTime; }

void PetChain::MoveStart(int64_t now) {
    // Moves only the start; the chosen chain and the taken gifts stay.
    Run()->openTime = now;
    Run().Save();
}

void PetChain::AddReward(int id) {
    if (!Has(id))
        Run()->getRewardList.push_back(id);
    Run().Save();
}

void PetChain::Begin(int64_t start, const ActivityServerInfo&) {
    constexpr int kGrown = 12;
    Run()->openTime = start;
    // Kept for the whole run, so rising from level 11 to 12 doesn't change the chain midway. The
    // taken gifts aren't cleared here; that is left to Forget.
    Run()->type = GameData::Instance().playInfo->playerLevel < kGrown ? 1 : 2;
    Run().Save();
}

// Must be the same number as the popup of s_offer below.
void PetChain::ShowPopup() const { TimedOffer::Show(61); }

void PetChain::Forget() {
    // Clears the chain's fields alone, as the packs may still be running in the same record.
    Run()->openTime = 0;
    Run()->type = 0;
    Run()->getRewardList.clear();
    Run().Save();
}

static const bool s_gifts = Purchases::AddOffer(kChain, [](const std::string& ticket) { Offers().chain.Bought(ticket); });

static const bool s_opener = EndlessPayDlg::AddOpener("OpenEndlessPayPetDlg", "EndlessPayPet",
                                                      []() -> EndlessChain& { return Offers().chain; });

// Once the last gift is taken the end is 0, though the cards go on. As waits uses Next unchecked,
// it relies on being asked only while a gift is left.
static const bool s_offer = TimedOffer::Add({
    .button = "endlessPayPet", .place = 23, .popup = 61,
    .until = [] { return Offers().chain.Next() ? Offers().chain.EndOfOffer() : 0; },
    .open = [] { return DialogManager::Call("OpenEndlessPayPetDlg"); },
    .waits = [] { return !Offers().chain.Next()->dangci; }});

// The packs

int64_t PetPackOffer::OpenTime() const { return (*Run()).*m_pack.openTime; }

void PetPackOffer::MoveStart(int64_t now) {
    (*Run()).*m_pack.openTime = now;
    Run().Save();
}

// A bought pack ends at once, whatever time it had left.
int64_t PetPackOffer::EndOfOffer() const { return IsOpen() && !((*Run()).*m_pack.isBuy) ? OpenTime() + Length() : 0; }

// Leaves isBuy alone; Forget resets it, without which the next run would count as bought from the
// start.
void PetPackOffer::Begin(int64_t start, const ActivityServerInfo& entry) {
    (*Run()).*m_pack.openTime = start;
    (*Run()).*m_pack.param = ToInt(entry.activity_param);
    Run().Save();
}

void PetPackOffer::ShowPopup() const {
    // With another param the pack doesn't pop up by itself, but its button is registered all the
    // same.
    if ((*Run()).*m_pack.param == 0)
        TimedOffer::Show(m_pack.popup);
}

void PetPackOffer::Forget() {
    (*Run()).*m_pack.openTime = 0;
    (*Run()).*m_pack.param = (*Run()).*m_pack.isBuy = 0;
    Run().Save();
}

Object* PetPackOffer::Show() const {
    constexpr int kRareCards = 8238, kAllDouble = 8214;
    const auto& album = PetAlbum::Instance().run;
    // The words for a full album need one that is there, has an actid and is complete. The tests
    // run in this order, so a missing album is never read.
    const bool isFull = album && album->actid && album->AllComplete();
    return PackDlg::Open({.name = m_pack.name, .title = m_pack.title, .picture = "offers/pets", .words = isFull ? kAllDouble : kRareCards,
                          .goods = m_pack.goods, .price = kPrice, .offer = kPack,
                          .data = std::string(m_pack.name) + "/" + ToText(OpenTime()), .until = EndOfOffer(),
                          .scene = "scene/animals"});
}

static const bool s_packs = [] {
    // In the same order as kPacks, so one index finds both the row and its offer. Being static, it
    // can be used in the functions below without a capture, after this one has returned.
    static PetPackOffer EndlessPayPetDataCtl::*const kOffers[] = {&EndlessPayPetDataCtl::one, &EndlessPayPetDataCtl::two};
    for (int i : {0, 1})
        TimedOffer::Add({.button = kPacks[i].button, .place = 22 - i, .popup = kPacks[i].popup,
                         .until = [i] { return (Offers().*kOffers[i]).EndOfOffer(); },
                         .open = [i] { return (Offers().*kOffers[i]).Show(); }});
    return Purchases::AddOffer(kPack, [](const std::string& data) {
        // Both packs share one offer, so the data names the pack and its start, such as
        // "PetPayOne/1700000000". A missing piece makes at() throw before anything is given.
        auto which = Split(data, '/');
        const auto pack = std::ranges::find(kPacks, which.at(0), &PetPack::name);
        if (pack == std::end(kPacks))
            throw std::out_of_range("there is no pack " + which[0]);
        // A payment for an earlier run still brings the goods, but the pack that is on sale now
        // isn't marked as bought.
        if ((*Run()).*pack->openTime == ToInt64(which.at(1)))
            (*Run()).*pack->isBuy = 1;
        Run().Save();
        Sold::Give(pack->goods);
        TimedOffer::Update();
    });
}();

// What the server tries is stamina alone.
static const bool s_trial = Trial::Add({.id = 78, .key = "activity_test_78", .title = 390, .picture = "shop/bag2",
                                        .cards = [] { return std::vector<Trial::Card>{{{{ItemIds::kStamina, 300}}, kPrice}}; },
                                        .length = 172800});
