#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/beast/BeastPrinceEvent.h"
#include "game/core/GameModelManager.h"
#include "game/events/TrackDlg.h"
#include "game/events/TrailView.h"

static BeastPrinceEvent& Castle() { return BeastPrinceEvent::Instance(); }
static std::string IconOf(int itemId) { return GameModelManager::Instance().IconOf(ToText(itemId)); }

static const bool s_opener = DialogManager::Add("OpenBeastPrinceDlg", {
    .layout = "BeastPrinceDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// Gifts for points, the prince's wish, and the way through his castle
class BeastPrinceDlg : public TrackDlg {
public:
    void InitUI() override;
    void ClickFindBtn();
    void ClickChangeBtn();

protected:
    void Refresh() override;

private:
    Ref<TrailView> m_trail = Child("view/trail");
};

// The prince on the map, with his wish in a bubble
class BeastNpc : public Component {
public:
    void OnCreate() override {
        GiftTrack::changed.Add(0, this, [this] { UpdateItem(); });
    }
    void OnFirstFrame() override { UpdateItem(); }
    void UpdateItem();
    void ClickTips() { Castle().Open(); }
};
}
COMPONENT(BeastPrinceDlg, TrackDlg, ClickFindBtn, ClickChangeBtn);
COMPONENT(BeastNpc, Component, ClickTips);

void BeastPrinceDlg::InitUI() {
    if (!Castle().HasRun())
        return CloseAction();
    m_trail->Show(Castle());
    TrackDlg::InitUI();
}

void BeastPrinceDlg::Refresh() {
    if (!Castle().HasRun())
        return;
    TrackDlg::Refresh();
    const BeastPrinceData& run = *Castle().run;
    TextAt("view/state/tickets/num")->SetText("x" + ToText(run.candlenum));
    At<Image>("view/wish/need").SetPicture(IconOf(run.taskNeeedId));
    At<Image>("view/wish/reward").SetPicture(IconOf(run.taskExchangeId));
    TextAt("view/wish/num")->SetText(ToText(Castle().Held()) + "/1");
    At<Button>("view/wish/changeBtn").SetInteractive(Castle().IsOpen() && Castle().Held() > 0);
    m_trail->Refresh();
}

void BeastPrinceDlg::ClickFindBtn() {
    if (Castle().IsOpen())
        Castle().FindSource();
    CloseAction();
}

void BeastPrinceDlg::ClickChangeBtn() {
    if (!Closing() && Castle().Swap())
        Sounds::Play("get_duihuanhuobi");
}

void BeastNpc::UpdateItem() {
    if (!Castle().IsOpen())
        return;
    Owner().Find("tips/icon")->Get<Image>()->SetPicture(IconOf(Castle().run->taskNeeedId));
    Owner().Find("tips/gou")->SetActive(Castle().Held() > 0);
}
