#include "game/calendar/TimedEvent.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/core/Registry.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/RestDlg.h"
#include "game/calendar/RunMemory.h"
#include "game/core/Calendar.h"
#include "game/core/CommondInfo.h"
#include "game/core/Deliveries.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/land/LimitTime.h"
#include "game/land/MoreRoom.h"
#include "game/story/Stories.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/SawEnough.h"
#include "game/ui/SideButtons.h"

static std::vector<TimedEvent*>& Known() {
    static std::vector<TimedEvent*> events;
    return events;
}

const std::vector<TimedEvent*>& TimedEvent::All() { return Known(); }

TimedEvent* TimedEvent::Of(int id) {
    return First(Known(), [=](const TimedEvent* event) { return Holds(event->m_plan.ids, id); });
}

TimedEvent* TimedEvent::Owning(const std::string& family) {
    return First(Known(), [&](const TimedEvent* event) { return Holds(event->m_plan.removed, family) && event->IsOpen(); });
}

void TimedEvent::EachSecond() {
    for (TimedEvent* event : Known())
        Guard("event", [=] { event->Look(); });
}

// The board on which all things stand again that were saved
static Ref<ItemCreateManager> s_whole;

// What lies on the map may count at the end of a run: nothing ends, or begins, before all of it is there, and built
// if workers were done with it meanwhile.
static bool IsMapComing() {
    auto* board = ItemCreateManager::Instance();
    return board && s_whole != board;
}

Task TimedEvent::LookInTurn() {
    constexpr float kFinished = 0.1f;
    for (size_t i = 0; i < Known().size(); ++i) {
        if (IsMapComing()) {
            while (IsMapComing())
                co_await NextFrame();
            co_await Seconds(kFinished);
        } else if (i == 0) {
            co_await NextFrame();  // much else is done when a second begins
        }
        bool much = true;
        Guard("event", [&] { much = Known()[i]->Look(); });
        if (much)
            co_await NextFrame();
    }
}

static void LookWhilePlaying() {
    static TaskRef s_round;
    auto* board = ItemCreateManager::Instance();
    if (!s_round.Running())
        s_round = Tasks::Start(board ? &board->Owner() : nullptr, TimedEvent::LookInTurn());
}

namespace {
// Tells the event when its dialog is gone, however it went.
class EventLeaver : public Component {
public:
    void OnDestroy() override {
        if (left)
            left(Owner());
    }
    std::function<void(const Object& dialog)> left;
};
}
COMPONENT(EventLeaver, Component);

// The second of two would never show itself.
static void RefuseTwins(const TimedEvent::Plan& one, const TimedEvent::Plan& other) {
    if (one.dialog == other.dialog)
        return;
    if (one.popup && one.popup == other.popup)
        Clash("popup " + ToText(one.popup), one.dialog, other.dialog);
    for (int id : one.ids)
        if (Holds(other.ids, id))
            Clash("event " + ToText(id), one.dialog, other.dialog);
}

// What it doesn't say follows from its number.
static TimedEvent::Plan Complete(TimedEvent::Plan plan) {
    int number = plan.ids.empty() ? 0 : plan.ids.front();
    plan.order = plan.order ? plan.order : number;
    plan.place = plan.place ? plan.place : number;
    return plan;
}

static bool Changes(const TimedEvent* event, const char* family) {
    return Holds(event->GetPlan().changed, std::string_view(family));
}

// What an event's end changes is of use as long as one is open that plays with it, unless a rule says more.
static void KeepWhilePlayed(const char* family) {
    if (!ItemCreateManager::IsEventFamily(family))
        ItemCreateManager::ofUse.try_emplace(family, [=] {
            return std::ranges::any_of(Known(), [=](const TimedEvent* event) { return Changes(event, family) && event->IsOpen(); });
        });
}

TimedEvent::TimedEvent(Plan plan) : m_plan(Complete(std::move(plan))) {
    for (const TimedEvent* event : Known())
        RefuseTwins(event->m_plan, m_plan);
    auto at = std::upper_bound(Known().begin(), Known().end(), this, [](const TimedEvent* a, const TimedEvent* b) {
        return a->m_plan.order < b->m_plan.order;
    });
    Known().insert(at, this);
    Hooks::playerChanged.Add(this, [this] {
        m_finished = 0;
        m_seen = false;
    });
    EventManager::addEventListener(EventType::INITMAINITEMCOMPLETE, {this, &TimedEvent::OnBoard});
    if (m_plan.popup)
        PopupQueue::AddOpener(m_plan.popup, [event = Ref<TimedEvent>(this)](const DlgInfo&) { return event->ComeByItself(); });
    if (!m_plan.button.empty())
        SideButtons::Add({"activitynode", -m_plan.place, m_plan.button, [this] { return ShowsButton(); }});
    std::ranges::for_each(m_plan.changed, KeepWhilePlayed);
}

