#include "game/events/signin/SignInDlg.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/events/signin/SignInEvent.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/ui/Countdown.h"
#include "game/ui/Rewards.h"

COMPONENT(SignInDlg, BaseDialog);

static const bool s_opener = DialogManager::Add("OpenSignInDlg", {.layout = "SignInDlg", .again = DialogManager::Again::Nothing});

void SignInDlg::InitUI() {
    At<Figure>("view/rolespine").Play(0, "stand2", true);
    auto& time = At<Countdown>("view/time");
    time.format = TimeUtil::FormaTimeToEntrance;
    time.Until(Clock::Now() + SignInEvent::Instance().LeftTime());
    auto show = [this] {
        Object& content = *Owner().Find("view/content");
        for (int day = 0; day < SignInEvent::kDays; ++day)
            UpdateRewardItem(*content.ChildAt(day), day);
    };
    Hooks::newDay.Add(90, this, show);  // who waits for midnight sees the next gift
    show();
}

void SignInDlg::UpdateRewardItem(Object& cell, int day) {
    constexpr int kDayNumber = 496, kTomorrow = 1388;
    auto state = SignInEvent::Instance().StateOf(day);
    auto number = cell.Find("dsynum")->Get<Text>();
    number->SetText(Replace(Texts::Of(kDayNumber), "|param1|", ToText(day + 1)));
    number->SetColor(state == RewardCell::Ready ? Color{6, 124, 3, 255} : Color{217, 92, 36, 255});
    cell.Find("cell/btn")->SetActive(state == RewardCell::Ready);
    auto reward = cell.Find("cell")->Get<RewardCell>();
    if (day == SignInEvent::kLast)
        reward->SetState(state);
    else
        reward->Show(SignInEvent::RewardOf(day), state);
    reward->take = [this, day] { ClickGetBtn(day); };
    reward->wait = [] { Hooks::showTip(kTomorrow); };
}

static void ShowCostume() {
    if (auto* panel = DialogManager::Open<GetHeadPanel>("GetHeadPanel")) {
        panel->OpenPanel(SignInEvent::kAvatar);
        panel->closepanelback = [] { DialogManager::Call("OpenGetDressComplete", SignInEvent::kCostume); };
    }
}

void SignInDlg::ClickGetBtn(int day) {
    if (Closing() || !SignInEvent::Instance().Claim(day))
        return;
    Object& cell = *Owner().Find("view/content")->ChildAt(day);
    UpdateRewardItem(cell, day);
    if (day == SignInEvent::kLast)
        return CloseAction(ShowCostume);
    ItemReawrdInfo reward = SignInEvent::RewardOf(day);
    if (reward.itemId == ItemIds::kStamina)
        Sounds::Play("get_energy");
    Rewards::Fly({reward}, cell.Position());
    CloseAction();
}
