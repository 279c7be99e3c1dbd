/*
 * Keeps a saved list of stamina suns, each with its own start and length, and lets each send
 * lights until it sets. A sun comes in through Add, as a reward whose amount is its minutes. From
 * then on Shine runs every second, drops the suns that are over and starts new lights. When the
 * list grows or shrinks, Changed saves it and refreshes the side buttons, where the sun's own
 * button stays as long as End is above zero.
 */
#include "game/events/spending/TiLiSuns.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/Texts.h"
#include "game/land/SunManager.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardWords.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

static const bool s_model = Models::Add<TiLiSuns>();
static const bool s_reward = Rewards::AddCurrency(TiLiSuns::kSun, [](int minutes) { TiLiSuns::Instance().Add(minutes); });
static const bool s_words = [] {
    constexpr int kMinutes = 4005, kWhatItBrings = 1806;
    RewardWords::amount.Add([](const ItemReawrdInfo& reward) {
        return reward.itemId == TiLiSuns::kSun ? ToText(reward.itemNum) + Texts::Of(kMinutes) : "";
    });
    RewardWords::meaning.Add([](const ItemReawrdInfo& reward) {
        return reward.itemId == TiLiSuns::kSun ? Texts::Of(kWhatItBrings) : "";
    });
    return true;
}();

TiLiSuns& TiLiSuns::Instance() {
    static TiLiSuns suns;
    return suns;
}

TiLiSuns::TiLiSuns() {
    Hooks::eachSecond.Add([this] { Shine(); });
}

// Turns minutes into seconds, 30 into 1800; the 60 has 64 bits so that the product can't overflow
// an int.
static int64_t EndOf(TiLiSunInfo& sun) { return Clock::End(sun.starTime, int64_t(60) * sun.leftTime); }

void TiLiSuns::Add(int minutes) {
    suns.push_back(std::make_shared<TiLiSunInfo>(TiLiSunInfo{.starTime = Clock::Now(), .leftTime = minutes}));
    Changed();
}

int64_t TiLiSuns::End() const {
    // Suns shine side by side and don't add up: 30 minutes from 12:00 and 15 from 12:10 end at
    // 12:30, so the latest end counts.
    int64_t last = 0;
    for (const auto& sun : suns)
        last = std::max(last, EndOf(*sun));
    return last > Clock::Now() ? last : 0;
}

// Each of them sends lights of its own, when somebody can see them and the last ones have gone by: those wait behind a page.
void TiLiSuns::Shine() {
    constexpr int kPause = 160;
    // Comes before the look at the scene, so that suns also set while no map is there to see.
    if (std::erase_if(suns, [](const auto& sun) { return EndOf(*sun) <= Clock::Now(); }))
        Changed();
    auto sky = Scene::Find<SunManager>();
    if (!sky || PopupQueue::MapCovered())
        return;
    for (const auto& sun : suns)
        if (!sun->last && Clock::Since(sun->createTime) > kPause) {
            // The time is saved but the light isn't, so the pause still holds after a restart. A
            // new sun has 0 here, and sends its first light as soon as the map can be seen.
            sun->createTime = Clock::Now();
            suns.Save();
            sun->last = sky->SendStamina();
        }
}

void TiLiSuns::Changed() {
    suns.Save();
    EventManager::dispatchEvent(EventType::OPENTILISUNEVENT);
    SideButtons::Update();
}

// On the screen

namespace {
class TiLiSunBtn : public Component {
public:
    void UpdateView() { At<Countdown>("time").Until(TiLiSuns::Instance().End()); }
    void ClickOpenTiLiSunDlg() { DialogManager::Open("TiLiSunActivityDlg"); }
};

// Tells what the sun brings.
class TiLiSunActivityDlg : public BaseDialog {
public:
    void InitUI() override { At<Countdown>("view/time").Until(TiLiSuns::Instance().End()); }
};
}
COMPONENT(TiLiSunBtn, Component, UpdateView, ClickOpenTiLiSunDlg);
COMPONENT(TiLiSunActivityDlg, BaseDialog);

static const bool s_button = SideButtons::Add({"activitynode", -26, "tilisun", [] { return TiLiSuns::Instance().End() > 0; }});
