#include <algorithm>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/events/missions/MissionEvent.h"
#include "game/events/missions/WaterJet.h"
#include "game/ui/ActButton.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/ProgressPicture.h"

namespace {
// What has to be saved, place by place: each shows "trouble" until it is "over". One with a "task" has it in words, too.
class MissionPlaces : public Component {
public:
    void Show(const MissionEvent& mission, int mended);
    // Where help is needed next, in the world
    Vec3 Next(int mended) const;
    // The player sees how it is saved: what has been put out moves into its lamp.
    void Save(int place);

private:
    static void ShowTask(Object& task, int text, bool mended, bool next);
};

// The places that are to be mended, and the gifts for it. At the end everybody is thanked.
class MissionDlg : public TrackDlg {
public:
    void PanelInit() override { PointAtGift(); }
    void ClickGoBtn();
    void ClickClose();

protected:
    void InitUI() override;
    void Refresh() override;
    MissionEvent& Mission() const { return MissionEvent::Of(event); }

private:
    int FirstReady() const;  // the gift that can be claimed first, or -1
    void PointAtGift() const;
    void ShowPlaces();
    void SaveNext(int mended, float pause);

    int m_shown = 0;  // places that the player sees mended
    Ref<MissionPlaces> m_places = Owner().GetDown<MissionPlaces>(true);
    Ref<ActButton> m_act = Child("view/act");
};

// The ship's crew is thankful, and then its gifts are next.
class MissionThanks : public BaseDialog {
public:
    void OnDestroy() override {
        if (MissionEvent& mission = MissionEvent::Of(event); mission.IsOpen() && mission.AllMended())
            mission.Open();
    }

    int event = 0;
};
}
COMPONENT(MissionPlaces, Component);
COMPONENT(MissionDlg, TrackDlg, ClickGoBtn, ClickClose);
COMPONENT(MissionThanks, BaseDialog);
SETTINGS(MissionThanks, event);

void MissionDlg::InitUI() {
    constexpr float kLooks = 0.8f, kNext = 0.55f, kAll = 1.6f;
    m_gifts->dress = [this](int step, Object& stand) {
        if (auto ready = stand.Find("ready")) {
            ready->SetActive(stand.At<RewardCell>("free").GetState() == RewardCell::Ready);
            ready->Find("jiantou")->SetActive(step == FirstReady());
        }
        stand.Find("mark")->SetActive(true);
    };
    const int mended = Mission().HasRun() ? Mission().Mended() : 0;
    m_shown = std::min(std::exchange(Mission().seen, mended).value_or(mended), mended);
    const float pause = std::min(kNext, kAll / float(std::max(1, mended - m_shown)));
    After(&Owner(), kLooks, [this, mended, pause] { SaveNext(mended, pause); });
    if (auto host = Owner().GetDown<Host>(true); host && Mission().HasRun() && Mission().AllMended())
        host->says = EntryAt(Split(host->says, ' '), Host::Joy), host->greets = "cheer";
    TrackDlg::InitUI();
}

int MissionDlg::FirstReady() const {
    if (!Mission().HasRun())
        return -1;
    const auto gifts = Track().Gifts();
    const auto ready = std::ranges::find_if(gifts, [this](const auto& gift) { return Track().StateOf(gift) == RewardCell::Ready; });
    return ready == gifts.end() ? -1 : int(ready - gifts.begin());
}

void MissionDlg::PointAtGift() const {
    const int first = FirstReady();
    Object* gift = first >= 0 ? m_gifts->ShownGift(first, false) : nullptr;
    if (gift && !gift->Parent()->Find("ready"))  // which has an arrow of its own
        PointAtButton(gift);
}

void MissionDlg::Refresh() {
    TrackDlg::Refresh();
    if (!Mission().HasRun())
        return;
    ShowPlaces();
    for (auto* picture : m_baseView->AllDown<ProgressPicture>())
        picture->Show(std::vector{float(Mission().Mended()) / float(Mission().GetKind().places)});
    m_act->Owner().SetActive(Mission().IsOpen() && !Mission().AllMended());
    if (auto end = m_gifts->Owner().Find("list/content/bar/knob"))  // of the water in the hose, which fills it at last
        end->SetActive(!Mission().AllMended());
}

