#include "game/ui/Guide.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/input/Fingers.h"
#include "engine/widgets/Button.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SawEnough.h"
#include "game/ui/SideButtons.h"

namespace {
// What the player sees of a step
class GuideMask : public GuideBase {
public:
    void OnHide() override {
        GuideBase::OnHide();
        Owner().Destroy();
    }
    void OnUpdate() override;
    bool TakesPoint(Vec3 world) const override { return !m_carried && GuideBase::TakesPoint(world); }
    void ClickAnywhere() { End(); }

    void Show(Object& thing, const Guide::Step& step);

    std::function<void()> done;

protected:
    void LeadOn() override { End(); }

private:
    void ShowText(const Guide::Step& step, const Object& thing);
    bool Covers(const Object& said, const Object& thing) const;
    void ShowHand(const Object& thing, Vec3 goal);
    void End() {
        m_touch = false;
        Leave();
        done();
    }

    bool m_touch = false, m_anyTouch = false;
    bool m_drops = false, m_carried = false;
};
}
COMPONENT(GuideMask, GuideBase, ClickAnywhere);

void GuideMask::Show(Object& thing, const Guide::Step& step) {
    Guid(&thing, step.hole);
    ShowText(step, thing);
    auto goal = step.dragTo.empty() ? nullptr : Scene::Find(step.dragTo);
    m_drops = goal;
    if (goal || step.dragOnto || step.drag != Vec2())
        ShowHand(thing, goal ? goal->Position() : step.dragOnto ? step.dragOnto() : thing.ToWorld(step.drag));
    else if (step.arrow)
        ShowArrowUI(&thing, step.arrow, step.away);
    const bool anyTouch = step.ends == Guide::AnyTouch, onMap = thing.GetUp<Collider>();
    Owner().Find("anywhere")->SetActive(anyTouch && !onMap);
    m_anyTouch = anyTouch && onMap;
    auto button = step.ends == Guide::Touch ? thing.Get<Button>() : nullptr;
    m_touch = step.ends == Guide::Touch && !button;
    if (button)
        button->clicked.Listen(this, [this] { End(); });
}

// Out of the way of what it is about
void GuideMask::ShowText(const Guide::Step& step, const Object& thing) {
    constexpr float kHigh = 120, kMiddle = -20, kTop = 250, kBottom = -290;
    auto said = Owner().Find("said");
    said->SetActive(step.text != 0);
    said->At<Label>("text").SetText(step.text ? Texts::Of(step.text) : "");
    auto spared = step.spares.empty() ? nullptr : Scene::Find(step.spares);
    if (Owner().ToLocal(thing.Position()).y > kHigh)
        said->SetLocalPosition({0, kMiddle});
    for (float height : {kTop, kBottom})
        if (Covers(*said, thing) || (spared && Covers(*said, *spared)))
            said->SetLocalPosition({0, height});
}

// As far as it matters to a text in the middle of the screen
bool GuideMask::Covers(const Object& said, const Object& thing) const {
    const Vec2 half = thing.Size() * 0.5f, low = Owner().ToLocal(thing.ToWorld(-half)), high = Owner().ToLocal(thing.ToWorld(half));
    const Vec3 at = said.LocalPosition();
    return low.x < at.x + said.Size().x / 2 && high.x > at.x - said.Size().x / 2 && low.y < at.y + said.Size().y / 2
        && high.y > at.y - said.Size().y / 2;
}

void GuideMask::ShowHand(const Object& thing, Vec3 goal) {
    auto hand = Owner().Find("hand");
    Vec2 start = Owner().ToLocal(thing.Position()), end = Owner().ToLocal(goal);
    hand->SetActive(true);
    hand->SetLocalPosition(start);
    Sequence::On(hand).Append(MoveLocal(hand, end, 1)).Wait(0.3f).SetLoops(-1);
}

