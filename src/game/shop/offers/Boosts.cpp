// Days on which a rule of the game is eased. A button tells of it, and a pack that goes well with it is sold until shortly
// before the day ends.

#include <deque>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Stamina.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/DialogShop.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/OrderText.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SawEnough.h"

constexpr int kGreat = 601, kSweet = 603, kLittle = 607;  // what the packs' tags say
constexpr const char* kOffer = "boostPack";
// The worker's id in the calendar, and the one popup that all kinds share for what follows their
// dialog; which kind it is goes along as the popup's data.
constexpr int kWorker = 17, kPopup = 5020;

namespace {
// Without a point nothing is reported when the pack is sold.
struct BoostPack {
    int praise;
    const char *price, *point;
    std::vector<ItemReawrdInfo> goods;
};

// One row of the table below. A Boost keeps a reference to its row, so the rows must stay where
// they are. A kind without packs has no key for "offered", and one without a key for "variant"
// sells its first pack; code that reads these keys has to look first.
struct BoostKind {
    std::vector<int> ids;  // in the calendar
    const char* name;      // of its dialog and its buttons
    int popup;
    int GameData::*flag;   // by which the rules of the game ask for it
    // Under which the store keeps the run: its start, whether its pack has shown itself (-1) or was bought (1), and
    // which pack it is
    const char *start, *offered = nullptr, *variant = nullptr;
    const char *figure, *picture, *scene = "scene/meadow";
    int title;             // its texts are the next two
    int packTitle = 0;
    std::vector<BoostPack> packs = {};
    int (*choose)() = [] { return 1; };  // a pack of them, from 1 on, once a run
    void (*begun)(const TimedEvent& run, int id) = [](const TimedEvent&, int) {};
    Object* (*told)() = nullptr;         // where its dialog leads the first time, if not to the pack
    int length = Clock::kDay, window = 82800;
    EventType begins = EventType::OPENACTIVITYIDEVENT;
};
}

static bool Luck(int percent) { return Random::Range(0, 100) < percent; }
static Saved<Rec<PlayInfo>>& Player() { return GameData::Instance().playInfo; }

