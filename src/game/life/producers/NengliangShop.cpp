/*
 * Draws the energy shop and sells from it, with the model holding the packs and counts. InitUI
 * first has the packs filled and an old day ended, then builds the cells and starts the countdown.
 * Child 0 of the row is the model cell, so pack i is shown by child i + 1. A click leads through
 * payment to Give, which books the purchase and redraws.
 */
#include "game/life/producers/NengliangShop.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/Pickups.h"
#include "game/life/producers/NengliangModel.h"
#include "game/ui/CostDiamond.h"
#include "game/ui/Countdown.h"
#include "game/ui/Purse.h"
#include "game/ui/Shelves.h"
#include "game/ui/StallKeeper.h"
#include "game/ui/Wallet.h"

COMPONENT(NengliangShop, BaseDialog, ClickBuyBtn);

static std::vector<Rec<NengliangInfo>>& Packs() { return NengliangModel::Instance().m_nlStateInfo->m_nengliangList; }
// costList holds the currency's item id at 0 and the amount as text at 1.
static int PriceOf(const NengliangInfo& pack) { return ToInt(pack.costList.at(1)); }
static bool InGems(const NengliangInfo& pack) { return pack.costList.at(0) == ItemIds::gems; }

void NengliangShop::InitUI() {
    NengliangModel::Instance().initInfoList();
    NengliangModel::Instance().EndDay();
    InitItem();
    AwaitDay();
}

void NengliangShop::OnResize() {
    // With only the model cell there, InitUI hasn't run and the packs may not be filled yet.
    if (Owner().Find("view/packs")->ChildCount() > 1)  // it is open
        InitItem();
}

void NengliangShop::InitItem() {
    constexpr float kHigh = 300, kBelow = 133;
    auto row = Owner().Find("view/packs");
    Object* model = row->ChildAt(0);
    const Shelves& shelves = At<Shelves>("view/shelves");
    shelves.Carry(*row, kHigh, kBelow);
    // Takes away the cells of an earlier call but leaves the model cell at 0, so a resize can
    // build the row anew.
    while (row->ChildCount() > 1)
        row->ChildAt(1)->Destroy();
    for (size_t i = 0; i < Packs().size(); ++i) {
        Object* cell = model->Copy(row);
        cell->SetActive(true);
        shelves.Fit(*cell);
        cell->At<Button>("buyBtn").argument = ToText(int(i));
    }
    ShowPacks();
}

void NengliangShop::ShowPacks() {
    for (size_t i = 0; i < Packs().size(); ++i)
        UpdateItem(int(i));
    // Needs at least one pack. When there is nothing to tell, the label keeps its words.
    if (const std::string free = TellWhatLies(ItemIds::energy, Packs().front()->nengliang); !free.empty())
        At<Label>("view/wall/words").SetText(free);
    At<Label>("view/energy/num").SetText(Grouped(GameData::Instance().playInfo->nengLiang));
}

void NengliangShop::UpdateItem(int place) {
    constexpr int kLeft = 490;
    const NengliangInfo& pack = *Packs()[size_t(place)];
    Object* cell = Owner().Find("view/packs")->ChildAt(place + 1);
    int left = pack.limitNum - pack.buyNum;
    auto write = [&](const char* path, const std::string& text) { cell->At<Label>(path).SetText(text); };
    cell->At<Image>("icon").SetPicture("energy/" + pack.id);
    write("num", "+" + ToText(pack.nengliang));
    write("left/text", Replace(Texts::Of(kLeft), "|Num|", ToText(left)));
    write("buyBtn/row/text", ToText(PriceOf(pack)));
    cell->At<Image>("buyBtn").SetPicture(InGems(pack) ? "skin/btn_pay" : "skin/btn_main");  // as in all shops
    cell->At<Image>("buyBtn/row/icon").SetPicture(ItemRows::IconOf(pack.costList.at(0)));
    StandOnCounter(*cell->Find("icon"), cell->Find("shade")->LocalPosition().y);
    for (const char* part : {"icon", "num", "shade", "left", "buyBtn"})
        cell->Find(part)->SetActive(left > 0);
    cell->Find("soldOut")->SetActive(left < 1);
}

// Sets itself up again for the following day. EndDay must run before that, or DayLeft would still
// be 0 or less and the countdown would be over at once.
void NengliangShop::AwaitDay() {
    At<Countdown>("view/time").Until(Clock::Now() + NengliangModel::Instance().DayLeft(), [this] {
        NengliangModel::Instance().EndDay();
        ShowPacks();
        AwaitDay();
    });
}

// Gems are only spent on a second word.
void NengliangShop::ClickBuyBtn(int place) {
    const NengliangInfo& pack = *Packs().at(size_t(place));
    // Checked before any payment is asked for, so a pack that is sold out costs nothing.
    if (pack.buyNum >= pack.limitNum)
        return;
    int price = PriceOf(pack);
    // Keeps the place and not the pack, which Give looks up again when the payment is through.
    auto give = [this, place] { Give(place); };
    if (InGems(pack))
        CostDiamond::Ask({"energy/" + pack.id, "+" + ToText(pack.nengliang)}, price, this, give);
    else
        Wallet::Pay({ItemIds::kCoins, price}, this, give);
}

void NengliangShop::Give(int place) {
    NengliangInfo& pack = *Packs().at(size_t(place));
    NengliangModel::Instance().Buy(pack);
    Sounds::Play("buy_market");
    Hooks::rewardFlies(ItemIds::energy, Owner().Find("view/packs")->ChildAt(place + 1)->Position(), pack.nengliang);
    At<StallKeeper>("view/keeper").Thank();
    // After Buy, so that the cells and the energy total show the new numbers.
    ShowPacks();
}