// Whoever carries the thing sees, and reaches, where it is to be dropped. The thing has had its touch already, and a button
// tells itself whether it has heard it. What any touch ends goes with that of a thing on the map, too, which has answered it.
void GuideMask::OnUpdate() {
    const bool carried = m_drops && Touches::Count() > 0 && (m_carried || InHole(Touches::At(0).world));
    if (std::exchange(m_carried, carried) != carried)
        Fade(!carried);
    for (int i = 0; i < Touches::Count(); ++i) {
        const ::Touch& touch = Touches::At(i);
        const bool isMine = !touch.over || touch.over == &Owner();
        const bool isHeard = touch.phase == Phase::Ended && !touch.tooMany;
        if (isHeard && ((m_anyTouch && isMine && !HasLain(touch)) || (m_touch && !touch.strayed && InHole(touch.world))))
            return End();
    }
    GuideBase::OnUpdate();
}

// Looks for the thing of a guide's step until it can be shown. It is there only while a guide is under way.
class GuideLead : public Component {
public:
    void Follow(Guide& guide) {
        m_guide = &guide;
        m_looking = Start(Look());
    }
    bool Follows(const Guide& guide) const { return m_guide == &guide && m_looking.Running(); }

private:
    Task Look();
    void TryToShow();
    bool IsStill(const Object& thing);
    void Show(int at, Object& thing, BaseDialog* dialog);
    void GoBack();

    Guide* m_guide = nullptr;
    Ref<Object> m_mask;
    Ref<PopupQueue> m_popups;
    int m_shown = 0;  // the step that it is about
    int m_from = -1;  // the last mark before what was shown since one went back there
    TaskRef m_looking;
    Vec2 m_place;       // of the thing, in the frame before
    int m_still = 0;    // for how many frames it has been there
    double m_idle = 0;  // since when the map has been free without anything to show
};
COMPONENT(GuideLead, Component);

constexpr double kNobodyComes = 1.5;  // then whoever has gone back to the map begins again from there

Task GuideLead::Look() {
    m_idle = Clock::Time();
    m_popups = Scene::Find<PopupQueue>();
    while (m_guide->IsUnderWay()) {
        // It was done without a touch of the mask, or is out of reach.
        if (m_mask && (m_guide->m_at > m_shown || m_mask->Get<GuideMask>()->HasLetGo()))
            m_mask->Get<GuideMask>()->Leave();
        if (m_mask)
            m_idle = Clock::Time();
        else
            TryToShow();
        co_await NextFrame();
    }
    if (m_mask)
        m_mask->Get<GuideMask>()->Leave();
}

// None as long as it is out of sight.
static Object* ThingOf(const Guide::Step& step) {
    auto thing = step.find ? step.find() : Scene::Find(step.target);
    return thing && thing->Shown() && View::Shows(thing->Position()) ? thing.Get() : nullptr;
}

// Neither the thing nor the camera moves any more, or begins to: what was asked to move in a frame is seen to in the next but one.
bool GuideLead::IsStill(const Object& thing) {
    constexpr int kFrames = 3;
    Vec2 place = Owner().ToLocal(thing.Position());
    m_still = std::exchange(m_place, place) == place ? m_still + 1 : 0;
    return m_still >= kFrames;
}

// Who has found the way without being led is picked up further on. What waits to show itself on the map comes first.
void GuideLead::TryToShow() {
    const auto& steps = m_guide->m_steps;
    bool free = !PopupQueue::MapCovered() && Touches::Count() == 0 && !SawEnough() && (!m_popups || m_popups->DliListIsNull());
    for (int at = m_guide->m_at; at < int(steps.size()) && (at == m_guide->m_at || steps[size_t(at)].mark == 0); ++at)
        if (Object* thing = ThingOf(steps[size_t(at)])) {
            auto dialog = thing->GetUp<BaseDialog>();
            if (dialog ? !dialog->Closing() && !PopupQueue::IsCovered(*thing) : free)
                return Show(at, *thing, dialog.Get());
        }
    if (!free)
        m_idle = Clock::Time();
    else if (Clock::Time() - m_idle > kNobodyComes)
        GoBack();
}

