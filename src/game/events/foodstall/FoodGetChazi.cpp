/*
 * Sells forks and redraws itself from the event after a purchase, a seen video or a rest that has
 * run out. What is on offer comes from PackOf and NextVideo, so the dialog keeps no counts of its
 * own. It closes by itself when the event is no longer open.
 */
#include "game/events/foodstall/FoodGetChazi.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/events/foodstall/FoodActEvent.h"
#include "game/net/AdManager.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"

COMPONENT(FoodGetChazi, BaseDialog, ClickVideo, ClickGo);

static FoodActEvent& Supper() { return FoodActEvent::Instance(); }

void FoodGetChazi::InitUI() {
    if (!Supper().IsOpen())
        return CloseAction();
    Start(LeaveWithTheRun());
    Show();
}

void FoodGetChazi::Show() {
    if (!Supper().HasRun())
        return;
    ShowPack(false);
    ShowPack(true);
    int64_t next = Supper().NextVideo();
    bool rests = next > Clock::Now();
    At<Object>("view/video").SetActive(!rests);
    At<Object>("view/rest").SetActive(rests);
    // A rest that ends calls Show again, which finds next in the past and brings the video button
    // back.
    if (rests)
        At<Countdown>("view/rest").Until(next, [this] { Show(); });
}

void FoodGetChazi::ShowPack(bool large) {
    constexpr int kSoldOut = 480;
    FoodActEvent::Pack pack = Supper().PackOf(large);
    std::string name = large ? "view/large" : "view/small";
    At<Label>(name + "Left").SetText(ToText(pack.bought) + "/" + ToText(pack.most));
    auto& button = At<PayButton>(name);
    if (pack.bought >= pack.most)
        return button.SetSold(kSoldOut);
    button.AskFor({large ? "bears/jug" : "bears/fork", "x" + ToText(pack.forks)}, pack.gems, [this, large] {
        Supper().Buy(large);
        Show();
    });
}

// A video that was seen to its end pays also when the dialog has closed.
void FoodGetChazi::ClickVideo() {
    // Asked again at the click, since the button shows how things stood at the last Show.
    if (Closing() || Supper().NextVideo() > Clock::Now())
        return;
    AdManager::playRewardAds([self = Ref<FoodGetChazi>(this)] {
        Supper().Watched();
        if (self)
            self->Show();
    }, {});
}

void FoodGetChazi::ClickGo() {
    // The table is held by a Ref and may have closed before the shop.
    if (table)
        table->CloseAction();
    CloseAction();
}

Task FoodGetChazi::LeaveWithTheRun() {
    co_await Until([] { return !Supper().IsOpen(); });
    CloseAction();
}
