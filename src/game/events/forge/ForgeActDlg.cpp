/*
 * Shows the smith's dialog and his bubble on the map; what they show is read from ForgeEvent
 * through Smith(). Refresh() redraws needs, gains, anvil and button from the current wish, while
 * the Forge() loop runs beside it and asks again before each stroke whether all is there.
 * ClickAct() hands the metal in, or starts a search and closes the dialog when that fails. m_wish
 * remembers the wish drawn last, so that a redraw can tell a new wish from a changed amount.
 */
#include <algorithm>
#include <functional>
#include <utility>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/core/Task.h"
#include "engine/draw/Image.h"
#include "engine/draw/Particles.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/Host.h"
#include "game/calendar/NeedRow.h"
#include "game/calendar/TrackDlg.h"
#include "game/calendar/Trade.h"
#include "game/core/Texts.h"
#include "game/events/forge/ForgeEvent.h"
#include "game/story/Stories.h"
#include "game/ui/ActButton.h"
#include "game/ui/FlyingReward.h"

static ForgeEvent& Smith() { return ForgeEvent::Instance(); }

namespace {
// A smithy: what is forged lies on the anvil. It has cooled down from its foot up as far as the player has what the smith
// asks for, and the next horseshoe glows as far as the points reach.
class ForgeActDlg : public TrackDlg {
public:
    void InitUI() override;
    void ClickAct();
    void ClickDragon();

protected:
    void Refresh() override;

private:
    void ShowShoe(int step, Object& stand);
    void ShowNeeds(const std::vector<ItemReawrdInfo>& needs);
    void ShowGains(const std::vector<std::string>& forged);
    void ShowWork(const std::vector<std::string>& forged);
    void ShowMade(const std::vector<std::string>& forged);
    Task Forge();
    void Strike(const char* clip);

    Ref<ActButton> m_act = Child("view/act");
    Ref<Object> m_dragon = Child("view/hearth/dragon"), m_breath = Child("view/smithy/breath");
    TaskRef m_forging;
    // The index of its row, and -1 until ShowWork() has run once, so that the first thing appears
    // without delay.
    int m_wish = -1;  // what lies on the anvil
};

// The smith on the map, with his wish in a bubble
class ForgeNpc : public EventFigure {
protected:
    // Needs() reads the wish through the run without asking for one, so a run has to be there
    // whenever the figure refreshes.
    void Refresh() override { At<NeedRow>("tips/needs").Show(Smith().Needs()); }
};
}
COMPONENT(ForgeActDlg, TrackDlg, ClickAct, ClickDragon);
COMPONENT(ForgeNpc, EventFigure);

void ForgeActDlg::InitUI() {
    constexpr int kAllThere = 151400;
    auto& host = At<Host>("view/smithy/host");
    const bool enough = Smith().HasRun() && Smith().IsEnoughCurTask();
    host.hasNothing = !enough;
    // Only the part before the first space is exchanged: "7 8 9" would become "151400 8 9". The
    // text has to contain a space, or substr() throws.
    if (enough)  // he greets nobody with a wish that they have already fulfilled
        host.says = ToText(kAllThere) + host.says.substr(host.says.find(' '));
    // Set before the base class builds the dialog, so that gifts dressed in there already pass
    // through ShowShoe().
    m_gifts->dress = [this](int step, Object& stand) { ShowShoe(step, stand); };
    TrackDlg::InitUI();
    m_forging = Start(Forge());
}

void ForgeActDlg::Refresh() {
    TrackDlg::Refresh();
    if (!Smith().HasRun())
        return;
    // The run may still be there when the event is no longer open. Then the smithy's work and sign
    // are hidden, and ShowNeeds() gets an empty list.
    const bool open = Smith().IsOpen(), enough = open && Smith().IsEnoughCurTask();
    for (const char* part : {"view/gains", "view/smithy/work", "view/smithy/heat", "view/smithy/shine", "view/sign"})
        At<Object>(part).SetActive(open);
    ShowNeeds(open ? Smith().Needs() : std::vector<ItemReawrdInfo>());
    ShowGains(Smith().Forges());
    ShowWork(Smith().Forges());
    m_act->Owner().SetActive(open);
    m_act->Show(enough ? Texts::trade : Texts::find, "hearth/hammer", enough);
}

// Gold once it is reached, and until then hot as far as the points go.
void ForgeActDlg::ShowShoe(int step, Object& stand) {
    const auto& gifts = Track().Gifts();
    // With steps at 20 and 50 and 35 points, the shoe glows up to (35 - 20) / (50 - 20) = 0.5. The
    // clamp keeps later shoes at 0 and reached ones at 1. Each step has to need more than the one
    // before, as the difference divides.
    const int before = step > 0 ? gifts[size_t(step - 1)].needed : 0, needed = gifts[size_t(step)].needed;
    const bool reached = Track().Points() >= needed;
    if (reached) {
        stand.Find("done")->SetActive(true);
        stand.Find("now")->SetActive(false);
    }
    stand.At<Image>("now/hot").SetFillAmount(std::clamp(float(Track().Points() - before) / float(needed - before), 0.f, 1.f));
    stand.Find("mark")->SetActive(true);
    stand.Find("light")->SetActive(stand.At<RewardCell>("free").GetState() == RewardCell::Ready);
}