static std::map<std::pair<const Guide*, int>, int>& TimesLeft() {
    static std::map<std::pair<const Guide*, int>, int> times;  // by the guide and the step with the mark
    return times;
}

// What was pointed out twice, and left both times, counts as told: who doesn't want the lesson isn't led there for ever.
void GuideLead::GoBack() {
    constexpr int kEnough = 2;
    const auto& steps = m_guide->m_steps;
    const int begins = m_guide->m_at = m_guide->LastMarked();
    if (std::exchange(m_from, -1) == begins && steps[size_t(begins)].mark != 0 && ++TimesLeft()[{m_guide, begins}] == kEnough)
        m_guide->GoTo(int(steps.size()));
}

void GuideLead::Show(int at, Object& thing, BaseDialog* dialog) {
    if (thing.WorldScale().x == 0)
        SideButtons::Reveal(&thing);
    if (!IsStill(thing) || thing.WorldScale().x == 0)
        return;
    m_guide->m_at = m_shown = at;
    m_from = m_guide->LastMarked();
    m_mask = Layouts::Create("guideMask", dialog ? &dialog->Owner() : Scene::Find("Canvas").Get());
    auto mask = m_mask->Get<GuideMask>();
    mask->done = [guide = m_guide, at] { guide->Done(at); };
    mask->Show(thing, m_guide->m_steps[size_t(at)]);
}

// The table

static std::vector<Ref<Guide>>& All() {
    static std::vector<Ref<Guide>> guides;
    return guides;
}

Guide::Guide(Memory memory, std::function<bool()> goes, std::vector<Step> steps)
    : m_memory(std::move(memory)), m_goes(std::move(goes)), m_steps(std::move(steps)) {
    All().push_back(this);
}

// The next player begins where their own memory says.
void Guide::ForgetPlayer() {
    TimesLeft().clear();
    for (const Ref<Guide>& guide : All())
        if (guide)
            guide->m_at = -1;
}
static const bool s_forgets = (Hooks::playerChanged.Add(Guide::ForgetPlayer), true);

Guide::Memory Guide::Kept(std::string key) {
    return {[key] { return Store::Int(key); }, [key](int mark) { Store::SetInt(key, mark); }};
}

void Guide::Begin() {
    if (m_memory.read() == 0)
        GoTo(0);
    else
        GoOn();
}

bool Guide::Leads() const {
    auto canvas = Scene::Find("Canvas");
    return canvas && std::ranges::any_of(canvas->AllDown<GuideLead>(), [this](const GuideLead* lead) { return lead->Follows(*this); });
}

void Guide::GoOn() {
    if (Leads())
        return;
    int mark = m_memory.read();
    auto step = std::ranges::find_if(m_steps, [=](const Step& step) { return mark != 0 && step.mark == mark; });
    m_at = step == m_steps.end() ? -1 : int(step - m_steps.begin());
    Lead();
}

void Guide::Done(int step) {
    if (m_at >= 0 && m_at <= step)
        GoTo(step + 1);
}

// Beyond the last mark lies the end.
int Guide::Over() const { return std::ranges::max(m_steps, {}, &Step::mark).mark + 1; }

void Guide::GoTo(int step) {
    bool over = step == int(m_steps.size());
    m_at = over ? -1 : step;
    if (int mark = over ? Over() : m_steps[size_t(step)].mark)
        m_memory.write(mark);
    Lead();
}

int Guide::LastMarked() const {
    int at = m_at;
    while (at > 0 && m_steps[size_t(at)].mark == 0)
        --at;
    return at;
}

void Guide::Lead() {
    auto canvas = Scene::Find("Canvas");
    if (canvas && IsUnderWay() && !Leads())
        canvas->Add<GuideLead>().Follow(*this);
}
