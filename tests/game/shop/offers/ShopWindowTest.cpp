/*
 * Opens the game's offers one after another and checks that each can be read, shows only what it
 * sells, and says which chests stay closed. Wares() is the catalogue: a ware has a name, a step
 * that puts it on sale and a step that opens it. The first test goes through it in three languages
 * and three widths; the second looks wares up by name and checks that a late payment for another
 * run leaves today's offer unchanged. Both find the open dialog through Shown() and empty the
 * calendar after each ware, so that no event reaches the next one.
 */
#include "OfferTest.h"
#include "PetCards.h"
#include "engine/core/Lists.h"
#include "game/board/CountTimeScript.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/costumes/DressEvent.h"
#include "game/events/stars/StarOffers.h"
#include "game/shop/goods/DayPack.h"
#include "game/shop/goods/DialogShop.h"
#include "game/shop/goods/TiliBank.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/JumpCdPay.h"
#include "game/shop/offers/OneAddOnePay.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/BoxContents.h"
#include "game/ui/Countdown.h"
#include "game/ui/RewardCell.h"
#include "tests/game/Recipes.h"
#include "tests/game/play/Readable.h"

namespace {
// All that is for sale, on three screens and in three languages. With LOOK=FOLDER each leaves its pictures there; ONLY="gems
// endless" chooses some.
class ShopWindowTest : public OfferTest {
protected:
    // Goes through the canvas from the last child to the first, as later children lie on top.
    // Dialogs that are being destroyed are passed over; null means that none is open.
    static Object* Shown() {
        const auto& parts = Scene::Find("Canvas")->Children();
        for (auto part = parts.rbegin(); part != parts.rend(); ++part)
            if ((*part)->Get<BaseDialog>() && !(*part)->Dying())
                return *part;
        return nullptr;
    }
    // Closing one dialog may uncover or bring another, so the search is repeated until none is
    // left. The two frames let the destruction take effect.
    static void CloseAll() {
        while (Object* dialog = Shown())
            dialog->Destroy(), Frames(2);
    }
    // What players could take for something to have lies in the picture over an offer only when it is sold there.
    void SellsWhatItShows(const Object& dialog) {
        // Dialogs without a goods list, an icon or a picture in it have nothing to compare and
        // pass.
        auto goods = dialog.Find("view/goods"), icon = dialog.Find("view/icon");
        if (!goods || !icon || icon->Get<Image>()->PictureName().empty())
            return;
        // Collects the drawings of the icons of all goods, separated by spaces, so that a layer of
        // the big picture can be looked up among them.
        std::string sold;
        for (Object* cell : goods->Children())
            sold += LayersOf(ItemRows::IconOf(ToText(cell->Get<RewardCell>()->Reward().itemId)));
        // Only layers that begin with one of these names count as goods; other decoration is free.
        // A picture with the layer 1f48e, for example, passes only if some item sold here has
        // 1f48e in its own icon.
        for (const std::string& layer : Split(LayersOf(icon->Get<Image>()->PictureName()), ' '))
            for (const char* good : {"1f48e", "26a1", "1fa99", "1f381", "1f9c3", "1f9f0", "svg:chest", "itemIcon/"})
                EXPECT_TRUE(!layer.starts_with(good) || Holds(Split(sold, ' '), layer)) << layer;
    }
    // Which chests stay closed is seen before one pays.
    static void SaysWhatStaysClosed(const Object& dialog) {
        // The labels are joined first, because the reason may stand anywhere in the dialog and not
        // beside its cell.
        std::string says;
        for (const Label* label : dialog.AllDown<Label>())
            says += label->GetText();
        // An empty reason means that the item can be opened, and the cell is skipped. Otherwise
        // both must hold: the cell looks locked, and the reason can be read.
        for (const RewardCell* cell : dialog.AllDown<RewardCell>())
            if (const std::string id = ToText(cell->Reward().itemId), why = WhyClosed(id); !why.empty()) {
                EXPECT_EQ(cell->GetState(), RewardCell::Locked) << id;
                EXPECT_NE(says.find(why), says.npos) << id;
            }
    }
    // The language and these two runs belong to the whole program and not to the fixture, so they
    // would otherwise leak into the next test.
    void TearDown() override {
        Speak("en");
        JumpCdPayDataCtl::Instance().run = nullptr;
        OneAddOnePayDataCtl::Instance().run = nullptr;
        OfferTest::TearDown();
    }

private:
    // The drawings in a picture; an item counts as itself, too.
    std::string LayersOf(const std::string& picture) const {
        // The name itself comes first, then its layers without what stands in brackets; a layer
        // that begins with pic: is another picture and is taken apart in turn. If x is "1f48e(...)
        // + pic:y" and y is "26a1", the result is "x 1f48e y 26a1 ". Pictures must not contain
        // each other in a circle, and an unknown name throws.
        std::string layers = picture + " ";
        // Split() parts at a single character, so the three characters between layers are first
        // turned into one.
        for (const std::string& layer : Split(Replace(m_pictures.at(picture), " + ", "|"), '|')) {
            std::string source = layer.substr(0, layer.find('('));
            layers += source.starts_with("pic:") ? LayersOf(source.substr(4)) : source + " ";
        }
        return layers;
    }
    const std::map<std::string, std::string> m_pictures = Pictures();
};

// The two steps are separate because prepare runs once for a ware, while open runs again for each
// screen. An offer that needs no preparation keeps the empty default.
struct Ware {
    std::string name;
    std::function<void()> open;
    std::function<void()> prepare = [] {};
};

PlayInfo& Player() { return *GameData::Instance().playInfo; }

// Several trials share the beginning of their name.
void Press(const std::string& button) {
    // Offers are brought up to date first, so that a button for what was just prepared exists. The
    // first living button whose name begins with the given text is clicked. If there is none,
    // nothing opens, and the caller notices the missing dialog.
    TimedOffer::Update();
    Frames(2);
    for (const char* row : {"activitynode", "landbtn", "btns", "serverbtn"})
        if (auto buttons = Scene::Find(row))
            for (Object* found : buttons->Children())
                if (found->Name().starts_with(button) && !found->Dying())
                    return found->Send("ClickOffer");
}

void Announce(int event, const std::string& param = "") {
    // The run began a minute ago, and an entry with the same number is replaced. The call to
    // EachSecond() makes the events notice it at once instead of at the next tick.
    ActivityServerInfo entry{.activity_number = event, .activity_time = ToText(Clock::Now() - 60), .activity_param = param, .scope = 1};
    CommondInfo::activityDic[event] = std::make_shared<ActivityServerInfo>(entry);
    TimedEvent::EachSecond();
}

std::function<void()> Call(const std::string& opener, int argument = 0) {
    // The name and the argument are captured by copy, since the function is kept in a ware and
    // called long after this one has returned.
    return [=] { DialogManager::Call(opener, argument); };
}

// What a button beside the map sells while an event of the calendar runs
Ware OnDay(const std::string& name, int event, const std::string& button, int level = 12) {
    // The level is set before the announcement because an event may look at it when it begins. The
    // same event can therefore be listed twice, as with "endless" at level 12 and "endless-small"
    // at 8.
    return {name, [=] { Press(button); }, [=] {
        Player().playerLevel = level;
        Announce(event);
    }};
}

// The button's name doesn't tell the trials apart, so this relies on no other trial being in the
// calendar.
Ware Tried(int id) { return {"trial" + ToText(id), [] { Press("trialBtn"); }, [=] { Announce(id); }}; }

Ware Costumes(const char* type) {
    return {std::string("costumes") + type, [] { Press("dressPayBtn"); }, [=] {
        DressStateInfo run{.dressId = 1, .openTime = Clock::Now(), .selltype = type, .sellTime = Clock::Now()};
        DressEvent::Instance().info->dressStateInfo = std::make_shared<DressStateInfo>(run);
    }};
}

Ware Stars(StarEvent::Id event, const char* since, int type = 0) {
    // The pack is opened only while it stands. If the preparation failed to put it on sale, no
    // dialog appears and the test fails, instead of showing something players couldn't reach.
    auto open = [=] {
        if (const StarEvent& stars = StarEvent::Of(event); StarOffers::Stands(stars))
            StarOffers::Open(stars);
    };
    return {std::string("stars-") + since, open, [=] {
        Store::SetInt(since, Clock::Now());
        StarEvent::Of(event).run->boxType = type;
    }};
}

Ware Pass(int level) {
    // The run holds the level before the one on sale: Pass(1) starts from 0, Pass(3) from 2.
    return {"pass" + ToText(level), Call("OpenJumpCdPayDlg"), [=] {
        JumpCdPayDataCtl::Instance().run = std::make_shared<JumpCdPayData>(JumpCdPayData{.level = level - 1});
        JumpCdPayDataCtl::Instance().JumpCdPayIsBuy();
    }};
}

// The names must be unique, as they choose wares in ONLY, name the pictures and are looked up by
// the second test. Preparations are only stored here; nothing changes the player until a test
// calls them.
std::vector<Ware> Wares() {
    std::vector<Ware> wares;
    for (int page : {DialogShop::Materials, DialogShop::Statues, DialogShop::Others, DialogShop::Coins})
        wares.push_back({"shop" + ToText(page), Call("OpenShopDialg", page), [] {
            Player().openFunList.push_back(PlayInfo::Shop);
            Player().diaoXiangList = {"390", "490"};
        }});
    for (int pack : {40, 50, 100})
        wares.push_back({"gems" + ToText(pack), Call("OpenDiamondShop"), [=] { Store::SetInt("BuyDiamonSaveId", pack); }});
    wares.push_back({"energy", Call("OpenStrengthShop")});
    wares.push_back({"market", Call("OpenFreeExchange")});
    wares.push_back({"mystery", [] { DialogManager::Open("MysteryShpDlg"); }, [] { Player().openFunList.push_back(16); }});
    wares.push_back({"scratchcard", [] { DialogManager::Open("GuaGuaCaiDialog"); }});
    wares.push_back({"magicshop", [] { DialogManager::Open("NengliangShop"); }});
    wares.push_back({"energylimit", Call("OpenAddStrengthLimit", 10)});
    wares.push_back({"bank", Call("OpenTiliBankDlg"), [] {
        TiliBank::Instance().run = std::make_shared<TiliBankData>(TiliBankData{.openTime = Clock::Now(), .sustainTime = 5, .useTili = 640});
    }});
    // The flag is set only while stamina is spent and the event is announced, and is deleted again
    // before the offer is opened.
    wares.push_back({"energybag-free", [] { Press("freeTiliBag"); }, [] {
        Store::SetInt("is_vip_user", 1);
        GameData::Instance().playInfoCtl.CostTiLi(5);
        Announce(149, "2");
        Store::Delete("is_vip_user");
    }});
    for (int type : {1, 2, 3})
        wares.push_back({"energybag" + ToText(type), [] { Press("tiliBag"); }, [=] {
            Player().tiliBagOpenTime = Clock::Now();
            Player().tiliBagType = type;
            Player().isBuyTiliBag = 0;
        }});
    wares.push_back({"newcomers", Call("OpenFirstImpulse"), [] {
        Player().firstImpulseTime = Clock::Now();
        Player().firstImPage = {0, 0, 0};
    }});
    wares.push_back({"starter", [] { Press("starterBundle"); }, [] { Store::SetInt("starterBundletime", Clock::Now()); }});
    wares.push_back({"hero", [] { Press("herosalebtn"); }, [] {
        EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE, std::vector<std::string>{"2140"});
    }});
    wares.push_back({"weekend", [] { Press("weekendFun"); }, [] {
        Clock::Shift(4 * 86400);  // a Saturday
        Store::SetInt("weekendFunTime", -1);
    }});
    wares.push_back({"fund", Call("OpenGrowthFund"), [] {
        Player().playerLevel = 9;
        Store::Delete("growthFundGetNum");
    }});
    for (int page : {0, 1})
        wares.push_back({"magnet" + ToText(page), Call("OpenMagnetPay", page)});
    for (int area : {8, 12, 31})
        wares.push_back({"clouds" + ToText(area), Call("LockYunPay", area)});
    wares.push_back({"finishnow", [] {
        EventManager::dispatchEvent(EventType::OPNEFINISHDLGEVENT, FinishNowOffer{4, "863", "0,0,0", [] { return 9000; }});
    }});
    for (int level : {1, 2, 3})
        wares.push_back(Pass(level));
    for (int isle : {100, 101})
        wares.push_back({"zooisland" + ToText(isle), Call("OpenZooBuyLand", isle)});
    // This opener takes a pair of animal and place, which Call() with its single number cannot
    // pass.
    for (int animal : {4015, 4817})
        wares.push_back({"zooanimals" + ToText(animal), [=] { DialogManager::Call("ZooSellAnimalPanel", std::pair(animal, Vec3())); }});
    wares.push_back({"passbought", Call("OpenJumpCdOverPayDlg"), [] { JumpCdPayDataCtl::Instance().Bought(2); }});
    wares.push_back({"twoforone", Call("OpenOneAddOnePayDlg"), [] {
        OneAddOnePayData pack{.openTime = Clock::Now(), .showTime = Clock::Now()};
        OneAddOnePayDataCtl::Instance().run = std::make_shared<OneAddOnePayData>(pack);
    }});
    wares.push_back({"wishes", Call("OpenThreeChoseOne"), [] {
        // The type chooses the set of packs, 2 here and 1 in the small variant. An end 80000
        // seconds ahead keeps the offer open through all nine screens.
        Store::SetInt("threeChoseOneType", 2);
        Store::SetInt("threeChoseOneClosetime", Clock::Now() + 80000);
    }});
    wares.push_back({"wishes-small", Call("OpenThreeChoseOne"), [] {
        Store::SetInt("threeChoseOneType", 1);
        Store::SetInt("threeChoseOneClosetime", Clock::Now() + 80000);
    }});
    wares.push_back(OnDay("small", 130, "xiangouBtn"));
    wares.push_back(OnDay("express", 129, "fastBuy"));
    wares.push_back(OnDay("ship", 123, "supervaluePayBtn"));
    wares.push_back(OnDay("endless", 122, "endlessPay"));
    wares.push_back(OnDay("endless-small", 122, "endlessPay", 8));
    wares.push_back({"anniversary", [] { Press("yearActivityBtn"); }, [] { Store::SetInt("yearActivityClosetime", Clock::Now() + 80000); }});
    // The button is the day's name with PayBtn after it, so "goldAct" presses goldActPayBtn. Only
    // the first pair needs its type written out; the others follow it.
    for (auto [event, day] : {std::pair{11, "reduceBuild"}, {12, "extraTili"}, {18, "fastFarming"}, {19, "speedupTili"}, {20, "enchantedPixies"}, {22, "goldAct"}})
        wares.push_back({day, [day] { Press(std::string(day) + "PayBtn"); }, [event] { Announce(event, "quiet"); }});
    for (auto [event, button] : {std::pair{126, "petPayOne"}, {127, "petPayTwo"}})
        wares.push_back({button, [=] { Press(button); }, [=] {
            // The album has to be running before the event that sells packs for it is announced.
            OpenPetCards();
            Announce(event, "1");
        }});
    wares.push_back({"worker", Call("OpenExtraWorkerDlg")});
    for (int level : {6, 9})
        wares.push_back({"ingredients" + ToText(level), Call("OpenOrderIngredientPay"), [=] { Player().playerLevel = level; }});
    wares.push_back(Costumes("9.99"));
    wares.push_back(Costumes("12.99"));
    wares.push_back({"rain", [] { Press("buffDropBuy"); }, [] { Store::SetInt("buffdroptime", Clock::Now()); }});
    wares.push_back({"food", [] { Press("orderExtraBtn"); }, [] {
        auto& run = StarEvent::Of(StarEvent::Order).run;
        run->orderExtraTime = Clock::Now();
        run->isbuyOrderExtra = 0;
        run->orderExtraState = 2;
    }});
    wares.push_back({"magic", [] { Press("orderSpeedPayBtn"); }, [] { Store::SetInt("orderSpeedTime", Clock::Now() - 60); }});
    wares.push_back(Stars(StarEvent::Build, "buildBuytime"));
    wares.push_back(Stars(StarEvent::Merge, "mergeBuytime"));
    wares.push_back(Stars(StarEvent::Chest, "boxBuytime", 1));
    wares.push_back(Stars(StarEvent::Order, "orderBuytime", 2));
    wares.push_back(Stars(StarEvent::Stamina, "useTiliBuytime"));
    for (int id : {78, 80, 81, 82, 83, 85, 86, 87, 88, 89, 90, 91, 92, 95, 96, 97, 98, 99})
        wares.push_back(Tried(id));
    return wares;
}
}

