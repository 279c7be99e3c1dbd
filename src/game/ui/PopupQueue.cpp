#include "game/ui/PopupQueue.h"

#include <algorithm>
#include <limits>
#include <map>
#include <optional>

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/core/Registry.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/View.h"
#include "engine/input/Rest.h"
#include "engine/input/Touch.h"
#include "game/core/Hooks.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/GuideBase.h"
#include "game/ui/Moment.h"
#include "game/ui/SawEnough.h"

COMPONENT(PopupQueue, Component);

namespace {
class AfterCoins : public Component {
public:
    void OnUpdate() override {
        if (FlyingReward::AnyFlies())
            return;
        Scene::Find<PopupQueue>()->AddDlgToList(asked);
        Owner().Destroy();
    }
    DlgInfo asked;
};
}
COMPONENT(AfterCoins, Component);

Object* PopupQueue::AfterLastCoin(const DlgInfo& info) {
    if (!FlyingReward::AnyFlies())
        return nullptr;
    Object* waits = Object::Create("afterCoins", Scene::Find("Canvas"));
    waits->Add<AfterCoins>().asked = info;
    return waits;
}

// What a rank waits for, besides a free map:
//     Answer         until the player touches the map, fewer than two screens seen since they came. Later nothing, or kPlay
//                    seconds of play if it has waited since before that touch
//     Done           the same, and kPlay seconds of play since any other screen of the queue
//     Ended, Due     as Answer, but no screen seen, for it may offer something when it is closed; and when the player has
//                    just touched the map always kPlay seconds of play
//     Ended          also fewer than two of Ended, News and Offer within the last hour, or none within the last minutes
//     Fleeting       the same as for Ended, but in a welcome as Answer. What is gone within the hour isn't counted and waits for no
//                    other
//     Later          until the player has touched the map; then half a minute of play since it was asked for, and since any
//                    other screen of the queue
//     News, Offer    as Answer; the same hour, none of the three within the last minutes, and kPlay seconds of play since any
//                    other screen of the queue, for an offer a whole minute
//     Bundle         as Offer, but later always kPlay seconds of play. One that has waited for long keeps News and Offer waiting
//     Last           as Answer, but a whole minute since any other screen of the queue, and until nothing of Ended or Due waits
// Only Done and Answer come under a finger, and only when it has just asked for them. All others also wait until it has rested, and
// once somebody plays until nothing flies, the view stands, and no panel or drawer is open on the map.
constexpr float kBreath = 0.5f;  // after what the player does, until something comes by itself
constexpr double kRest = 1;      // of the finger
constexpr int kPlay = 20;        // before what has time, and between two things that have waited since before they began to play

// Seconds of play since any other screen of the queue
static int PauseBefore(PopupQueue::Rank rank) {
    constexpr int kHalfMinute = 30, kMinute = 60;
    switch (rank) {
        case PopupQueue::Last:
        case PopupQueue::Offer:
        case PopupQueue::Bundle: return kMinute;
        case PopupQueue::Later: return kHalfMinute;
        case PopupQueue::News:
        case PopupQueue::Done: return kPlay;
        default: return 0;
    }
}

// The seconds in which the map lay free
static int s_played = 0;
static const bool s_plays = Hooks::eachSecondAnywhere.Add([] { s_played += !PopupQueue::MapCovered(); });

static Registry<int, PopupQueue::Opener>& Openers() {
    static Registry<int, PopupQueue::Opener> openers("the popups' number");
    return openers;
}

bool PopupQueue::AddOpener(int dlgId, Opener opener, CodePlace code) {
    return Openers().Add(dlgId, std::move(opener), code);
}

bool PopupQueue::HasOpener(int dlgId) { return Openers().Find(dlgId) != nullptr; }

// What is kept until it was shown: players may leave before.
constexpr const char* kPromised = "promisedPopups";
static const std::map<PopupQueue::Rank, std::string> kPromises{
    {PopupQueue::Last, ""}, {PopupQueue::Bundle, ",offer"}, {PopupQueue::Later, ",later"}};  // at the end of each
