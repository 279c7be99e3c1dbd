/*
 * Runs a level in which the things on a list are looked for in one picture. The index of a thing
 * is also that of its area, its row and its saved find. A tap goes through ClickHotAreaItem, which
 * takes the thing out of the picture, records it and sends a spark to its row. In the first level
 * Wanted limits taps and help to the thing the lesson asks for. The lesson moves on through
 * NextStep, which saves the step and lets ShowGuide set up the next one.
 */
#include <algorithm>
#include <ranges>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Plate.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/games/hidden/FindGoodItem.h"
#include "game/player/gallery/LevelScreen.h"
#include "game/player/gallery/Painting.h"
#include "game/ui/DialogManager.h"
#include "game/ui/GuideBase.h"

namespace {
// Of the first lesson: the list, a thing, a closer look, another thing, and the whole picture again
enum Step { TheList, AThing, Closer, Another, Whole, GoOn, Learned };

// A picture full of things, and a list of those that somebody has lost in it.
class FindGoodsDlg : public LevelScreen {
public:
    void ClickHotAreaItem(const AreaTapped& tap);
    void ClickEndDesc() { m_end->SetActive(!m_end->Active()); }
    // These two are sent up by FindGoodItem::AdjustZoom; 2 and 4 are the steps Closer and Whole.
    void PictureGrows() { Zoomed(2); }
    void PictureShrinks() { Zoomed(4); }
    void ClickGuideEvent();

protected:
    void Build() override;
    void Restart() override;
    bool Help() override;

private:
    void BuildList();
    void FlyFindGoods(int index, Vec3 from);
    void MoveContent();
    void ShowRow(int index, float seconds);
    bool RowIsSeen(int index) const;
    int FirstMissing() const;
    void PlayFDjEffect(int index);
    void Flash(int index, float seconds);
    void ShowComplete(bool complete);

    void ShowGuide();
    void ShowFingers(bool apart) const;
    void Zoomed(int step);
    void NextStep(float delay = 0);
    int Wanted() const;

    Ref<FindGoodItem> m_picture = Child("view/img/picroot");
    Ref<ScrollView> m_list = Child("view/list");
    Ref<Object> m_rows = Child("view/list/content"), m_end = Child("view/end");
    Ref<GuideBase> m_guide = Child("guidebase");
};

// Its sheet takes taps that only mean "go on". So do the words, when there was time to read them.
class FindGoodGuide : public GuideBase {
public:
    bool TakesPoint(Vec3 world) const override {
        // Until there was time to read them, the words let a tap through to what GuideBase
        // decides.
        return (m_words->Active() && HadEnough() && m_words->Box().Holds(m_words->ToLocal(world))) || GuideBase::TakesPoint(world);
    }
    void TapDark() override {
        // With israycast set a tap goes on at once; in the other steps it has to wait.
        if (israycast || HadEnough())
            Owner().SendUp("ClickGuideEvent");
    }

private:
    Ref<Object> m_words = Child("step1");
};
}
COMPONENT(FindGoodsDlg, LevelScreen, ClickHotAreaItem, ClickEndDesc, PictureGrows, PictureShrinks, ClickGuideEvent);
COMPONENT(FindGoodGuide, GuideBase);

static const bool s_opener = DialogManager::Add("OpenFindGoodsDlg", {
    .layout = "FindGoods", .again = DialogManager::Again::Nothing, .pass = LevelScreen::SetLevel});

void FindGoodsDlg::Build() {
    auto info = FindFaultDataCtl::Instance().GetFindGoodHotAreaInfo(level, chapter);
    std::string address = Painting::OfLevel(type, chapter, level);
    m_picture->Owner().Get<PlateImage>()->SetPicture(address, address);
    m_picture->InitHotArea(*info, *m_findFaultInfo);
    BuildList();
    m_end->At<Label>("text").SetText(Texts::Of(m_levelInfo->midi));
    ShowComplete(IsComplete());
    After(&Owner(), 0.1f, [this] { ShowGuide(); });
}

void FindGoodsDlg::BuildList() {
    // The rows are made in the order of the things, so ChildAt(thing) finds a row later.
    FillRow(*m_rows, std::views::iota(0, m_levelInfo->threeStarNeed), [this](Object& row, int thing) {
        row.SetName(ToText(thing));
        Image& icon = row.At<Image>("icon");
        icon.SetPicture(Painting::OfThing(type, "icon", chapter, level, thing));
        icon.SetNativeSize();
        row.Find("gou")->SetActive(m_findFaultInfo->IndexIsFind(thing));
    });
}

void FindGoodsDlg::ShowComplete(bool complete) {
    // isDone also stops AdjustZoom, so the picture stays whole once it is complete.
    m_picture->isDone = complete;
    m_end->SetActive(complete);
    Owner().Find("view/click")->SetActive(complete);
    if (complete)
        m_picture->SeeWhole();
}

