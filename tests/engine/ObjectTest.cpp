/*
 * Checks the life of objects and components: when their steps run, who is found, who hears a
 * message, and what tasks do. Probe writes its steps into s_steps as "name.step ", and a test
 * compares the whole text, so both the order and anything extra count. Time passes through Frame
 * alone, which runs the parts of a frame in a fixed order. SetUp resets the clock and the text,
 * and TearDown clears the scene, since all of these are shared.
 */
#include <gtest/gtest.h>

#include <future>

#include "engine/core/Beside.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"

static std::string s_steps;

namespace {
class Probe : public Component {
public:
    void OnCreate() override { Note("create"); }
    void OnShow() override { Note("show"); }
    void OnFirstFrame() override { Note("first"); }
    void OnUpdate() override { Note("update"); }
    void OnHide() override { Note("hide"); }
    void OnDestroy() override { Note("destroy"); }
    void Take(int number) { Note("take" + std::to_string(number)); }
    void Note(const std::string& step) { s_steps += Owner().Name() + "." + step + " "; }

    // Child needs an object that is being filled, so a Probe made by itself throws; the last test
    // counts on it.
    Ref<Object> m_leaf = Child("leaf");
    Ref<Probe> other;
};
}
// Take is listed so that Send can reach it by name.
COMPONENT(Probe, Component, Take);

namespace {
class Worker : public Component {
public:
    // The first part runs inside Start, up to the first co_await; with 0 times there is none, and
    // the task has ended before Start returns.
    Task Count(int times) {
        for (int i = 0; i < times; ++i) {
            ++done;
            co_await Seconds(1);
        }
        finished = true;
    }
    Task Listen(std::shared_future<int> told) {
        // The wait for the future happens on another thread, because get() blocks until the value
        // is set.
        Beside listening([](const std::shared_future<int>& voice) { return voice.get(); }, told);
        done = co_await listening;
    }
    Task StopItself() {
        // own is set when Start has returned, so the task must wait a frame before it can stop
        // itself.
        co_await NextFrame();
        own.Stop();
        ++done;
        // The task ends at this wait: done gets its 1, and the 100 isn't reached.
        co_await NextFrame();
        done = 100;
    }
    int done = 0;
    bool finished = false;
    TaskRef own;
};
}
COMPONENT(Worker, Component);

static std::string Steps() { return std::exchange(s_steps, ""); }

// First frames run before the updates and removals come last, so an object destroyed before a
// frame still gets its update in it.
static void Frame() {
    Clock::Step(1 / 60.f);
    Scene::RunFirstFrames();
    Scene::RunUpdates();
    Tasks::Step();
    Scene::RunLateUpdates();
    Scene::RunRemovals();
}

namespace {
class ObjectTest : public testing::Test {
protected:
    void SetUp() override {
        Clock::Reset();
        s_steps.clear();
    }
    void TearDown() override { Scene::Clear(); }

    // a ── b, built unseen; b may start hidden.
    static Object* Pair(bool childActive) {
        // Nothing is noted while the pair is detached; the Attach to the scene at the end sets off
        // create and show, a before b.
        auto a = Object::Detached("a");
        auto b = Object::Detached("b");
        b->SetActive(childActive);
        Object::Attach(std::move(b), a.get())->Add<Probe>();
        a->Add<Probe>();
        return Object::Attach(std::move(a), nullptr);
    }
};
}

TEST_F(ObjectTest, StepsRunInOrderAndHiddenOnesWait) {
    Object* a = Pair(false);
    EXPECT_EQ(Steps(), "a.create a.show ");
    Frame();
    EXPECT_EQ(Steps(), "a.first a.update ");

    a->Find("b")->SetActive(true);
    EXPECT_EQ(Steps(), "b.create b.show ");
    // No frame has passed since b was shown, so its first frame is still to come after the hiding.
    a->SetActive(false);
    a->SetActive(true);
    EXPECT_EQ(Steps(), "a.hide b.hide a.show b.show ") << "only the enable step repeats";
    Frame();
    EXPECT_EQ(Steps(), "b.first a.update b.update ");

    a->Destroy();
    EXPECT_EQ(Steps(), "") << "destroying waits for the frame's end";
    Frame();
    EXPECT_EQ(Steps(), "a.update b.update a.hide b.hide a.destroy b.destroy ");
}

