/*
 * Puts the pumpkin run on screen and carries the player's clicks back to it. Refresh draws patch,
 * gauge and costume from the saved run, while ClickRole plays the change of dress without moving
 * the run on. That happens when the dialog is destroyed: OnDestroy calls PutOn, then plays a story
 * whose sequel changes the parts on the map. The palace can be handed over in either place, so
 * both ask TakePalace first.
 */
#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Host.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/calendar/SwitchDlg.h"
#include "game/core/Texts.h"
#include "game/events/pumpkins/DressPumpkinEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/story/Stories.h"
#include "game/ui/Guide.h"
#include "game/ui/HelpPages.h"
#include "game/ui/Rewards.h"

static DressPumpkinEvent& Ball() { return DressPumpkinEvent::Instance(); }
constexpr int kStories = 3720;  // ten further for each costume

static const bool s_opener = DialogManager::Add("ClickOpenDressPumpkinDlg", {
    .layout = "DressPumpkinDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

// What lies on the map changes when the player has heard what she says in the last costume.
static const bool s_sequels = [] {
    for (int line = 0; line < DressPumpkinEvent::kLines; ++line)
        Stories::AddSequel(kStories + 10 * line, [] { Ball().ChangeParts(); });
    return true;
}();

namespace {
// A girl before a mirror, who is somebody else with each costume; its parts; and the invitations
class DressPumpkinDlg : public PassTrackDlg {
public:
    void InitUI() override;
    void OnDestroy() override;
    void ClickRole();
    void ClickSetBtn() { DialogManager::Open("DressPumpkinSet"); }

protected:
    void Refresh() override;

private:
    void ShowCostume(int line);
    void GivePalace(Vec3 from);

    bool m_dressed = false;  // she wears what is done, but it still lies on the map
};

class DressPumpkinShowDlg : public HelpPages {
public:
    void InitUI() override;
};

// Whether patches go on coming when there is nothing more to win
class DressPumpkinSet : public SwitchDlg {
protected:
    bool IsOff() const override { return Ball().run && Ball().run->isCloseSumTili; }
    void Switch() override;
};

// On the event's button: what the gauge is for
class DressPumpkinGauge : public Component {
public:
    void ShowUITips() {
        constexpr int kCallsPatches = 862;
        Hooks::showTip(kCallsPatches);
    }
};
}
COMPONENT(DressPumpkinDlg, PassTrackDlg, ClickRole, ClickSetBtn);
COMPONENT(DressPumpkinShowDlg, HelpPages);
COMPONENT(DressPumpkinSet, SwitchDlg);
COMPONENT(DressPumpkinGauge, Component, ShowUITips);

static Guide& FirstVisit() {
    // The step is kept in the run and saved at once. Both lambdas use the run unchecked, so InitUI
    // begins this behind its HasRun test.
    static Guide guide({[] { return Ball().run->guidStep; },
                        [](int mark) {
                            Ball().run->guidStep = mark;
                            Ball().run.Save();
                        }}, [] { return Ball().IsOpen(); },
                       {{.mark = 1, .target = "DressPumpkinDlg/view/patch/picture", .text = 861, .ends = Guide::AnyTouch, .away = 56}});
    return guide;
}

// All is dark but for her, as often as a costume is done.
static Guide& SheWaits() {
    // The step reads as 0 and what is written is dropped, so nothing remembers that this was shown
    // and it can come again for the next costume. ClickRole ends it with Done(0).
    static Guide guide({[] { return 0; }, [](int) {}}, [] { return Ball().IsCostumeDone(); },
                       {{.target = "DressPumpkinDlg/view/stage/dress", .ends = Guide::Told, .away = 30}});
    return guide;
}

void DressPumpkinDlg::InitUI() {
    PassTrackDlg::InitUI();
    if (!Ball().HasRun())
        return;
    bool done = Ball().IsCostumeDone();
    At<Object>("view/stage/dress").SetActive(done);
    After(&Owner(), 1, [done] { (done ? SheWaits() : FirstVisit()).Begin(); });
}

void DressPumpkinDlg::Refresh() {
    PassTrackDlg::Refresh();
    if (!Ball().HasRun())
        return;
    At<Object>("view/patch").SetActive(Ball().IsOpen());  // no other one comes after the end
    auto [spent, needed] = Ball().Goal();
    // Spent may exceed needed, as stamina gathers on while no patch can come: 130 of 100 fills the
    // bar to 1, and the text still says 130/100.
    At<Slider>("view/patch/bar").SetValue(std::min(1.f, float(spent) / float(needed)));
    At<Label>("view/patch/bar/text").SetText(ToText(spent) + "/" + ToText(needed));
    At<Object>("view/setbtn").SetActive(Ball().IsOpen() && Ball().AllPassed() && Ball().run->curLine == DressPumpkinEvent::kLines);
    ShowCostume(Ball().run->curLine);
}

// In the count's cloak nobody stands in the mirror.
void DressPumpkinDlg::ShowCostume(int line) {
    constexpr int kFirstLine = 863, kSweetsCount = 866;
    auto parts = DressPumpkinEvent::PartsOf(line);
    int worn = line + m_dressed;
    for (const char* who : {"view/stage/host/figure", "view/stage/twin"})
        At<Figure>(who).SetData("pumpkinrole" + ToText(worn));
    At<Object>("view/stage/twin").SetActive(worn < DressPumpkinEvent::kLines);
    At<Image>("view/patch/picture").SetPicture("itemIcon/10911" + (line ? "_" + ToText(std::min(line + 1, DressPumpkinEvent::kLines)) : std::string()));
    At<Label>("view/costume/line").SetText(ToText(std::min(line + 1, DressPumpkinEvent::kLines)) + "/" + ToText(DressPumpkinEvent::kLines));
    At<Label>("view/costume/desc").SetText(Texts::Of(!parts.empty() ? kFirstLine + line : Ball().AllPassed() ? Texts::complete : kSweetsCount));
    At<ChainRow>("view/costume/parts").Show(Ball().parts, parts);
}

// The last part flies over to her, and she is somebody else.
void DressPumpkinDlg::ClickRole() {
    constexpr float kFlies = 0.8f;
    // The exchange stands last, so m_dressed is set only by a click that passes the other tests. A
    // second click finds it set and goes no further.
    if (Closing() || !Ball().IsCostumeDone() || std::exchange(m_dressed, true))
        return;
    SheWaits().Done(0);
    At<Object>("view/stage/dress").SetActive(false);
    int line = Ball().run->curLine;
    Object& girl = At<Object>("view/stage/host/figure");
    // The last of costume 0's five parts is child 4. A copy flies, and the row keeps its own icon.
    Object* part = At<Object>("view/costume/parts").ChildAt(int(DressPumpkinEvent::PartsOf(line).size()) - 1)->Find("icon")->CopyLook(m_baseView);
    part->SetPosition(At<Object>("view/costume/parts").Position());
    ScaleTo(part, 2.2f, kFlies);
    // The rest waits until the part has landed. ShowCostume gets the old line and still shows the
    // next figure, because m_dressed is set by now.
    MoveTo(part, girl.Position(), kFlies).SetEase(Ease::InOutSine).OnEnd([this, part, line, &girl] {
        part->Destroy();
        Object& rays = At<Object>("view/stage/rays");
        rays.SetActive(true);
        Spin(&rays, 12);
        Sounds::Play("role_jihuo");
        ShowCostume(line);
        PunchScale(&girl, 0.3f, 0.7f);
        At<Host>("view/stage/host").React(Host::Joy);
        if (line + 1 == DressPumpkinEvent::kLines)
            GivePalace(girl.Position());
    });
}

void DressPumpkinDlg::GivePalace(Vec3 from) {
    if (Ball().TakePalace())
        Give(DressPumpkinEvent::kPalace, from);
}

// The costume is hers now. Who leaves without having dressed her misses nothing but the sight.
void DressPumpkinDlg::OnDestroy() {
    auto* board = ItemCreateManager::Instance();
    // Noted before PutOn raises curLine: palace and story belong to the costume just finished.
    int line = Ball().HasRun() ? Ball().run->curLine : 0;
    if (Ball().IsOpen() && Ball().PutOn()) {
        // TakePalace still says yes here if she was not clicked, or if the dialog went before the
        // part had landed.
        if (line + 1 == DressPumpkinEvent::kLines && Ball().TakePalace()) {
            Rewards::Grant({DressPumpkinEvent::kPalace});
            Rewards::Fly({DressPumpkinEvent::kPalace}, Owner().Position());
        }
        // After costume 0 this is story 3720, after costume 2 it is 3740. The return skips
        // pointing out a patch, which is for a visit without a new costume.
        return Stories::Play(kStories + 10 * line);
    }
    if (Object* patch = board && Ball().IsOpen() ? board->GetItemByItemType(DressPumpkinEvent::kPatches) : nullptr)
        EventItems::LeadBackTo(patch);
}

void DressPumpkinShowDlg::InitUI() {
    HelpPages::InitUI();
    constexpr int kSpend = 867;
    if (Ball().HasRun())
        m_pages->Owner().Find("list/content")->ChildAt(0)->At<Label>("text").SetText(
            Replace(Texts::Of(kSpend), "|param1|", ToText(Ball().NextPatch().needTili)));
}

void DressPumpkinSet::Switch() {
    if (!Ball().run)
        return;
    // While this is set, the event's stamina hook adds nothing to costTili; what was gathered
    // before stays.
    Ball().run->isCloseSumTili = !Ball().run->isCloseSumTili;
    Ball().run.Save();
}
