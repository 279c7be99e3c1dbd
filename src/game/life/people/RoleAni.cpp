/*
 * Keeps a figure moving without end. LoadAni dresses it and plays the friend's first clip; when a
 * clip ends, Go passes its name to the friend's habit function, which answers with the next one.
 * The habit functions keep no state themselves: what has to outlast a clip, such as the repeats
 * still left, is in the Mood that the caller hands in. HabitsOf finds the function by the friend's
 * id. OnCreate has to run before the other methods that play something, since it finds the figure
 * for them.
 */
#include "game/life/people/RoleAni.h"

#include <map>

#include "engine/anim/Clips.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "game/core/CommonUtils.h"

COMPONENT(RoleAni, Component, BeGlad, Greet);
SETTINGS(RoleAni, room);

using Act = const char*;
using Mood = RoleAni::Mood;

static bool Chance(int percent) { return Random::Range(0, 100) < percent; }

namespace {
struct Share {
    int weight;
    Act act;
};
}
// Takes the weights off a random number until it falls below zero. With 60, 10 and 10, a draw of
// 65 leaves 5 and then -5, so the second act is taken. The weights needn't add up to 100.
static Act Pick(std::initializer_list<Share> shares) {
    int sum = 0;
    for (const Share& share : shares)
        sum += share.weight;
    int at = Random::Range(0, sum);
    for (const Share& share : shares)
        if ((at -= share.weight) < 0)
            return share.act;
    return "";
}

static Act LittleRed(Mood&, const std::string&) {
    return Pick({{60, "1stand"}, {10, "2kaiqiang"}, {10, "3dazhaohu"}, {10, "4bukaixin"}, {10, "5kaixin"}});
}

// Plays for a while, is gone for a moment, and is back.
static Act Alice(Mood& mood, const std::string& done) {
    if (done == "shou1")
        return "shou2";
    if (done == "shou2")
        return "chuxian1";
    if (done == "chuxian1")
        return "stand1";
    if (mood.step == 1) {
        mood = {};
        return "shou1";
    }
    // The limit is drawn anew at each call: the first five calls after a reset stay here, and from
    // the sixth on each one may end the stay.
    if (++mood.left < Random::Range(6, 10))
        return Pick({{26, "stand1"}, {25, "stand2"}, {49, "shaizi"}});
    // One more stand1; when it ends, step 1 leads through shou1, shou2 and chuxian1 back to
    // stand1.
    mood.step = 1;
    return "stand1";
}

// Sweeps the house from one end to the other.
static Act SnowWhite(Mood& mood, const std::string& done) {
    static const std::map<std::string, Act> kThen{{"stand4", "stand5"}, {"stand1", "stand3"}, {"stand7", "stand4"}};
    // Keeps which end was reached last, 1 for stand3 and 0 for stand5. stand8 may follow either,
    // and its name alone can't tell where to go on.
    if (done == "stand5" || done == "stand3")
        mood.step = done == "stand3";
    if (done == "stand5")
        return Pick({{30, "stand8"}, {71, "stand1"}});
    if (done == "stand3")
        return Pick({{30, "stand8"}, {71, "stand6"}});
    if (done == "stand8")
        return mood.step == 1 ? "stand6" : "stand1";
    if (done == "stand6")
        return Pick({{50, "stand7"}, {51, "stand4"}});
    // These have just one follower. A name that isn't known here, such as greet, leads to stand4.
    auto then = kThen.find(done);
    return then == kThen.end() ? "stand4" : then->second;
}

// Looks about four times, then brings in the harvest.
static Act Jack(Mood& mood, const std::string& done) {
    if (done == "stand5")
        return "shouhuo";
    if (done == "shouhuo") {
        mood.step = 5;
        return "stand6";
    }
    // shouhuo has set step to 5, so stand6 plays twice: its first end finds 5, its second finds 6.
    if (done == "stand6")
        return mood.step++ == 5 ? "stand6" : "stand7";
    if (done == "stand7") {
        mood.step = 0;
        return "stand8";
    }
    // Four looks raise step from 0 to 4; the fifth call finds 4 and goes on to stand5.
    return mood.step++ < 4 ? Pick({{25, "stand1"}, {25, "stand2"}, {25, "stand3"}, {25, "stand4"}}) : "stand5";
}

