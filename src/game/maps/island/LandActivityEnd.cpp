/*
 * Shows the farewell dialog of an island whose time is up and pays out the coins and gems still
 * due there. InitUI fills the picture and only counts the reward. The payment comes with the first
 * tap, when ClickCloseEvent ends the run through IslandRuns::EndRun and sends the boats off with
 * the amounts that call returned. A second tap, or the timer set by the first, closes the dialog.
 * m_isPaid tells the two taps apart, so one dialog calls EndRun at most once. LandActivityOpenCtl
 * opens it as OpenLandEndDlg.
 */
#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/SpeakerInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IslandView.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

namespace {
// An island says farewell, and pays for what is left there.
class LandActivityEnd : public BaseDialog {
public:
    void InitUI() override;
    void ClickCloseEvent();

private:
    void WaveGoodbye(int island);
    void ShowCargo(const char* boat, int amount);
    void Say(bool coins, bool gems);
    void SailHome(const char* boat, int itemId, int amount);

    bool m_isPaid = false;
};
}
COMPONENT(LandActivityEnd, BaseDialog, ClickCloseEvent);

static const bool s_opener =
    DialogManager::Add("OpenLandEndDlg", {.layout = "LandActivityEnd", .again = DialogManager::Again::Nothing});

void LandActivityEnd::InitUI() {
    // The popup opener in LandActivityOpenCtl calls this dialog without a check of its own, so an
    // island that is gone or not at its end is turned away here, before its data is used.
    auto island = Data().Island();
    if (!island || Data().State() != LandActivityState::END)
        return CloseAction();
    IslandView& view = At<IslandView>("view/island");
    view.ShowLeaving(island->activityId);
    view.ShowLevel(float(Data().isolaStateInfo->starLevel) + IslandStars::LevelPart());
    const IslandLook& look = view.Look();
    // Only the part of sky before its first space tints the ground. Without a space, find gives
    // npos and substr takes the whole text.
    At<Image>("view/ground").SetTint(Color::Hex(look.sky.substr(0, look.sky.find(' '))));
    At<Image>("view/shore/jetty").SetPicture(look.jetty);
    At<Image>("view/shore/pal").SetPicture(look.pal);
    At<Image>("view/caitiao").SetPicture(look.tone);
    At<Image>("view/caitiao/icon").SetPicture(IsolaMapData::PictureOf(island->activityId));
    // The title's text id is the island's id with 100 written before it: island 701 reads text
    // 100701.
    At<Label>("view/caitiao/title").SetText(Texts::Of(ToInt("100" + ToText(island->activityId))));
    WaveGoodbye(island->activityId);
    auto [coins, gems] = IslandRuns::CountEndReward();
    ShowCargo("view/coins", coins);
    ShowCargo("view/gems", gems);
    Say(coins > 0, gems > 0);
}

// Who has a hand waves a cloth with it.
void LandActivityEnd::WaveGoodbye(int island) {
    // The speaker's id is the island's with a 1 behind it, so 701 asks for 7011. Without such a
    // row the host stays as the layout has it.
    auto teller = StoryRows::GetSpeaker(island * 10 + 1);
    if (!teller)
        return;
    const auto& parts = Clips::Figure(teller->figure)->parts;
    const bool hasHand = std::ranges::any_of(parts, [](const FigurePart& part) { return part.name == "arm"; });
    auto& host = At<Figure>("view/shore/host");
    host.SetData(teller->figure);
    host.Play(0, hasHand ? "kerchief" : "wave", true);
}

// Where nothing is left, the island comes nearer once more.
void LandActivityEnd::Say(bool coins, bool gems) {
    constexpr int kGoodbye = 176201, kLeft = 176202, kNextTime = 99175;
    // With both boats laden, the text and the button stay as the layout brings them. One boat
    // alone changes the text, and none changes the button and the island's place too.
    if (coins && gems)
        return;
    const bool wasThere = Data().isolaStateInfo->KnowsPlayer(*Data().Island());
    At<Label>("view/said/text").SetText(Texts::Of(coins || gems ? kLeft : wasThere ? kGoodbye : kNextTime));
    if (coins || gems)
        return;
    constexpr float kNearer = 1.14f, kLower = 30;
    Object& island = At<Object>("view/island/near");
    island.SetLocalScale(kNearer);
    island.SetLocalPosition(island.LocalPosition() - Vec3(0, kLower));
    At<Label>("view/act/text").SetText(Texts::Of(Texts::gotIt));
    At<Image>("view/act/icon").SetPicture("farewell/cloth");
}

void LandActivityEnd::ShowCargo(const char* boat, int amount) {
    At<Object>(boat).SetActive(amount > 0);
    At<Label>(std::string(boat) + "/boat/num").SetText(ToText(amount));
}

void LandActivityEnd::SailHome(const char* boat, int itemId, int amount) {
    constexpr float kAway = 900, kSails = 1;
    Object& at = At<Object>(boat);
    Rewards::Fly({{itemId, amount}}, at.Position());
    MoveLocalX(&at, kAway, kSails).Relative().SetEase(Ease::InQuad);
}

// Who taps once more doesn't wait until the island is gone.
void LandActivityEnd::ClickCloseEvent() {
    constexpr float kDives = 1;
    if (Closing())
        return;
    // exchange sets the flag and returns its old value: false lets the first tap go on to the
    // payment, true closes at once.
    if (std::exchange(m_isPaid, true))
        return CloseAction();
    auto [coins, gems] = IslandRuns::EndRun();
    SideButtons::Update();
    FadeTo(&At<Object>("view/said"), 0, 0.2f);  // the counters come there
    SailHome("view/coins", ItemIds::kCoins, coins);
    SailHome("view/gems", ItemIds::kGems, gems);
    At<IslandView>("view/island").Dive();
    After(&Owner(), kDives, [this] { CloseAction(); });
}