// His wish stands in the bubble below his words, and what is short stands out.
void ForgeActDlg::ShowNeeds(const std::vector<ItemReawrdInfo>& needs) {
    constexpr float kRim = 3, kLow = 88, kHigh = 208;
    Object& row = At<Object>("view/smithy/host/wish/needs");
    // Show() comes before the loop, which takes the row's children by index, one for each need.
    row.Get<NeedRow>()->Show(needs);
    At<Object>("view/smithy/host/wish/today").SetActive(!needs.empty());
    Object& bubble = At<Object>("view/smithy/host/wish");
    bubble.SetSize({bubble.Size().x, needs.empty() ? kLow : kHigh});
    for (size_t i = 0; i < needs.size(); ++i) {
        Object& place = *row.ChildAt(int(i));
        const int held = Trade::Held(needs[i].itemId);
        const bool enough = held >= needs[i].itemNum;
        place.Get<Image>()->SetPicture(enough ? "skin/cell_free" : "skin/cell_red");
        Label& count = place.At<Label>("num");
        count.SetText((enough ? "<color=#B4FF6A>" : "<color=#FFB3A6>") + ToText(held) + "</color>/" + ToText(needs[i].itemNum));
        count.SetOutline(Color::Hex(enough ? "#00690C" : "#890000"), kRim);
    }
}

void ForgeActDlg::ShowGains(const std::vector<std::string>& forged) {
    constexpr float kCell = 87, kRim = 18;
    constexpr int kMost = 2;
    const Object& rewards = At<Object>("view/gains/in/rewards");
    // There are two cells for items, so a third item would get none. A cell that the last wish
    // filled is switched off when this one has fewer.
    for (int i = 0; i < kMost; ++i) {
        rewards.ChildAt(i)->SetActive(i < int(forged.size()));
        if (i < int(forged.size()))
            rewards.ChildAt(i)->Get<RewardCell>()->Show({ToInt(forged[size_t(i)]), 1});
    }
    At<Label>("view/gains/in/rewards/points/num").SetText("x" + ToText(Smith().run->curTask->rewardJf));
    // One cell for each item and one for the points, but at least two: one item gives 18 + 87 * 2
    // = 192, two give 279.
    const float wide = kRim + kCell * float(std::max(size_t(2), forged.size() + 1));
    At<Object>("view/gains").SetSize({wide, At<Object>("view/gains").Size().y});
    At<Object>("view/gains/in").SetLocalPosition({-wide / 2, 0});
}

// The finest thing is the large one. A second one stands before it, away from the hammer.
static void ShowThings(const Object& places, const std::vector<std::string>& forged, const std::function<void(Object&, const std::string&)>& fill) {
    constexpr float kAside = -34;
    // For "10721,10724" the large one is 10724 and the small one 10721. Of a longer list only the
    // ends are shown.
    const bool two = forged.size() > 1;
    auto large = places.Find("large"), small = places.Find("small");
    large->SetActive(!forged.empty());
    large->SetLocalPosition({two ? kAside : 0, large->LocalPosition().y});
    small->SetActive(two);
    if (!forged.empty())
        fill(*large, forged.back());
    if (two)
        fill(*small, forged.front());
}

// A new one grows out of the glow, once there is room on the anvil.
void ForgeActDlg::ShowWork(const std::vector<std::string>& forged) {
    int held = 0, needed = 0;
    for (const auto& need : Smith().Needs()) {
        // Each need counts only up to its own amount. With 2 and 3 asked for and 5 and 0 held,
        // that makes 2 of 5, so 0.4 is cold; uncapped, the surplus of one metal would make the
        // thing look finished.
        held += std::min(need.itemNum, Trade::Held(need.itemId));
        needed += need.itemNum;
    }
    Object& work = At<Object>("view/smithy/work");
    ShowThings(work, forged, [part = float(held) / float(std::max(1, needed))](Object& thing, const std::string& item) {
        thing.At<Image>("hot").SetPicture("hearth/" + item + "_hot");
        thing.At<Image>("cold").SetPicture("hearth/" + item);
        thing.At<Image>("cold").SetFillAmount(part);
    });
    constexpr float kRises = 0.7f;
    // When only an amount has changed, the new fill is enough and nothing grows. For another wish
    // the thing waits 0.7 seconds, while ShowMade() lifts the old one away.
    const int wish = Smith().run->curTask->index, before = std::exchange(m_wish, wish);
    if (before == wish)
        return;
    Tweens::Kill(&work);
    work.SetLocalScale(0);
    ScaleTo(&work, 1, 0.3f).SetEase(Ease::OutBack).SetDelay(before < 0 ? 0 : kRises);
}

