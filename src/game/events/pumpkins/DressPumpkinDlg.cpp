#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/core/Texts.h"
#include "game/events/pumpkins/DressPumpkinEvent.h"
#include "game/story/Stories.h"
#include "game/ui/HelpPages.h"

static DressPumpkinEvent& Ball() { return DressPumpkinEvent::Instance(); }

static const bool s_opener = DialogManager::Add("ClickOpenDressPumpkinDlg", {
    .layout = "DressPumpkinDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// Who goes to the ball, in which costume; the parts of the next one; and the track.
class DressPumpkinDlg : public PassTrackDlg {
public:
    void InitUI() override;
    void OnDestroy() override;
    void ClickRole();
    void ClickSetBtn() { DialogManager::Open("DressPumpkinSet"); }
    void ClickHelpBtn() { DialogManager::Open("DressPumpkinShowDlg"); }

protected:
    void Refresh() override;

private:
    void ShowCostume();
    Task Dress();

    Ref<Object> m_role = Child("view/role");
    bool m_dresses = false;
    int m_story = 0;  // follows when the map can be seen
};

class DressPumpkinShowDlg : public HelpPages {
public:
    void InitUI() override;
};

// Whether patches go on coming when there is nothing more to win
class DressPumpkinSet : public BaseDialog {
public:
    void InitUI() override { Show(); }
    void ClickBtn();

private:
    void Show() {
        constexpr int kOn = 874, kOff = 875;
        TextAt("view/btn/row/text")->SetText(Texts::Of(Ball().run && Ball().run->isCloseSumTili ? kOn : kOff));
    }
};
}
COMPONENT(DressPumpkinDlg, PassTrackDlg, ClickRole, ClickSetBtn, ClickHelpBtn);
COMPONENT(DressPumpkinShowDlg, HelpPages);
COMPONENT(DressPumpkinSet, BaseDialog, ClickBtn);

void DressPumpkinDlg::InitUI() {
    PassTrackDlg::InitUI();
    if (!Ball().HasRun())
        return;
    if (!std::exchange(Ball().run->guidStep, 1)) {
        Ball().run.Save();
        After(&Owner(), 1, [this] { ClickHelpBtn(); });
    }
    if (Ball().IsCostumeDone())
        Start(Dress());
}

void DressPumpkinDlg::Refresh() {
    PassTrackDlg::Refresh();
    if (!Ball().HasRun())
        return;
    auto [spent, needed] = Ball().Goal();
    At<Slider>("view/state/patch/bar").SetValue(std::min(1.f, float(spent) / float(needed)));
    TextAt("view/state/patch/bar/text")->SetText(ToText(spent) + "/" + ToText(needed));
    At<Object>("view/setbtn").SetActive(Ball().AllPassed() && Ball().run->curLine == DressPumpkinEvent::kLines);
    if (!m_dresses)
        ShowCostume();
}

void DressPumpkinDlg::ShowCostume() {
    constexpr int kFirstLine = 863, kAllDone = 866;
    int line = Ball().run->curLine;
    auto parts = DressPumpkinEvent::PartsOf(line);
    m_role->Get<Image>()->SetPicture("pumpkins/role" + ToText(line));
    TextAt("view/desc")->SetText(Texts::Of(parts.empty() ? kAllDone : kFirstLine + line));
    At<ChainRow>("view/parts").Show(Ball().parts, parts);
}

// The last part jumps over to who wears it. All of it is saved before anything moves.
Task DressPumpkinDlg::Dress() {
    constexpr const char* kPalace = "10961";
    m_dresses = true;
    constexpr int kStories = 3720;
    m_story = kStories + 10 * Ball().run->curLine;
    size_t last = DressPumpkinEvent::PartsOf(Ball().run->curLine).size() - 1;
    co_await Seconds(0.6f);
    if (Ball().PutOn())
        Give({ToInt(kPalace), 1}, m_role->Position());
    Object* part = At<Object>("view/parts").ChildAt(int(last))->Find("icon");
    Sequence::On(part).Append(MoveTo(part, m_role->Position(), 0.6f).SetEase(Ease::InOutSine)).Join(ScaleTo(part, 1.8f, 0.6f))
        .OnEnd([part, this] {
            part->SetLocalPosition({});
            part->SetLocalScale(1);
            Sounds::Play("role_jihuo");
            PunchScale(m_role, 0.3f, 0.5f);
            m_dresses = false;
            ShowCostume();
        });
}

void DressPumpkinDlg::OnDestroy() {
    if (m_story)
        Stories::Play(m_story);
}

void DressPumpkinDlg::ClickRole() { PunchScale(m_role, 0.15f, 0.3f); }

void DressPumpkinShowDlg::InitUI() {
    HelpPages::InitUI();
    constexpr int kSpend = 867;
    if (Ball().HasRun())
        m_pages->Owner().Find("list/content")->ChildAt(0)->Find("text")->Get<Text>()->SetText(
            Replace(Texts::Of(kSpend), "|param1|", ToText(Ball().NextPatch().needTili)));
}

void DressPumpkinSet::ClickBtn() {
    if (!Ball().run)
        return;
    Ball().run->isCloseSumTili = !Ball().run->isCloseSumTili;
    Ball().run.Save();
    Show();
}