TimedEvent::~TimedEvent() {
    std::erase(Known(), this);
    for (const char* family : m_plan.changed)
        if (std::ranges::none_of(Known(), [=](const TimedEvent* event) { return Changes(event, family); }))
            ItemCreateManager::ofUse.erase(family);
}

int64_t TimedEvent::LeftTime() const { return OpenTime() ? LeftSince(OpenTime()) : 0; }

int64_t TimedEvent::LeftSince(int64_t start) const {
    return std::max<int64_t>(0, std::min(Length(), start + Length() - Clock::Now()));
}

// What its player has been told

static std::string NewsKey(const std::string& dialog) { return "untold" + dialog; }

TimedEvent::News TimedEvent::Untold() const { return m_plan.dialog.empty() ? News::None : News(Store::Int(NewsKey(m_plan.dialog))); }

void TimedEvent::Remember(News news) const {
    if (m_plan.dialog.empty() || news == Untold())
        return;
    if (news != News::None)
        Store::SetInt(NewsKey(m_plan.dialog), int(news));
    else
        Store::Delete(NewsKey(m_plan.dialog));
}

static void Ask(int popup, int64_t gone = PopupQueue::kDeed) {
    if (popup)
        PopupQueue::AskFor({popup, popup}, gone);
}

void TimedEvent::ShowPopup() const { Ask(m_plan.popup, IsOver() ? PopupQueue::kOver : PopupQueue::News(OpenTime(), LeftTime())); }

void TimedEvent::ShowNow() {
    if (m_dialog && !m_dialog->Get<BaseDialog>()->Ending())
        return;
    Remember(std::max(Untold(), News::Gift));
    Ask(m_plan.popup);
}

void TimedEvent::Reached(int before, int now) {
    if (now > before && (m_plan.gift == Tells::Each || (m_plan.gift == Tells::First && before == 0)))
        ShowNow();
}

// A run's things lie on the main map, and may still count: its end waits for that.
static bool IsAtHome(const TimedEvent::Plan& plan) {
    return ItemCreateManager::Instance() || (plan.removed.empty() && plan.changed.empty());
}

Object* TimedEvent::ComeByItself() {
    if (!HasRun() || (IsOver() && !(KnowsEnd() && IsAtHome(m_plan) && ShowsEnd())))
        return nullptr;
    if (IsOver() && !HasReward() && !m_plan.farewell)
        return Settle();
    News news = IsOver() ? News::None : Untold();
    if (news == News::Story && Story()) {
        Remember(News::Pages);
        Ask(m_plan.popup);
        Stories::Play(Story());  // what is asked for last comes first
        return nullptr;
    }
    if (news >= News::Pages && !m_plan.help.empty() && !std::exchange(m_explained, true)) {
        if (Object* pages = DialogManager::Open(m_plan.help)) {
            Ask(m_plan.popup);
            return pages;
        }
    }
    return Open();
}

void TimedEvent::Visit() {
    PopupQueue::DropFromList(m_plan.popup);  // it may have waited behind others
    auto queue = Scene::Find<PopupQueue>();
    if (queue && IsOpen() && queue->IsInDlg(Stories::popup, Story())) {  // whoever taps twice hears it first, too
        PopupQueue::DropFromList({Stories::popup, Story()});
        Remember(News::Story);
    }
    if (HasRun() && !ComeByItself() && Untold() <= News::Gift)
        Open();
}

Object* TimedEvent::Open() {
    bool isNew = IsNews();
    PopupQueue::DropFromList(m_plan.popup);
    Object* dialog = HasRun() ? DialogManager::Call(m_plan.dialog) : nullptr;
    if (dialog) {
        // Whoever travels from there ends it together with the map. They have been told, too, but a gift still waits.
        dialog->Add<EventLeaver>().left = [this, isNew](const Object& ended) {
            if (ended.Dying())
                return Closed(isNew);
            m_seen = false;
            if (Untold() > News::Gift)
                Remember(News::None);
        };
        m_dialog = dialog;
    }
    m_seen = IsOver() && KnowsEnd();
    return dialog;
}

