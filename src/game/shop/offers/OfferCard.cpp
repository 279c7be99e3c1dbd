/*
 * Fills one card of an offer: Show lays out the goods, and Sell, GiveAway, Lock or SetTaken puts
 * the card into a state. Each state goes through ShowOnly, which leaves one of three parts visible
 * and decides what moves or shines. The gift button's action waits in m_take until ClickGift,
 * while a sale is left to the PayButton.
 */
#include "game/shop/offers/OfferCard.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/Texts.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardCell.h"
#include "game/ui/UITipsManager.h"

COMPONENT(OfferCard, Component, ClickGift);

// kSpots has one row for each count up to this, so the two have to grow together.
constexpr size_t kMost = 5;

// Where the goods lie, measured by the room that the card has for them
static void Place(Object& cell, size_t index, size_t count) {
    struct Spot {
        float x, y, height;
    };
    static const Spot kSpots[][kMost] = {{{0, 0, 0.78f}},
                                     {{0, 0.25f, 0.49f}, {0, -0.25f, 0.49f}},
                                     {{0, 0.28f, 0.55f}, {-0.236f, -0.28f, 0.51f}, {0.236f, -0.28f, 0.51f}},
                                     {{-0.236f, 0.27f, 0.51f}, {0.236f, 0.27f, 0.51f}, {-0.236f, -0.27f, 0.51f}, {0.236f, -0.27f, 0.51f}},
                                     {{-0.236f, 0.24f, 0.51f}, {0.236f, 0.24f, 0.51f}, {-0.315f, -0.27f, 0.31f}, {0, -0.27f, 0.31f}, {0.315f, -0.27f, 0.31f}}};
    // Needs a count from 1 to kMost and an index below it. Show calls this for filled cells only,
    // so an empty list never gets here.
    const Spot& spot = kSpots[count - 1][index];
    Vec2 room = cell.Parent()->Size();
    cell.SetLocalPosition({spot.x * room.x, spot.y * room.y});
    // In a room 100 high the first of two goods gets a height of 49: a cell of size 70 is scaled
    // to 0.7.
    cell.SetLocalScale(spot.height * room.y / cell.Size().y);
}

void OfferCard::Show(const std::vector<ItemReawrdInfo>& goods) {
    size_t count = std::min(goods.size(), kMost);
    // Cells are numbered from 1, and the first missing number ends the loop. Those beyond count
    // are hidden, in case the card showed more before.
    for (size_t i = 0; auto cell = Owner().Find("goods/" + ToText(int(i) + 1)); ++i) {
        cell->SetActive(i < count);
        if (i < count) {
            Place(*cell, i, count);
            cell->Get<RewardCell>()->Show(goods[i]);
        }
    }
}

// What is sold has another colour than what is given away.
void OfferCard::SetSold(bool sold) {
    for (int i = 1; auto cell = Owner().Find("goods/" + ToText(i)); ++i)
        cell->Get<Image>()->SetPicture(sold ? "skin/cell_paid" : "skin/cell_free");
}

void OfferCard::ShowOnly(const char* part, bool beckons) {
    Object& lock = *Owner().Find("giftBtn/lock");
    if (beckons && lock.Active())
        PlayLockAni(lock);
    lock.SetActive(!beckons);
    for (const char* each : {"buyBtn", "giftBtn", "check"}) {
        Object& object = *Owner().Find(each);
        object.SetActive(std::string_view(each) == part);
        // Called for the hidden parts too, as that ends a stretch still running on them.
        PlayBtnAni(object, beckons && object.Active());
    }
    if (auto light = Owner().Find("light"))
        light->SetActive(beckons);
}

void OfferCard::Sell(const std::string& price, const std::string& offer, const std::string& data, std::function<void()> bought) {
    SetSold(true);
    ShowOnly("buyBtn", true);
    At<PayButton>("buyBtn").Sell(price, offer, std::move(bought), data);
}

void OfferCard::ShowGift(const std::string& price, bool locked, std::function<void()> take) {
    SetSold(!price.empty());
    ShowOnly("giftBtn", !locked);
    At<Image>("giftBtn").SetPicture(price.empty() ? "skin/btn_main" : "skin/btn_pay");
    At<Label>("giftBtn/row/text").SetText(price.empty() ? Texts::Of(Texts::free) : price);
    m_take = std::move(take);
}

void OfferCard::GiveAway(std::function<void()> take) { ShowGift({}, false, std::move(take)); }

void OfferCard::Lock(int why, const std::string& price) {
    ShowGift(price, true, [why] { UITipsManager::ShowTextTips(Texts::Of(why), 2, Tone::Locked); });
}

void OfferCard::SetTaken() {
    ShowOnly("check", false);
    m_take = {};
    for (int i = 1; auto cell = Owner().Find("goods/" + ToText(i)); ++i)
        cell->Get<RewardCell>()->SetState(RewardCell::Taken);
}

// Now and then the button of the one that can be had stretches a little.
void OfferCard::PlayBtnAni(Object& button, bool plays) {
    // The old stretch may be cut off halfway, so the scale goes back to 1 before a new one starts.
    // A round takes 3.8 seconds: 3 of waiting and four steps of 0.2.
    Tweens::KillId("beckons", &button);
    button.SetLocalScale(1);
    if (!plays)
        return;
    Sequence stretch = Sequence::On(&button);
    stretch.Wait(3);
    for (Vec3 scale : {Vec3(1.06f, 0.94f, 1), Vec3(1, 1, 1), Vec3(1.05f, 0.95f, 1), Vec3(1, 1, 1)})
        stretch.Append(ScaleTo(&button, scale, 0.2f));
    stretch.SetLoops(-1).SetId("beckons", &button);
}

// It was locked until now.
void OfferCard::PlayLockAni(const Object& closed) {
    // A copy flies off, since ShowOnly hides the real lock right after this. It is destroyed at
    // the end of its path.
    Object* lock = closed.CopyLook(&Owner());
    lock->SetPosition(closed.Position());
    Vec3 from = lock->LocalPosition();
    ScaleTo(lock, 0.5f, 0.6f);
    PathTo(lock, {from + Vec3(40, 90), from + Vec3(110, 70)}, 0.6f, true, true).OnEnd([lock] { lock->Destroy(); });
}

// What it does may fill the card anew.
void OfferCard::ClickGift() {
    // The function is copied first, since take may replace or clear m_take, which would destroy
    // the one that is running.
    if (auto take = m_take)
        take();
}
