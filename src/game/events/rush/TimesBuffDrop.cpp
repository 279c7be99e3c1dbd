// The lucky hour: who spends some stamina within it has trees and rocks give more for a few minutes.

#include <algorithm>
#include <map>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/widgets/Slider.h"
#include "game/board/BaseItem.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/Models.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"

constexpr int kHour = 3600;

namespace {
// The saved state of one lucky hour. It goes from Collects to Pours once enough stamina is spent,
// and to Over at the end; the record then stays, so that its start is remembered.
struct TimesBuffDropInfo {
    enum State { None, Collects, Pours, Over };

    // When this player's own hour began, which may be later than the announced start.
    int64_t openTime = 0;
    // Stamina to be spent before it pours
    int needtili = 50;
    // Seconds that it pours
    int bufftime = 300;
    // 0 until it pours
    int64_t buffopentime = 0;
    int openstate = None;
    // Stamina spent so far; the last spending may take it beyond needtili.
    int costtili = 0;
    int64_t activityopentime = 0;  // what the server had announced
    RECORD(TimesBuffDropInfo, openTime, needtili, bufftime, buffopentime, openstate, costtili, activityopentime);
};

// The hour counts from when the player is there, whenever that is on its day.
class TimesBuffDrop : public EventOf<TimesBuffDropInfo> {
public:
    static TimesBuffDrop& Instance() {
        static TimesBuffDrop event;
        return event;
    }
    TimesBuffDrop();

    std::pair<int, int> Goal() const override;
    // Asks IsOpen as well, so the extra drops end with the time even while the saved state still
    // says Pours.
    bool Pours() const { return IsOpen() && run->openstate == TimesBuffDropInfo::Pours; }
    // It has just begun, and nobody has been told yet.
    bool TakeNews() { return std::exchange(m_isNews, false); }
    // Only for things whose row has a roleType other than 0.
    bool GivesMore(const KanFaItem& item) const { return Pours() && item.Row() && item.Row()->roleType; }

protected:
    int64_t OpenTime() const override;
    int64_t Length() const override;
    void MoveStart(int64_t now) override;
    // Compares with the announced start, since openTime is the player's own and would not match.
    bool HasPlayed(int64_t start) const override { return run && run->activityopentime == start; }
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void Forget() override;

private:
    void AddTimeBuffTiLis(int stamina);

    // Not part of the record, so news that wasn't shown is lost when the game is closed.
    bool m_isNews = false;
};
}

