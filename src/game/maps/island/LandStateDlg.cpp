/*
 * Pays for a star level and celebrates it. LevelReached hands out the gift first and then queues
 * the dialog, so the flights at the end are only for show. Closing runs in a fixed order: the
 * reward flies off, the star dives into the arc, and when the dialog has closed
 * IslandStars::inLevelState is cleared, the dialogs of this level are called up and
 * IslandStars::UpdateLevel is asked for more.
 */
#include "game/maps/island/LandStateDlg.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/maps/island/IslandPopups.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IslandView.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandSellPacks.h"
#include "game/shop/passes/MonthlyPass.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/ButtonFlights.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

COMPONENT(LandStateDlg, BaseDialog, ClickClose, CickBtnCloseEvent);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

void LandStateDlg::LevelReached(int level) {
    auto island = Data().Island();
    auto row = island ? IslandRows::GetLandStarLevelInfo(level, island->activityId) : nullptr;
    if (!row)
        return;
    // Both kinds of gift take their amount from addTiLit: the last level pays it in gems, the
    // others in stamina.
    ItemReawrdInfo gift{level == IsolaStateInfo::kLastLevel ? ItemIds::kGems : ItemIds::kIslandStamina, row->addTiLit};
    if (gift.itemId == ItemIds::kIslandStamina && Data().GoesOn()) {  // it is won, not bought, and doesn't sail along
        Data().isolaStateInfo->AddTili(gift.itemNum);
        Data().SaveIsolaStateInfo();
    } else {
        // Gems come this way, and so does stamina when GoesOn() is false.
        Rewards::Grant({gift});
    }
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    // The dialog may open later, so level and gift are captured by value. They are set on the
    // panel only after Open has returned, and InitUI and ClickClose rely on them.
    PopupQueue::OpenDiaogByName("LandStateDlg", IslandPopups::Level, [=] {
        auto dialog = DialogManager::Open<LandStateDlg>("LandStateDlg", "popup_new_level");
        dialog->level = level;
        dialog->gift = gift;
        return &dialog->Owner();
    });
}

constexpr float kNotices = 0.15f, kRises = 0.3f, kDeep = 520;

// A touch that has begun before the star is up was meant for the island: what closes the dialog isn't there yet.
void LandStateDlg::ShowButtons(bool show) {
    for (const char* button : {"view/anywhere", "view/okBtn"})
        At<Object>(button).SetActive(show);
    if (show)
        ScaleTo(&At<Object>("view/okBtn"), 0, 0.25f).From().SetEase(Ease::OutBack);
}

void LandStateDlg::DoMoveView() {
    BaseDialog::DoMoveView();
    ShowButtons(false);
    for (const char* part : {"view/rises/beast", "view/rises/star"}) {
        Object& rises = At<Object>(part);
        // The resting place has to be read before the part is lowered by kDeep, since the move
        // ends there.
        const Vec3 place = rises.LocalPosition();
        rises.SetLocalPosition(place - Vec3(0, kDeep));
        MoveLocal(&rises, place, kRises).SetEase(Ease::OutBack).SetDelay(kNotices);
    }
    // 0.15 s of waiting and 0.3 s of rising: the buttons come after 0.45 s, when both parts have
    // arrived.
    After(&Owner(), kNotices + kRises, [this] { ShowButtons(true); });
}

