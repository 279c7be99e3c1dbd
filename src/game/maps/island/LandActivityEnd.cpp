#include "engine/anim/Figure.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"
#include "game/core/rows/SpeakerInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/maps/island/IslandRuns.h"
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
};
}
COMPONENT(LandActivityEnd, BaseDialog, ClickCloseEvent);

static const bool s_opener =
    DialogManager::Add("OpenLandEndDlg", {.layout = "LandActivityEnd", .again = DialogManager::Again::Nothing});

void LandActivityEnd::InitUI() {
    auto island = Data().Island();
    if (!island || Data().State() != LandActivityState::END)
        return CloseAction();
    TextAt("view/caitiao/title")->SetText(Texts::Of(ToInt("100" + ToText(island->activityId))));
    At<Image>("view/islands/icon").SetPicture(IsolaMapData::PictureOf(island->activityId));
    if (auto teller = StoryRows::GetSpeaker(island->activityId * 10 + 1))
        At<Figure>("view/host/figure").SetData(teller->figure);
    auto [coins, gems] = IslandRuns::CountEndReward();
    TextAt("view/pay/coins/num")->SetText(ToText(coins));
    TextAt("view/pay/gems/num")->SetText(ToText(gems));
}

void LandActivityEnd::ClickCloseEvent() {
    if (Closing())
        return;
    auto [coins, gems] = IslandRuns::EndRun();
    SideButtons::Update();
    Rewards::Fly({{2015, coins}}, At<Object>("view/pay/coins").Position());
    Rewards::Fly({{2075, gems}}, At<Object>("view/pay/gems").Position());
    CloseAction();
}