// The packs are counted from 1, as choose and the store do. For fastFarming, players up to level
// 10 get the first pack, and above that the dice decide between the two.
static const std::vector<BoostKind> kKinds = {
    {.ids = {11}, .name = "reduceBuild", .popup = 12, .flag = &GameData::isOpenReduceBuild,
     .start = "reduceBuildTime", .offered = "isBuyReduceBuild", .variant = "reduceBuildBuyType",
     .figure = "lh5", .picture = "offers/building", .scene = "scene/workshop", .title = 4031, .packTitle = 4062,
     .packs = {{kGreat, "character_completion_package_6.99", "20005", {{ItemIds::kStamina, 250}, {ItemIds::kMonumentChest, 5}}},
               {kGreat, "4.99", "20006", {{ItemIds::kStamina, 350}, {ItemIds::kRedWorker, 3}}}},
     .choose = [] { return Luck(50) ? 1 : 2; }},
    {.ids = {12}, .name = "extraTili", .popup = 13, .flag = &GameData::isOpenExtraTili,
     .start = "extraTiliTime", .offered = "isBuyExtraTili",
     .figure = "lh_xfx", .picture = "shop/bonus", .scene = "scene/fair", .title = 4034, .packTitle = 4063,
     .packs = {{kGreat, "event_surprise_pack_5.99", "20007", {{ItemIds::kGems, 600}, {ItemIds::kCoins, 1000}}}},
     .told = [] { return DialogManager::Call("OpenShopDialg", int(DialogShop::Materials)); }},
    {.ids = {18}, .name = "fastFarming", .popup = 14, .flag = &GameData::isOpenFastFarming,
     .start = "fastFarmingTime", .offered = "isBuyFastFarming", .variant = "fastFarmingBuyType",
     .figure = "npc_juju", .picture = "offers/farming", .scene = "scene/orchard", .title = 4039, .packTitle = 4066,
     .packs = {{kGreat, "quick_production_package1_2.99", "20013", {{ItemIds::kCoins, 500}, {ItemIds::kGems, 100}, {ItemIds::kMagicChest, 5}}},
               {kLittle, "quick_production_package2_1.99", "20014", {{ItemIds::kMagicChest, 5}, {1747, 5}}}},
     .choose = [] { return Player()->playerLevel <= 10 || Luck(40) ? 1 : 2; },
     .begins = EventType::OPENFASTFRAMINGACT},
    {.ids = {19}, .name = "speedupTili", .popup = 15, .flag = &GameData::isOpenSpeedupTili,
     .start = "speedupTiliTime", .offered = "isBuySpeedupTili",
     .figure = "lh6", .picture = "offers/stamina", .scene = "scene/bakery", .title = 4042, .packTitle = 4067,
     .packs = {{kSweet, "4.99", "20015", {{ItemIds::kCoins, 1050}, {ItemIds::kStamina, 300}, {ItemIds::kRedWorker, 2}}}}},
    {.ids = {20, 21}, .name = "enchantedPixies", .popup = 16, .flag = &GameData::isOpenEnchantedPixies,
     .start = "enchantedPixiesTime", .offered = "isBuyEnchantedPixies", .variant = "enchantedPixiesBuyType",
     .figure = "lh1", .picture = "offers/pixies", .scene = "scene/night", .title = 4045, .packTitle = 4068,
     .packs = {{kGreat, "event_surprise_pack_5.99", "20016", {{ItemIds::kStamina, 350}, {ItemIds::kGems, 350}}},
               {kGreat, "character_completion_package_6.99", "20017", {{ItemIds::kStamina, 550}, {ItemIds::kGems, 250}}}},
     .begun = [](const TimedEvent&, int id) {
         // This kind doesn't throw dice: the calendar's id decides, 21 for the second pack and 20
         // for the first. It holds because Begin clears the old choice before it calls this, and
         // Variant leaves a stored choice alone.
         Store::SetInt("enchantedPixiesBuyType", id == 21 ? 2 : 1);
         Player()->sunEnergyActIndex = 0;
         Player().Save();
     }},
    {.ids = {kWorker}, .name = "extraWorker", .popup = 17, .flag = &GameData::isOpenExtraWorker, .start = "extraWorkerTime",
     .figure = "xiaohongmao2", .picture = "offers/worker", .scene = "scene/workshop", .title = 4048,
     .begun = [](const TimedEvent& run, int) { GameData::Instance().playInfoCtl.AddExtraWorker(int(run.LeftTime())); },
     .length = 3 * Clock::kDay, .window = 216000},
    {.ids = {22}, .name = "goldAct", .popup = 19, .flag = &GameData::isOpenGoldAct,
     .start = "goldActTime", .offered = "isBuyGoldAct",
     .figure = "lh5", .picture = "offers/golden", .scene = "scene/treasury", .title = 4055, .packTitle = 4071,
     .packs = {{kGreat, "4.99", nullptr, {{ItemIds::kCoins, 1350}, {ItemIds::kStamina, 280}}}}},
};

namespace {
// One kind of day, with its run kept in the store. The start, read through OpenTime, decides
// whether it is open; the flag in GameData is only a copy of that for the rules of the game, and
// Apply has to follow whatever changes the start.
class Boost : public TimedEvent {
public:
    explicit Boost(const BoostKind& kind);
    // What the player didn't wait for: it begins now.
    void Give();
    // 0 while none is sold
    int64_t EndOfPack() const;
    // Its dialog has told of it. What that leads to comes once in a run: a pack in its own turn, for closing a page is no wish for the
    // next one. A shop that opens long after nobody understands: it opens at once, or not at all.
    void Told();
    Object* Lead();
    Object* OpenPack() const;
    void Sell(int64_t start, int variant) const;