// What is finished rises from the anvil; it waits on the land.
void ForgeActDlg::ShowMade(const std::vector<std::string>& forged) {
    constexpr float kSeconds = 1.1f, kHigh = 190;
    Object& made = At<Object>("view/smithy/made");
    const Object& work = At<Object>("view/smithy/work");
    ShowThings(made, forged, [](Object& thing, const std::string& item) { thing.Get<Image>()->SetPicture("hearth/" + item); });
    // The same object serves for each piece, and its last flight left it faded and high up.
    // Running tweens are stopped before alpha and place are set back, or they would go on changing
    // them.
    Tweens::Kill(&made);
    made.SetActive(true);
    made.SetAlpha(1);
    made.SetLocalPosition(work.LocalPosition());
    MoveLocalY(&made, work.LocalPosition().y + kHigh, kSeconds);
    FadeTo(&made, 0, kSeconds).SetEase(Ease::InCubic).OnEnd([&made] { made.SetActive(false); });
}

static void StandStill(Object& object) {
    Tweens::Kill(&object);
    object.SetLocalScale(1);
}

// The dragon takes a breath and blows, and the hammer falls twice: great blows when all is there, otherwise little ones.
Task ForgeActDlg::Forge() {
    constexpr float kInhales = 0.5f, kStrikes = 1.1f, kRests = 0.8f;
    constexpr Vec3 kSmall{0.2f, 0.5f, 1};
    m_breath->SetLocalScale(kSmall);
    // A round takes 0.5 + 2 * 1.1 + 0.8 = 3.5 seconds. The dragon swells for 0.5 seconds and
    // shrinks for as long, so the breath comes when it is widest.
    while (Smith().IsOpen()) {
        StandStill(*m_dragon);
        ScaleTo(m_dragon, {1.05f, 1.03f, 1}, kInhales).SetEase(Ease::InOutSine).SetLoops(2, Loop::BackAndForth);
        co_await Seconds(kInhales);
        ScaleTo(m_breath, 1, 0.2f).SetEase(Ease::OutBack);
        for (int stroke = 0; stroke < 2; ++stroke) {
            // The event may end or the last metal arrive during the waits, so both are asked anew
            // for each stroke.
            Strike(Smith().IsOpen() && Smith().IsEnoughCurTask() ? "blow" : "tap");
            co_await Seconds(kStrikes);
        }
        ScaleTo(m_breath, kSmall, 0.3f);
        co_await Seconds(kRests);
    }
}

void ForgeActDlg::Strike(const char* clip) {
    constexpr float kFalls = 0.45f;
    At<Object>("view/smithy/host").GetDown<Figure>()->Play(1, clip, false);
    After(m_breath, kFalls, [this] { At<Particles>("view/smithy/sparks").Play(); });
}

// He hiccups a ring of smoke.
void ForgeActDlg::ClickDragon() {
    constexpr float kSeconds = 1.6f;
    constexpr Vec3 kMouth{170, -38}, kAway{60, 130};
    Object* ring = &At<Object>("view/hearth/ring");
    if (Tweens::Running(ring))
        return;
    Sounds::Play("object_tap");
    // The breathing is stopped first, so that the punch starts from full size. The next round of
    // Forge() takes the dragon over again.
    StandStill(*m_dragon);
    PunchScale(m_dragon, 0.1f, 0.4f);
    ring->SetActive(true);
    ring->SetAlpha(1);
    ring->SetLocalScale(0.25f);
    ring->SetLocalPosition(kMouth);
    MoveLocal(ring, kAway, kSeconds);
    ScaleTo(ring, 1, kSeconds);
    FadeTo(ring, 0, kSeconds).SetEase(Ease::InCubic).OnEnd([ring] { ring->SetActive(false); });
}

// The flames of what he forges fly to the points.
void ForgeActDlg::ClickAct() {
    if (Closing() || !Smith().IsOpen())
        return;
    // Both are copied before HandIn(), which draws the next wish and so replaces the points and
    // items in the run.
    const int points = Smith().run->curTask->rewardJf;
    const std::vector<std::string> forged = Smith().Forges();
    if (!Smith().HandIn()) {
        Smith().Find();
        return CloseAction();
    }
    Sounds::Play("gnome_build");
    ShowMade(forged);
    At<Particles>("view/smithy/sparks").Play();
    FlyingReward::FlyGoldItem("forgeIcon", At<Object>("view/gains/in/rewards/points").Position(), points);
    if (Smith().HasToTell())
        CloseAction([] { Stories::Play(ForgeEvent::kFirstWork); });
}
