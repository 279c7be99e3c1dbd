/*
 * Lets the player scratch one card per turn for a weighted random amount of stamina. What lasts
 * sits in the shop's state: a list with the amount on each card, 0 for an untouched one, and a
 * turn that is Ready or not. OnClickEvent draws, records and grants, and then Scratch plays what
 * has already happened. Once a second LookAgain compares that state with m_shown and isReward, and
 * redraws the cards when they differ. Draw and the balloons of ShowAir rest on the same weights,
 * so a change to the draw must reach Likely as well.
 */
#include "game/shop/goods/GuaGuaCaiDialog.h"

#include <algorithm>
#include <functional>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/GuaGuaCaiInfo.h"
#include "game/core/rows/ShopRows.h"
#include "game/net/AdManager.h"
#include "game/shop/goods/ShopModel.h"
#include "game/shop/goods/StrengthShopDialog.h"
#include "game/shop/goods/TiLiShop.h"
#include "game/ui/Countdown.h"
#include "game/ui/Rewards.h"
#include "game/ui/StallKeeper.h"

COMPONENT(GuaGuaCaiDialog, BaseDialog, OnClickEvent);

static ShopStateInfo& State() { return *ShopModel::Instance().shopStateInfo; }
static BuyTiLiInfo& Turn() { return *ShopModel::Instance().GetTiliInfoByType(BuyTiLiInfo::ScratchCard); }

// The gift beside the main map's stamina tells that a card waits.
static void ShowGift() {
    auto display = Scene::Find("PrefabmainPanel");
    const BuyTiLiInfo& turn = Turn();
    if (display)
        display->Find("tilibox/redPoint")->SetActive(turn.isOpen && turn.getState == BuyTiLiInfo::Ready &&
                                                     GameData::Instance().playInfo->FunIsOpen(PlayInfo::TiLiShop));
}
// Registered while the statics are set up, so the gift is kept up to date without this dialog
// being opened.
static const bool s_gift = (Hooks::eachSecond.Add(ShowGift), true);

static int WeightOf(const GuaGuaCaiInfo& row) {
    const std::pair<int, int> weights[]{{8, row.weight8},   {10, row.weight10}, {12, row.weight12}, {14, row.weight14},
                                        {16, row.weight16}, {18, row.weight18}, {20, row.weight20}};
    // The levels must stay in rising order, because the first that isn't below the player's wins:
    // level 9 passes 8 and takes weight10, while 21 and above fall through to weight21.
    for (auto [level, weight] : weights)
        if (GameData::Instance().playInfo->playerLevel <= level)
            return weight;
    return row.weight21;
}

constexpr int kFirst = 100;  // under the first card of all

// What hasn't come today, and the sum of its weights
static std::pair<std::vector<const GuaGuaCaiInfo*>, int> LeftToDraw() {
    std::vector<const GuaGuaCaiInfo*> rows;
    int total = 0;
    for (const auto& row : ShopRows::listGuaGuaCai())
        if (!Holds(State().guaguacaiList, row->tili)) {
            rows.push_back(row.get());
            total += WeightOf(*row);
        }
    return {rows, total};
}

int GuaGuaCaiDialog::Draw() {
    if (Turn().isfreeTime)
        return kFirst;
    const auto [rows, total] = LeftToDraw();
    int sum = 0;
    // The upper bound is left out. Weights 3, 5 and 2 give a draw from 1 to 9: up to 3 takes the
    // first row, 4 to 8 the second, and 9 the third. With no rows left the max keeps the range
    // valid, and 0 is returned.
    int draw = Random::Range(1, std::max(1, total));
    for (const GuaGuaCaiInfo* row : rows)
        if ((sum += WeightOf(*row)) >= draw)
            return row->tili;
    return 0;
}

std::vector<int> GuaGuaCaiDialog::Likely() {
    if (Turn().isfreeTime)
        return {kFirst};
    const auto [rows, total] = LeftToDraw();
    std::vector<int> amounts;
    for (const GuaGuaCaiInfo* row : rows) {
        const int chances = WeightOf(*row) - (row == rows.back());  // the draw never reaches the last one
        // One percent of the total - 1 possible draws, in whole numbers: at a total of 250 a row
        // needs 3 chances, since 200 is less than 249. The second test matters at a total of 1,
        // where 0 chances would pass the first.
        if (chances * 100 >= total - 1 && chances > 0)
            amounts.push_back(row->tili);
    }
    std::ranges::sort(amounts, std::greater());
    return amounts;
}

