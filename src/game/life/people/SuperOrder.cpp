/*
 * Sets the terms of a timed event and carries out its trade. Deliver exchanges pieces from the bag
 * for energy and stars, and OfferPack is for the caller whose delivery was refused.
 */
#include "game/life/people/SuperOrder.h"

#include "engine/core/Clock.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/life/people/Orders.h"
#include "game/ui/DialogManager.h"

static const bool s_model = Models::Add<SuperOrder>();

// Who has a full larder, while the stars of orders are worth something.
static bool IsWorthIt() {
    constexpr int kHoard = 1000;
    // Counts pieces across all materials: 400 of one and 600 of another are enough.
    int held = 0;
    for (const auto& [itemId, count] : GameData::Instance().bagDic)
        held += count;
    return held >= kHoard && Orders::GivesStars();
}

SuperOrder& SuperOrder::Instance() {
    static SuperOrder event;
    return event;
}

// Nobody joins in the last half hour.
SuperOrder::SuperOrder()
    : EventOf({.order = 60, .ids = {108}, .length = Clock::kDay, .window = Clock::kDay - 1800, .mayBegin = IsWorthIt,
               .dialog = "OpenSuperOrderDlg", .button = "superOrderBtn", .place = 108},
              "superorderdata", {104, "superOrderData"}) {}

bool SuperOrder::Deliver(const std::string& itemId, Vec3 starsFrom) {
    auto& game = GameData::Instance();
    // Checked before anything is changed, so a refusal costs nothing and pays nothing.
    if (game.bagDic.Get(itemId) < kPieces)
        return false;
    game.playInfo->nengLiang += kEnergy;
    game.playInfo.Save();
    game.RemoveFromDic(itemId, kPieces);
    Orders::stars(kStars, starsFrom);
    return true;
}

void SuperOrder::OfferPack() {
    if (!run || run->openPay == 1)
        return;
    // Saved before the window opens, so the offer isn't repeated in this run.
    run->openPay = 1;
    run.Save();
    DialogManager::Call("OpenOrderIngredientPay");
}
