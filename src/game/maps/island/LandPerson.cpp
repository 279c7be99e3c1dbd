/*
 * Hangs a bubble over somebody on an island and keeps it in step with what the player has. Derived
 * classes say what is wanted through NeedsNow and decide in ShowNeeds, which all the events heard
 * here lead to, whether to call ShowWish or HideWish. m_tips is the bubble and also the sign that
 * a wish is up; m_wish is what it shows, and the marks on the board follow from it, so a change of
 * it is followed by UpdateMarks.
 */
#include "game/maps/island/LandPerson.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillRow.h"
#include "game/board/ItemSceneTips.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/PlanePlace.h"
#include "game/land/Scenery.h"
#include "game/ui/MapSigns.h"

COMPONENT(LandPerson, BaseItem, ClickTips, ClickNeed, ShowJianTou);

void LandPerson::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::RECYCLETASKFRESH, &LandPerson::OnNews},
        {EventType::OPENLOCKTILE, &LandPerson::OnNews},
        {EventType::INITMAINITEMCOMPLETE, &LandPerson::OnNews},
        {EventType::UPDATEFRESHNPCTASKEVENT, &LandPerson::OnNews},
    });
}

// Take draws on the same GetItemsToGive, so what is counted here is what can be handed over.
int LandPerson::Have(const std::string& itemId) const { return int(Board().GetItemsToGive(itemId).size()); }

bool LandPerson::CheckAllComplete() const {
    Needs needs = NeedsNow();
    // all_of is true for an empty list, so somebody without a wish has to be ruled out first.
    return !needs.empty() && std::ranges::all_of(needs, [this](const auto& need) { return Have(need.first) >= need.second; });
}

// Unless there is plenty of it: nobody would ever merge that, and the land would fill.
bool LandPerson::Keeps(const std::string& itemId) const {
    constexpr int kLargestMerge = 5;
    // With 2 wanted the item stays marked up to 6 on the board; from 7 on it is free to be merged.
    return std::ranges::any_of(m_wish, [&](const auto& need) { return need.first == itemId && Have(itemId) < need.second + kLargestMerge; });
}

constexpr float kFade = 0.2f;  // or numbers would stand in the air before the pictures that have to be read

void LandPerson::HideWish() {
    // m_tips is emptied before anything else, so the marks are redone without this wish and a
    // second call does nothing.
    if (auto tips = std::exchange(m_tips, nullptr)) {
        m_wish.clear();
        Board().UpdateMarks();
        // The fade-in may still be running and would work against the fade-out.
        Tweens::Kill(tips);
        Scenery::FadeAway(tips, kFade);
    }
}

static Rect PlaceOf(const Object& thing) {
    Vec3 corners[4];
    thing.Corners(corners);
    // Corners 0 and 2 lie opposite each other: (10, 20) and (110, 60) give a place at 10, 20 that
    // is 100 wide and 40 high.
    const Vec2 low = corners[0].XY(), size = corners[2].XY() - low;
    return {low.x, low.y, size.x, size.y};
}

// The wish is away until the player has found what it hides, or has tapped who wishes.
void LandPerson::MakeWayFor(const Object& thing) {
    constexpr float kLookThere = 6;
    // Each visible part is tested by itself, so a thing seen through a gap between them doesn't
    // send the bubble away.
    const bool hides = m_tips && std::ranges::any_of(m_tips->Children(), [place = PlaceOf(thing)](const Object* part) {
        return part->Active() && PlaceOf(*part).Touches(place);
    });
    if (!hides || &thing == &Owner())
        return;
    m_tips->SetActive(false);
    // The earlier wait is dropped, so the six seconds count from the last thing that was hidden.
    Tweens::KillId("aside", &Owner());
    After(&Owner(), kLookThere, [this] { BringWish(); }).SetId("aside", &Owner());
}

void LandPerson::BringWish() {
    if (m_tips)
        m_tips->SetActive(true);
}

void LandPerson::ClickPrefaItem() {
    ClickAni();
    // While limit is set a tap only explains what is needed, and Answer isn't reached.
    if (m_tileInfo->limit)
        return ShowLimitOpenTips();
    Sounds::Play("object_tap");
    BringWish();
    Answer();
}