Object* GuaGuaCaiDialog::CardAt(int index) const { return Owner().Find("view/cards")->ChildAt(index); }

void GuaGuaCaiDialog::InitUI() {
    constexpr int kPapers = 3;
    constexpr float kAskew = 0.8f;
    FillRow(At<Object>("view/cards"), State().guaguacaiList, [](Object& card, int, int i) {
        card.Get<Button>()->argument = ToText(i);
        // The cycle of three skips one after every four cards: cards 0 to 3 get 1, 2, 3, 1 and
        // card 4 gets 3, so a card differs from the one four places on.
        card.At<Image>("paper/card").SetPicture("scratch/card_" + ToText((i + i / 4) % kPapers + 1));
        card.At<Image>("paper/sign").SetPicture("scratch/sign_" + ToText(i + 1));
        card.Find("paper")->SetLocalRotation(kAskew * float(i * 5 % 7 - 3));  // no two neighbours hang alike
    });
    // Read before ShowAll moves the balloons, since ShowAir reckons from this height each time.
    m_height = At<Object>("view/air").LocalPosition().y;
    ShowAll();
    Hooks::eachSecond.Add(this, [this] { LookAgain(); });
}

void GuaGuaCaiDialog::ShowAll() {
    m_shown = State().guaguacaiList;
    isReward = Turn().getState != BuyTiLiInfo::Ready;
    for (int i = 0; i < int(m_shown.size()); ++i)
        ShowCard(i);
    ShowAir();
    ShowTurn();
}

// One card a turn: then it says when the next one comes.
void GuaGuaCaiDialog::ShowTurn() {
    const bool waits = Turn().getState == BuyTiLiInfo::Ready;
    At<Object>("view/ask").SetActive(waits);
    At<Object>("view/next").SetActive(!waits);
    if (!waits)
        At<Countdown>("view/next").Until(Turn().GetNextFreshTime(), [this] { ShowTurn(); });  // a clock may jump to another night
}

// The next turn, or a new day, has come while the player was looking on.
void GuaGuaCaiDialog::LookAgain() {
    // isReward still stands from the last scratch when the turn is Ready again. A scratch made
    // here causes no redraw, because OnClickEvent copies the new list to m_shown at once.
    const bool isNextTurn = isReward && Turn().getState == BuyTiLiInfo::Ready;
    if (!isNextTurn && State().guaguacaiList == m_shown)
        return;
    ShowAll();
    // Scratch has faded the untouched cards, and ShowCard leaves their alpha alone.
    for (int i = 0; i < int(m_shown.size()); ++i)
        for (const char* part : {"sign", "card"})
            FadeTo(CardAt(i)->Find("paper/" + std::string(part)), 1, 0.3f);
}

void GuaGuaCaiDialog::ShowCard(int index) {
    const int stamina = State().guaguacaiList[size_t(index)];
    auto paper = CardAt(index)->Find("paper");
    paper->Find("sign")->SetActive(stamina == 0);
    paper->Find("gold")->SetActive(stamina > 0);
    paper->Find("reward")->SetActive(stamina > 0);
    paper->At<Label>("reward/num").SetText(ToText(stamina));
    CardAt(index)->Get<Button>()->SetInteractive(stamina == 0);
}

constexpr float kLower = 8;  // comes the dormouse with each card: a day's fifth brings her down to the grass

void GuaGuaCaiDialog::ShowAir() {
    constexpr float kHigher = 24;
    auto air = Owner().Find("view/air");
    const std::vector<int> amounts = Likely();
    for (int i = 0; auto balloon = air->Find("balloon" + ToText(i + 1)); ++i) {
        balloon->SetActive(i < int(amounts.size()));
        if (balloon->Active())
            balloon->At<Label>("num").SetText(ToText(amounts[size_t(i)]));
    }
    const auto won = std::ranges::count_if(State().guaguacaiList, [](int stamina) { return stamina > 0; });
    // With nothing won they hang 24 above m_height, after three cards exactly at it, and after
    // five 16 below.
    air->SetLocalPosition({air->LocalPosition().x, m_height + kHigher - kLower * float(won)});
}

