/*
 * Draws two neighbouring stars of one statue side by side, with their gifts, their luck and the
 * way from one to the other. UpdatePanel takes the statue and chooses the pair, and ShowPair draws
 * it all from m_star, the star on the left. Leaf moves m_star and has the pair drawn again. m_star
 * stays between 1 and kMostStars - 1, so that there is a star to show on the right too.
 */
#include "game/life/producers/CreatureUpgradesDialog.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/StatueAssisedInfo.h"
#include "game/life/producers/GiftFan.h"

COMPONENT(CreatureUpgradesDialog, BaseDialog, ClickNext, ClickBack, ClickGift);

constexpr const char* kFountain = "390";

void CreatureUpgradesDialog::UpdatePanel(const Rec<StatueStateInfo>& statue) {
    m_statue = statue;
    // A statue with all five stars opens on the pair 4 and 5, one without a star on 1 and 2.
    m_star = std::clamp(statue->curStar, 1, StatueStateInfo::kMostStars - 1);
    if (Rec<ItemInfo> item = ItemRows::GetItemInfoById(statue->itemId))
        At<Label>("view/caitiao/title").SetText(Texts::Of(ToInt(item->itemName)));
    if (auto friendly = ProducerRows::GetStatueAssisedInfo(ToInt(statue->itemId)))
        At<Object>("view/host").Send("BeGlad", ToText(friendly->roleId));
    Object& icon = At<Object>("view/always/icons/icon");
    for (const std::string& id : GiftFan::Always(statue->statueType))
        icon.Copy(icon.Parent())->Get<Image>()->SetPicture(ItemRows::IconOf(id));
    // The icon was just the pattern for the copies. With it gone, UpdatePanel can't be called
    // again on the same dialog.
    icon.Destroy();
    ShowPair();
}

void CreatureUpgradesDialog::ShowPair() {
    ShowStar(At<Object>("view/before"), m_star, false);
    ShowStar(At<Object>("view/after"), m_star + 1, true);
    ShowWay();
    At<Object>("view/backBtn").SetActive(m_star > 1);
    At<Object>("view/nextBtn").SetActive(m_star + 1 < StatueStateInfo::kMostStars);
    constexpr int kCopycat = 3;
    // It goes by the star on the right, so it appears from the pair 2 and 3 on.
    At<Object>("view/copycat").SetActive(m_statue->itemId == kFountain && m_star + 1 >= kCopycat);
}

// What the star adds is green.
static void ShowLuck(Object& bar, int text, int luck, int before, int most) {
    bar.At<Label>("text").SetText(Replace(Texts::Of(text), "|param1|", ToText(luck)));
    // "more" reaches to the new luck and "had" to the old one, so what shows between them is the
    // gain: luck 30 after 20, of at most 50, fills 0.6 and 0.4. On the left side both are equal
    // and no gain shows.
    bar.At<Image>("more").SetFillAmount(float(luck) / float(most));
    bar.At<Image>("had").SetFillAmount(float(before) / float(most));
}

// Water carries the gifts up.
static void ShowJets(Object& water, Vec2 spout, const std::vector<Vec3>& ends) {
    constexpr int kPieces = 14;
    constexpr float kAbove = 34;
    // Child 0 is the pattern line and stays. The loop ends because a destroyed child leaves the
    // count at once.
    while (water.ChildCount() > 1)
        water.ChildAt(1)->Destroy();
    for (auto [width, color] : {std::pair(12.f, Color(0x8F, 0xD8, 0xFA, 190)), {4.f, Color(255, 255, 255, 235)}})
        for (const Vec3 end : ends) {
            // The curve is pulled towards this point without touching it. It lies above both ends,
            // so that the water rises first: a spout at 160 and an end at (200, 100) give (84,
            // 194).
            const Vec2 bend{end.x * 0.42f, std::max(end.y, spout.y) + kAbove};
            std::vector<Vec2> points;
            for (int i = 0; i <= kPieces; ++i) {
                const float part = float(i) / kPieces, left = 1 - part;
                // The three weights add up to 1. Part 0 is the spout, part 1 the gift's place.
                points.push_back(spout * (left * left) + bend * (2 * part * left) + end.XY() * (part * part));
            }
            auto line = water.ChildAt(0)->Copy(&water)->Get<Line>();
            line->SetWidth(width);
            line->SetTint(color);
            line->SetPoints(points);
        }
}

// Out of the statue to its place
static void HopUp(Object& gift, Vec3 from, float delay) {
    constexpr float kSeconds = 0.4f;
    // Read before the gift is moved away, as these are the goals of both tweens. So the gifts must
    // have been laid out by then.
    const Vec3 place = gift.LocalPosition(), scale = gift.LocalScale();
    gift.SetLocalPosition(from);
    gift.SetLocalScale(0);
    MoveLocal(&gift, place, kSeconds).SetEase(Ease::OutBack).SetDelay(delay);
    ScaleTo(&gift, scale, kSeconds).SetEase(Ease::OutBack).SetDelay(delay);
}