// What was saved since the player looked last is saved before their eyes, one place after the other.
void MissionDlg::SaveNext(int mended, float pause) {
    if (m_shown >= mended)
        return;
    m_places->Save(m_shown++);
    ShowPlaces();
    After(&Owner(), pause, [this, mended, pause] { SaveNext(mended, pause); });
}

// With the last fire the water stops, and its rainbow stays.
void MissionDlg::ShowPlaces() {
    for (auto* places : m_baseView->AllDown<MissionPlaces>(true))
        places->Show(Mission(), m_shown);
    const bool burns = m_shown < Mission().GetKind().places;
    for (auto* jet : m_baseView->AllDown<WaterJet>(true)) {
        jet->Owner().SetActive(jet->rainbow ? m_shown > 0 : burns);
        jet->Aim(jet->Owner().ToLocal(m_places->Next(m_shown)));
    }
    if (auto joy = m_baseView->Find("village/joy"))
        joy->SetActive(!burns);
    if (auto word = m_baseView->Find("word")) {
        word->Find("asks")->SetActive(burns);
        word->Find("thanks")->SetActive(!burns);
    }
}

void MissionPlaces::Show(const MissionEvent& mission, int mended) {
    for (int i = 0; i < Owner().ChildCount(); ++i) {
        Object& place = *Owner().ChildAt(i);
        place.Find("over")->SetActive(i < mended);
        place.Find("trouble")->SetActive(i >= mended);
        if (auto flame = place.Find("trouble/flame"))  // the water hits it
            flame->Get<Image>()->SetPicture(i == mended ? "alarm/flame_oh" : "alarm/flame_grin");
        if (auto task = place.Find("task"))
            ShowTask(*task, mission.GetKind().firstText + i, i < mended, i == mended && mission.IsOpen());
    }
}

void MissionPlaces::ShowTask(Object& task, int text, bool mended, bool next) {
    constexpr float kDone = 0.6f;
    task.Get<Button>()->SetInteractive(next);
    task.Find("next")->SetActive(next);
    task.At<Label>("text").SetText(Texts::Of(text));
    auto later = task.Find("later");
    if (!later)  // a house that has words only while it is next
        return task.SetActive(next);
    later->SetActive(!mended && !next);
    task.Find("find")->SetActive(next);
    task.SetAlpha(mended ? kDone : 1);
}

Vec3 MissionPlaces::Next(int mended) const {
    constexpr Vec2 kFace{-24, 44};  // the water comes from the left
    Object& place = *Owner().ChildAt(std::min(mended, Owner().ChildCount() - 1));
    auto flame = place.Find("trouble/flame");
    return flame ? flame->ToWorld(kFace) : place.Position();
}

void MissionPlaces::Save(int place) {
    constexpr float kSeconds = 0.9f, kLarge = 2.4f, kHigh = 130;
    Object& saved = *Owner().ChildAt(place);
    auto flame = saved.Find("over/lamp/flame");
    Sounds::Play("lid_pop");
    if (!flame) {
        PunchScale(saved.Find("over"), 0.5f, kSeconds / 2);
        return;
    }
    PunchScale(saved.Find("over/house"), 0.08f, kSeconds);
    const Vec3 home = flame->LocalPosition(), from = flame->Parent()->ToLocal(saved.Find("trouble/flame")->Position());
    flame->SetLocalPosition(from);
    flame->SetLocalScale(kLarge);
    ScaleTo(flame, 1, kSeconds);
    PathTo(flame, {(from + home) * 0.5f + Vec3(0, kHigh), home}, kSeconds, true, true).SetEase(Ease::InOutSine);
}

void MissionDlg::ClickGoBtn() {
    if (Mission().IsOpen())
        Mission().Find();
    CloseAction();
}

void MissionDlg::ClickClose() {
    bool done = Mission().HasRun() && Mission().IsOver() && Mission().GetKind().id == MissionEvent::kFire && Mission().AllMended();
    CloseAction([done, end = Mission().GetKind().end] {
        if (done)
            DialogManager::Open(end, "quest_completed");
    });
}
