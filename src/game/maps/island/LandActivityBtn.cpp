// The button beside a map that shows how far the player has come on the island.

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/core/EventManager.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandActivityOpenCtl.h"
#include "game/shop/passes/MonthlyPass.h"
#include "game/ui/Countdown.h"
#include "game/ui/SideButtons.h"

// Offers one button to three lists of side buttons for as long as IsolaDataCtl invites the player,
// and draws the island's picture, stars, level and remaining time on it. UpdateView reads
// everything afresh and keeps nothing between calls, so it may run at any time; star events run it
// while the button is shown. The pass button is added here too, under a condition of its own.
static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

namespace {
class LandActivityBtn : public Component {
public:
    void OnShow() override { EventManager::addEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &LandActivityBtn::OnStars}); }
    void OnHide() override { EventManager::removeEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &LandActivityBtn::OnStars}); }
    void UpdateView();
    void ClickBtnEvent() { LandActivityOpenCtl::Open(); }

private:
    void OnStars(const EventData&) { UpdateView(); }
};
}
COMPONENT(LandActivityBtn, Component, UpdateView, ClickBtnEvent);

static const bool s_buttons = [] {
    auto isOpen = [] { return Data().Invites(); };
    return SideButtons::Add({"activitynode", 0, "LandEnterBtn", isOpen}) && SideButtons::Add({"landbtn", 0, "LandEnterBtn", isOpen})
           && SideButtons::Add({"btnlist", 1, "LandEnterBtn", isOpen});
}();
// Its stars count for the pass.
static const bool s_pass = SideButtons::Add({"landbtn", 50, "monthlypassbtn", [] { return MonthlyPass::Instance().ShowsButton(); }});

void LandActivityBtn::UpdateView() {
    auto island = Data().Island();
    const IsolaStateInfo& info = *Data().isolaStateInfo;
    if (!island)
        return;
    At<Image>("icon").SetPicture(IsolaMapData::PictureOf(island->activityId));
    // The red point stays until the player has entered the island and no reward of the track is
    // left to take.
    Owner().Find("redPoint")->SetActive(!island->enterred || !info.AllRewardHasGet());
    Owner().Find("bar")->SetActive(!IsolaDataCtl::IsThere());  // there the stars have a place of their own
    // At level 12 there is no next level to measure against, so the bar is simply full.
    At<Slider>("bar").SetValue(info.starLevel < IsolaStateInfo::kLastLevel ? IslandStars::LevelPart() : 1);
    At<Label>("bar/text").SetText(IslandStars::StarsText());
    Owner().Find("level")->SetActive(info.starLevel > 0);
    At<Label>("level/num").SetText(ToText(info.starLevel));
    Owner().Find("time")->SetActive(island->gameTime > 0);
    // A gameTime of 0 means that the island has no end, and the countdown isn't set.
    if (island->gameTime) {
        Countdown& time = At<Countdown>("time");
        time.format = TimeUtil::FormaTimeToEntrance;
        bool goesOn = island->GetLeftTime() > 0;
        // Opened at 1000 with a gameTime of 600, it counts to 1600 and then has the side buttons
        // updated. Once time is up no callback is passed, so a countdown that has already ended
        // doesn't ask for yet another update.
        time.Until(island->openTime + island->gameTime, goesOn ? SideButtons::Update : nullptr);
    }
}
