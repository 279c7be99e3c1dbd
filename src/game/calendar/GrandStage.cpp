/*
 * Dresses the stage of a prize dialog with lamps along a curved rim, a prize that falls into place
 * and a crowd that grows with the player's level. ShowGrandPrize fills in pictures and numbers,
 * while the component plays lights and fall on its first frame, unless its steps are 0. They find
 * their parts by name below the same view, so the layout must keep those names.
 */
#include "game/calendar/GrandStage.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/anim/Tween.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/Pictures.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/PassTrack.h"
#include "game/core/GameData.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/Rewards.h"

namespace {
// The stage of the template "grandprize". A light comes on for each step of the event, the last one flashes, and the prize comes
// down. With no steps of its own it waits for a show that lights it. Friends who have woken up stand in front, and neighbours fill
// the places between them.
class GrandStage : public Component {
public:
    void OnFirstFrame() override;

    int steps = 12;

private:
    void Gather();
};
}
COMPONENT(GrandStage, Component);
SETTINGS(GrandStage, steps);

void LightGrandStage(Object& view, int lights, float seconds, int lamps) {
    constexpr float kWide = 430, kDeep = 62, kRim = -242;
    auto rim = view.Find("stage/lights");
    // Lamps of an earlier call go first, or they would pile up when a show lights the stage again.
    rim->DestroyChildren();
    // Where lamps are to be counted, nobody and no button stands before them.
    const float from = lamps ? 0.2f : 0.04f, to = lamps ? 0.77f : 0.96f;
    // Zero lamps means as many as there are lights.
    lamps = std::max(lamps, lights);
    for (int i = 0; i < lamps; ++i) {
        const bool last = i == lights - 1;
        // The lamps share a part of a half circle. Twelve without a count run from 0.04 to 0.96 of
        // it, so x goes from about -427 to 427. The inner max keeps a single lamp from dividing by
        // zero.
        const float angle = std::numbers::pi_v<float> * (from + (to - from) * float(i) / float(std::max(lamps - 1, 1)));
        Object* light = view.Find(i < lights ? "stage/light" : "stage/dark")->CopyLook(rim);
        light->SetActive(true);
        light->SetLocalPosition({-std::cos(angle) * kWide, kRim - std::sin(angle) * kDeep});
        if (i >= lights)
            continue;
        light->SetLocalScale(0);
        // Twelve lights in 0.5 seconds start about 0.04 apart, the last at 0.46. It also stays
        // larger than the others.
        ScaleTo(light, last ? 1.6f : 1.f, 0.2f).SetDelay(seconds * float(i) / float(lights)).SetEase(Ease::OutBack);
    }
}

void ShowOnGrandStage(Object& view, const std::string& icon) {
    constexpr float kGrand = 1.17f;
    // Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole name is taken.
    const std::string large = "grand/" + icon.substr(icon.rfind('/') + 1);
    const bool isLarge = Pictures::Find(large) != nullptr;
    view.At<Image>("prize/icon").SetPicture(isLarge ? large : icon);
    // The scale is set for small pictures too, since an earlier large one may have changed it.
    for (const char* part : {"prize/icon", "prize/face"})
        view.Find(part)->SetLocalScale(isLarge ? kGrand : 1);
}

void GrandStage::OnFirstFrame() {
    constexpr float kAll = 0.5f, kFalls = 0.45f, kAbove = 420;
    Gather();
    if (steps == 0)
        return;
    LightGrandStage(*Owner().Parent(), steps, kAll);
    auto prize = Owner().Parent()->Find("prize");
    // Read before the prize is lifted, because the fall has to end here.
    const float rests = prize->LocalPosition().y;
    prize->SetLocalPosition(prize->LocalPosition() + Vec3(0, kAbove));
    Sequence falls = Sequence::On(prize);
    falls.Wait(kAll).Append(MoveLocalY(prize, rests, kFalls).SetEase(Ease::OutBounce)).Call([] { Sounds::Play("role_jihuo"); });
    // The sway waits for the end of the fall, as both move the same height.
    falls.OnEnd([prize, rests] { MoveLocalY(prize, rests + 10, 1.6f).Sway(); });
}

void GrandStage::Gather() {
    constexpr int kFriends = 8, kNeighbours = 4;
    const int friends = std::clamp(GameData::Instance().playInfo->roleLevel, 1, kFriends);
    int place = 0;
    for (Object* part : Owner().Parent()->Find("crowd")->Children())
        if (part->Name() == "folk") {
            // With 3 friends the first three places show folk1 to folk3 and the next four folk9 to
            // folk12. Then the seven begin again.
            const int who = place++ % (friends + kNeighbours);
            part->Get<Image>()->SetPicture("grand/folk" + ToText(who < friends ? who + 1 : kFriends + 1 + who - friends));
        }
}

void ShowGrandPrize(Object& view, const std::vector<ItemReawrdInfo>& won) {
    constexpr int kKinds = 10000;
    view.Find("prize")->SetActive(!won.empty());
    view.Find("rewards")->SetActive(won.size() > 1);
    if (won.empty())
        return;
    const ItemReawrdInfo& prize = won.front();
    // Whole division drops the last four digits, so any number that shares the rest with kFrames
    // counts as a frame.
    const bool frame = prize.itemId / kKinds == PassTrack::kFrames / kKinds;
    ShowOnGrandStage(view, ItemRows::IconOf(ToText(prize.itemId)));
    view.At<Label>("prize/num").SetText(prize.itemNum > 1 ? "x" + ToText(prize.itemNum) : "");
    view.Find("prize/face")->SetActive(frame);
    if (frame)
        view.At<Image>("prize/face").SetPicture("UIIcon/" + PlayerView::Now().avatar());
    Rewards::Show(view.Find("rewards"), {won.begin() + 1, won.end()}, 0.3f);
}
