#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Slider.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/events/buffdrop/BuffDropEvent.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"

static BuffDropEvent& Rain() { return BuffDropEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenBuffDropDlg", {
    .layout = "BuffDropDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

// How full the cloud is
static void ShowBar(Slider& bar) {
    int needed = Rain().Next().needTili, filled = Rain().BuffDropIsMaxLevel() ? needed : Rain().run->tiliSum;
    bar.SetValue(float(filled) / float(needed));
    bar.Owner().Find("text")->Get<Text>()->SetText(ToText(filled) + "/" + ToText(needed));
}

namespace {
// The cloud, the rain that falls, and what further levels bring
class BuffDropDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickHelpBtn() { DialogManager::Open("BuffDropHelpDlg"); }
    void ClickClose() {
        CloseAction([] {
            if (Rain().HasRun())
                BuffDropEvent::seen();
        });
    }

private:
    void Refresh();
};

class BuffDropBtn : public Component {
public:
    void OnCreate() override {
        BuffDropEvent::changed.Add(0, this, [this] { UpdateView(); });
    }
    void UpdateView();
    void ClickOpenBuffDropDlg() { Rain().Open(); }
};
}
COMPONENT(BuffDropDlg, BaseDialog, ClickHelpBtn, ClickClose);
COMPONENT(BuffDropBtn, Component, UpdateView, ClickOpenBuffDropDlg);

void BuffDropDlg::InitUI() {
    if (!Rain().HasRun())
        return CloseAction();
    BuffDropEvent::changed.Add(0, this, [this] { Refresh(); });
    Refresh();
}

void BuffDropDlg::Refresh() {
    constexpr int kMissing = 5039, kAllTaken = 5040;
    ShowBar(At<Slider>("view/bar"));
    TextAt("view/descTf")->SetText(
        Rain().BuffDropIsMaxLevel() ? Texts::Of(kAllTaken)
                                    : Replace(Texts::Of(kMissing), "|param1|",
                                              ToText(Rain().Next().needTili - Rain().run->tiliSum)));
    bool rains = Rain().GetBuffLeftTime() > 0;
    At<Object>("view/rain").SetActive(rains);
    At<Countdown>("view/rain/time").Until(Clock::Now() + Rain().GetBuffLeftTime(), [this] { Refresh(); });
    Object& levels = At<Object>("view/levels");
    for (int i = 0; i < levels.ChildCount(); ++i) {
        const BuffDropLevelInfo& row = *Rain().Levels()[size_t(i)];
        Object* level = levels.ChildAt(i);
        bool taken = Holds(Rain().run->getLevelList, row.id);
        level->Find("icon")->Get<Image>()->SetPicture(row.icon);
        level->Find("num")->Get<Text>()->SetText("+" + ToText(row.time) + Texts::Of(493));
        level->Find("gou")->SetActive(taken);
        level->Find("light")->SetActive(taken && rains && i + 1 == int(Rain().run->getLevelList.size()));
    }
}

void BuffDropBtn::UpdateView() {
    if (!Rain().HasRun())
        return;
    bool rains = Rain().GetBuffLeftTime() > 0;
    ShowBar(*Owner().Find("bar")->Get<Slider>());
    Owner().Find("rain")->SetActive(rains);
    auto* time = Owner().Find("time")->Get<Countdown>();
    time->format = TimeUtil::FormaTimeToEntrance;
    time->Until(Clock::Now() + (rains ? Rain().GetBuffLeftTime() : Rain().LeftTime()), [this] { UpdateView(); });
}