    const BoostKind& kind;

protected:
    int64_t OpenTime() const override { return Store::Int64(kind.start); }
    void MoveStart(int64_t now) override { Store::SetInt(kind.start, now); }
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void BoardStands() override { Apply(); }
    void Forget() override;

private:
    void CountToItsEnd(std::vector<Stamina::Help>& ended);
    // The flag is written in any case, and the old value tells whether that changed it: from 1 to
    // 0 at the end of a day gives true, the same call a second later false.
    int Variant() const;
    // True when something has changed with it.
    bool Apply() const { return std::exchange(GameData::Instance().*kind.flag, int(IsOpen())) != int(IsOpen()); }

    int64_t m_reckoned = 0;  // the run of which all stamina has come back
};

// Tells what is easier today.
class ReduceBuild : public BaseDialog {
public:
    void InitUI() override;
    void ClickClose();

    Boost* boost = nullptr;
};
}
COMPONENT(ReduceBuild, BaseDialog, ClickClose);

// A deque, because the boosts hand out their own address to hooks, dialogs and offers: adding
// another one at its end doesn't move those that are there, as a vector might.
static std::deque<Boost>& All() {
    static std::deque<Boost> boosts;
    return boosts;
}

// None for one that an update has taken away, or that only a newer game knows: orders and promised popups may name it.
static Boost* Find(int id) {
    // Each of a kind's ids leads to the same Boost: 20 and 21 are both the pixies.
    auto boost = std::ranges::find_if(All(), [=](const Boost& one) { return Holds(one.kind.ids, id); });
    return boost == All().end() ? nullptr : &*boost;
}

// Stands below kKinds in the file, so the table is filled before anything here can read it.
static const bool s_model = Models::Register([] {
    for (const BoostKind& kind : kKinds)
        All().emplace_back(kind);
});

// The event asks for its dialog by this name and the constructor adds the opener under it, so both
// have to take it from here.
static std::string OpenerOf(const BoostKind& kind) { return std::string("NoticeOf.") + kind.name; }

static void RefreshShop() {
    if (auto shop = Scene::Find("DialogShop"))
        shop->Get<DialogShop>()->FreshPanel();
}

// Ties the kind to the rest of the game: the calendar's event with its button, the hooks that keep
// the flag right, the opener of its dialog and, if it has packs, their offer.
Boost::Boost(const BoostKind& kind)
    : TimedEvent({.ids = kind.ids, .length = kind.length, .window = kind.window, .dialog = OpenerOf(kind), .popup = kind.popup,
                  .button = std::string(kind.name) + "Btn", .place = 33, .begins = kind.begins}),
      kind(kind) {
    Hooks::gameReady.Add(this, [this] { Apply(); });
    // The next player has a run of their own, or none, so neither the flag nor what was reckoned
    // for the last one may stay.
    Hooks::playerChanged.Add(this, [this] {
        m_reckoned = 0;
        Apply();
    });
    // Only the day that speeds up stamina has something to reckon after its end; kinds are told
    // apart by the flag they set.
    if (kind.flag == &GameData::isOpenSpeedupTili)
        Stamina::helpEnded.Add(this, [this](std::vector<Stamina::Help>& ended) { CountToItsEnd(ended); });
    Hooks::eachSecondAnywhere.Add(this, [this] {
        // Apply gives true only at the change, so an open shop is drawn anew once and not each
        // second.
        if (IsOver() && Apply())  // it is settled on the main map, but eases nothing any more
            RefreshShop();
    });
    DialogManager::Add(OpenerOf(kind), {.layout = "ReduceBuildTime", .name = kind.name, .again = DialogManager::Again::Nothing,
                                        .sound = "popup_tabs",
                                        .pass = [this](Object& dialog, const Value&) { dialog.Get<ReduceBuild>()->boost = this; }});
    if (!kind.packs.empty())
        TimedOffer::Add({.button = std::string(kind.name) + "PayBtn", .place = 32, .until = [this] { return EndOfPack(); },
                         .open = [this] { return OpenPack(); }});
}

