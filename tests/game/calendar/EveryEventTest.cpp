// What holds for every event, also for one that nobody has written a test for yet.
#include <algorithm>
#include <map>
#include <numeric>
#include <set>

#include "EventTest.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "game/calendar/Host.h"
#include "game/calendar/PassTrack.h"
#include "game/core/DocumentMember.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/chestnuts/WhackMoleEvent.h"
#include "game/events/foodstall/FoodActEvent.h"
#include "game/events/missions/MissionEvent.h"
#include "game/events/rescue/RescueEvent.h"
#include "game/events/stars/StarEvent.h"
#include "game/maps/valley/ExplorTables.h"
#include "game/ui/Rewards.h"
#include "server/Api.h"
#include "server/Calendar.h"
#include "server/ServiceRecords.h"
#include "tests/game/play/Readable.h"

namespace {
// Each gives one event after another to a test, so a new event is covered as soon as it stands in
// TimedEvent::All. The tests count what they saw, since one that met no event would pass as well.
class EveryEventTest : public EventTest {
protected:
    void SetUp() override {
        // Has to be set before the base class builds the screen.
        width = 1000;  // the narrowest
        EventTest::SetUp();
    }
    // Those that the calendar opens now, one after the other
    template <class Look>
    static void Each(Look look) {
        // Every event gets its own announcement, is looked at while it runs, and is ended before
        // the next one comes. Those without ids or not open now are skipped without a failure, so
        // the callers check their number.
        for (TimedEvent* event : TimedEvent::All()) {
            if (event->GetPlan().ids.empty())
                continue;
            SCOPED_TRACE(ToText(event->GetPlan().ids.front()) + " " + event->GetPlan().dialog);
            Announce(event->GetPlan().ids.front(), 0, "0,1,5");
            CommondInfo::activityDic.Clear();
            if (!event->IsOpen())
                continue;
            look(*event);
            // One second past the end, and Quiet then gives the run time to be cleared away.
            Clock::Shift(event->LeftTime() + 1);  // some keep others away
            Quiet();
        }
    }
    // A chest with parts of one friend is all but empty for whoever has met them.
    static bool IsFriendsChest(const ItemInfo& item) {
        // The families 34 to 39, both included, and of these only the chests; other items of the
        // same families may be given.
        int family = ToInt(item.itemType);
        return item.kindType == ItemInfo::Chest && family >= 34 && family <= 39;
    }
    static void Exist(const std::vector<ItemReawrdInfo>& gift) {
        for (const auto& [id, count] : gift) {
            // May be null. That is fine for what Rewards merely counts and which needs no row of
            // its own; anything else has to have one.
            auto item = ItemRows::GetItemInfoById(ToText(id));
            EXPECT_TRUE(count > 0 && (Rewards::IsCounted(id) || item)) << count << " of " << id;
            EXPECT_FALSE(item && IsFriendsChest(*item)) << id;
        }
    }
};
}

// Their beginnings no longer fit into 32 bits then.
TEST_F(EveryEventTest, ComesAlsoAfter2038) {
    // The first set holds what comes now, the second what comes after the jump, and both have to
    // be the same.
    std::set<std::string> come[2];
    for (auto& dialogs : come) {
        Each([&](const TimedEvent& event) { dialogs.insert(event.GetPlan().dialog); });
        // Puts the clock at 2147483648, one more than a signed number of 32 bits can hold,
        // whatever time the first round has reached.
        Clock::Shift((int64_t(1) << 31) - Clock::Now());
    }
    // Two empty sets would be equal too.
    EXPECT_GT(come[0].size(), 20u);
    EXPECT_EQ(come[0], come[1]);
}

