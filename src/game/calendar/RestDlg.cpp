/*
 * Lets leftover things hop out of a basket and land as coins on a heap, then sends the heap off to
 * its counter. InitUI draws the start and launches one delayed tween for each hop, and each
 * landing calls Count, which works out the whole picture anew from the number landed. ClickClaim
 * flies the heap at the first touch and closes at the next. When nobody has claimed, OnDestroy
 * flies it from the place that OnHide noted; m_flown keeps the flight to one.
 */
#include "game/calendar/RestDlg.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/ActButton.h"
#include "game/ui/Purse.h"

COMPONENT(RestDlg, BaseDialog, ClickClaim);

namespace {
// Somebody small would like to travel along in the host's case, and hides in it when it is touched.
class Stowaway : public Component {
public:
    void ClickCase() {
        constexpr float kDeep = 74, kDucks = 0.15f, kWaits = 1.1f, kComesBack = 0.5f;
        // Its own sequence runs on the owner. A touch halfway would read `up` while the figure is
        // down, and it would come back too low.
        if (Tweens::Running(&Owner()))
            return;
        auto who = Owner().Find("stowaway");
        const float up = who->LocalPosition().y;
        Sequence hides = Sequence::On(&Owner());
        hides.Append(MoveLocalY(who, up - kDeep, kDucks)).Wait(kWaits).Append(MoveLocalY(who, up, kComesBack).SetEase(Ease::OutBack));
    }
};
}
COMPONENT(Stowaway, Component, ClickCase);

Object* RestDlg::Open(const std::string& layout, const std::vector<ItemReawrdInfo>& left, const ItemReawrdInfo& coins) {
    auto dialog = DialogManager::Open<RestDlg>(layout);
    dialog->m_left = left;
    dialog->m_coins = coins;
    return &dialog->Owner();
}

constexpr int kSeen = 3;  // over the rim of the basket

static int CountOf(const std::vector<ItemReawrdInfo>& things) {
    int count = 0;
    for (const ItemReawrdInfo& kind : things)
        count += kind.itemNum;
    return count;
}

void RestDlg::InitUI() {
    constexpr int kMostHops = 7;
    for (const char* part : {"view/rest", "view/purse"})
        At<Object>(part).SetActive(!m_left.empty());
    // pictureOf below divides by the size of the list, so an empty one must leave here.
    if (m_left.empty())
        return;
    auto pictureOf = [this](int thing) { return ItemRows::IconOf(ToText(m_left[size_t(thing) % m_left.size()].itemId)); };
    for (int i = 0; i < kSeen; ++i)
        At<Image>("view/rest/basket/" + ToText(i)).SetPicture(pictureOf(i));
    At<ActButton>("view/act").Show(Texts::claim, ItemRows::IconOf(ItemIds::coins), m_coins.itemNum);
    // Count divides by `hops`, so it is at least 1. With 30 things there are still 7 hops, and
    // each stands for several.
    const int hops = std::clamp(CountOf(m_left), 1, kMostHops);
    Count(0, hops);
    for (int hop = 0; hop < hops; ++hop)
        Hop(hop, hops, pictureOf(hop));
}

// One of them leaves the basket, turns over at the top of its way and is a coin.
void RestDlg::Hop(int hop, int hops, const std::string& picture) {
    constexpr float kFirst = 0.35f, kBetween = 0.17f, kSeconds = 1.1f, kHigh = 222, kTurns = 0.24f;
    Object* thing = At<Object>("view/rest/thing").CopyLook(&At<Object>("view/rest"));
    auto image = &*thing->Get<Image>();
    image->SetPicture(picture);
    const Vec3 from = thing->LocalPosition();
    // Only the way across comes from the heap; the arc ends at the height where it began.
    const float way = At<Object>("view/rest/heap").LocalPosition().x - from.x;
    NumberTo(thing, 0, 1, kSeconds, [=](float part) {
        // Goes from 0 to 1 while `part` goes from 0.38 to 0.62; the width below shrinks to nothing
        // and grows again with it.
        const float turned = std::clamp((part - 0.5f) / kTurns + 0.5f, 0.f, 1.f);
        const float size = 0.7f + 0.4f * std::sin(part * 3.14f);
        // Halfway the width is 0, so nobody sees the picture change.
        if (turned >= 0.5f)
            image->SetPicture(ItemRows::IconOf(ItemIds::coins));
        thing->SetLocalPosition(from + Vec3(way * part, 4 * kHigh * part * (1 - part)));
        thing->SetLocalScale({size * std::abs(1 - 2 * turned), size, 1});
        thing->SetLocalRotation(40 - 150 * part);
    })
        .SetEase(Ease::Linear)
        .SetDelay(kFirst + kBetween * float(hop))
        .OnStart([thing] { thing->SetActive(true); })
        .OnEnd([=, this] {
            thing->Destroy();
            Count(hop + 1, hops);
        });
}

