#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/Host.h"
#include "game/calendar/NeedRow.h"
#include "game/calendar/TrackDlg.h"
#include "game/events/forge/ForgeEvent.h"
#include "game/story/Stories.h"
#include "game/ui/ActButton.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/ProgressPicture.h"

static ForgeEvent& Forge() { return ForgeEvent::Instance(); }

namespace {
// The smith's wish, what he forges for it, and the gifts.
class ForgeActDlg : public TrackDlg {
public:
    void InitUI() override;
    void ClickAct();

protected:
    void Refresh() override;

private:
    Ref<ActButton> m_act = Child("view/act");
};

// The smith on the map, with his wish in a bubble
class ForgeNpc : public EventFigure {
protected:
    void Refresh() override { Owner().Find("tips/needs")->Get<NeedRow>()->Show(Forge().Needs()); }
};
}
COMPONENT(ForgeActDlg, TrackDlg, ClickAct);
COMPONENT(ForgeNpc, EventFigure);

void ForgeActDlg::InitUI() {
    At<Host>("view/friend/host").hasNothing = Forge().HasRun() && !Forge().IsEnoughCurTask();
    TrackDlg::InitUI();
}

void ForgeActDlg::Refresh() {
    constexpr int kTrade = 675, kFind = 800;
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
    At<Object>("view/wish").SetActive(Forge().IsOpen());
    m_act->Owner().SetActive(Forge().IsOpen());
    m_act->Show(enough ? kTrade : kFind, "hearth/hammer", enough);
    At<ProgressPicture>("view/hearth/oven/fire").Show(std::vector{float(Forge().Points()) / float(Forge().Gifts().back().needed)});
}

// The flames of what he forges fly to the points.
void ForgeActDlg::ClickAct() {
    if (Closing() || !Forge().IsOpen())
        return;
    int points = Forge().run->curTask->rewardJf;
    if (!Forge().HandIn()) {
        Forge().FindSmithy();
        return CloseAction();
    }
    Sounds::Play("gnome_build");
    FlyingReward::FlyGoldItem("forgeIcon", At<Object>("view/wish").Position(), points);
    if (Forge().HasToTell())
        CloseAction([] { Stories::Play(ForgeEvent::kFirstWork); });
}