TEST_F(EveryEventTest, DialogsCanBeRead) {
    int seen = 0;
    Each([&](TimedEvent& event) {
        for (const char* language : {"yy", "dy", "ry"}) {
            SCOPED_TRACE(language);
            Speak(language);
            // Closes what was opened in the former language, so that Open builds the dialog with
            // the new words.
            Quiet();
            Object* dialog = event.Open();
            if (!dialog)
                continue;
            Play(1);
            LooksRight(*dialog);
            // The words of a host appear only when it reacts, so each is made to speak in both
            // moods and given 25 frames before its bubble is looked at.
            for (Host* host : dialog->AllDown<Host>())
                for (int mood : {Host::GiftWaits, Host::End}) {
                    host->React(mood);
                    Frames(25);
                    LooksRight(*host->Owner().Find("said"));
                }
            // Counts each dialog once for every language, so more than 70 means at least 24 events
            // with a dialog.
            ++seen;
        }
    });
    // The last language of the loop would stay otherwise.
    Speak("yy");
    EXPECT_GT(seen, 70);
}

TEST_F(EveryEventTest, GiftsExistAndComeOneAfterAnother) {
    int tracks = 0;
    Each([&](TimedEvent& event) {
        if (auto* track = dynamic_cast<GiftTrack*>(&event)) {
            ++tracks;
            int before = 0;
            for (const auto& gift : track->Gifts()) {
                Exist(gift.rewards);
                // The points of a gift track count from the beginning of the run, so each gift has
                // to ask for more than the one before, and the first for more than nothing.
                EXPECT_GT(gift.needed, before);
                before = gift.needed;
            }
        } else if (auto* pass = dynamic_cast<PassTrack*>(&event)) {
            ++tracks;
            for (int level = 0; level < int(pass->Levels().size()); ++level) {
                // Unlike the gifts above, a level of a pass is only asked to need something; it
                // needn't be more than the level before.
                EXPECT_GT(pass->Levels()[size_t(level)]->needJf, 0) << level;
                for (bool golden : {false, true})
                    Exist(pass->GiftOf(level, golden));
            }
        }
    });
    EXPECT_GT(tracks, 12);
}

// What designers of the server's lists can get wrong while it runs on
TEST_F(EveryEventTest, HasARowOnTheServerAndLettersAndCodesBringWhatExists) {
    // Put among the rows beforehand, because no row is expected for it. A row with this number
    // would be reported as standing there twice.
    constexpr int kExpedition = 800;  // begins by itself
    DesignedLists lists;
    // Reading the lists may log warnings about what it can't understand, so their number has to be
    // the same at the end.
    const int warnings = WarningCount();
    std::set<int> rows{kExpedition};
    for (const PlannedEvent& row : lists.Read<PlannedEvent>("content/server/events.json"))
        EXPECT_TRUE(rows.insert(row.activity_number).second) << row.activity_number << " stands there twice";
    for (const TimedEvent* event : TimedEvent::All())
        for (int id : event->GetPlan().ids)
            EXPECT_TRUE(rows.contains(id)) << "events.json has no " << id << ", " << event->GetPlan().dialog;
    std::vector<std::string> gifts;
    for (const MailInfo& mail : lists.Read<MailInfo>("content/server/mails.json"))
        gifts.insert(gifts.end(), {mail.prop1, mail.prop2, mail.prop3, mail.prop4});
    for (const auto& code : lists.Read<ExchangLiHeBackInfo>("content/server/codes.json"))
        gifts.insert(gifts.end(), {code.prop1, code.prop2});
    // Letters and codes needn't fill all their places, and an empty one names no gift.
    std::erase(gifts, "");
    for (const std::string& gift : gifts) {
        SCOPED_TRACE(gift);
        // A gift is an id with an optional count after the bar: 2075|3 means three of 2075, and
        // 2075 alone means one.
        const auto parts = Split(gift, '|');
        EXPECT_TRUE(std::ranges::all_of(parts, IsInt));
        Exist({{ToInt(parts.front()), parts.size() > 1 ? ToInt(parts.back()) : 1}});
    }
    EXPECT_EQ(WarningCount(), warnings);
}