// The new start is stored first and the marks of the last run go, so that its pack may show itself
// and be bought again. Only then comes what the kind does at its beginning, which may store a
// choice of its own, and Apply, which reads the start.
void Boost::Begin(int64_t start, const ActivityServerInfo& entry) {
    Store::SetInt(kind.start, start);
    for (const char* key : {kind.offered, kind.variant})
        if (key)
            Store::Delete(key);
    // A day begun by Give has an empty entry and isn't quietened here.
    if (!entry.activity_param.empty())
        KeepQuiet();
    kind.begun(*this, entry.activity_number);
    Apply();
    RefreshShop();
}

// It may have ended while the game was closed.
void Boost::CountToItsEnd(std::vector<Stamina::Help>& ended) {
    if (!IsOver() || m_reckoned == OpenTime())
        return;
    // The day is over, and its flag may be down already. It is raised once more so that the
    // stamina up to the end is reckoned with the help; the entry names that end, and its callback
    // lowers the flag again. For a day that ended at noon, in a game opened at three, the help
    // ends at noon.
    GameData::Instance().*kind.flag = 1;
    ended.push_back({OpenTime() + Length(), [this] {
        // Marks the run by its start, so it isn't listed a second time, while a later run with
        // another start is.
        m_reckoned = OpenTime();
        Apply();
    }});
}

void Boost::Give() {
    // The run has to be in the store before the buttons are looked through and the popup is shown,
    // for both ask whether it is open.
    Begin(Clock::Now(), {});
    TimedOffer::Update();
    ShowPopup();
}

// Only the start goes, which is enough to close the day; what is stored about the pack stays until
// the next Begin clears it.
void Boost::Forget() {
    Store::Delete(kind.start);
    Apply();
    RefreshShop();
}

// Its pack

int Boost::Variant() const {
    if (!kind.variant)
        return 1;
    // Thrown once and stored, so the player sees the same pack through the whole run, also after a
    // restart.
    if (!Store::Int(kind.variant))
        Store::SetInt(kind.variant, kind.choose());
    // A stored choice may be beyond the table: 3 with two packs becomes 2. The inner max keeps the
    // range valid for a kind without packs.
    return std::clamp(Store::Int(kind.variant), 1, std::max(1, int(kind.packs.size())));
}

int64_t Boost::EndOfPack() const {
    constexpr int kSellsNoMore = 1800;
    // A pack that has only shown itself (-1) is still sold. The time given back may be past
    // already, in the last 1800 of the day, so callers compare it with now. Only for kinds that
    // have packs, as the others have no key to ask for.
    return IsOpen() && Store::Int(kind.offered) != 1 ? OpenTime() + Length() - kSellsNoMore : 0;
}

void Boost::Told() {
    // The first id goes along as data, and the opener of kPopup finds the way back to this Boost
    // with it.
    if (!kind.told)
        PopupQueue::AskFor({kPopup, kind.ids.front()}, PopupQueue::kStays);
    else if (!SawEnough())
        Lead();
}

Object* Boost::Lead() {
    // The look for packs comes first, since the key may be missing without them. Any stored mark,
    // shown or bought, ends it here. The end of the pack's sale matters only where the pack itself
    // opens: a kind that leads elsewhere may do so until the day is over.
    if (kind.packs.empty() || Store::Has(kind.offered) || !IsOpen() || (!kind.told && EndOfPack() <= Clock::Now()))
        return nullptr;
    // Stored before anything opens, so that it comes once even if the game is closed meanwhile.
    Store::SetInt(kind.offered, -1);
    // The offers that come by themselves now wait as if this had been one of them.
    TimedOffer::BeginPeace();
    return kind.told ? kind.told() : OpenPack();
}
static const bool s_later = PopupQueue::AddOpener(kPopup, [](const DlgInfo& info) -> Object* {
    Boost* boost = Find(info.data);
    return boost ? boost->Lead() : nullptr;
});

// The order's data carries all that is needed to hand over the goods later: "20:5000,2" is the
// kind with id 20, the run that began at 5000 and its second pack. The handler of kOffer below
// reads it in the same form, so the two change together.
Object* Boost::OpenPack() const {
    int variant = Variant();
    const BoostPack& pack = kind.packs.at(size_t(variant) - 1);
    return PackDlg::Open({.name = std::string(kind.name) + "Pay", .title = kind.packTitle, .picture = std::string(kind.picture) + "_pack",
                          .praise = pack.praise, .goods = pack.goods, .price = pack.price, .offer = kOffer,
                          .data = ToText(kind.ids[0]) + ":" + ToText(OpenTime()) + "," + ToText(variant), .until = EndOfPack(), .scene = kind.scene});
}