static Act Mermaid(Mood& mood, const std::string& done) {
    // left counts the repeats after the first a1: drawn as 2, it lets a1 play three times before
    // another clip comes.
    if (done == "a1")
        return mood.left-- > 0 ? "a1" : Pick({{40, "a2"}, {20, "a3"}, {10, "a4"}, {30, "a5"}});
    if (done == "a2" && Chance(50))
        return "a3";
    mood.left = Random::Range(1, 4);
    return "a1";
}

static Act RobinHood(Mood&, const std::string&) {
    return Pick({{1, "stand1"}, {1, "stand2"}, {1, "stand3"}, {1, "stand4"}, {1, "stand5"}, {1, "stand6"}, {1, "stand7"}});
}

static Act Cinderella(Mood&, const std::string&) {
    return Pick({{20, "a1"}, {20, "a2"}, {16, "a3"}, {12, "a4"}, {12, "a5"}, {10, "a6"}});
}

// Falls asleep, and wakes up again.
static Act SleepingBeauty(Mood&, const std::string& done) {
    if (done == "stand4")
        return "stand5";
    if (done == "stand5")
        return "stand6";
    return Pick({{1, "kaixin"}, {1, "stand1"}, {1, "stand2"}, {1, "stand3"}, {1, "stand4"}});
}

// Pick returns text, so the number of rounds is drawn as a digit and turned into a number: '2' -
// '0' is 2. The a2 that begins now is one of them.
static Act Drill(Mood& mood) {
    mood.left = Pick({{30, "1"}, {31, "2"}, {29, "3"}})[0] - '0';
    return "a2";
}

static Act Mulan(Mood& mood, const std::string& done) {
    if (done == "b") {
        mood.step = Chance(50) ? 1 : 2;
        return "a5";
    }
    // With left at 3, two repeats bring it down to 1, and a2 has played three times.
    if (done == "a2" && mood.left > 1) {
        --mood.left;
        return "a2";
    }
    if (done == "a2")
        return Chance(50) ? "a3" : "a1";
    if (done == "a3")
        return "a4";
    if (done == "a4")
        return Chance(50) ? Drill(mood) : "a1";
    // step is cleared on the way, so a5 is repeated once at most.
    if (done == "a5" && std::exchange(mood.step, 0) == 2)
        return "a5";
    Act next = done == "a5" ? Pick({{1, "a1"}, {1, "a2"}, {1, "a3"}}) : Pick({{20, "a2"}, {20, "a3"}, {60, "b"}});
    // Compares the text, not the pointers. A new a2 has to come through Drill, or left would still
    // hold an old count.
    return next == std::string("a2") ? Drill(mood) : next;
}

static Act Swan(Mood&, const std::string&) { return Pick({{20, "a1"}, {20, "a2"}, {20, "a3"}, {14, "a4"}, {26, "a5"}}); }

// Two or three small motions between the great ones
static Act SnowQueen(Mood& mood, const std::string& done) {
    bool small = done == "stand1" || done == "stand3";
    if (small && mood.left < 1)
        return Pick({{33, "stand2"}, {33, "stand4"}, {34, "stand5"}});
    // Any other clip, greet included, starts a new count. Drawn as 2, left falls to 1 and 0, and
    // after the second small motion a great one follows.
    if (!small)
        mood.left = Random::Range(2, 4);
    --mood.left;
    return Chance(50) ? "stand1" : "stand3";
}

static Act FrogPrince(Mood& mood, const std::string& done) {
    bool over = done == "a4" || mood.left < 1;
    // a4 waits until the count is used up, and its own end skips this draw, so it never follows
    // itself.
    if (done != "a4" && over && Chance(20))
        return "a4";
    if (over)
        mood.left = Random::Range(1, 3);
    --mood.left;
    return Pick({{1, "a1"}, {1, "a2"}, {1, "a3"}, {1, "a5"}});
}

