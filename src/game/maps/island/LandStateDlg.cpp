#include "game/maps/island/LandStateDlg.h"

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/maps/island/IslandPopups.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandSellPacks.h"
#include "game/shop/passes/MonthlyPass.h"
#include "game/ui/ButtonFlights.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

COMPONENT(LandStateDlg, BaseDialog, ClickClose);

constexpr int kStamina = 2079;

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

void LandStateDlg::LevelReached(int level) {
    auto island = Data().Island();
    auto row = island ? IslandRows::GetLandStarLevelInfo(level, island->activityId) : nullptr;
    if (!row)
        return;
    ItemReawrdInfo gift{level == IsolaStateInfo::kLastLevel ? ItemIds::kGems : kStamina, row->addTiLit};
    Rewards::Grant({gift});
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    PopupQueue::OpenDiaogByName("LandStateDlg", IslandPopups::Level, [=] {
        auto dialog = DialogManager::Open<LandStateDlg>("LandStateDlg", "popup_new_level");
        dialog->level = level;
        dialog->gift = gift;
        return &dialog->Owner();
    });
}

void LandStateDlg::InitUI() {
    TextAt("view/star/level")->SetText(ToText(level));
    TextAt("view/progress")->SetText(ToText(level) + "/" + ToText(IsolaStateInfo::kLastLevel));
    At<RewardCell>("view/reward").Show(gift);
    auto island = Data().Island();
    auto row = island ? IslandRows::GetLandStarLevelInfo(level, island->activityId) : nullptr;
    At<Object>("view/pass").SetActive(row && row->monthlyscore && MonthlyPass::Instance().IsOpen());
    TextAt("view/pass/num")->SetText("+" + ToText(row ? row->monthlyscore : 0));
}

// With the second level the first island gives away the golden row.
static void PointAtTrack() {
    auto island = Data().Island();
    Object* display = Scene::Find("ui");
    if (display && island && island->activityId == LandActivityInfo::kPermanent)
        SideButtons::PointAt(display->Find("star"), 10);
}

// What a level brings besides. The track is shown at its beginning and at its end.
static void Follow(int level) {
    constexpr int kStaminaSailsAlong = 7;
    if (level == 1 || level == IsolaStateInfo::kLastLevel)
        DialogManager::Call("OpenLandStarDlg");
    else if (!LandSellPacks::LevelReached(level) && level == kStaminaSailsAlong)
        DialogManager::Call("OpenEnergyTransform");
    if (level == 2)
        PointAtTrack();
    SideButtons::Update();
}

void LandStateDlg::ClickClose() {
    if (Closing())
        return;
    Hooks::rewardFlies(gift.itemId == kStamina ? "2071" : ToText(gift.itemId), At<Object>("view/reward").Position(), gift.itemNum);
    if (const Object& points = At<Object>("view/pass"); points.Active()) {
        Object* pass = SideButtons::Of("monthlypassbtn");
        if (Object* button = pass ? pass : ButtonFlights::Travel())
            ButtonFlights::FlyInto(button, MonthlyPass::Instance().PointsId(), points.Position());
    }
    CloseAction([level = level] {
        IslandStars::inLevelState = false;
        Follow(level);
        IslandStars::UpdateLevel();
    });
}