// With one word, wherever they are shown, explained or paid
TEST_F(EveryEventTest, AnotherEventMayReplaceAnyGift) {
    struct Cards : Living {
    } cards;
    // The count given tells who asked: for event 46 it is 46, and 47 for the golden gift. A gift
    // that bypassed the replacement, or passed on the wrong event, would show another number.
    Replaced::gift.Add(&cards, [](int event, int level, bool golden, std::vector<ItemReawrdInfo>& gift) {
        // Levels count from one here, while the tracks below count from zero, so level 2 is found
        // at index 1.
        if (level == 2)
            gift = {{2075, event + golden}};
    });
    int tracks = 0;
    Each([&](TimedEvent& event) {
        const int id = event.GetPlan().ids.front();
        if (auto* track = dynamic_cast<GiftTrack*>(&event)) {
            EXPECT_EQ(track->Gifts().at(1).rewards.at(0).itemNum, id);
            // The gift before it must stay as it was, or a replacement would reach further than
            // its own level.
            EXPECT_NE(track->Gifts().at(0).rewards.at(0).itemNum, id);
        } else if (auto* pass = dynamic_cast<PassTrack*>(&event)) {
            // The golden gift is asked for only where there is a pass to buy; true then adds one
            // to the expected count.
            bool golden = pass->SellsPass();
            EXPECT_EQ(pass->GiftOf(1, golden).at(0).itemNum, id + golden);
        } else if (auto* stars = dynamic_cast<StarEvent*>(&event)) {
            EXPECT_EQ(stars->RewardOf(1, false).itemNum, id);
        } else {
            // Events of other kinds have no gifts to look at and aren't counted.
            return;
        }
        ++tracks;
    });
    EXPECT_GT(tracks, 12);
}

// Where a run has only so much that counts
TEST_F(EveryEventTest, AllThatCanBeDoneSufficesForTheLastGift) {
    const MissionEvent &fire = MissionEvent::Of(MissionEvent::kFire), &ship = MissionEvent::Of(MissionEvent::kShip);
    const RescueEvent &dragon = RescueEvent::Of(RescueEvent::kDragon), &whales = RescueEvent::Of(RescueEvent::kWhales);
    // A mission can bring no more than its places times the points for each; a rescue brings the
    // sum of the points listed for its kind.
    auto placesOf = [](const MissionEvent& event) { return event.GetKind().places * MissionEvent::kPoints; };
    auto helpFor = [](const RescueEvent& event) { return std::accumulate(event.GetKind().points.begin(), event.GetKind().points.end(), 0); };
    // A wood made just for this test, so no event has to run. Its chestnuts are hidden as for a
    // player, and their number is read from hasLiziLevel below.
    WhackMoleData wood;
    Burrows({wood.level, wood.hasLiziLevel, *wood.shakenInfo, wood.rewardPool, wood.shakenState}).HideChestnuts();
    // The last gift stands for all, since those before it ask for less. Whoever adds a gift or
    // takes away a place has to keep earned at least as large as asked.
    struct { const char* what; int earned, asked; } const kRuns[] = {
        {"places of the fire", placesOf(fire), fire.OwnGifts().back().needed},
        {"places of the ship", placesOf(ship), ship.OwnGifts().back().needed},
        {"help for the dragon", helpFor(dragon), dragon.OwnGifts().back().needed},
        {"help for the whales", helpFor(whales), whales.OwnGifts().back().needed},
        {"chestnuts in the wood", int(wood.hasLiziLevel.size()), WhackMoleEvent::Store().back()->reward},
        {"pieces of the family picture", FoodActEvent::kPieces, FoodActEvent::PictureGifts().back()->needNum},
        {"tasks of the valley", ExplorConfigManager::CountTasks(), ExplorConfigManager::GetExplorTaskProgress().back().tasks}};
    for (const auto& run : kRuns)
        EXPECT_GE(run.earned, run.asked) << run.what;
}

