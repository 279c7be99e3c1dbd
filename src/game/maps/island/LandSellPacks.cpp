// Packs that an island sells when its stars reach certain levels, each for half a day.

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/core/rows/SpeakerInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/maps/island/IslandPopups.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandSellPacks.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

// One key for the popup, the button and the purchase handler; they find each other by it.
constexpr const char* kOffer = "landSell";

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }
static const Rec<LandSellInfo>& Sells() { return Data().isolaStateInfo->landSellInfo; }

// Doubles as the test for whether a pack stands: 0 means there is none, which is also the answer
// for a startTime of 0.
static int64_t EndOfPack() {
    constexpr int64_t kStands = 43200;
    auto island = Data().Island();
    const bool stands = island && Sells() && Sells()->sellInfo && Sells()->startTime;
    return stands ? island->EndsWith(Clock::End(Sells()->startTime, kStands)) : 0;
}

// There are just two keys: a needdollar of 6 takes the first, 9 or more the second.
static const char* PriceOf(const LandActivitySellInfo& pack) {
    return pack.needdollar < 9 ? "character_completion_package_6.99" : "9.99";
}

static Object* OpenSellDlg() {
    constexpr int kWords = 98800;
    // Also guards the next lines, which read sellInfo without testing it.
    if (!EndOfPack())
        return nullptr;
    const LandActivitySellInfo& pack = *Sells()->sellInfo;
    int island = Sells()->activityId;
    // Island 300 asks for speaker 3001. If there is one, his figure is shown and the island's
    // picture is left empty.
    auto seller = StoryRows::GetSpeaker(island * 10 + 1);
    return PackDlg::Open({"LandActivitySellDlg", 104000 + island, seller ? "" : IsolaMapData::PictureOf(island), pack.desc1, kWords,
                          Rewards::Of(pack.sellItems, pack.sellnums), PriceOf(pack), kOffer,
                          ToText(Sells()->startTime) + "," + ToText(island) + "," + ToText(pack.conditionLevel), EndOfPack(), "scene/harbour", 0, "",
                          seller ? seller->figure : ""});
}

// It is on sale at once, and opens when the player has looked at the island again.
bool LandSellPacks::LevelReached(int level) {
    constexpr float kLook = 2.5f;
    auto island = Data().Island();
    if (!island || EndOfPack() > Clock::Now() || !IslandRows::GetLandActivitySellInfo(island->activityId, level))
        return false;
    // Must come before the update, because the offer's end is worked out from landSellInfo.
    IslandStars::InitLandSellInfo();
    TimedOffer::Update();
    LookOn(kLook);
    PopupQueue::OpenDiaogByName(kOffer, IslandPopups::Pack, [] {
        Object* dialog = OpenSellDlg();
        TimedOffer::Lead(dialog, kOffer);
        return dialog;
    });
    // The level dialog then leaves out the other dialog it might have opened.
    return true;
}

// The goods are looked up from the data string, "startTime,island,level" as OpenSellDlg joined it,
// and not from the pack on sale now. So a purchase that completes after the pack has ended still
// gives what was bought.
static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    auto sold = Split(data, ',');
    int island = ToInt(sold.at(1));
    auto pack = IslandRows::GetLandActivitySellInfo(island, ToInt(sold.at(2)));
    Sold::Give(Rewards::Of(pack->sellItems, pack->sellnums));
    if (island == 300 || island == 301)
        AdManager::GameBuryingPoint(island == 300 ? "20020" : "20021");
    // Only the pack that was bought is taken off sale; a newer one has another startTime and
    // stays.
    if (Sells() && Sells()->startTime == ToInt64(sold[0])) {
        Data().isolaStateInfo->landSellInfo = nullptr;
        Data().SaveIsolaStateInfo();
    }
    TimedOffer::Update();
});

// The end is handed over as a function, so it follows landSellInfo as that changes.
static const bool s_offer =
    TimedOffer::Add({.button = kOffer, .place = -4, .until = EndOfPack, .open = OpenSellDlg, .rows = {"landbtn"}});