void LandStateDlg::InitUI() {
    constexpr int kProgress = 4017;
    At<Label>("view/rises/star/level").SetText(ToText(level));
    At<Label>("view/progress/text").SetText(Texts::Of(kProgress) + " " + ToText(level) + "/" + ToText(IsolaStateInfo::kLastLevel));
    At<RewardCell>("view/reward").Show(gift);
    auto island = Data().Island();
    auto row = island ? IslandRows::GetLandStarLevelInfo(level, island->activityId) : nullptr;
    // ClickClose looks at whether this part is active to decide if points fly, so the condition is
    // tested only here.
    At<Object>("view/pass").SetActive(row && row->monthlyscore && MonthlyPass::Instance().IsOpen());
    At<Label>("view/pass/num").SetText("+" + ToText(row ? row->monthlyscore : 0));
    auto look = island ? IslandView::LookOf(island->activityId) : nullptr;
    const std::string beast = "islestar/" + (look ? look->beast : "turtle");
    for (auto [part, picture] : {std::pair{"neck", "_neck"}, {"head", "_head"}, {"lids", "_lids"}, {"clap1", "_clap"}})
        At<Image>("view/rises/beast/" + std::string(part)).SetPicture(beast + picture);
    At<Image>("view/rises/beast/other/clap2").SetPicture(beast + "_clap");
    constexpr float kLit = 56;
    // Level 3 lights children 0, 1 and 2, the new one included. An arc with fewer children is
    // simply lit as far as it goes.
    for (int i = 0; i < level; ++i)
        if (auto star = At<Object>("view/arc").ChildAt(i)) {
            star->Get<Image>()->SetPicture("islestar/star");
            star->SetSize({kLit, kLit});
        }
}

// With the second level the first island gives away the golden row.
static void PointAtTrack() {
    auto island = Data().Island();
    auto display = Scene::Find("ui");
    if (display && island && island->activityId == LandActivityInfo::kPermanent)
        PointAtButton(display->Find("star").Get(), 10);
}

// What a level brings besides. The track is shown at its beginning and at its end.
static void Follow(int level) {
    constexpr int kStaminaSailsAlong = 7;
    // LandSellPacks::LevelReached stands first in its condition because it also puts the pack on
    // sale, which must be tried at each level between the first and the last. At level 7 the
    // stamina dialog opens only if no pack came; at level 5 without a pack nothing opens.
    if (level == 1 || level == IsolaStateInfo::kLastLevel)
        DialogManager::Call("OpenLandStarDlg");
    else if (!LandSellPacks::LevelReached(level) && level == kStaminaSailsAlong)
        DialogManager::Call("OpenEnergyTransform");
    if (level == 2)
        PointAtTrack();
    SideButtons::Update();
}

// The star goes to its place among the twelve.
void LandStateDlg::Dive() {
    constexpr float kSmall = 0.24f;
    Object& beast = At<Object>("view/rises/beast");
    MoveLocalY(&beast, beast.LocalPosition().y - kDeep, kRises).SetEase(Ease::InBack);
    Object& star = At<Object>("view/rises/star");
    // Levels count from 1 and children from 0, so level 3 flies to child 2, the last one that
    // InitUI lit.
    const int place = std::clamp(level, 1, IsolaStateInfo::kLastLevel) - 1;
    MoveTo(&star, At<Object>("view/arc").ChildAt(place)->Position(), kRises).SetEase(Ease::InOutSine);
    ScaleTo(&star, kSmall, kRises);
}

void LandStateDlg::ClickClose() {
    // CloseAction runs only after the dive, so Closing() alone wouldn't stop a second tap in those
    // 0.3 s. The exchange lets the first call through and turns back later ones, so the reward
    // flies once.
    if (Closing() || std::exchange(m_dives, true))
        return;
    Hooks::rewardFlies(gift.itemId == ItemIds::kIslandStamina ? ItemIds::islandSpark : ToText(gift.itemId),
                       At<Object>("view/reward").Position(), gift.itemNum);
    if (const Object& points = At<Object>("view/pass"); points.Active()) {
        Object* pass = SideButtons::Of("monthlypassbtn");
        // If the pass has no button at the side, the points fly to the one from Travel(); without
        // either they don't fly.
        if (Object* button = pass ? pass : ButtonFlights::Travel())
            ButtonFlights::FlyInto(button, MonthlyPass::Instance().PointsId(), points.Position());
    }
    Dive();
    After(&Owner(), kRises, [this] { GoOn(); });
}

void LandStateDlg::GoOn() {
    // The level is copied because the callback shouldn't depend on a dialog that is closing.
    // Follow goes before UpdateLevel, so what this level brings is called up ahead of the next
    // level.
    CloseAction([level = level] {
        IslandStars::inLevelState = false;
        Follow(level);
        IslandStars::UpdateLevel();
    });
}