static Act Pinocchio(Mood& mood, const std::string& done) {
    if (done == "a1" && mood.left < 1)
        return Pick({{1, "a2"}, {1, "a3"}, {1, "a4"}, {1, "a5"}});
    // left is the number of times a1 plays before one of the others: drawn as 2, twice.
    if (done != "a1")
        mood.left = Random::Range(1, 3);
    --mood.left;
    return "a1";
}

static Act Rapunzel(Mood&, const std::string& done) {
    // a5 is reached from a4 alone.
    return done == "a4" && Chance(50) ? "a5" : Pick({{40, "a1"}, {20, "a2"}, {20, "a3"}, {20, "a4"}});
}

namespace {
struct Habits {
    Act first;
    Act (*next)(Mood& mood, const std::string& done);
    float height = 1;  // in a person's room
};
}
// The table lives as long as the program, so the reference stays valid. An unknown id gets the
// habits of "51".
static const Habits& HabitsOf(const std::string& roleId) {
    static const std::map<std::string, Habits> kAll{
        {"10", {"5kaixin", LittleRed}}, {"20", {"chuxian2", Alice}}, {"30", {"stand4", SnowWhite}}, {"40", {"stand3", Jack}},
        {"50", {"a5", Mermaid}}, {"51", {"stand1", RobinHood}}, {"52", {"a4", Cinderella}}, {"53", {"kaixin", SleepingBeauty}},
        {"54", {"a1", Mulan}}, {"55", {"a2", Swan, 0.68f}}, {"56", {"stand5", SnowQueen}}, {"57", {"a4", FrogPrince}},
        {"58", {"a2", Pinocchio}}, {"59", {"a2", Rapunzel}}};
    auto habits = kAll.find(roleId);
    return habits == kAll.end() ? kAll.at("51") : habits->second;
}

const char* RoleAni::FirstOf(const std::string& roleId) { return HabitsOf(roleId).first; }

const char* RoleAni::Next(const std::string& roleId, Mood& mood, const std::string& done) {
    return HabitsOf(roleId).next(mood, done);
}

void RoleAni::OnCreate() { m_figure = Owner().Get<Figure>(); }

static std::string LooksOf(const std::string& roleId) {
    std::string worn = RoleAni::costume(roleId);
    return worn.empty() ? CommonUtils::LoadRoleSpineAni(roleId) : worn;
}

void RoleAni::LoadAni(const std::string& roleId, const std::string& triedOn) {
    m_roleId = roleId;
    m_looks = triedOn.empty() ? LooksOf(roleId) : triedOn;
    m_figure->SetData(m_looks);
    // A room of 100 makes friend 55 68 high and the others 100.
    if (room > 0)
        m_figure->SetHeight(room * HabitsOf(roleId).height);
    // LoadAni runs again at each change of costume; without this, one clip's end would call Go
    // more than once.
    m_figure->ForgetListeners();
    m_figure->OnClipEnd(this, [this](const std::string& done) { Go(done); });
    m_figure->Play(0, FirstOf(roleId), false);
}

void RoleAni::BeGlad(const std::string& roleId) {
    isGlad = true;
    LoadAni(roleId);
}

// The habit has already moved the mood on when a sad clip is replaced by the first one, and the
// next call gets the name of the clip that was really played. Each clip a habit can name has to be
// in the figure, as the result of Find is used directly.
void RoleAni::Go(const std::string& done) {
    Act next = Next(m_roleId, m_mood, done);
    bool isSad = Clips::Find(*Clips::Figure(m_looks), next)->mood == "sad";
    m_figure->Play(0, isGlad && isSad ? FirstOf(m_roleId) : next, false);
}

// When it ends, Go is called with "greet", and the habit picks up from there.
void RoleAni::Greet() { m_figure->Play(0, "greet", false); }