TEST_F(ObjectTest, DestroyedObjectsCannotBeFoundButLiveToTheFramesEnd) {
    Object* a = Pair(true);
    Ref<Object> b = a->Find("b");
    ASSERT_EQ(Scene::Find("b"), b.Get());
    b->Destroy();
    EXPECT_EQ(Scene::Find("b"), nullptr);
    EXPECT_EQ(Scene::Find("/a/b"), nullptr);
    EXPECT_EQ(a->ChildCount(), 0);
    Steps();
    // Until the frame ends b still has its parent and can be used, but messages don't reach it.
    b->Send("Take", 1);
    EXPECT_EQ(Steps(), "");
    EXPECT_EQ(b->Parent(), a);
    Frame();
    EXPECT_FALSE(b);
    EXPECT_THROW(b->Name(), GoneError);
}

TEST_F(ObjectTest, WhoUsesWhatASearchHasntFoundHearsWhatWasMissingAndWhere) {
    auto errorOf = [](auto use) -> std::string {
        try {
            use();
        } catch (const GoneError& error) {
            return error.what();
        }
        return "none";
    };
    Object* a = Pair(true);
    Sought<Object> button = a->Find("b/" + std::string(40, 'x'));
    EXPECT_FALSE(button);
    EXPECT_EQ(errorOf([&] { button->SetActive(false); }), "/a has no \"b/" + std::string(40, 'x') + "\"");
    EXPECT_EQ(errorOf([&] { a->Find("b")->GetUp<Worker>()->done = 1; }), "/a/b has no Worker");
    EXPECT_EQ(errorOf([] { Scene::Find("shop")->Destroy(); }), "the scene has no \"shop\"");
    EXPECT_EQ(errorOf([&] { a->SetParent(Scene::Find("shop")); }), "the scene has no \"shop\"") << "nor is none handed on";
    EXPECT_EQ(errorOf([&] { a->ChildAt(1)->Destroy(); }), "/a has no \"child 1\"");
    EXPECT_EQ(errorOf([&] { a->At<Worker>("b").done = 1; }), "/a/b has no Worker");
    EXPECT_EQ(errorOf([&] { PartOf<Probe>(a->Find("door"))->Take(1); }), "/a has no Probe \"door\"");
    EXPECT_EQ(a->Find("door").Get(), nullptr) << "but to whom it is all the same";
    EXPECT_EQ(errorOf([&] { a->At<Probe>("b").Take(1); }), "none");
    EXPECT_TRUE(Value(a->Find("b")).Is<Object*>()) << "a message carries the object, not the search";

    Sought<Object> b = a->Find("b");
    Sought<Probe> probe = b->Get<Probe>();
    b->Destroy();
    Frame();
    EXPECT_FALSE(b) << "it can be kept";
    EXPECT_EQ(errorOf([&] { b->SetActive(false); }), "/a has no \"b\" any more");
    a->Destroy();
    Frame();
    EXPECT_EQ(errorOf([&] { b->SetActive(false); }), "used an object that is missing or gone") << "nor is there an a";
    EXPECT_EQ(errorOf([&] { probe->Take(1); }), "used a Probe that is missing or gone");
}

TEST_F(ObjectTest, SearchSeesActiveObjectsAndChildPathsSeeAll) {
    Object* a = Pair(false);
    EXPECT_EQ(Scene::Find("b"), nullptr);
    EXPECT_EQ(Scene::Find("a/b"), nullptr);
    ASSERT_NE(a->Find("b"), nullptr);
    Object* second = Object::Create("a");
    EXPECT_EQ(Scene::Find("a"), a);
    second->SetFirst();
    EXPECT_EQ(Scene::Find("a"), second) << "the first in tree order wins";
    EXPECT_EQ(a->Find("b/none/deeper"), nullptr);
}

namespace {
// Not a component itself: the search goes by any class that a component also has.
struct Marker {
    virtual ~Marker() = default;
};
class MarkedProbe : public Probe, public Marker {};
}

TEST_F(ObjectTest, SearchByClassSeesWhatIsShownInTheOrderOfTheTree) {
    auto found = [] {
        std::string names;
        for (Probe* probe : Scene::FindAll<Probe>())
            names += probe->Owner().Name();
        return names;
    };
    EXPECT_EQ(Scene::Find<Marker>(), nullptr);
    Object* a = Pair(true);
    auto& marked = Object::Create("c")->Add<MarkedProbe>();
    // Not attached, so it is in no tree and "d" must not appear.
    auto unseen = Object::Detached("d");
    unseen->Add<Probe>();
    EXPECT_EQ(found(), "abc");
    EXPECT_EQ(Scene::Find<Marker>(), &marked);
    marked.Owner().SetFirst();
    EXPECT_EQ(found(), "cab");
    a->Find("b")->SetActive(false);
    EXPECT_EQ(found(), "ca");
    a->Find("b")->SetActive(true);
    a->Destroy();
    EXPECT_EQ(found(), "c") << "nothing of what is leaving";
    marked.Owner().Remove(marked);
    EXPECT_EQ(Scene::Find<Probe>(), nullptr);
    EXPECT_EQ(Scene::Find<Marker>(), nullptr);
}