// Its balloon flies away, and the others carry less. A new day brings it back.
void GuaGuaCaiDialog::LetGo(int stamina) {
    constexpr float kFlies = 1.6f;
    auto air = Owner().Find("view/air");
    // One step down from where they hang, which is the height ShowAir works out with one more card
    // won.
    MoveLocalY(air, air->LocalPosition().y - kLower, 1.2f).SetEase(Ease::OutBack);
    for (int i = 1; auto balloon = air->Find("balloon" + ToText(i)); ++i)
        if (balloon->Active() && balloon->At<Label>("num").GetText() == ToText(stamina)) {
            const Vec3 place = balloon->LocalPosition();
            MoveLocalY(balloon, place.y + 420, kFlies).SetEase(Ease::InQuad);
            FadeTo(balloon, 0, 0.5f).SetDelay(kFlies - 0.5f);
            // ShowAir only switches balloons on and off, so without this the next use would show
            // it faded and high up.
            After(balloon, kFlies + 0.1f, [balloon = balloon.Get(), place] {
                balloon->SetActive(false);
                balloon->SetLocalPosition(place);
                balloon->SetAlpha(1);
            });
        }
}

// What a card gives is the player's before it shows.
void GuaGuaCaiDialog::OnClickEvent(int index) {
    if (Closing() || isReward || Turn().getState != BuyTiLiInfo::Ready)
        return;
    isReward = true;
    // Drawn while isfreeTime still stands: once it is cleared below, the fixed first amount gives
    // way to the weighted draw.
    int stamina = Draw();
    State().guaguacaiList.at(size_t(index)) = stamina;
    m_shown = State().guaguacaiList;
    if (std::exchange(Turn().isfreeTime, false))
        Turn().lastfreshTime = Clock::Now();
    Turn().SetTiLiState(BuyTiLiInfo::Taken);
    TiLiShop::Here()->save();
    Rewards::Grant({{ItemIds::kStamina, stamina}});
    AdManager::GameBuryingPoint("903");
    Hooks::newbieTask(17, 1);
    Hooks::weeklyTask(1, 1);
    if (auto opener = Scene::Find<StrengthShopDialog>())
        opener->guaguacaitili = stamina;
    Scratch(index, stamina);
}

// A coin rubs the card until its amount shows; the others had nothing to say.
void GuaGuaCaiDialog::Scratch(int index, int stamina) {
    constexpr float kRubs = 0.55f;
    const Vec2 way[] = {{-44, 30}, {40, 34}, {-44, 10}, {44, 6}, {-40, -22}, {44, -30}};
    Object* card = CardAt(index);
    auto coin = Owner().Find("view/coin");
    std::vector<Vec3> points;
    // The way is relative to the card, but the coin isn't its child, so it needs world positions.
    for (Vec2 point : way)
        points.push_back(card->ToWorld(point));
    // This writes the amount and locks the button. The lines below then hide the reward and put
    // the sign back until the rubbing ends.
    ShowCard(index);
    auto reward = card->Find("paper/reward");
    reward->SetActive(false);
    card->Find("paper/sign")->SetActive(true);
    coin->SetActive(true);
    coin->SetPosition(points.front());
    PathTo(coin, points, kRubs, false);
    auto& gold = card->At<Image>("paper/gold");
    NumberTo(card, 0, 1, kRubs, [&gold](float part) { gold.SetFillAmount(part); });
    After(card, kRubs, [this, coin, reward, index, stamina] {
        coin->SetActive(false);
        ShowCard(index);
        PunchScale(reward, 0.4f, 0.45f);
        At<StallKeeper>("view/keeper").Thank();
        ShowTurn();
        LetGo(stamina);
        for (int i = 0; i < int(State().guaguacaiList.size()); ++i)
            if (State().guaguacaiList[size_t(i)] == 0) {
                FadeTo(CardAt(i)->Find("paper/sign"), 0, 0.3f);
                FadeTo(CardAt(i)->Find("paper/card"), 0.6f, 0.3f);
            }
    });
    // Whoever leaves earlier sees them come, too.
    After(Scene::Find("Canvas"), kRubs, [stamina, from = card->Position()] {
        // Uses copied values only and hangs on the canvas, so it doesn't need the dialog any more.
        Sounds::Play("get_energy");
        Rewards::Fly({{ItemIds::kStamina, stamina}}, from);
    });
}
