#include "game/life/producers/NengliangShop.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/producers/NengliangModel.h"
#include "game/ui/CostDiamond.h"
#include "game/ui/Wallet.h"

COMPONENT(NengliangShop, BaseDialog, ClickBuyBtn);

static std::vector<Rec<NengliangInfo>>& Packs() { return NengliangModel::Instance().m_nlStateInfo->m_nengliangList; }
static int PriceOf(const NengliangInfo& pack) { return ToInt(pack.costList.at(1)); }
static bool InGems(const NengliangInfo& pack) { return pack.costList.at(0) == ItemIds::gems; }

void NengliangShop::InitUI() {
    NengliangModel::Instance().initInfoList();
    InitItem();
    Start(setResetTime());
}

void NengliangShop::InitItem() {
    Object* row = Owner().Find("view/packs");
    Object* model = row->ChildAt(0);
    for (size_t i = 0; i < Packs().size(); ++i) {
        Object* cell = model->Copy(row);
        cell->SetActive(true);
        cell->Find("buyBtn")->Get<Button>()->argument = ToText(int(i));
        UpdateItem(int(i));
    }
}

void NengliangShop::UpdateItem(int place) {
    constexpr int kLeft = 490;
    const NengliangInfo& pack = *Packs()[size_t(place)];
    Object* cell = Owner().Find("view/packs")->ChildAt(place + 1);
    int left = pack.limitNum - pack.buyNum;
    auto write = [&](const char* path, const std::string& text) { cell->Find(path)->Get<Label>()->SetText(text); };
    cell->Find("icon")->Get<Image>()->SetPicture("energy/" + pack.id);
    write("num", "+" + ToText(pack.nengliang));
    write("left", Replace(Texts::Of(kLeft), "|Num|", ToText(left)));
    write("buyBtn/row/text", ToText(PriceOf(pack)));
    cell->Find("buyBtn")->Get<Image>()->SetPicture(InGems(pack) ? "skin/btn_pay" : "skin/btn_main");  // as in all shops
    cell->Find("buyBtn/row/icon")->Get<Image>()->SetPicture(ItemRows::IconOf(pack.costList.at(0)));
    cell->Find("left")->SetActive(left > 0);
    cell->Find("buyBtn")->SetActive(left > 0);
    cell->Find("soldOut")->SetActive(left < 1);
}

Task NengliangShop::setResetTime() {
    for (;;) {
        if (NengliangModel::Instance().EndDay())
            for (size_t i = 0; i < Packs().size(); ++i)
                UpdateItem(int(i));
        TextAt("view/day/time")->SetText(TimeUtil::FormatTime(NengliangModel::Instance().DayLeft()));
        co_await Seconds(1);
    }
}

// Gems are only spent on a second word.
void NengliangShop::ClickBuyBtn(int place) {
    const NengliangInfo& pack = *Packs().at(size_t(place));
    if (pack.buyNum >= pack.limitNum)
        return;
    int price = PriceOf(pack);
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
    UpdateItem(place);
}