// An order may be settled when its run is long past. The goods are given all the same, but only an
// order of the present run marks the pack as bought; otherwise a late one would take today's pack
// away.
void Boost::Sell(int64_t start, int variant) const {
    const BoostPack& pack = kind.packs.at(size_t(variant) - 1);
    Sold::Give(pack.goods);
    if (pack.point)
        AdManager::GameBuryingPoint(pack.point);
    if (start == OpenTime())
        Store::SetInt(kind.offered, 1);
    TimedOffer::Update();
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    const OrderText sold(data, ":,");
    const Boost* boost = Find(ToInt(sold.Piece(0)));
    // Nothing is given for an id that no kind has; the throw tells the caller of it.
    if (!boost)
        throw std::out_of_range("there is no such day: " + data);
    boost->Sell(ToInt64(sold.Piece(1)), sold.Number(2, 1, int(boost->kind.packs.size())));
});

// Its dialog

void ReduceBuild::InitUI() {
    if (!boost)
        return;
    const BoostKind& kind = boost->kind;
    At<Image>("view/scene").SetPicture(kind.scene);
    At<Image>("view/icon").SetPicture(kind.picture);
    At<Figure>("view/role").SetData(kind.figure);
    At<Figure>("view/role").Play(0, kind.ids[0] == 20 ? "stand2" : "stand1", true);
    At<Label>("view/caitiao/title").SetText(Texts::Of(kind.title));
    // The texts follow the title: for 4031 they are 4032 and 4033.
    At<Label>("view/text1").SetText(Texts::WithSprites(kind.title + 1));
    At<Label>("view/text2").SetText(Texts::WithSprites(kind.title + 2));
    At<Countdown>("view/time").Until(Clock::Now() + boost->LeftTime(), [this] { CloseAction(); });
}

void ReduceBuild::ClickClose() {
    // The pointer is copied into the callback, which then needs nothing of the dialog that is
    // closing. What Told leads to comes after this page, not on top of it.
    CloseAction([boost = boost] {
        if (boost)
            boost->Told();
    });
}

namespace {
// Everybody's first third worker comes at level 7.
class FirstWorker : public Living {
public:
    FirstWorker() {
        EventManager::Hear(true, this, {{EventType::INITMAINITEMCOMPLETE, &FirstWorker::OnNews},
                                        {EventType::CLOSELEVELDIALOG, &FirstWorker::OnNews}});
        Hooks::eachSecond.Add(this, [this] {
            if (std::exchange(m_mayCome, false))
                OpenExtraWorkerUpLevel();
        });
        // News that came for the last player mustn't give the worker to the next.
        Hooks::playerChanged.Add(this, [this] { m_mayCome = false; });
    }
    static FirstWorker& Instance() {
        static FirstWorker gift;
        return gift;
    }

private:
    void OnNews(const EventData&) { m_mayCome = true; }
    static void OpenExtraWorkerUpLevel() {
        constexpr int kLevel = 7;
        PlayInfo& player = *Player();
        bool before = player.playerLevel < kLevel;
        // The stored mark says that the gift was given. At level 7 without it, both sides are
        // false and it goes on: the mark is set and the worker comes. At level 7 with it, they
        // differ and nothing happens. Below 7 a mark that is set is taken back, and one that isn't
        // stays so. Above 7 nothing is given any more.
        if (before != player.isOpenExtraWorkerFirst || player.playerLevel > kLevel)
            return;
        player.isOpenExtraWorkerFirst = !before;
        // Saved before the worker is given, so that a game closed in between doesn't give it
        // twice.
        Player().Save();
        if (!before)
            Find(kWorker)->Give();
    }
    bool m_mayCome = false;
};
}
static const bool s_first = Models::Add<FirstWorker>();