void RestDlg::Count(int landed, int hops) {
    // Rounded, but exact at the end: of 10 things with 3 of 7 hops landed, 10 - 30 / 7 = 6 are
    // inside, and with 7 landed none.
    const int things = CountOf(m_left), inside = things - things * landed / hops;
    At<Label>("view/rest/basket/count/num").SetText("x" + ToText(inside));
    At<Object>("view/rest/basket/count").SetActive(inside > 0);
    if (inside == 0)
        FadeTo(&At<Object>("view/rest/turning"), 0, 0.4f);
    for (int i = 0; i < kSeen; ++i)
        At<Object>("view/rest/basket/" + ToText(i)).SetActive(i < inside);
    At<Label>("view/rest/heap/count/num").SetText("x" + ToText(m_coins.itemNum * landed / hops));
    for (const char* part : {"view/rest/heap/count", "view/rest/heap/light"})
        At<Object>(part).SetActive(landed > 0);
    Object& heap = At<Object>("view/rest/heap/coins");
    // A heap of 12 pictures shows no more than 5 for 5 coins; after 3 of 7 hops that is 15 / 7 =
    // 2.
    const int seen = std::min(heap.ChildCount(), m_coins.itemNum) * landed / hops;
    for (int i = 0; i < heap.ChildCount(); ++i)
        heap.ChildAt(i)->SetActive(i < seen);
    // InitUI calls with 0 just to set the start, which makes no sound.
    if (landed == 0)
        return;
    Sounds::Play("get_soft_cur");
    if (!Tweens::Running(&heap))
        PunchScale(&heap, 0.06f, 0.15f);
}

void RestDlg::OnShow() {
    BaseDialog::OnShow();
    // OnHide takes the same pair off again.
    EventManager::Hear(true, this, {{EventType::UPDATEPLAYLEVELEXP, &RestDlg::ShowPurse}});
    ShowPurse({});
}

void RestDlg::ShowPurse(const EventData&) { At<Label>("view/purse/num").SetText(Grouped(GameData::Instance().UIInfo.gold)); }

// The player sees the heap arrive. Another touch is enough to leave at once.
void RestDlg::ClickClaim() {
    constexpr float kArrives = 1.7f;
    if (Closing())
        return;
    if (m_left.empty() || m_flown)
        return CloseAction();
    // Fly reads m_from, so this comes first.
    m_from = At<Object>("view/rest/heap").Position();
    Fly();
    for (const char* part : {"view/rest/heap", "view/rest/basket"})
        FadeTo(&At<Object>(part), 0, 0.3f);
    After(&Owner(), kArrives, [this] { CloseAction(); });
}

void RestDlg::Fly() {
    if (!std::exchange(m_flown, true))
        Hooks::rewardFlies(ToText(m_coins.itemId), m_from, m_coins.itemNum);
}

void RestDlg::OnHide() {
    EventManager::Hear(false, this, {{EventType::UPDATEPLAYLEVELEXP, &RestDlg::ShowPurse}});
    // OnDestroy may still need it, and doesn't look for the heap itself.
    m_from = At<Object>("view/rest/heap").Position();
}

void RestDlg::OnDestroy() { Fly(); }
