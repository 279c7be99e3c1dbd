/*
 * Shows the gate, its lion and the visitor board, and plays the opening. Whether the gate is open
 * is never stored here: it follows from the behindTheEar story having been told. The sequel of
 * that story queues a popup, whose opener starts Open on the gate; Open then runs lion, wings,
 * board and guests in a fixed order and ends by asking for the lastPage story. On the first frame
 * the pose that fits the saved state is set without any animation, and an interrupted story is
 * taken up again.
 */
#include "game/maps/zoo/ZooGate.h"

#include <algorithm>
#include <array>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/input/Fingers.h"
#include "engine/sound/Sounds.h"
#include "engine/world/Grid.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemInfo.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooAnimalItem.h"
#include "game/maps/zoo/ZooMainUI.h"
#include "game/maps/zoo/ZooStories.h"
#include "game/story/Stories.h"
#include "game/ui/PopupQueue.h"

COMPONENT(ZooGate, Component);

constexpr float kOpen = 0.16f;  // how much of an open wing is seen
static const Color kRust{0xC0, 0x8A, 0x6A};

static bool IsOpen() { return ZooStories::IsTold(ZooStories::behindTheEar); }

// The board

static std::string Visitors() {
    constexpr int kEverybody = 95596;
    struct Count { int level; const char* visitors; };
    // Sorted from the highest level down, since the first row whose level is reached wins: level
    // 20 passes over 26, 25 and 22 and stops at 18, which gives "31". In rising order everybody
    // from level 2 on would get "1".
    static constexpr Count kCounts[] = {{26, "99"}, {25, "100"}, {22, "64"}, {18, "31"}, {12, "12"}, {9, "6½"}, {6, "0"}, {2, "1"}};
    if (IsOpen())
        return Texts::Of(kEverybody);
    auto now = std::ranges::find_if(kCounts, [](const Count& count) { return RoleData::Instance().ShownLevel() >= count.level; });
    // Below level 2 no row fits.
    return now == std::end(kCounts) ? "0" : now->visitors;
}

void ZooGate::ShowBoard(const std::string& visitors) {
    constexpr int kToday = 95595;
    At<Label>("board/text").SetText(Replace(Texts::Of(kToday), "|param1|", visitors));
}

void ZooGate::ShowVisitors() { ShowBoard(Visitors()); }

// A visit

// Whoever was interrupted on the Great Day hears the rest.
static void TellOn() {
    if (!IsOpen() || Store::Int(Stories::BeingTold()) != 0)
        return;
    // The return leaves after the first untold story, so one is started at a time and lastPage
    // goes before dayAfter.
    for (int story : {ZooStories::lastPage, ZooStories::dayAfter})
        if (!ZooStories::IsTold(story))
            return EventManager::dispatchEvent(EventType::PLAYSTORY, int{story});
}

void ZooGate::OnFirstFrame() {
    constexpr int kRustIsGone = 22;
    EventManager::addEventListener(EventType::ZOOTEXTCHANGE, {this, &ZooGate::OnTextChange});
    Owner().Add<Collider>().SetBox({-0.5f, 1.1f, 1, 1});
    if (!IsOpen() && RoleData::Instance().ShownLevel() < kRustIsGone)
        m_lion->Get<Sprite>()->SetTint(kRust);
    // Zero seconds puts the wings in place at once, for a player who comes back after the opening.
    if (IsOpen())
        Swing(0);
    ShowVisitors();
    TellOn();
}

// The listener must go with the gate, and has to be named by the same object and method as when it
// was added.
void ZooGate::OnDestroy() { EventManager::removeEventListener(EventType::ZOOTEXTCHANGE, {this, &ZooGate::OnTextChange}); }

void ZooGate::LoseRust() {
    // Switching off first makes this a fresh activation even when the child is still active from
    // an earlier tap; SetActive(true) alone would then change nothing.
    m_lion->Find("rust")->SetActive(false);
    m_lion->Find("rust")->SetActive(true);
}

// It sounds hollow.
void ZooGate::OnRelease(const Touch& touch) {
    // While a tween still runs on the lion a tap is dropped, so that punches don't start from a
    // scale that is already distorted.
    if (!IsTap(touch) || Tweens::Running(m_lion))
        return;
    Sounds::Play("zoo_key");
    PunchScale(m_lion, 0.12f, 0.4f);
    if (!IsOpen())
        LoseRust();
}

// The Great Day

void ZooGate::Swing(float seconds) {
    for (const char* wing : {"left", "right"}) {
        auto one = Owner().Find(wing);
        // Multiplying the present scale keeps the sign, so a wing mirrored at -1 goes to -0.16.
        // For the same reason a second call on the same gate would narrow the wings further.
        Vec3 open{one->LocalScale().x * kOpen, 1, 1};
        if (seconds > 0)
            ScaleTo(one, open, seconds).SetEase(Ease::InOutSine);
        else
            one->SetLocalScale(open);
    }
}