static bool IsPromised(PopupQueue::Rank rank) { return kPromises.contains(rank); }
static std::string PromiseOf(const DlgInfo& info) { return ToText(info.dlgId) + "," + ToText(info.data); }
static bool IsOf(const std::string& promise, const DlgInfo& info) {
    return promise == PromiseOf(info) || promise.starts_with(PromiseOf(info) + ",");
}
// Since when it is kept. Older ones don't say so.
static int64_t MomentOf(const std::string& promise) {
    const auto parts = Split(promise, ',');
    return parts.size() > 2 ? ToInt64(parts[2]) : 0;
}

static std::vector<std::string> Promised() {
    const std::string text = Store::Text(kPromised);
    return text.empty() ? std::vector<std::string>() : Split(text, ';');
}

static PopupQueue::Rank RankOf(const std::string& promise) {
    auto kind = std::ranges::find_if(kPromises, [&](const auto& kind) { return !kind.second.empty() && promise.ends_with(kind.second); });
    return kind == kPromises.end() ? PopupQueue::Last : kind->first;
}

template <class Fits>
static void Forget(Fits fits) {
    auto promised = Promised();
    if (std::erase_if(promised, fits) > 0)
        Store::SetText(kPromised, Join(promised, ";"));
}

// Tells since when it is kept.
static int64_t Promise(const DlgInfo& info, PopupQueue::Rank rank) {
    auto promised = Promised();
    auto kept = std::ranges::find_if(promised, [&](const std::string& promise) { return IsOf(promise, info); });
    if (kept != promised.end() && MomentOf(*kept) <= Clock::Now())
        return MomentOf(*kept);
    if (kept != promised.end())
        promised.erase(kept);  // the device's clock was put back
    promised.push_back(PromiseOf(info) + "," + ToText(Clock::Now()) + kPromises.at(rank));
    Store::SetText(kPromised, Join(promised, ";"));
    return Clock::Now();
}

void PopupQueue::AddDlgToList(const DlgInfo& info, Rank rank, int64_t gone) {
    const int64_t promised = IsPromised(rank) ? Promise(info, rank) : 0;
    m_dliList.push_back({info, rank, gone, Clock::Time(), s_played, promised});
    Begin();
}

// That of the map on the screen. Whoever has something to show asks for it, and the scene is large.
static PopupQueue* OfThisMap() {
    static Ref<PopupQueue> s_queue;
    if (!s_queue || !s_queue->Owner().Shown() || s_queue->Owner().Dying())
        s_queue = Scene::Find<PopupQueue>();
    return s_queue.Get();
}

static bool IsSame(const DlgInfo& one, const DlgInfo& other) { return one.dlgId == other.dlgId && one.data == other.data; }

void PopupQueue::AskFor(const DlgInfo& info, Rank rank, int64_t gone) {
    auto* queue = OfThisMap();
    auto same = [&](const DlgInfo& other) { return IsSame(other, info); };
    if (!queue || (queue->Showing() && same(queue->m_dlgInfo)))
        return;
    auto waiting = std::ranges::find_if(queue->m_dliList, same, &Waiting::info);
    if (waiting == queue->m_dliList.end())
        return queue->AddDlgToList(info, rank, gone);
    if (rank >= waiting->asked)
        waiting->gone = gone;
    if (rank > waiting->asked) {
        waiting->asked = rank;
        waiting->since = Clock::Time();  // it belongs to what the player does now
    }
}

void PopupQueue::OpenDiaogByName(const std::string& dlgname, int index, std::function<Sought<Object>()> open) {
    auto* queue = OfThisMap();
    if (!queue || std::ranges::find(queue->waitList, dlgname, &OpenListInfo::dlgname) != queue->waitList.end())
        return;
    auto place = std::ranges::upper_bound(queue->waitList, index, {}, &OpenListInfo::index);
    queue->waitList.insert(place, {dlgname, index, std::move(open)});
    queue->Begin();
}

void PopupQueue::Begin() {
    if (!m_opening.Running())
        m_opening = Start(OpenDlog());
}

void PopupQueue::DropFromList(int id) {
    Forget([=](const std::string& promise) { return promise.starts_with(ToText(id) + ","); });
    if (auto* queue = OfThisMap())
        std::erase_if(queue->m_dliList, [=](const Waiting& waiting) { return waiting.info.dlgId == id; });
}

