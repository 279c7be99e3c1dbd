#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/NeedRow.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/GameModelManager.h"
#include "game/events/forge/ForgeEvent.h"
#include "game/land/ItemCreateManager.h"

static ForgeEvent& Forge() { return ForgeEvent::Instance(); }

namespace {
// The smith's wish, what he forges for it, and the gifts.
class ForgeActDlg : public TrackDlg {
public:
    void ClickGetBtn();
    void ClickFindBtn();
    void ClickHelpBtn() { DialogManager::Open("ForgeShowDlg"); }
    void OnDestroy() override { Forge().DropKuang(); }

protected:
    void Refresh() override;
};

// The smith on the map, with his wish in a bubble
class ForgeNpc : public EventFigure {
protected:
    void Refresh() override { Owner().Find("tips/needs")->Get<NeedRow>()->Show(Forge().Needs()); }
};
}
COMPONENT(ForgeActDlg, TrackDlg, ClickGetBtn, ClickFindBtn, ClickHelpBtn);
COMPONENT(ForgeNpc, EventFigure);

void ForgeActDlg::Refresh() {
    TrackDlg::Refresh();
    if (!Forge().HasRun())
        return;
    At<NeedRow>("view/wish/needs").Show(Forge().Needs());
    Object& given = At<Object>("view/wish/rewards");
    auto forged = Forge().Forges();
    for (int i = 0; i < given.ChildCount() - 1; ++i) {
        given.ChildAt(i)->SetActive(i < int(forged.size()));
        if (i < int(forged.size()))
            given.ChildAt(i)->Get<RewardCell>()->Show({ToInt(forged[size_t(i)]), 1});
    }
    TextAt("view/wish/rewards/points/num")->SetText("x" + ToText(Forge().run->curTask->rewardJf));
    bool enough = Forge().IsOpen() && Forge().IsEnoughCurTask();
    At<Object>("view/wish/getbtn").SetActive(enough);
    At<Object>("view/wish/findbtn").SetActive(!enough);
}

void ForgeActDlg::ClickGetBtn() {
    if (!Closing() && Forge().HandIn())
        Sounds::Play("gnome_build");
}

void ForgeActDlg::ClickFindBtn() {
    if (Forge().IsOpen())
        Forge().FindSmithy();
    CloseAction();
}
