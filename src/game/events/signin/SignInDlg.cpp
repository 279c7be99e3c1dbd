/*
 * Shows the seven drawers of the sign-in event and hands over the gift of the day. Update reads
 * the state from SignInEvent and redraws the drawers, today's open one, the mirror and the
 * countdown to the next gift; it runs on opening, at a new day and after a claim. A tap on the
 * open drawer leads to ClickGetBtn, which claims first and animates afterwards, so the gift is the
 * player's before anything moves. Then the dialog closes by itself, and after the costume a
 * further panel follows.
 */
#include "game/events/signin/SignInDlg.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/events/signin/SignInEvent.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/ui/Countdown.h"
#include "game/ui/UITipsManager.h"

COMPONENT(SignInDlg, BaseDialog, CickBtnCloseEvent);

static const bool s_opener = DialogManager::Add("OpenSignInDlg", {
    .layout = "SignInDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

void SignInDlg::InitUI() {
    auto& time = At<Countdown>("view/state/time");
    time.format = TimeUtil::FormaTimeToEntrance;
    time.Until(Clock::Now() + SignInEvent::Instance().LeftTime());
    Hooks::newDay.Add(this, [this] { Update(); });  // who waits for midnight sees the next gift
    Update();
    // The slide is started here and not in Update, which also runs at midnight: a gift that
    // appears then stands open at once.
    if (m_today->Active())
        OpenDrawer();
}

Object& SignInDlg::Drawer(int day) const { return *Owner().Find("view/content")->ChildAt(day); }

void SignInDlg::Update() {
    const SignInEvent& event = SignInEvent::Instance();
    const int taken = event.Taken();
    const bool waits = event.WaitsToday();
    for (int day = 0; day < SignInEvent::kDays; ++day)
        UpdateRewardItem(Drawer(day), day);
    m_today->SetActive(waits);
    if (waits)
        ShowToday(taken);
    // While a gift waits the mirror gets its day, otherwise the day taken last: with three taken
    // that is 3 if the fourth waits and 2 if not. The max keeps it at 0 when none has been taken
    // yet.
    m_mirror->Show(taken, waits ? taken : std::max(0, taken - 1), waits);
    Owner().Find("view/next")->SetActive(!waits && event.IsInReach(taken));
    At<Countdown>("view/next/time").Until(Clock::Now() + CommonUtils::GetDayFreshLeft());
}

static void ShowNumber(Label& text, int day) {
    constexpr int kDayNumber = 496;
    text.SetText(Replace(Texts::Of(kDayNumber), "|param1|", ToText(day + 1)));
}

// When a closed drawer opens. For some there aren't days enough any more.
static std::string WaitFor(int day) {
    constexpr int kTomorrow = 1388, kAnotherDay = 94025, kTimeLeft = 4002;
    const SignInEvent& event = SignInEvent::Instance();
    if (!event.IsOpen())
        return Texts::Of(Texts::finished);
    if (!event.IsInReach(day))
        return Texts::Of(kTimeLeft) + TimeUtil::FormaTimeToEntrance(int(event.LeftTime()));
    // The sum is the first gift after today's, as a waiting one counts 1: with two taken and
    // today's waiting it is 2 + 1 = 3, and after the claim 3 + 0 = 3. So the same drawer says
    // tomorrow before and after.
    return Texts::Of(day == event.Taken() + event.WaitsToday() ? kTomorrow : kAnotherDay);
}

void SignInDlg::UpdateRewardItem(Object& drawer, int day) {
    const auto state = SignInEvent::Instance().StateOf(day);
    const bool ready = state == RewardCell::Ready, taken = state == RewardCell::Taken;
    drawer.Find("open")->SetActive(ready);
    drawer.Find("closed")->SetActive(!ready);
    Label& number = drawer.At<Label>("closed/dsynum");
    ShowNumber(number, day);
    number.SetColor(taken ? Color{6, 124, 3, 255} : Color{217, 92, 36, 255});
    drawer.Find("closed/front")->SetActive(!taken);
    drawer.Find("closed/pushed")->SetActive(taken);
    RewardCell& cell = drawer.At<RewardCell>("closed/cell");
    // RewardOf has no entry for the last day, so this cell is given its state alone.
    if (day == SignInEvent::kLast)
        cell.SetState(state);
    else
        cell.Show(SignInEvent::RewardOf(day), state);
    // The text is worked out at the tap, so it fits what has been taken by then and the time that
    // is left.
    cell.wait = [day] { UITipsManager::ShowUiTips(WaitFor(day), Tone::No); };
}

// What lies in the open drawer stands in front of all the others.
void SignInDlg::ShowToday(int day) {
    constexpr float kStandsOut = 8;  // on each side
    const bool last = day == SignInEvent::kLast;
    m_today->SetPosition(Drawer(day).Position());
    Object &cell = *m_today->Find("cell"), &plate = *cell.Find("plate");
    for (Object* part : {&cell, &plate})
        part->SetSize({Drawer(day).Size().x + 2 * kStandsOut, part->Size().y});
    cell.Find("icon")->SetActive(!last);
    cell.Find("num")->SetActive(!last);
    cell.Find("dress")->SetActive(last);
    ShowNumber(plate.At<Label>("dsynum"), day);
    auto reward = cell.Get<RewardCell>();
    if (last)
        reward->SetState(RewardCell::Ready);
    else
        reward->Show(SignInEvent::RewardOf(day), RewardCell::Ready);
    reward->take = [this, day] { ClickGetBtn(day); };
}

// It slides open by itself; a tap takes the gift from the first moment on.
void SignInDlg::OpenDrawer() {
    constexpr float kBegins = 0.25f, kSlides = 0.3f;
    auto plate = m_today->Find("cell/plate");
    // Read before the plate is shifted, because the slide ends here; read afterwards, the plate
    // would stay 50 off its place.
    const float rest = plate->LocalPosition().y;
    plate->SetLocalPosition(plate->LocalPosition() + Vec3(0, 50));
    MoveLocalY(plate, rest, kSlides).SetDelay(kBegins).SetEase(Ease::OutBack);
    for (const char* part : {"rays", "cell/icon", "cell/num", "cell/dress"}) {
        auto hops = m_today->Find(part);
        hops->SetLocalScale(0);
        ScaleTo(hops, 1, kSlides).SetDelay(kBegins + 0.1f).SetEase(Ease::OutBack);
    }
}

static void ShowCostume() {
    auto panel = DialogManager::Open<GetHeadPanel>("GetHeadPanel");
    panel->OpenPanel(SignInEvent::kAvatar);
    panel->closepanelback = [] { DialogManager::Call("OpenGetDressComplete", SignInEvent::kCostume); };
}

void SignInDlg::CickBtnCloseEvent() { CloseAction(m_dressed ? ShowCostume : std::function<void()>()); }

void SignInDlg::ClickGetBtn(int day) {
    constexpr float kShuts = 0.5f, kPutsOn = 1.3f;
    // Claim tests and takes in one step: a second tap finds the day taken, gets false and starts
    // no second animation.
    if (Closing() || !SignInEvent::Instance().Claim(day))
        return;
    m_dressed = day == SignInEvent::kLast;
    // Nothing waits any more, so Update hides today's drawer without filling it anew; its icon is
    // still the claimed gift when it is copied below.
    Update();
    m_mirror->Rejoice(m_dressed);
    Object& drawer = Drawer(day);
    PunchScale(&drawer, 0.06f, 0.3f);
    auto check = drawer.Find("closed/cell/check");
    check->SetLocalScale(0);
    ScaleTo(check, 1, 0.3f).SetEase(Ease::OutBack);
    // The costume has to leave here, before RewardOf, whose table ends one day earlier.
    if (m_dressed)
        return void(After(&Owner(), kPutsOn, [this] { CickBtnCloseEvent(); }));
    const ItemReawrdInfo reward = SignInEvent::RewardOf(day);
    if (reward.itemId == ItemIds::kStamina)
        Sounds::Play("get_energy");
    m_later.Keep({reward});
    auto icon = m_today->Find("cell/icon");
    Object* gift = icon->CopyLook(m_baseView);
    gift->SetPosition(icon->Position());
    ScaleTo(gift, 1.3f, kShuts).SetEase(Ease::OutBack).OnEnd([this, reward, gift] {
        gift->SetActive(false);
        m_later.Fly({reward}, gift->Position());
        CickBtnCloseEvent();
    });
}