void PopupQueue::DropFromList(const DlgInfo& info) {
    Forget([&](const std::string& promise) { return IsOf(promise, info); });
    if (auto* queue = OfThisMap())
        std::erase_if(queue->m_dliList, [&](const Waiting& waiting) { return IsSame(waiting.info, info); });
}

// When something came by itself within the last hour. They are remembered from map to map.
static std::vector<int64_t>& Intrusions() {
    static std::vector<int64_t> times;
    return times;
}

// When one of the queue was last to be seen
static int64_t s_lastScreen = 0;

// The display before which somebody has seen enough
static Ref<Object> s_sawEnough;
bool SawEnough() { return s_sawEnough; }

static std::optional<double> s_playsSince;
double PlayedFor() { return s_playsSince ? Clock::Time() - *s_playsSince : 0; }

// Only the main map welcomes anybody. Who begins on another one plays from the first second on.
static const bool s_begins = Hooks::eachSecondAnywhere.Add([] {
    if (!s_playsSince && Scene::Name() != "MainScene")
        s_playsSince = Clock::Time();
});

void PopupQueue::GreetAgain() {
    constexpr double kHour = 3600;
    Intrusions().clear();
    s_playsSince = Clock::Time() - kHour;
    s_sawEnough = {};
    s_lastScreen = 0;
    if (auto* queue = OfThisMap())
        queue->m_welcome.Stop();
}
static const bool s_start = (Hooks::playerChanged.Add(PopupQueue::GreetAgain), true);

PopupQueue::Rank PopupQueue::Waiting::Now() const {
    const int64_t left = gone - Clock::Now();
    return asked == News && left > 0 && left <= Clock::kDay ? Fleeting : asked;
}

static bool Settles(PopupQueue::Rank rank) { return rank == PopupQueue::Ended || rank == PopupQueue::Due; }

static Ref<Object> s_settles;
bool SettlesWhatEnded() { return s_settles; }

// What nobody has asked for
bool PopupQueue::Waiting::IsRationed() const {
    constexpr int kHour = 3600;
    const Rank rank = Now();
    return rank == Offer || rank == Bundle || rank == News || rank == Ended || (rank == Fleeting && gone - Clock::Now() > kHour);
}

// One bit of news or one offer at a time: then the player plays for some minutes. So they do before a third gift.
bool PopupQueue::Waiting::MayComeInThisHour() const {
    constexpr int kHour = 3600, kMost = 2, kPeace = 180;
    if (!IsRationed())
        return true;
    auto within = [](int seconds) {
        return std::ranges::count_if(Intrusions(), [=](int64_t time) { return Clock::Since(time) < seconds; });
    };
    const bool inPeace = within(kPeace) == 0, few = within(kHour) < kMost;
    return Now() >= Ended ? inPeace || few : inPeace && few;
}

// There is always some news: it would never come.
bool PopupQueue::Waiting::IsOverdue() const {
    constexpr int kLong = 1800;
    return asked == Bundle && Clock::Since(int64_t{promised}) >= kLong;
}

bool PopupQueue::AnyMayOpen() const {
    return !waitList.empty() || std::ranges::any_of(m_dliList, [this](const Waiting& waiting) { return MayCome(waiting); });
}

void PopupQueue::Welcome() {
    m_welcome.Stop();
    s_playsSince.reset();
    m_welcome = Start(UntilTheyPlay());
}

// Who was away only for a message or a payment goes on where they were: what came before that is as long ago as when they left,
// also when the clock was put back meanwhile. It is another visit when they come back to the main map after some minutes.
static void ComeBack() {
    constexpr int64_t kAnotherVisit = 300;
    const int64_t passed = Clock::Now() - App::LastSeen();
    if (passed >= kAnotherVisit) {
        if (auto* queue = OfThisMap(); queue && Scene::Name() == "MainScene")
            queue->Welcome();
        return;
    }
    s_lastScreen += passed;
    for (int64_t& time : Intrusions())
        time += passed;
}
static const bool s_comesBack = [] {
    static Living self;
    App::resumed.Listen(&self, ComeBack);
    return true;
}();

constexpr size_t kMostAtOnce = 2;
constexpr const char* kLesson = "guideDlg";  // on the board