void FindGoodsDlg::Restart() {
    for (int i = 0; i < m_levelInfo->threeStarNeed; ++i) {
        m_picture->SetHidden(i, true);
        m_rows->ChildAt(i)->Find("gou")->SetActive(false);
    }
    m_list->SetPosition(1);
    ShowComplete(false);
    ShowGuide();
}

// Finding

void FindGoodsDlg::ClickHotAreaItem(const AreaTapped& tap) {
    // While the lesson wants a certain thing, taps on others do nothing.
    if (m_findFaultInfo->IndexIsFind(tap.index) || (Wanted() >= 0 && tap.index != Wanted()))
        return;
    Chime();
    Layouts::Create("prefab_trueEff", Owner().Find("view"))->SetPosition(tap.at);
    m_picture->SetHidden(tap.index, false);
    Find(tap.index, tap.at);
    FlyFindGoods(tap.index, tap.at);
    // Steps 1 and 3 are AThing and Another, which end with a find. The half second leaves time for
    // the spark.
    if (IsFirstLevel() && (Data().findgoodguideindex == 1 || Data().findgoodguideindex == 3)) {
        NextStep(0.5f);
    }
    if (IsComplete()) {
        ShowComplete(true);
        // The level is complete by now, so this hides the guide.
        ShowGuide();
        End();
        After(&Owner(), 0.5f, [this] { LineIsSaid(); });  // not at the last tap's echo
    }
}

bool FindGoodsDlg::RowIsSeen(int index) const {
    float way = m_list->OffsetOf(*m_rows->ChildAt(index)) - m_list->Offset();
    // With a list 500 high and a row of 100, the row counts as seen while it is less than 200 away
    // from where the list stands.
    return std::abs(way) < (m_list->Owner().Size().y - m_rows->ChildAt(index)->Size().y) / 2;
}

void FindGoodsDlg::ShowRow(int index, float seconds) {
    if (!RowIsSeen(index))
        m_list->GlideTo(m_list->Within(m_list->OffsetOf(*m_rows->ChildAt(index))), seconds);
}

// What was found goes to its place in the list, which comes into sight for it.
void FindGoodsDlg::FlyFindGoods(int index, Vec3 from) {
    constexpr float kScroll = 0.1f, kFlight = 0.3f;
    ShowRow(index, kScroll);
    Object* row = m_rows->ChildAt(index);
    // The row's position is read after the scrolling, or the spark would fly to where the row was
    // before.
    After(row, kScroll, [=, this] {
        Object* spark = Layouts::Create("pictureSpark", &Owner());
        spark->SetPosition(from);
        MoveTo(spark, row->Position(), kFlight).OnEnd([=, this] {
            spark->Destroy(0.8f);
            row->Find("gou")->SetActive(m_findFaultInfo->IndexIsFind(index));  // it may have been begun anew
            PunchScale(row->Find("icon"), 0.3f, 0.5f);
            MoveContent();
        });
    });
}

// There is always something in sight that is still to find.
void FindGoodsDlg::MoveContent() {
    int missing = -1;
    // Counting down leaves the lowest missing index: with 3 and 7 missing and neither in sight,
    // the list goes to 3. A single missing row in sight is enough to leave the list alone.
    for (int i = m_levelInfo->threeStarNeed - 1; i >= 0; --i)
        if (!m_findFaultInfo->IndexIsFind(i)) {
            if (RowIsSeen(i))
                return;
            missing = i;
        }
    if (missing >= 0)
        ShowRow(missing, 0.3f);
}

// Help

int FindGoodsDlg::FirstMissing() const {
    if (Wanted() >= 0)
        return Wanted();
    int index = 0;
    // Nothing limits this search, so something has to be missing still.
    while (m_findFaultInfo->IndexIsFind(index))
        ++index;
    return index;
}

bool FindGoodsDlg::Help() {
    int index = FirstMissing();
    // Blinking means that this thing is being shown already. It holds for the lesson's thing as
    // well, which blinks without end.
    if (m_picture->Area(index)->At<Image>("img").GetLook() == Look::Blink)
        return false;
    Vec2 place = m_picture->PlaceFor(m_picture->Area(index)->Position());
    // If the picture hardly has to move, the effect starts right away; otherwise it waits for the
    // end of the move, because it reads the place of the thing.
    if ((place - m_picture->Owner().LocalPosition().XY()).Length() < 1)
        PlayFDjEffect(index);
    else
        m_picture->MoveToTraget(place, [=, this] { PlayFDjEffect(index); });
    return true;
}

void FindGoodsDlg::PlayFDjEffect(int index) {
    Object* spark = Layouts::Create("pictureSpark", &Owner());
    spark->SetPosition(Owner().Find("right/fdj")->Position());
    Vec3 target = m_picture->Area(index)->Position();
    MoveTo(spark, target, 0.2f).OnEnd([=, this] {
        spark->Destroy(0.8f);
        Layouts::Create("prefab_trueEff", Owner().Find("view"))->SetPosition(target);
    });
    Flash(index, 3);
}