// It points at the wish, not into it, and one arrow is enough.
void LandPerson::ShowJianTou(float seconds) {
    BaseItem::ShowJianTou(seconds);
    if (!m_tips)
        return;
    BringWish();
    auto own = m_tips->Find("view/arrowUI");
    // The common arrow moves to where the bubble has its own, which stays invisible until the
    // given seconds are over and then fades in.
    Owner().Find("jianTou")->SetPosition(own->Position());
    own->SetAlpha(0);
    FadeTo(own, 1, kFade).SetDelay(seconds);
}

// Who still waits until others have gone tells nothing.
void LandPerson::TellWish() {
    // All three are registered under the bubble and not the person. ShowWish calls this only for a
    // new bubble, so refreshing one doesn't add them again.
    PlanePlace::tellers.Add(m_tips.Get(), [this](std::vector<Vec3>& places) {
        if (!Owner().Shown())
            return;
        places.push_back(Owner().Position());
        PlanePlace::TellOf(Owner(), {"LandDNpcTaskTips/view", "LandDNpcTaskTips/talk"}, places);
    });
    BaseItem::marks.Add(m_tips.Get(), MapKind::Island, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (Owner().Shown() && Keeps(item.Info()->itemId))
            AddOnce(pictures, "isle/wanted");
    });
    ItemSceneTips::pointedAt.Add(m_tips.Get(), MapKind::Island, [this](const Object& thing) { MakeWayFor(thing); });
}

void LandPerson::ShowWish() {
    Needs needs = NeedsNow();
    if (!m_tips) {
        m_tips = Layouts::Create("LandDNpcTaskTips", &Owner());
        m_tips->SetAlpha(0);
        FadeTo(m_tips, 1, kFade);
        TellWish();
    }
    // Stores the new needs and compares the old ones in one step, so the marks are redone only
    // when the wish itself is another.
    if (std::exchange(m_wish, needs) != needs)
        Board().UpdateMarks();
    // Any refresh brings the wish back, also in the middle of what SwitchTo had them say.
    m_tips->Find("view")->SetActive(true);
    m_tips->Find("talk")->SetActive(false);
    // Wide enough for its cells: one need makes 94, three make 226.
    m_tips->Find("view")->SetSize({28 + 66 * float(needs.size()), 86});
    m_tips->Find("view/arrowUI")->SetActive(Invites());
    m_tips->At<Label>("view/who").SetText(Title());
    FillRow(*m_tips->Find("view/needs"), needs, [&](Object& cell, const auto& need) {
        const auto& [id, count] = need;
        int have = Have(id);
        cell.Get<Button>()->argument = id;
        cell.At<Image>("icon").SetPicture(ItemRows::IconOf(id));
        // More than enough isn't shown: 5 where 3 are wanted reads 3/3.
        cell.At<Label>("num").SetText(ToText(std::min(have, count)) + "/" + ToText(count));
        cell.Find("check")->SetActive(have >= count);
    });
}

// What is said is to be read also where buttons lie over it.
static bool IsCovered(const Object& talk) {
    auto display = Scene::Find<MapSigns>();
    return display && std::ranges::any_of(display->Covered(View::ShownNow()), [place = PlaceOf(talk)](const Rect& card) { return card.Touches(place); });
}

void LandPerson::SwitchTo(int words) {
    if (!m_tips)
        return ShowNeeds();
    auto wish = m_tips->Find("view"), talk = m_tips->Find("talk");
    // The wish is read before it is changed, so each call swaps the two. Talk that is being hidden
    // needs no camera move.
    talk->SetActive(wish->Active());
    wish->SetActive(!talk->Active());
    talk->At<Label>("text").SetText(Texts::Of(words));
    if (talk->Active() && IsCovered(*talk))
        EventManager::dispatchEvent(EventType::MOVECAMERA, Owner().Position());
}

std::string LandPerson::Missing() const {
    // The order is that of NeedsNow; an empty text means that nothing is missing.
    for (const auto& [id, count] : NeedsNow())
        if (Have(id) < count)
            return id;
    return "";
}

int LandPerson::Take(const std::string& itemId, int count) const {
    constexpr float kFlight = 0.35f;
    auto items = Board().GetItemsToGive(itemId);
    items.resize(std::min(items.size(), size_t(count)));
    for (Object* item : items) {
        // The look is copied before the item is destroyed. The item leaves the board at once, and
        // only its picture flies.
        Object* flying = item->CopyLook(&Board().Owner());
        item->Send("DestroyItem");
        MoveTo(flying, Owner().Position(), kFlight).SetEase(Ease::OutSine);
        flying->Destroy(kFlight);
    }
    // With 3 asked for and 2 on the board, both go and 1 is returned.
    return count - int(items.size());
}