bool PopupQueue::MayCome(const Waiting& waiting) const {
    const Rank rank = waiting.Now();
    auto comesFirst = [](const Waiting& other) { return Settles(other.asked) && other.MayComeInThisHour(); };
    if (!waiting.MayComeInThisHour() || (rank == Last && std::ranges::any_of(m_dliList, comesFirst)))
        return false;
    const bool follows = (rank == Later ? s_played - waiting.played : Clock::Since(s_lastScreen)) < PauseBefore(rank);
    if (m_welcome.Running())
        return m_greetings < (Settles(rank) ? 1 : kMostAtOnce) && rank != Later && !(rank == Last && follows);
    if ((rank == News || rank == Offer) && std::ranges::any_of(m_dliList, &Waiting::IsOverdue))
        return false;
    const bool hasBegun = m_played > 0 && Clock::Time() < m_played + kPlay;
    const bool isNew = waiting.since > m_played && !IsPromised(rank) && !((Settles(rank) || rank == Fleeting) && hasBegun);
    return !follows && (isNew || Clock::Time() >= m_peace);
}

// A lesson lets the map be touched, too. So does a dialog that leaves, but only for who taps once too often.
static bool MapIsTouched() {
    auto canvas = Scene::Find("Canvas");
    if (canvas && std::ranges::any_of(canvas->Children(), [](const Object* part) { return part->Shown() && part->Get<BaseDialog>(); }))
        return false;
    for (int i = 0; i < Touches::Count(); ++i)
        if (const Touch& touch = Touches::At(i); touch.phase == Phase::Began && (!touch.over || !PopupQueue::MapCovered()))
            return true;
    return false;
}

// Counts whatever covers the map, whoever has opened it. Who learns to merge is playing, and meets the first friend.
Task PopupQueue::UntilTheyPlay() {
    std::vector<Ref<Object>> seen;
    for (m_greetings = 0; !MapIsTouched(); m_greetings = seen.size()) {
        if (m_greetings >= kMostAtOnce)
            s_sawEnough = &Owner();
        if (auto canvas = Scene::Find("Canvas"))
            for (Object* part : canvas->Children())
                if (Covers(part) && part->Name() != kLesson && !IsMoment(*part) && !Holds(seen, Ref<Object>(part)))
                    seen.push_back(part);
        co_await NextFrame();
    }
    s_sawEnough = {};
    m_played = Clock::Time();
    s_playsSince = m_played;
    m_peace = m_played + kPlay;
    for (const std::string& promise : Promised())
        if (auto parts = Split(promise, ','); parts.size() >= 2 && !IsInDlg(ToInt(parts[0]), ToInt(parts[1])))
            AddDlgToList({ToInt(parts[0]), ToInt(parts[1])}, RankOf(promise));
}

template <class Fits>
bool PopupQueue::Any(Fits fits) const {
    return (Showing() && fits(m_dlgInfo)) || std::ranges::any_of(m_dliList, fits, &Waiting::info);
}

bool PopupQueue::IsInDlg(int type, int data) const {
    return Any([=](const DlgInfo& info) { return info.dlgId == type && info.data == data; });
}

bool PopupQueue::IsInDlgList(int id) const {
    return Any([=](const DlgInfo& info) { return info.dlgId == id; });
}

static bool IsGuide(const Object& part) {
    const auto guide = part.Get<GuideBase>();
    return guide && !guide->HasLetGo();
}

bool PopupQueue::Showing() const {
    if (!m_dialog || !m_dialog->Active() || m_dialog->Dying())
        return false;
    const auto dialog = m_dialog->Get<BaseDialog>();
    return !(dialog && dialog->Ending()) && (IsGuide(*m_dialog) || !m_dialog->Get<GuideBase>());
}

// By a dialog, a lesson, a guide, a journey, or whatever else says so.
bool PopupQueue::Covers(const Object* part) {
    return part->Shown() && (part->Get<BaseDialog>() || PopupQueue::covers(*part) || IsGuide(*part) ||
                             part->Name() == kLesson || part->Name() == "prefab_loading");
}

bool PopupQueue::MapCovered() {
    auto canvas = Scene::Find("Canvas");
    return canvas && std::ranges::any_of(canvas->Children(), Covers);
}

static bool Has(const Object* part, const Object* inside) { return inside && (part == inside || inside->IsUnder(*part)); }