// What the run needs on the map may be used up. The map may also be ending together with the dialog.
void TimedEvent::Closed(bool wasNew) {
    auto* board = ItemCreateManager::Instance();
    if ((m_dialog && !m_dialog->Dying()) || !HasRun())
        return;  // it has been opened again
    auto queue = Scene::Find<PopupQueue>();
    const bool isAsked = queue && queue->IsInDlgList(m_plan.popup);  // for something that came while it left
    Remember(isAsked ? News::Gift : News::None);
    if (IsOver()) {
        m_seen = KnowsEnd();
        return IsAtHome(m_plan) ? End() : SideButtons::Update();
    }
    if (board)
        After(&board->Owner(), 0.1f, [this, wasNew] {
            if (!IsOpen())
                return;
            BoardStands();
            if (wasNew)
                PopupQueue::OpenDiaogByName("leadIn" + m_plan.dialog, 0, [this] {
                    const MoreRoom::Unasked unasked;
                    if (IsOpen())
                        LeadIn();
                    return nullptr;
                });
        });
}

static const bool s_hooks = [] {
    Hooks::eachSecond.Add(LookWhilePlaying);
    ItemCreateManager::arrived.Add(kAnyWay, TimedEvent::ShowTime);
    LimitTime::allGoIn.Add([](const std::string& family) {
        const TimedEvent* event = TimedEvent::Owning(family);
        return event ? event->LeftTime() : 0;
    });
    KanFaItem::explained.Add([](const KanFaItem& item, std::function<void()>& help) {
        if (TimedEvent* event = TimedEvent::Owning(item.Info()->itemType))
            help = [=] { event->Visit(); };
    });
    return true;
}();

// What leaves with it tells when, unless it has a time of its own: then the sooner end is told anyway.
void TimedEvent::ShowTime(const ItemInfo& info, Object* item) {
    if (TimedEvent* event = LimitTime::Of(item) ? nullptr : Owning(info.itemType))
        LimitTime::Show(item, {.left = [=] { return event->LeftTime(); }, .busy = [] { return false; }, .over = [] {}});
}

bool TimedEvent::Look() {
    const auto before = std::pair(OpenTime(), m_finished);
    if (OpenTime() > Clock::Now() && Clock::KnowsTrueTime())
        MoveStart(Clock::Now());
    if (!HasRun())
        TryToBegin();
    else if (IsOver())
        End();
    return before != std::pair(OpenTime(), m_finished);
}

void TimedEvent::TryToBegin() {
    const GameData& game = GameData::Instance();
    auto isOpen = [](int id) { return Of(id) && Of(id)->IsOpen(); };
    if (game.playInfo->playerLevel < m_plan.level || (game.isIsolaLandGuid && !m_plan.duringIslandGuide)
        || (m_plan.needsCell && !GlobalManager::mainMapCtl().hasIdleTile()) || std::ranges::any_of(m_plan.notDuring, isOpen)
        || (m_plan.mayBegin && !m_plan.mayBegin()))
        return;
    if (m_plan.ids.empty())
        return BeginAt(Clock::Now(), {});
    if (auto [id, start] = NextStart(); start)
        BeginAt(start, *Calendar::Find(id));
}

// For testers alone the server announces some events under other numbers, too. Those of all players come first.
static std::vector<int> WithTests(std::vector<int> ids) {
    static const std::map<int, int> kTests{{53, 1115}, {111, 1111}, {112, 1112}, {113, 1113}, {114, 1114}};
    for (size_t i = 0, count = CommondInfo::isintest ? ids.size() : 0; i < count; ++i)
        if (auto test = kTests.find(ids[i]); test != kTests.end())
            ids.push_back(test->second);
    return ids;
}

// A start that can be joined now, and its number in the calendar. Where a run's length isn't planned, it lasts at least as long as
// it can be joined.
std::pair<int, int64_t> TimedEvent::NextStart() const {
    for (int id : WithTests(m_plan.ids))
        for (int64_t window = WindowOf(id); int64_t start : Calendar::AllBegun(id, window))
            if (!HasPlayed(start) && (m_plan.inStages || !RunMemory::HasBegun(id, start, std::max(m_plan.length, window))))
                return {id, start};
    return {};
}

bool TimedEvent::IsAwaited() const { return !Calendar::IsKnown() || NextStart().second; }

void TimedEvent::BeginAt(int64_t start, const ActivityServerInfo& entry) {
    m_finished = 0;
    m_seen = m_explained = false;
    Remember(News::Story);
    Begin(start, entry);
    if (!m_plan.ids.empty())
        RunMemory::Begin(entry.activity_number, start);
    FollowTables();
    if (m_plan.dialog.empty() || Untold() != News::None)
        ShowPopup();
    Begun();
    Tell(m_plan.begins);
    ShowFigure();
    BoardStands();
}

