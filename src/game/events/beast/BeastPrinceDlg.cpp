#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/beast/BeastPrinceEvent.h"
#include "game/events/beast/CastleMap.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

static BeastPrinceEvent& Castle() { return BeastPrinceEvent::Instance(); }
static std::string IconOf(int itemId) { return ItemRows::IconOf(ToText(itemId)); }

static const bool s_opener = DialogManager::Add("OpenBeastPrinceDlg", {
    .layout = "BeastPrinceDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

static const bool s_popups = [] {
    return PopupQueue::AddOpener(4003, [](const DlgInfo&) { return DialogManager::Open("BestPrinceComplete", "role_jihuo"); });
}();

namespace {
// Gifts for points, the prince's wish, and the way through his castle
class BeastPrinceDlg : public TrackDlg {
public:
    void InitUI() override;
    void ClickFindBtn();
    void ClickChangeBtn();
    void ClickCandleItem();
    void ClickHelpBtn() { DialogManager::Open("BeastPrinceDescDlg"); }
    void PanelInit() override;

protected:
    void Refresh() override;

private:
    Task ShowNews();

    Ref<CastleMap> m_castle = Child("view/castle");
};

// The prince on the map, with his wish in a bubble
class BeastNpc : public EventFigure {
protected:
    void Refresh() override { ShowWish(ToText(Castle().run->taskNeeedId), Castle().Held()); }
};
}
COMPONENT(BeastPrinceDlg, TrackDlg, ClickFindBtn, ClickChangeBtn, ClickCandleItem, ClickHelpBtn);
COMPONENT(BeastNpc, EventFigure);

void BeastPrinceDlg::InitUI() {
    if (!Castle().HasRun())
        return CloseAction();
    m_castle->Show();
    At<Object>("view/state/tickets/yun").SetActive(!Castle().run->yunIsopen);
    TrackDlg::InitUI();
}

void BeastPrinceDlg::PanelInit() {
    if (Castle().HasRun())
        Start(ShowNews());
}

// The first light of a run blows away the cloud over their counter.
Task BeastPrinceDlg::ShowNews() {
    if (Castle().run->exchangIsOpen && Castle().IsNew(&BeastPrinceData::yunIsopen)) {
        Object& cloud = At<Object>("view/state/tickets/yun");
        Sounds::Play("map_unlock");
        ScaleTo(&cloud, 1.7f, 0.7f);
        FadeTo(&cloud, 0, 0.7f);
        co_await Seconds(0.8f);
    }
    if (Closing() || !Castle().HasRun())
        co_return;
    if (!Castle().CanStep() && Castle().IsOpen() && Castle().Held() > 0 && Castle().IsNew(&BeastPrinceData::firstOpen))
        SideButtons::PointAt(&At<Object>("view/wish/changeBtn"));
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
    m_castle->Refresh();
}

void BeastPrinceDlg::ClickFindBtn() {
    if (Castle().IsOpen())
        Castle().FindSource();
    CloseAction();
}

// Everybody sees the swap on the map.
void BeastPrinceDlg::ClickChangeBtn() {
    if (Closing() || !Castle().Swap())
        return;
    Sounds::Play("get_duihuanhuobi");
    CloseAction();
}

// Who has no lights is led to where they come from.
void BeastPrinceDlg::ClickCandleItem() {
    if (Castle().HasRun() && Castle().Tickets() == 0)
        ClickFindBtn();
}
