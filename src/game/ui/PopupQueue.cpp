#include "game/ui/PopupQueue.h"

#include <algorithm>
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
#include "game/core/CommondInfo.h"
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

constexpr float kBreath = 0.5f;  // after what the player does, until something comes
constexpr size_t kMostAtOnce = 2;

// When anything last covered the map, and when it was something that nobody had asked for
static int64_t s_covered = 0, s_intruded = 0;

static Registry<int, PopupQueue::Opener>& Openers() {
    static Registry<int, PopupQueue::Opener> openers("the popups' number");
    return openers;
}

bool PopupQueue::AddOpener(int dlgId, Opener opener, CodePlace code) {
    return Openers().Add(dlgId, std::move(opener), code);
}

bool PopupQueue::HasOpener(int dlgId) { return Openers().Find(dlgId) != nullptr; }

// What stays is kept until it was shown, and a guide until its owner drops it: "5020,11,1767211200" is popup 5020 about 11, and when
// it was asked for.
constexpr const char* kPromised = "promisedPopups";
static std::vector<std::string> Promised() {
    const std::string text = Store::Text(kPromised);
    return text.empty() ? std::vector<std::string>() : Split(text, ';');
}

static std::string PromiseOf(const DlgInfo& info) { return ToText(info.dlgId) + "," + ToText(info.data) + ","; }
static bool IsOf(const std::string& promise, const DlgInfo& info) { return promise.starts_with(PromiseOf(info)); }

template <class Fits>
static void Forget(Fits fits) {
    auto promised = Promised();
    if (std::erase_if(promised, fits) > 0)
        Store::SetText(kPromised, Join(promised, ";"));
}

// Tells when it was asked for first.
static int64_t Promise(const DlgInfo& info) {
    auto promised = Promised();
    const int64_t now = Clock::Now();
    auto kept = std::ranges::find_if(promised, [&](const std::string& promise) { return IsOf(promise, info); });
    if (kept != promised.end())
        return std::min(ToInt64(kept->substr(PromiseOf(info).size())), now);
    promised.push_back(PromiseOf(info) + ToText(now));
    Store::SetText(kPromised, Join(promised, ";"));
    return now;
}

void PopupQueue::AddDlgToList(const DlgInfo& info, int64_t gone) {
    const bool stays = gone == kStays;
    m_dliList.push_back({info, stays ? Promise(info) + 7 * Clock::kDay : gone, stays, IsUnasked(gone)});
    Begin();
}

// Nobody has asked for what has a date, nor for what comes without a touch since they are here, or since a page came by itself.
bool PopupQueue::IsUnasked(int64_t gone) const { return gone != kDeed || FingersRestFor() >= Clock::Time() - m_unasked; }

// That of the map on the screen. Whoever has something to show asks for it, and the scene is large.
static PopupQueue* OfThisMap() {
    static Ref<PopupQueue> s_queue;
    if (!s_queue || !s_queue->Owner().Shown() || s_queue->Owner().Dying())
        s_queue = Scene::Find<PopupQueue>();
    return s_queue.Get();
}

static bool IsSame(const DlgInfo& one, const DlgInfo& other) { return one.dlgId == other.dlgId && one.data == other.data; }

void PopupQueue::AskFor(const DlgInfo& info, int64_t gone) {
    auto* queue = OfThisMap();
    auto same = [&](const DlgInfo& other) { return IsSame(other, info); };
    if (!queue || (queue->Showing() && same(queue->m_dlgInfo)))
        return;
    auto waiting = std::ranges::find_if(queue->m_dliList, same, &Waiting::info);
    if (waiting == queue->m_dliList.end())
        return queue->AddDlgToList(info, gone);
    if (gone > waiting->gone)
        return;
    waiting->unasked = waiting->unasked && queue->IsUnasked(gone);
    if (gone == waiting->gone)
        return;
    waiting->gone = gone;
    waiting->stays = false;
    std::rotate(waiting, waiting + 1, queue->m_dliList.end());  // now it is the newest
}

int64_t PopupQueue::News(int64_t begun, int64_t left) { return std::min(begun + 3 * Clock::kDay, Clock::Now() + left); }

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

// When each coin was spent. They are remembered from map to map.
static std::vector<int64_t>& Spent() {
    static std::vector<int64_t> times;
    return times;
}

static bool HasCoin() {
    constexpr int kCoins = 2, kHour = 3600;
    std::erase_if(Spent(), [](int64_t& time) { return Clock::Since(time) >= kHour; });
    return Spent().size() < kCoins;
}

// The display before which somebody has seen enough
static Ref<Object> s_sawEnough;
bool SawEnough() { return s_sawEnough; }

static Ref<Object> s_settles;
bool SettlesWhatEnded() { return s_settles; }

static std::optional<double> s_playsSince;
double PlayedFor() { return s_playsSince ? Clock::Time() - *s_playsSince : 0; }

// Only the main map welcomes anybody. Who begins on another one plays from the first second on.
static const bool s_begins = Hooks::eachSecondAnywhere.Add([] {
    if (!s_playsSince && Scene::Name() != "MainScene")
        s_playsSince = Clock::Time();
});

void PopupQueue::GreetAgain() {
    constexpr int kHour = 3600;
    Spent().clear();
    s_playsSince = Clock::Time() - kHour;
    s_covered = s_intruded = 0;
    s_sawEnough = {};
    if (auto* queue = OfThisMap())
        queue->m_welcome.Stop();
}
static const bool s_start = (Hooks::playerChanged.Add(PopupQueue::GreetAgain), true);