TEST_F(ObjectTest, MessagesReachOneObjectUpwardsAndDownwards) {
    Object* a = Pair(true);
    auto b = a->Find("b");
    Steps();
    // The text "7" becomes the int that Take wants; a Vec2 further down can't, and that gives a
    // warning.
    a->Send("Take", "7");
    EXPECT_EQ(Steps(), "a.take7 ");
    b->SetActive(false);
    Steps();
    // Sent to b, hidden as it is, the message arrives; SendDown passes hidden objects by.
    b->SendUp("Take", 2);
    EXPECT_EQ(Steps(), "b.take2 a.take2 ");
    a->SendDown("Take", 3);
    EXPECT_EQ(Steps(), "a.take3 ") << "hidden receivers get nothing";
    int warnings = WarningCount();
    a->Send("take", 1);
    EXPECT_EQ(WarningCount(), warnings) << "no receiver is silence";
    a->Send("Take", Vec2(1, 2));
    EXPECT_EQ(WarningCount(), warnings + 1) << "a wrong argument is told, and the frame goes on";
}

TEST_F(ObjectTest, CopiesTurnTheirInnerReferencesToThemselves) {
    Object* a = Pair(false);
    Object* outside = Object::Create("outside");
    outside->Add<Probe>();
    // One reference stays inside the copied tree and one leads out of it: in the copy the first
    // must lead to the copy's own b, the second still to outside.
    a->Get<Probe>()->other = a->Find("b")->Get<Probe>();
    a->At<Probe>("b").other = outside->Get<Probe>();

    Object* copy = a->Copy();
    EXPECT_NE(copy->Name(), a->Name());
    EXPECT_EQ(copy->Get<Probe>()->other, copy->Find("b")->Get<Probe>());
    EXPECT_EQ(copy->At<Probe>("b").other, outside->Get<Probe>());
    EXPECT_FALSE(copy->Find("b")->Shown());
    EXPECT_EQ(a->CopyLook()->Get<Probe>(), nullptr);
}

TEST_F(ObjectTest, ReparentingKeepsTheWorldPlaceUnlessToldOtherwise) {
    Object* canvas = Object::Create("canvas");
    canvas->SetLocalScale(0.01f);
    canvas->SetLocalPosition({3, 1});
    Object* icon = Object::Create("icon", canvas);
    icon->SetLocalPosition({100, 0});
    icon->SetLocalScale({-1, 1, 1});
    icon->SetParent(nullptr);
    // 3 + 100 * 0.01 = 4. The mirroring stays in the scale as -0.01 and doesn't turn into a
    // rotation of 180.
    EXPECT_NEAR(icon->Position().x, 4, 1e-5);
    EXPECT_NEAR(icon->LocalScale().x, -0.01, 1e-6);
    EXPECT_NEAR(icon->LocalRotation(), 0, 1e-4);
    icon->SetParent(canvas, false);
    // With false the local place 4 is kept, and 3 + 4 * 0.01 = 3.04.
    EXPECT_NEAR(icon->Position().x, 3.04, 1e-5);
}

TEST_F(ObjectTest, WidgetsFollowTheirAnchorsWhenTheParentGrows) {
    Object* panel = Object::Create("panel");
    panel->SetSize({100, 100});
    Object* corner = Object::Create("corner", panel);
    corner->SetSize({10, 10});
    // Both anchors are at the right edge, which moves from 50 to 100 as the panel widens, so 40
    // becomes 90.
    corner->SetAnchors({1, 1}, {1, 1});
    corner->SetLocalPosition({40, 40});
    Object* bar = Object::Create("bar", panel);
    bar->SetSize({80, 10});
    // The anchors span the width, so the bar grows by the same 100, from 80 to 180.
    bar->SetAnchors({0, 0}, {1, 0});
    panel->SetSize({200, 100});
    EXPECT_EQ(corner->LocalPosition(), Vec3(90, 40));
    EXPECT_EQ(bar->Size(), Vec2(180, 10));
}