static const bool s_model = Models::Add<TimesBuffDrop>();
static const bool s_opener = DialogManager::Add("OpenTimesBuffDrop", {
    .layout = "TimesDropDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

TimesBuffDrop::TimesBuffDrop()
    : EventOf({.order = 50, .ids = {50}, .window = 82800, .level = 10, .dialog = "OpenTimesBuffDrop", .popup = 7100,
               .button = "timesdropbtn", .place = 400},
              "timesBuffDropInfo", {75, "timesBuffDropInfo"}) {
    // Only stamina spent on the main map counts. Once it pours nothing more is added, or
    // AddTimeBuffTiLis would set buffopentime again and prolong it.
    BaseItem::tiLiUsed.Add(MapKind::Main, [this](BaseItem& item, int stamina) {
        if (!IsOpen() || Pours())
            return;
        Hooks::rewardFlies("timesDrop", item.Owner().Position(), stamina);
        AddTimeBuffTiLis(stamina);
    });
    BaseItem::marks.Add(MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (auto felled = item.Owner().Get<KanFaItem>(); felled && GivesMore(*felled))
            pictures.push_back("rush/more");
    });
    // While it pours, Goal shows the seconds left, so listeners need to hear of a change each
    // second. Before that, only spending changes it.
    Hooks::eachSecond.Add([this] {
        if (Pours())
            GiftTrack::changed();
    });
    // Half as much again of each thing
    KanFaItem::rolled.Add(GetPlan().order, [this](const KanFaItem& item, std::vector<std::string>& drops) {
        if (!GivesMore(item))
            return;
        // Counted before anything is added, so that the extra things aren't counted themselves.
        // Halves are rounded down: five of one thing bring two more, a single one brings none.
        std::map<std::string, size_t> given;
        for (const std::string& drop : drops)
            ++given[drop];
        for (const auto& [id, count] : given)
            drops.insert(drops.end(), count / 2, id);
    });
}

// 0 for a run that is over or was never begun, whatever openTime the record still holds.
int64_t TimesBuffDrop::OpenTime() const {
    bool runs = run && (run->openstate == TimesBuffDropInfo::Collects || run->openstate == TimesBuffDropInfo::Pours);
    return runs ? run->openTime : 0;
}

// Measured from openTime in both states. If it starts to pour 600 seconds into the hour, the
// length becomes 600 + 300 = 900; if after 3540, it becomes 3840 and goes beyond the hour. There
// must be a run.
int64_t TimesBuffDrop::Length() const {
    return run->openstate == TimesBuffDropInfo::Pours ? run->buffopentime + run->bufftime - run->openTime : kHour;
}

// It pours from now on, too, or it would do so until the day that the clock had shown.
void TimesBuffDrop::MoveStart(int64_t now) {
    // A time that lies ahead is drawn back to now; an earlier one stays, as does the 0 of a run
    // that doesn't pour yet.
    run->buffopentime = std::min(run->buffopentime, now);
    EventOf::MoveStart(now);
}

// What is reached and what is needed, for the bar: stamina rises from 0 to 50, then the seconds
// left fall from 300. When closed both are 0, and whoever divides by the second must check it.
std::pair<int, int> TimesBuffDrop::Goal() const {
    return !IsOpen() ? std::pair(0, 0) : Pours() ? std::pair(int(LeftTime()), run->bufftime) : std::pair(run->costtili, run->needtili);
}

// It is announced when it pours.
void TimesBuffDrop::Begin(int64_t start, const ActivityServerInfo&) {
    KeepQuiet();
    // A fresh record, so the stamina of an earlier hour doesn't count. The announced start is
    // stored for HasPlayed.
    run = std::make_shared<TimesBuffDropInfo>(TimesBuffDropInfo{
        .openTime = Clock::Now(), .openstate = TimesBuffDropInfo::Collects, .activityopentime = start});
    run.Save();
}

// The same start doesn't open a second one.
void TimesBuffDrop::Forget() {
    run->openstate = TimesBuffDropInfo::Over;
    run.Save();
}

// Adds what was spent and starts the pouring when the goal is reached: 30 and then 25 make 55,
// which is enough for 50. The state is saved before anyone is told, so listeners find it complete.
void TimesBuffDrop::AddTimeBuffTiLis(int stamina) {
    run->costtili += stamina;
    if (run->costtili >= run->needtili) {
        Clock::Since(run->openTime);  // it pours within its hour, whatever the device's clock says by now
        run->openstate = TimesBuffDropInfo::Pours;
        run->buffopentime = Clock::Now();
    }
    run.Save();
    GiftTrack::changed();
    if (Pours()) {
        // Set before ShowNow, because the dialog takes the news when it opens to decide on its
        // banner.
        m_isNews = true;
        EventManager::dispatchEvent(EventType::ACTIVITYTIMESBUFFDROP);
        EventManager::dispatchEvent(EventType::SHOWSTARTEVENT);
        ShowNow();
    }
}

namespace {
class TimesBuffDlg : public BaseDialog {
public:
    void InitUI() override {
        // Taking the news also clears it, so the banner shows only the first time the dialog opens
        // after the start.
        At<Object>("view/banner").SetActive(TimesBuffDrop::Instance().TakeNews());
        GiftTrack::changed.Add(this, [this] { Refresh(); });
        Refresh();
    }

    void ClickBanner() { At<Object>("view/banner").SetActive(false); }

private:
    void Refresh();
};
}
COMPONENT(TimesBuffDlg, BaseDialog, ClickBanner);

void TimesBuffDlg::Refresh() {
    constexpr int kSpend = 8088, kHurry = 8089;
    TimesBuffDrop& hour = TimesBuffDrop::Instance();
    // Refresh also runs on every change, so a dialog left open closes by itself when the event has
    // ended.
    if (!hour.IsOpen())
        return CloseAction();
    At<Label>("view/desc").SetText(Texts::Of(hour.Pours() ? kHurry : kSpend));
    At<Object>("view/tili").SetActive(!hour.Pours());
    At<Object>("view/pours").SetActive(hour.Pours());
    At<Countdown>("view/time").Until(Clock::Now() + hour.LeftTime(), [this] { CloseAction(); });
    // Skips the bar when there is no goal, which would mean a division by 0. With 120 of 300
    // seconds left it stands at 0.4; 55 of 50 stamina is capped at 1.
    if (auto [spent, needed] = hour.Goal(); needed) {
        At<Slider>(hour.Pours() ? "view/pours/bar" : "view/tili/bar").SetValue(std::min(1.f, float(spent) / float(needed)));
        At<Label>("view/tili/bar/text").SetText(ToText(spent) + "/" + ToText(needed));
    }
}