Task ZooGate::Open(Ref<Object> show) {
    constexpr int kClicks = 3;
    static constexpr const char* kNumbers[] = {"99", "6½", "12", "31", "64", "100", "1000"};
    auto display = Scene::Find<ZooMainUI>();
    display->Fold(true);
    EventManager::dispatchEvent(EventType::MOVECAMERA, Owner().Position() + Vec3(0, 0.9f));
    co_await Seconds(1.2f);
    for (int click = 0; click < kClicks; ++click) {
        Sounds::Play("zoo_key");
        PunchScale(m_lion, 0.1f, 0.3f);
        co_await Seconds(0.6f);
    }
    Sounds::Play("zoo_roar");
    LoseRust();
    TintTo(m_lion->Get<Sprite>(), {}, 0.8f);
    PunchScale(m_lion, 0.5f, 1.6f);
    for (auto* animal : Scene::FindAll<ZooAnimalItem>())
        animal->LookUp();
    co_await Seconds(1.5f);
    Swing(1.2f);
    for (const char* number : kNumbers) {
        ShowBoard(number);
        co_await Seconds(0.15f);
    }
    // Replaces the last number of the run by what Visitors() gives for the saved state.
    ShowVisitors();
    LetIn();
    co_await Seconds(4);
    display->Fold(false);
    // The popup object may have gone during the waits, so the reference is tested first.
    if (show)
        show->Destroy();
    EventManager::dispatchEvent(EventType::PLAYSTORY, int{ZooStories::lastPage});
}

// Each to the house of the animal that they know
void ZooGate::LetIn() {
    static constexpr std::array kFriends{"prefab_xhm", "prefab_ald", "prefab_bxgz", "prefab_pnc", "prefab_hui", "prefab_juren", "prefab_xfx", "zoo_wolf"};
    std::vector<Vec3> houses;
    for (Object* house : ItemCreateFactory::Shown()->GetItemListByKindType(ItemInfo::ZooObstacle))
        houses.push_back(house->Position());
    // Nearest to the gate first, so the early guests have the shortest ways.
    std::ranges::sort(houses, {}, [this](Vec3 house) { return (house - Owner().Position()).Length(); });
    // The smaller of both counts is the limit: with five houses only the first five figures come.
    // They set out 0.45 seconds apart, so an eighth would start after 3.15.
    for (size_t i = 0; i < std::min(kFriends.size(), houses.size()); ++i)
        Start(Visit(kFriends[i], houses[i], 0.45f * float(i)));
}

// Figure and house are taken by value because the task goes on after LetIn has returned, when
// references to its arguments would be dead.
Task ZooGate::Visit(std::string figure, Vec3 house, float after) {
    constexpr float kHeight = 62, kSpeed = 1.6f, kStep = 0.25f;  // canvas units, world units a second, seconds
    co_await Seconds(after);
    Ref<Object> guest = Object::Create(figure, Owner().Parent());
    auto* body = &guest->Add<Figure>();
    body->SetData(figure);
    body->SetHeight(kHeight);
    body->Play(0, "walk", true);
    Vec3 from = Owner().Position(), to = house + Vec3(-0.7f, -0.8f);
    guest->SetPosition(from);
    guest->SetLocalScale({to.x < from.x ? -1.f : 1.f, 1, 1});
    // Time follows from distance, so all walk equally fast: 4.8 units take 3 seconds.
    float seconds = (to - from).Length() / kSpeed;
    MoveTo(guest, to, seconds).SetEase(Ease::Linear);
    // The tween does the walking; this loop only renews the drawing order on the way, 12 times in
    // 3 seconds. The shorter last wait lets it end together with the walk, and guest is tested
    // after each wait because it may have been destroyed.
    for (float left = seconds; left > 0 && guest; left -= kStep) {
        Cell cell = Grid::At(guest->Position());  // goes behind what stands nearer
        // A larger sum of coordinates is drawn further back: cell (5,4) gets -9 and lies behind
        // (3,4) with -7.
        body->SetOrder(-(cell.x + cell.y));
        co_await Seconds(std::min(kStep, left));
    }
    if (guest)
        body->Play(0, "stand2", true);
}

static const bool s_greatDay = Stories::AddSequel(ZooStories::behindTheEar, [] {
    PopupQueue::OpenDiaogByName("ZooGreatDay", BasePanel::Story, []() -> Object* {
        auto gate = Scene::Find<ZooGate>();
        // Without a gate in the scene nothing is created or played; the next first frame then
        // finds the story told and shows the gate open.
        if (!gate)
            return nullptr;
        Object* show = Object::Create("ZooGreatDay", Scene::Find("Canvas"));
        gate->Start(gate->Open(show));
        return show;
    });
});