// One would clear away what belongs to the other.
TEST_F(EveryEventTest, NoFamilyBelongsToTwo) {
    // The first event to name a family becomes its owner. A second emplace fails, and the message
    // then names both, as the owner found in the map is still the first one.
    std::map<std::string, const TimedEvent*> owners;
    for (const TimedEvent* event : TimedEvent::All())
        for (const auto& families : {event->GetPlan().removed, event->GetPlan().changed})
            for (const char* family : families)
                EXPECT_TRUE(owners.emplace(family, event).second)
                    << family << ": " << event->GetPlan().dialog << ", " << owners[family]->GetPlan().dialog;
}

// The first places in the cloud's document are promised, also those in which only old ones have something.
TEST_F(EveryEventTest, NobodyTakesAPlaceThatWasPromisedToAnother) {
    // The position in this list is the promise. New names may only follow at the end; one put in
    // between would move all that come after it.
    static constexpr const char* kPromised[] = {
    "boxStateList", "buildInfoList", "dailyStateInfo", "newbieStateInfo", "weeklyStateInfo", "farmStateList",
    "freeExchangState", "headStateInfo", "kanFaStateList", "orderRewardList", "orderInfoList", "playInfo", "shopStateInfo",
    "statueList", "tuJianList", "bagDicKeyList", "bagDicValueList", "openMapKeyList", "openMapValueList", "openZooMapKeyList",
    "openZooMapValueList", "taskDicKeyList", "taskDicValueList", "playerPrefsInfo", "livesFarmsStateList", "activeInfoList",
    "buildActStateInfo", "mergeActStateInfo", "boxActStateInfo", "orderActStateInfo", "useTiliActStateInfo", "roleData",
    "seasonInfo", "isolaStateInfo", "LandActivityOpenMapKeys", "LandActivityOpenMapValues", "arenaActivityInfo", "dressInfo",
    "dressDropList", "nlStateInfo", "fireworksInfo", "tiLiActivityInfo", "tiliSunList", "outfireInfo", "stateInfoList",
    "balloonInfo", "lastBalloonList", "balloonJfList", "saveDragonInfo", "beastPrinceData", "repairShipInfo", "saveWhalesInfo",
    "fishInfo", "rateFishKList", "recycleData", "isolaActInfo", "lastIsolaActList", "mySteryShopData", "makeDrinkInfo",
    "makeDrinkDropList", "lastFrogList", "buffDropInfo", "forgeInfo", "forgeLimitkuang", "activityData", "isolaGradeInfo",
    "lastIsolaGradeList", "isolaGradeFreeKuang", "dressPumpkinInfo", "lastPumpkinList", "limitItemInfos", "diceData",
    "candySprintData", "fairylandInfo", "timesBuffDropInfo", "christmasData", "itemDropInfoList", "seaboardState",
    "findFaultData", "monthlyPassState", "streetData", "rankingListInfo", "signInData", "endlessPayData", "fairytownData",
    "supervaluePayData", "knockIceCubesData", "jumpCdPayData", "beerGameData", "diceopentimes", "oneAddOnePayData",
    "tiliBankData", "petsystemdata", "petGetActivityData", "endlessPayPetData", "freePlayerTiliBagData", "magicData",
    "magicDropList", "fastBuyData", "whackMoleData", "lotteryDrawData", "foodActData", "binguoData", "superOrderData",
    "loadTipsData", "explorServerData", "magnetInfo", "catRacingData", "potholingData", "mergeCakeData", "xiangouData",
    "petcardnum", "petcardscore", "followData",
    };
    for (const DocumentMember* member : DocumentMember::All()) {
        const auto& place = member->InDocument();
        // Orders count from one, so 1 is boxStateList and 2 is buildInfoList. A member beyond the
        // end of the list holds a place that isn't promised yet and is not checked.
        if (size_t(place.order) <= std::size(kPromised)) {
            EXPECT_EQ(place.member, kPromised[place.order - 1]) << place.order;
        }
    }
}