// What stands in front of the dialog in which it lies, or anything that covers the map.
template <class Fits>
static bool AnyCovers(const Object& thing, Fits fits) {
    auto canvas = Scene::Find("Canvas");
    if (!canvas)
        return false;
    const auto& parts = canvas->Children();
    auto from = std::ranges::find_if(parts, [&](const Object* part) { return Has(part, &thing) && PopupQueue::Covers(part); });
    from = from == parts.end() ? parts.begin() : from + 1;
    return std::any_of(from, parts.end(), [&](const Object* part) { return fits(part) && PopupQueue::Covers(part); });
}

bool PopupQueue::IsCovered(const Object& thing, const Object* pointer) {
    return AnyCovers(thing, [=](const Object* part) { return !Has(part, pointer); });
}

bool IsOutOfSight(const Object& thing) {
    return AnyCovers(thing, [](const Object* part) { return !IsMoment(*part); });
}

// Who has just come to a map sees it for a moment first.
static bool JustCame() {
    constexpr double kLook = 0.65;
    return Drawing::SceneSeenFor() < kLook;
}

bool PopupQueue::Covered() const { return Showing() || Touches::Count() > 0 || MapCovered() || JustCame(); }

// The others wait for their time from here on.
void PopupQueue::BeginPeace() {
    s_lastScreen = Clock::Now();
    m_peace = Clock::Time() + kPlay;
    for (Waiting& waiting : m_dliList)
        waiting.played = s_played;
}

Task PopupQueue::OpenDlog() {
    while (!m_dliList.empty() || !waitList.empty()) {
        if (Showing())
            BeginPeace();
        co_await (Covered() || !AnyMayOpen() ? Seconds(kBreath) : NextFrame());
        if (!Covered() && AnyMayOpen())
            Guard("popup", [this] { OpenNext(); });
    }
}

void PopupQueue::OpenNext() {
    m_dlgInfo = {};
    if (waitList.empty())
        return OpenBest();
    auto open = std::move(waitList.front().open);
    waitList.erase(waitList.begin());
    m_dialog = open();
}

static bool AllIsQuiet() {
    const View* view = View::Main();
    return FingersRestFor() >= kRest && !FlyingReward::AnyFlies() && !(view && Tweens::Running(&view->Owner())) &&
           !PopupQueue::isBusy();
}

// What answers a deed comes at once. Before the player has touched the map, a panel has come by itself, too.
bool PopupQueue::IsQuietFor(const Waiting& waiting) const {
    const double lastScreen = m_peace - kPlay;
    if (waiting.asked >= Done && waiting.since > (m_welcome.Running() ? lastScreen : m_played))
        return true;
    return AllIsQuiet() || (m_welcome.Running() && waiting.Now() >= Ended && FingersRestFor() >= kRest);
}

// Of equal ones the newer, but what has time comes in the order in which it was asked for, and news in that in which it is gone.
bool PopupQueue::Waiting::GoesBefore(const Waiting& older) const {
    const Rank rank = Now(), other = older.Now();
    if (rank != other)
        return rank > other;
    auto lasts = [](const Waiting& news) { return news.gone ? news.gone : std::numeric_limits<int64_t>::max(); };
    return rank == Later ? false : lasts(*this) <= lasts(older);
}

void PopupQueue::OpenBest() {
    auto best = m_dliList.end();
    for (auto it = m_dliList.begin(); it != m_dliList.end(); ++it)
        if (MayCome(*it) && IsQuietFor(*it) && (best == m_dliList.end() || it->GoesBefore(*best)))
            best = it;
    if (best == m_dliList.end())
        return;
    const bool settles = Settles(best->asked), isRationed = best->IsRationed();
    m_dlgInfo = best->info;
    m_dliList.erase(best);
    const size_t others = m_dliList.size();
    if (const Opener* opener = Openers().Find(m_dlgInfo.dlgId))
        m_dialog = (*opener)(m_dlgInfo);
    if (!m_dialog || !m_dialog->Get<AfterCoins>())
        Forget([&](const std::string& promise) { return IsOf(promise, m_dlgInfo); });
    if (m_dialog)
        BeginPeace();
    bool came = m_dialog || m_dliList.size() > others;  // some come in several steps
    if (settles)
        s_settles = m_dialog;
    if (came && isRationed)
        Intrusions().push_back(Clock::Now());
}