// Its button comes or goes with it.
void TimedEvent::Tell(EventType news) const {
    EventManager::dispatchEvent(news, m_plan.ids.empty() ? 0 : m_plan.ids.front());
    SideButtons::Update();
    EventManager::dispatchEvent(EventType::SHOWSTARTEVENT);  // what is marked on the map changes with it, too
}

// What waits to be claimed keeps the record until the player has seen it, if need be after the next start, but no longer than
// until the next run can begin. One that follows soon waits for two days, as long as it can be joined for another one. So does
// whatever lies over the map: it may show the run.
void TimedEvent::End() {
    Finish();
    if (!KnowsEnd() || PopupQueue::MapCovered() || (SawEnough() && !Rest().empty()))
        return;
    const auto [next, start] = NextStart();
    const bool canWait = Clock::Now() < OpenTime() + Length() + 2 * Clock::kDay && Clock::Now() + Clock::kDay < start + WindowOf(next);
    if (ShowsEnd() && (start <= OpenTime() || canWait))
        ShowPopup();
    else
        Settle();
}

// A farewell that leaves nothing to take is news for a day.
bool TimedEvent::ShowsEnd() const {
    const bool isNews = m_plan.farewell && Clock::Now() < OpenTime() + Length() + Clock::kDay;
    return !m_seen && (HasReward() || isNews || !Rest().empty());
}

// What is left and becomes coins
std::vector<ItemReawrdInfo> TimedEvent::Rest() const {
    constexpr int kMost = 100'000;  // a damaged save may claim more
    std::vector<ItemReawrdInfo> rest = Left();
    std::erase_if(rest, [](const ItemReawrdInfo& left) { return left.itemNum < 1; });
    for (ItemReawrdInfo& left : rest)
        left.itemNum = std::min(left.itemNum, kMost);
    return rest;
}

// The clock sees first that it is over, or somebody who closes its dialog within the same second.
void TimedEvent::Finish() {
    if (std::exchange(m_finished, OpenTime()) == OpenTime())
        return;
    Ending();
    ClearMap();
    ClearParcels();
    SideButtons::Update();
}

// Gives the dialog that tells what became of the rest, if there is any.
Object* TimedEvent::Settle() {
    constexpr int kCoinsForEach = 5;
    PayRest();
    ClearParcels();  // what it has just paid may be of no use any more, either
    const std::vector<ItemReawrdInfo> left = Rest();
    Forget();
    Remember(News::None);
    PopupQueue::DropFromList(m_plan.popup);  // it was for this run
    Object* tells = nullptr;
    if (!left.empty()) {
        ItemReawrdInfo coins{ItemIds::kCoins, 0};
        for (const ItemReawrdInfo& kind : left)
            coins.itemNum += kind.itemNum * kCoinsForEach;
        Rewards::Grant({coins});
        tells = RestDlg::Open(m_plan.rest, left, coins);
    }
    Tell(m_plan.ends);
    return tells;
}

// Islands tell it of their boards, too. Whoever left before they had seen how a run went sees it now; and a run that was over
// before all that lies on a large land was there may have left something.
void TimedEvent::OnBoard(const EventData&) {
    if (!ItemCreateManager::Instance())
        return;
    s_whole = ItemCreateManager::Instance();
    m_finished = 0;
    m_explained = false;
    if (!HasRun())
        return ClearMap();
    if (!IsOpen())
        return;
    ShowFigure();
    BoardStands();
    if (Untold() != News::None || (m_plan.gift == Tells::Each && HasReward()))
        ShowPopup();
}

void TimedEvent::ShowFigure() const {
    auto* board = ItemCreateManager::Instance();
    if (board && !m_plan.figure.empty() && IsOpen() && !board->Owner().Find(m_plan.figure))
        Layouts::Create(m_plan.figure, &board->Owner());
}

void TimedEvent::ClearMap() const {
    if (auto* items = ItemCreateManager::Instance()) {
        if (auto figure = m_plan.figure.empty() ? nullptr : items->Owner().Find(m_plan.figure))
            figure->Destroy();
        for (const char* family : m_plan.removed)
            items->removeItemByType(family);
        for (const char* family : m_plan.changed)
            items->ChangeItemByType(family);
    }
}

void TimedEvent::ClearParcels() const {
    Deliveries& deliveries = Deliveries::Main();
    bool changed = false;
    for (const Rec<FeiJiInfo>& parcel : deliveries.List())
        for (std::string& item : parcel->itemList)
            if (Holds(m_plan.undelivered, item)) {
                item = ItemIds::coinChip;
                changed = true;
            }
    if (changed)
        deliveries.Save();
}