void PopupQueue::Welcome() {
    m_welcome.Stop();
    s_playsSince.reset();
    m_unasked = Clock::Time();
    for (Waiting& waiting : m_dliList)
        waiting.unasked = true;
    m_welcome = Start(UntilTheyPlay());
    for (const std::string& promise : Promised())
        if (auto parts = Split(promise, ','); parts.size() == 3)
            AskFor({ToInt(parts[0]), ToInt(parts[1])}, kStays);
}

// Who was away only for a message or a payment goes on where they were, also when the clock was put back meanwhile.
static void ComeBack() {
    constexpr int64_t kAnotherVisit = 300;
    const int64_t passed = Clock::Now() - App::LastSeen();
    if (passed < kAnotherVisit)
        s_covered += passed, s_intruded += passed;
    else if (auto* queue = OfThisMap(); queue && Scene::Name() == "MainScene")
        queue->Welcome();
}
static const bool s_comesBack = [] {
    static Living self;
    App::resumed.Listen(&self, ComeBack);
    return true;
}();

constexpr const char* kLesson = "guideDlg";  // on the board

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

// Counts whatever covers the map, whoever has opened it. Who learns to merge is playing, and meets the first friend. Once they play,
// what the last visit has left only waits to be taken, and they have half a minute for themselves.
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
    s_playsSince = Clock::Time();
    s_covered = s_intruded = Clock::Now();
    for (Waiting& waiting : m_dliList)
        if (waiting.gone == kDeed && waiting.unasked)
            waiting.gone = kOver;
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

bool PopupQueue::MapHidden() {
    auto canvas = Scene::Find("Canvas");
    return canvas && !CommondInfo::usemagent && std::ranges::any_of(canvas->Children(), [](const Object* part) {
        return Covers(part) && !IsMoment(*part) && !IsGuide(*part) && part->Name() != kLesson;
    });
}

static Ref<Object> s_cameByItself;  // a page

// Such a page, a feast, or what the player is led to
static bool Intrudes(const Object* part) {
    return PopupQueue::Covers(part) && (part == s_cameByItself.Get() || IsMoment(*part) || IsGuide(*part));
}

static const bool s_sees = Hooks::eachSecondAnywhere.Add([] {
    if (!PopupQueue::MapCovered())
        return;
    s_covered = Clock::Now();
    if (std::ranges::any_of(Scene::Find("Canvas")->Children(), Intrudes))
        s_intruded = Clock::Now();
});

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

PopupQueue::Quiet::Quiet(double seconds) : m_seconds(seconds), m_free(Clock::Time()), m_since(m_free) {}

bool PopupQueue::Quiet::operator()() {
    constexpr double kMost = 10;
    const double now = Clock::Time();
    const PopupQueue* queue = OfThisMap();
    if (MapCovered())
        m_free = m_since = now;
    else if (queue && !queue->DliListIsNull() && now < m_free + kMost)
        m_since = now;
    return now >= m_since + m_seconds;
}

bool PopupQueue::Covered() const { return Showing() || Touches::Count() > 0 || MapCovered() || JustCame(); }

// What has no date and was left by the last visit, or came along with a greeting, answers nothing that the player does now.
bool PopupQueue::Answers(const Waiting& waiting) const { return waiting.gone == kDeed && !(waiting.unasked && m_welcome.Running()); }

bool PopupQueue::HasTurn(const Waiting& waiting) const {
    constexpr int kHalfMinute = 30;
    if (m_welcome.Running())
        return m_greetings < kMostAtOnce && !waiting.stays;
    return Clock::Since(waiting.gone > kOver ? s_covered : s_intruded) >= kHalfMinute;
}

bool PopupQueue::MayCome(const Waiting& waiting) const {
    return Answers(waiting) || (HasTurn(waiting) && (waiting.gone <= kOver || HasCoin()));
}

bool PopupQueue::AnyMayOpen() const {
    return !waitList.empty() || std::ranges::any_of(m_dliList, [this](const Waiting& waiting) { return MayCome(waiting); });
}

Task PopupQueue::OpenDlog() {
    while (!m_dliList.empty() || !waitList.empty()) {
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

// Before the player has touched the map, a panel has come by itself, too.
bool PopupQueue::AllRests() const {
    constexpr double kRest = 2.5;
    const View* view = View::Main();
    return FingersRestFor() >= kRest && !FlyingReward::AnyFlies() && !(view && Tweens::Running(&view->Owner())) &&
           (m_welcome.Running() || !isBusy());
}

// Of equal ones the newest
void PopupQueue::OpenBest() {
    auto best = m_dliList.end();
    for (auto it = m_dliList.begin(); it != m_dliList.end(); ++it)
        if (MayCome(*it) && (best == m_dliList.end() || it->gone <= best->gone))
            best = it;
    if (best == m_dliList.end())
        return;
    const bool goesOn = best->gone == kDeed && IsUnasked(kDeed);  // from the last visit, before a finger is at work
    if (!Answers(*best) && !goesOn && !AllRests())
        return;
    const Waiting chosen = *best;
    m_dlgInfo = chosen.info;
    m_dliList.erase(best);
    if (chosen.unasked)
        m_unasked = Clock::Time();
    const size_t others = m_dliList.size();
    if (const Opener* opener = Openers().Find(m_dlgInfo.dlgId))
        m_dialog = (*opener)(m_dlgInfo);
    if (!m_dialog || !(m_dialog->Get<AfterCoins>() || m_dialog->Get<GuideBase>()))
        Forget([&](const std::string& promise) { return IsOf(promise, m_dlgInfo); });
    if (chosen.gone == kLetter || chosen.gone == kOver)
        s_settles = m_dialog;
    if (!m_dialog && m_dliList.size() == others)  // some come in several steps
        return;
    s_covered = Clock::Now();
    if (chosen.unasked) {
        s_cameByItself = m_dialog;
        s_intruded = s_covered;
    }
    if (chosen.gone > kOver)
        Spent().push_back(Clock::Now());
}