// With 0 seconds the blinking does not end by itself; SetHidden brings back the normal look when
// the level is begun anew.
void FindGoodsDlg::Flash(int index, float seconds) {
    auto thing = m_picture->Area(index)->Find("img");
    auto image = thing->Get<Image>();
    image->SetLook(Look::Blink);
    if (seconds > 0)
        After(thing, seconds, [=] { image->SetLook(Look::Normal); });
}

// The first lesson

int FindGoodsDlg::Wanted() const {
    constexpr int kBasket = 2, kStrawberry = 4;
    if (!IsFirstLevel())
        return -1;
    int wanted = Data().findgoodguideindex == AThing ? kBasket : Data().findgoodguideindex == Another ? kStrawberry : -1;
    // A thing that has been found is no longer wanted, so -1 means that any thing will do.
    return wanted >= 0 && !m_findFaultInfo->IndexIsFind(wanted) ? wanted : -1;
}

void FindGoodsDlg::NextStep(float delay) {
    ++Data().findgoodguideindex;
    // Saved before the delay, so the step is not repeated if the dialog is closed meanwhile.
    FindFaultDataCtl::Instance().SaveFindFaultData();
    m_guide->Owner().SetActive(false);
    After(&Owner(), delay, [this] { ShowGuide(); });
}

void FindGoodsDlg::Zoomed(int step) {
    // The size changes outside the lesson too, and in other steps of it; only the change that the
    // step asks for moves it on.
    if (IsFirstLevel() && Data().findgoodguideindex == step)
        NextStep(0.6f);  // when the picture has its new size
}

// Whoever has one finger free is shown what two would do.
void FindGoodsDlg::ClickGuideEvent() {
    const int step = Data().findgoodguideindex;
    // AdjustZoom reports the direction upwards, and that arrives in Zoomed, which takes the next
    // step. Calling NextStep here as well would skip one.
    if (step == Closer || step == Whole)
        m_picture->AdjustZoom({step == Closer ? 1.f : -1.f, m_picture->Owner().Position()});
    else
        NextStep();
}

// Two fingers that spread or close
void FindGoodsDlg::ShowFingers(bool apart) const {
    constexpr float kNear = 36, kFar = 130;
    for (float side : {-1.f, 1.f}) {
        auto finger = m_guide->Owner().Find(side < 0 ? "hand/one" : "hand/two");
        // The move repeats without end, so the one from an earlier step has to be stopped first.
        Tweens::Kill(finger);
        finger->SetLocalRotation(side * -25);
        // To spread, the fingers go from 36 to 130 on either side of the middle; to close, from
        // 130 to 36.
        finger->SetLocalPosition({side * (apart ? kNear : kFar), 0});
        MoveLocalX(finger, side * (apart ? kFar : kNear), 0.9f).SetEase(Ease::InOutSine).SetLoops(-1);
    }
}

void FindGoodsDlg::ShowGuide() {
    // One text per step from TheList to GoOn; 0 stands for a step without words. The check against
    // Learned below keeps the index inside.
    static constexpr int kTexts[] = {8999, 8998, 8997, 0, 8996, 8995};
    // A reference, so steps that are passed over below change the saved data's value too.
    int& step = Data().findgoodguideindex;
    step = std::max<int>(step, TheList);
    // What it would show may have been found already.
    while (IsFirstLevel() && (step == AThing || step == Another) && Wanted() < 0)
        ++step;
    bool shown = IsFirstLevel() && !IsComplete() && step < Learned;
    m_guide->Owner().SetActive(shown);
    if (!shown)
        return;
    auto words = m_guide->Owner().Find("step1");
    words->SetActive(kTexts[step] != 0);
    words->At<Label>("text").SetText(Texts::Of(kTexts[step]));
    m_guide->Owner().Find("hand")->SetActive(step == Closer || step == Whole);
    ShowFingers(step == Closer);
    if (int wanted = Wanted(); wanted >= 0) {
        m_guide->Guid(m_picture->Area(wanted));
        m_picture->MoveToTraget(m_picture->PlaceFor(m_picture->Area(wanted)->Position()), [=, this] {
            // The thing may have been found while the picture moved, and then the arrow would
            // point at nothing.
            if (Wanted() == wanted)
                m_guide->ShowArrowUI(m_picture->Area(wanted), GuideBase::kAbove);
        });
        Flash(wanted, 0);
    } else {
        bool list = step == TheList;
        m_guide->Guid(list ? &m_list->Owner() : m_picture->Owner().Parent(), GuideBase::Rounded);
        // Steps in which there is nothing to do but read accept a tap at once; the zooming steps
        // do not.
        m_guide->israycast = list || step == GoOn;
        m_guide->Owner().Find("arrowui")->SetActive(false);  // it belonged to the step before
    }
}
