#include "game/shop/goods/GuaGuaCaiDialog.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/rows/GuaGuaCaiInfo.h"
#include "game/core/rows/ShopRows.h"
#include "game/net/AdManager.h"
#include "game/shop/goods/ShopModel.h"
#include "game/shop/goods/StrengthShopDialog.h"
#include "game/shop/goods/TiLiShop.h"

COMPONENT(GuaGuaCaiDialog, BaseDialog, OnClickEvent);

static ShopStateInfo& State() { return *ShopModel::Instance().shopStateInfo; }
static BuyTiLiInfo& Turn() { return *ShopModel::Instance().GetTiliInfoByType(BuyTiLiInfo::ScratchCard); }

// The gift beside the main map's stamina tells that a card waits.
static void ShowGift() {
    Object* display = Scene::Find("PrefabmainPanel");
    const BuyTiLiInfo& turn = Turn();
    if (display)
        display->Find("tilibox/redPoint")->SetActive(turn.isOpen && turn.getState == BuyTiLiInfo::Ready &&
                                                     GameData::Instance().playInfo->FunIsOpen(PlayInfo::TiLiShop));
}
static const bool s_gift = (Hooks::eachSecond.Add(ShowGift), true);

static int WeightOf(const GuaGuaCaiInfo& row) {
    const std::pair<int, int> weights[]{{8, row.weight8},   {10, row.weight10}, {12, row.weight12}, {14, row.weight14},
                                        {16, row.weight16}, {18, row.weight18}, {20, row.weight20}};
    for (auto [level, weight] : weights)
        if (GameData::Instance().playInfo->playerLevel <= level)
            return weight;
    return row.weight21;
}

int GuaGuaCaiDialog::Draw() {
    constexpr int kFirst = 100;
    if (Turn().isfreeTime)
        return kFirst;
    std::vector<const GuaGuaCaiInfo*> rows;
    int total = 0, sum = 0;
    for (const auto& row : ShopRows::listGuaGuaCai())
        if (!Holds(State().guaguacaiList, row->tili)) {
            rows.push_back(row.get());
            total += WeightOf(*row);
        }
    int draw = Random::Range(1, std::max(1, total));
    for (const GuaGuaCaiInfo* row : rows)
        if ((sum += WeightOf(*row)) >= draw)
            return row->tili;
    return 0;
}

Object* GuaGuaCaiDialog::CardAt(int index) const { return Owner().Find("view/cards")->ChildAt(index); }

void GuaGuaCaiDialog::InitUI() {
    Object* cards = Owner().Find("view/cards");
    for (int i = 1; i < int(State().guaguacaiList.size()); ++i)
        cards->ChildAt(0)->Copy(cards);
    for (int i = 0; i < cards->ChildCount(); ++i) {
        CardAt(i)->Get<Button>()->argument = ToText(i);
        ShowCard(i, State().guaguacaiList[size_t(i)]);
        if (int look = (i + i / 4) % 4)  // a colour for each diagonal
            CardAt(i)->Find("cover/ticket")->Get<Image>()->SetPicture("shop/card" + ToText(look));
    }
}

void GuaGuaCaiDialog::ShowCard(int index, int stamina) {
    Object* card = CardAt(index);
    card->Get<Image>()->SetPicture(stamina > 0 ? "skin/cell_free" : "skin/cell_paid");
    card->Find("cover")->SetActive(stamina == 0);
    card->Find("reward")->SetActive(stamina > 0);
    card->Find("reward/num")->Get<Text>()->SetText("+" + ToText(stamina));
    if (stamina > 0)
        card->Get<Button>()->SetInteractive(false);
}

// What a card gives is the player's before it shows.
void GuaGuaCaiDialog::OnClickEvent(int index) {
    if (Closing() || isReward || Turn().getState != BuyTiLiInfo::Ready)
        return;
    isReward = true;
    int stamina = Draw();
    State().guaguacaiList.at(size_t(index)) = stamina;
    if (std::exchange(Turn().isfreeTime, false))
        Turn().lastfreshTime = Clock::Now();
    Turn().SetTiLiState(BuyTiLiInfo::Taken);
    const TiLiShop& shop = *TiLiShop::Here();
    shop.save();
    shop.give(stamina, CardAt(index)->Position());
    Sounds::Play("get_energy");
    AdManager::GameBuryingPoint("903");
    Hooks::newbieTask(17, 1);
    Hooks::weeklyTask(1, 1);
    if (auto opener = Scene::Find<StrengthShopDialog>())
        opener->guaguacaitili = stamina;

    ShowCard(index, stamina);
    PunchScale(CardAt(index), 0.25f, 0.5f);
    for (int i = 0; i < int(State().guaguacaiList.size()); ++i)
        if (State().guaguacaiList[size_t(i)] == 0)
            FadeTo(CardAt(i), 0.35f, 0.4f);
}
