#include "game/shop/goods/TiliBank.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/calendar/EventItems.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/DialogManager.h"

static const bool s_model = Models::Add<TiliBank>(44);

constexpr int kPopup = 60;

TiliBank& TiliBank::Instance() {
    static TiliBank bank;
    return bank;
}

TiliBank::TiliBank()
    : EventOf({.ids = {125}, .length = 5 * 86400, .window = 345600, .level = 9}, "tilibankdata", {92, "tiliBankData"}) {
    Hooks::tiLiSpent.Add(30, [this](int stamina, const std::string& scene) {
        if (scene == "MainScene")
            AddUseTili(stamina);
    });
    EventItems::StaminaFlies(125, "tiliBankTili", [this] { return IsOpen() && run->useTili < kFull; });
}

int64_t TiliBank::Length() const { return run ? int64_t(run->sustainTime) * (run->lasttimeunit ? 1 : 86400) : 0; }

void TiliBank::ShowPopup() const { TimedOffer::Show(kPopup); }

void TiliBank::OpenFirst() {
    constexpr int kLevel = 5, kDays = 2;
    auto& player = GameData::Instance().playInfo;
    if (player->playerLevel != kLevel || player->isOpenTiliBank)
        return;
    player->isOpenTiliBank = true;
    player.Save();
    Begin(Clock::Now(), {});
    run->sustainTime = kDays;
    run.Save();
    ShowPopup();
}

// It shows itself when it can be bought, and when nothing more fits in.
void TiliBank::AddUseTili(int num) {
    OpenFirst();
    if (!IsFor() || run->useTili >= kFull || num < 1)
        return;
    int before = run->useTili;
    run->useTili = std::min(kFull, before + num);
    run.Save();
    if ((before < kLeast && run->useTili >= kLeast) || run->useTili == kFull)
        ShowPopup();
}

// The buyer gets what they have seen in it.
std::string TiliBank::Ticket() const { return ToText(run->openTime) + "," + ToText(run->useTili); }

static const bool s_goods = Purchases::AddOffer(TiliBank::goods, [](const std::string& ticket) {
    auto which = Split(ticket, ',');
    Sold::Give({{2078, ToInt(which.at(1))}});
    auto& run = TiliBank::Instance().run;
    if (run && run->openTime == ToInt64(which[0])) {
        run->isBuy = true;
        run.Save();
    }
    TimedOffer::Update();
});

static const bool s_offer = TimedOffer::Add({
    .button = "tiliBankBtn", .place = 32, .popup = kPopup, .until = [] { return TiliBank::Instance().EndTime(); },
    .open = [] { return DialogManager::Call("OpenTiliBankDlg"); },
    .waits = [] { return TiliBank::Instance().run->useTili >= TiliBank::kLeast; }});
