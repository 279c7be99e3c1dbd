/*
 * Runs the main map's bank as a timed event. Spent stamina arrives through a hook in AddUseTili,
 * which may open a first bank and then puts the amount in, showing the popup when Put says so. A
 * purchase gives what its ticket names and closes the bank it was made for. The offer at the end
 * ties button, popup and dialog to the same instance.
 */
#include "game/shop/goods/TiliBank.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/calendar/EventItems.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/DialogManager.h"
#include "game/ui/OrderText.h"

static const bool s_model = Models::Add<TiliBank>();

constexpr int kPopup = 60, kBank = 125, kTrial = 79, kTrialsLevel = 2;

TiliBank& TiliBank::Instance() {
    static TiliBank bank;
    return bank;
}

TiliBank::TiliBank()
    : EventOf({.ids = {kBank, kTrial}, .length = 5 * 86400, .level = kTrialsLevel}, "tilibankdata", {92, "tiliBankData"}) {
    // Capturing this is fine as long as the bank is the static one from Instance, which lives
    // until the program ends.
    Hooks::tiLiSpent.Add(MapKind::Main, [this](int stamina) { AddUseTili(stamina); });
    EventItems::StaminaFlies(kBank, "tiliBankTili", MapKind::Main, [this] { return IsOpen() && run->useTili < GetTerms().full; });
}

const StaminaBank::Terms& TiliBank::GetTerms() const {
    static const Terms terms{500, 800, "4.99", goods};
    return terms;
}

// Days unless lasttimeunit is set: 5 gives 432000 seconds, or just 5 with the unit set. Without a
// run it is 0.
int64_t TiliBank::Length() const { return run ? int64_t(run->sustainTime) * (run->lasttimeunit ? 1 : 86400) : 0; }

int64_t TiliBank::WindowOf(int id) const {
    constexpr int kLevel = 9;
    if (id == kTrial)
        return 2 * Clock::kDay;
    return GameData::Instance().playInfo->playerLevel < kLevel ? 0 : 4 * Clock::kDay;
}

// One that the server tries can be opened from the start.
void TiliBank::Prepare(const ActivityServerInfo& entry) {
    const bool isTrial = entry.activity_number == kTrial;
    run->sustainTime = isTrial ? 2 : 5;
    // A trial starts with the least amount, 500, so IsEnough holds at once, and its lock counts as
    // already seen.
    run->useTili = isTrial ? GetTerms().least : 0;
    run->isSolkAni = isTrial;
}

void TiliBank::ShowPopup() const { TimedOffer::Show(kPopup); }

void TiliBank::OpenFirst() {
    constexpr int kLevel = 5, kDays = 2;
    auto& player = GameData::Instance().playInfo;
    // Happens at level 5 exactly, once per player, and not while a bank is running. The flag is
    // saved before Begin, so it can't start a second one.
    if (player->playerLevel != kLevel || player->isOpenTiliBank || IsFor())
        return;
    player->isOpenTiliBank = true;
    player.Save();
    Begin(Clock::Now(), {});
    // Set after Begin, so that these two days are what remains in the run, and then saved.
    run->sustainTime = kDays;
    run.Save();
    ShowPopup();
}

void TiliBank::AddUseTili(int num) {
    // Comes first, so the stamina that opens the first bank is also put into it.
    OpenFirst();
    if (IsFor() && Put(num))
        ShowPopup();
}

static const bool s_goods = Purchases::AddOffer(TiliBank::goods, [](const std::string& ticket) {
    const OrderText sold(ticket);
    // The amount is taken from the ticket, so stamina put in after the purchase began doesn't
    // change what is given.
    Sold::Give({{ItemIds::kStamina, sold.Number(1, 1, OrderText::kMostStamina)}});
    auto& run = TiliBank::Instance().run;
    // A ticket for an earlier bank still pays out above, but mustn't mark the present one as
    // bought. There may also be no run any more.
    if (run && run->openTime == ToInt64(sold.Piece(0))) {
        run->isBuy = true;
        run.Save();
    }
    TimedOffer::Update();
});

static const bool s_offer = TimedOffer::Add({
    .button = "tiliBankBtn", .place = 32, .popup = kPopup, .until = [] { return TiliBank::Instance().EndTime(); },
    .open = [] { return DialogManager::Call("OpenTiliBankDlg"); },
    .waits = [] { return TiliBank::Instance().IsEnough(); }, .forTheTired = true});