TEST_F(ShopWindowTest, EverythingForSaleCanBeReadOnEveryScreen) {
    // Without ONLY the list is ignored and each ware is tried; the empty text merely keeps a null
    // pointer away from Split().
    auto only = Split(std::getenv("ONLY") ? std::getenv("ONLY") : "", ' ');
    for (const Ware& ware : Wares()) {
        if (std::getenv("ONLY") && !Holds(only, ware.name))
            continue;
        // Enter() comes first so that the preparation works on the newly started game, and Quiet()
        // last, to silence what the preparation stirred up.
        Enter();
        ware.prepare();
        Quiet();
        // The first name is the game's own for the language, the second goes into messages and
        // picture names, as in gems40-de1334.
        for (auto [language, called] : {std::pair{"en", "en"}, {"dy", "de"}, {"ry", "ja"}})
            for (int width : {1000, 1334, 1624}) {
                SCOPED_TRACE(ware.name + " " + called + ToText(width));
                Speak(language);
                // Language and size are set before the dialog opens, so that it is laid out for
                // them from the start. The 70 frames afterwards let its entrance finish before
                // anything is measured.
                Window::Resize(width, 750);
                Frames(1);
                ware.open();
                Frames(70);
                Object* dialog = Shown();
                if (!dialog) {
                    // A missing dialog is noted as a failure without ending the test, so the
                    // remaining screens and wares are still tried.
                    ADD_FAILURE() << "isn't for sale";
                    continue;
                }
                LooksRight(*dialog);
                if (ware.name != "finishnow")  // it shows what it finishes
                    SellsWhatItShows(*dialog);
                if (!ware.name.starts_with("zoo"))  // which is where these are sold
                    SaysWhatStaysClosed(*dialog);
                TakePicture(ware.name + "-" + called + ToText(width));
                CloseAll();
            }
        CommondInfo::activityDic.Clear();
    }
}