void CreatureUpgradesDialog::ShowStar(Object& side, int star, bool isNext) {
    side.At<Image>("statue").SetPicture("statue/" + m_statue->itemId);
    side.Find("light")->SetActive(isNext);
    ShowGifts(side, star, isNext);
    ShowPlate(*side.Find("plate"), star, isNext ? star - 1 : star);
}

void CreatureUpgradesDialog::ShowGifts(Object& side, int star, bool isNext) {
    constexpr Vec2 kNear{150, 150}, kFar{236, 172};
    constexpr float kMiddle = 0.62f, kSpout = 0.8f;  // parts of the statue's height
    const int type = m_statue->statueType;
    const auto gifts = isNext ? GiftFan::Compared(type, star) : GiftFan::Of(type, star);
    const float high = side.Find("statue")->Size().y;
    const auto placeOf = GiftFan::Arc(int(gifts.size()), isNext ? kFar : kNear, {0, high * kMiddle});
    Object& bubbles = *side.Find("gifts");
    GiftFan::Show(bubbles, gifts, isNext ? 108 : 88, placeOf);
    std::vector<Vec3> ends;
    for (int i = 0; i < int(gifts.size()); ++i) {
        ends.push_back(placeOf(i));
        const bool isNew = gifts[size_t(i)].isNew || gifts[size_t(i)].more > 0;
        // Child 0 of the bubbles isn't a gift, hence i + 1. What is new or has grown hops up after
        // the rest.
        HopUp(*bubbles.ChildAt(i + 1), {0, high * kSpout}, isNew ? 0.5f : 0.1f);
    }
    // Without ends ShowJets just clears the old lines, so other statues stay dry.
    ShowJets(*side.Find("water"), {0, high * kSpout}, m_statue->itemId == kFountain ? ends : std::vector<Vec3>());
}

void CreatureUpgradesDialog::ShowPlate(const Object& plate, int star, int before) {
    constexpr int kAnimalLuck = 1333, kGiftLuck = 1338, kMost = StatueStateInfo::kMostStars;
    using Statue = StatueStateInfo;
    // Both sides are measured against the luck of the last star, so their bars can be compared.
    ShowLuck(*plate.Find("luck1"), kAnimalLuck, Statue::AnimalLuck(star), Statue::AnimalLuck(before), Statue::AnimalLuck(kMost));
    ShowLuck(*plate.Find("luck2"), kGiftLuck, Statue::GiftLuck(star), Statue::GiftLuck(before), Statue::GiftLuck(kMost));
    for (int i = 0; i < kMost; ++i)
        plate.Find("stars")->ChildAt(i)->SetActive(i < star);
    plate.Find("check")->SetActive(star <= m_statue->curStar);
}

// How far it is to the star on the right
void CreatureUpgradesDialog::ShowWay() {
    constexpr float kFirst = 0.06f, kLast = 0.95f;
    const int needed = ProducerRows::GetStatueInfoByStar(m_statue->statueType, m_star)->needExp;
    // Full when the statue is past this pair, its own experience when it stands at the left star,
    // and 0 for pairs still ahead. Experience beyond the need is cut off.
    const int has = m_statue->curStar > m_star ? needed : m_statue->curStar == m_star ? std::min(m_statue->curExp, needed) : 0;
    // A way begun but not ended stays between 0.06 and 0.95, so that it looks neither empty nor
    // full: 5 of 10 gives 0.505. Asking for 0 first also keeps a need of 0 out of the division.
    At<Image>("view/way/full").SetFillAmount(has == 0 ? 0 : has == needed ? 1 : kFirst + (kLast - kFirst) * float(has) / float(needed));
    At<Label>("view/way/text").SetText(ToText(has) + "/" + ToText(needed));
}

// The statue on the right becomes the one on the left, and another comes.
void CreatureUpgradesDialog::Leaf(int way) {
    constexpr float kSeconds = 0.35f, kFar = 520;
    m_star = std::clamp(m_star + way, 1, StatueStateInfo::kMostStars - 1);
    // Running tweens are brought to their end first. The new ones take the present position as
    // their goal, so leafing quickly would otherwise leave the sides out of place.
    for (const char* part : {"view/before", "view/after"})
        Tweens::Kill(&At<Object>(part), true);
    ShowPair();
    for (const char* part : {"view/before", "view/after"}) {
        Object& side = At<Object>(part);
        // way 1 slides in from the right, way -1 from the left.
        MoveLocalX(&side, side.LocalPosition().x + kFar * float(way), kSeconds).From().SetEase(Ease::OutCubic);
        FadeTo(&side, 0, kSeconds).From();
    }
}