TEST_F(ObjectTest, ScenesChangeWholeAndKeepWhatIsKept) {
    Scene::SetBuilder([](const std::string& name) { Object::Create(name)->Add<Probe>(); });
    Scene::Keep(*Object::Create("tips"));
    Scene::Load("one");
    Frame();
    Scene::Load("two");
    EXPECT_NE(Scene::Find("one"), nullptr);
    Steps();
    Frame();
    // The change waits for the end of the frame: one still gets its first frame and update, then
    // goes, and two is made.
    EXPECT_EQ(Steps(), "one.first one.update one.hide one.destroy two.create two.show ");
    EXPECT_EQ(Scene::Find("one"), nullptr);
    EXPECT_NE(Scene::Find("tips"), nullptr);
}

// Tasks

TEST_F(ObjectTest, TasksRunAtOnceWaitAndEndWhenTheirObjectIsHidden) {
    Object* object = Object::Create("worker");
    Worker& worker = object->Add<Worker>();
    TaskRef task = worker.Start(worker.Count(2));
    EXPECT_EQ(worker.done, 1);
    // One second is 60 frames, so the second round comes with the 60th and not before.
    for (int i = 0; i < 59; ++i)
        Frame();
    EXPECT_EQ(worker.done, 1);
    Frame();
    EXPECT_EQ(worker.done, 2);
    // Hiding ends the task for good; showing the object again doesn't resume it.
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_FALSE(task.Running());
    for (int i = 0; i < 120; ++i)
        Frame();
    EXPECT_FALSE(worker.finished);
    EXPECT_FALSE(worker.Start(worker.Count(0)).Running()) << "it ended inside the call";

    worker.own = worker.Start(worker.StopItself());
    worker.done = 0;
    for (int i = 0; i < 4; ++i)
        Frame();
    EXPECT_EQ(worker.done, 1) << "a task that stops itself finishes its current part";
    EXPECT_EQ(Tasks::Count(), 0);
}

TEST_F(ObjectTest, FramesGoOnWhileAThreadWorksForATask) {
    Worker& worker = Object::Create("worker")->Add<Worker>();
    std::promise<int> telling;
    TaskRef task = worker.Start(worker.Listen(telling.get_future().share()));
    Frame();
    Frame();
    EXPECT_EQ(worker.done, 0);
    EXPECT_EQ(BesideFrames::Count(), 1);
    telling.set_value(7);
    while (task.Running())
        Frame();
    EXPECT_EQ(worker.done, 7);
    EXPECT_EQ(BesideFrames::Count(), 0);
}

TEST_F(ObjectTest, ARemovedComponentTakesItsOwnTasksAlong) {
    Object* object = Object::Create("workers");
    Worker& first = object->Add<Worker>();
    Worker& second = object->Add<Worker>();
    // Both workers sit on one object, so a task must know its component and not just its object.
    TaskRef ended = first.Start(first.Count(2)), goesOn = second.Start(second.Count(2));
    object->Remove(first);
    EXPECT_FALSE(ended.Running());
    EXPECT_TRUE(goesOn.Running());
}

// What throws

namespace {
class Careless : public Component {
public:
    Careless() = default;
    // Throws when the base and m_leaf are already built, so the copy fails half made.
    Careless(const Careless& other) : Component(other), m_leaf(other.m_leaf) { throw std::runtime_error("no copy"); }
    void OnChildren() override { throw std::runtime_error("no child"); }

private:
    Ref<Object> m_leaf = Child("leaf");
};
}
COMPONENT(Careless, Component);

TEST_F(ObjectTest, AParentThatThrowsKeepsNoChildAlive) {
    Object* parent = Object::Create("parent");
    parent->Add<Careless>();
    Ref<Object> child = Object::Create("leaf", parent);
    // OnChildren of the parent throws, and the child must still be gone once the frame ends.
    child->Destroy();
    Frame();
    EXPECT_FALSE(child);
}

TEST_F(ObjectTest, ACopyThatThrowsLeavesNoTrace) {
    Object* model = Object::Create("model");
    Object::Create("leaf", model);
    model->Add<Careless>();
    EXPECT_THROW(model->Copy(), std::runtime_error);
    // After the failed copy no object may count as being filled, or this Probe would take a
    // leftover for its owner.
    EXPECT_THROW(Probe(), std::logic_error) << "no object is being filled any more";
}