TEST_F(ShopWindowTest, WhatWasPaidLateForAnEarlierRunLeavesTodaysOfferOnSale) {
    struct Late { const char *ware, *price, *offer, *data; };
    // A row names the ware on sale today, then the price, offer and data of the late payment.
    // Where the data holds a run's time it is 7, far before the current clock, so it cannot match
    // today's run. The first row differs: pack 40 is on sale and 50 is paid for.
    constexpr Late kLate[] = {
        {"gems40", "essence_gift_pack1_4.99", "dayPack", "50"},
        {"bank", "4.99", "tiliBank", "7,640"},
        {"energybag-free", "stamina_pack_2", "freeTiliBag", "7,2"},
        {"energybag1", "stamina_supplement_pack_1", "tiliBag", "7,1"},
        {"twoforone", "event_surprise_pack_5.99", "oneAddOnePay", "7"},
        {"small", "1.99", "xiangou", "7"},
        {"express", "value_pack_1", "fastBuy", "7:0"},
        {"ship", "character_completion_package_6.99", "supervaluePay", "7,2075,588;2078,70;1740,1"},
        {"goldAct", "4.99", "boostPack", "22:7,1"},
        {"petPayOne", "event_surprise_pack_5.99", "petPack", "PetPayOne/7"},
        {"costumes9.99", "whimsy_pack_1", "dressPack", "7,9.99"},
        {"food", "event_surprise_pack_5.99", "orderExtra", "7,1"},
        {"stars-buildBuytime", "order_event_pack2_3.99", "starPack", "101:7,0"},
    };
    // Returns the dialog's words as one text, with a bar after each label. Labels inside a
    // countdown are left out, because they change between two readings even when the offer
    // doesn't.
    auto says = [](const Ware& ware) {  // but for the time that is left
        ware.open();
        Frames(70);
        std::string says;
        if (const Object* dialog = Shown())
            for (const Label* label : dialog->AllDown<Label>())
                if (!label->Owner().GetUp<Countdown>())
                    says += label->GetText() + "|";
        CloseAll();
        return says;
    };
    TestStore store;
    const std::vector<Ware> wares = Wares();
    for (const Late& late : kLate) {
        SCOPED_TRACE(late.offer);
        Enter();
        // The result of the search is used unchecked, so each name in the table has to exist in
        // Wares().
        const Ware& ware = *std::ranges::find(wares, late.ware, &Ware::name);
        ware.prepare();
        Quiet();
        const std::string before = says(ware);
        // Without a dialog both readings would be empty and therefore equal; this makes sure that
        // there was an offer to compare.
        EXPECT_NE(before, "");
        // Bought directly and not through the dialog, whose button would pay for today's run. The
        // offer's name serves as order number and differs from row to row.
        Purchases::Buy(late.price, late.offer, late.data);
        store.Pay(late.offer, "p", late.price);
        // Shown() takes the topmost dialog, so whatever the payment brought up must be out of the
        // way before the offer is read again.
        Quiet();
        EXPECT_EQ(says(ware), before);
        CommondInfo::activityDic.Clear();
    }
}
