/*
 * Runs a level in which the same differences are tapped in either of two pictures. Build fills
 * both pictures from one set of areas, and from then on an index means the same difference in the
 * areas, the rings and the saved progress. A tap goes through ClickHotAreaItem, which draws the
 * rings, records the find and ends the level after the last one. Help moves the pictures and then
 * lights the place through m_mask, and IsLit keeps them still meanwhile. The lesson's step is in
 * the saved data, and ShowGuideStep derives from it what is seen.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Plate.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/games/differences/TwoHoles.h"
#include "game/player/gallery/LevelScreen.h"
#include "game/player/gallery/Painting.h"
#include "game/player/gallery/RootItem.h"
#include "game/ui/DialogManager.h"
#include "game/ui/GuideBase.h"

namespace {
// Two pictures that are almost the same. A difference counts wherever it is tapped; they move and grow together.
class FindDifferent : public LevelScreen {
public:
    void ClickHotAreaItem(const AreaTapped& tap);
    void DragItemEvent(Vec2 place);
    void AdjustZoom(const Pinched& pinch);
    void ClickEndDesc();
    void TapDark();

protected:
    void Build() override;
    void Restart() override;
    bool Help() override;

private:
    void PlayImgAni(RootItem& picture);
    void CreateQuan(int index, bool isAni);
    int FirstMissing() const;
    void ShowFDJEffect(int index);
    // True from the moment help is asked for: m_lightComes covers the way there, the active mask
    // the time after it.
    bool IsLit() const { return m_lightComes || m_mask->Owner().Active(); }
    void ShowEndDesc(bool shown);
    void ShowGuideStep();
    void NextGuideStep();
    void LeaveLesson();

    Rec<FindDiffLevelInfo> m_findDiffLevelInfo;
    Ref<RootItem> m_pictures[2] = {Child("view/root/k1/img1"), Child("view/root/k2/img2")};
    Ref<TwoHoles> m_mask = Child("view/fdjmask");
    Ref<GuideBase> m_guide = Child("guidebase");
    Ref<Object> m_end = Child("view/end");
    bool m_lightComes = false;
    double m_shown = 0;  // since when the lesson's first step is
    float m_rest = 1;  // the scale at which a whole picture is seen
};
}
COMPONENT(FindDifferent, LevelScreen, ClickHotAreaItem, DragItemEvent, AdjustZoom, ClickEndDesc, TapDark);

static const bool s_opener = DialogManager::Add("OpenFindDifferentDlg", {
    .layout = "FindDifferent", .again = DialogManager::Again::Nothing, .pass = LevelScreen::SetLevel});

void FindDifferent::Build() {
    m_findDiffLevelInfo = FindFaultDataCtl::Instance().getFindDiffLevelInfo(chapter, level);
    // Has to be read before PlayImgAni, which shrinks the pictures to 0.94 of this scale and lets
    // them grow back to it.
    m_rest = m_pictures[0]->Owner().LocalScale().x;
    const FindDiffLevelInfo& info = *m_findDiffLevelInfo;
    std::string address = Painting::OfLevel(type, chapter, level);
    for (int i = 0; i < 2; ++i) {
        m_pictures[i]->Owner().Get<PlateImage>()->SetPicture(address + "_" + ToText(i + 1), address);
        m_pictures[i]->SetAreas(info.postList, info.sizeList, info.pointsList);
        PlayImgAni(*m_pictures[i]);
    }
    for (int index : m_findFaultInfo->findIndex)
        CreateQuan(index, false);
    m_mask->Owner().SetActive(false);
    m_end->At<Label>("text").SetText(Texts::Of(m_levelInfo->midi));
    ShowEndDesc(IsComplete());
    // The places to which it points are still growing.
    m_guide->Owner().SetActive(false);
    After(&Owner(), 0.5f, [this] { ShowGuideStep(); });
}

void FindDifferent::PlayImgAni(RootItem& picture) {
    Object& object = picture.Owner();
    object.SetLocalScale(m_rest * 0.94f);
    object.SetAlpha(0.4f);
    ScaleTo(&object, m_rest, 0.4f);
    FadeTo(&object, 1, 0.4f).SetEase(Ease::OutSine);
}

// A brush draws a ring around a difference, in both pictures.
void FindDifferent::CreateQuan(int index, bool isAni) {
    for (auto& picture : m_pictures) {
        // Marking the area as found belongs to the ring, so rebuilding a saved level and a fresh
        // tap share this path.
        picture->SetFound(index, true);
        Object* ring = Layouts::Create("prefab_quan", picture->Owner().Find("quanArea"));
        ring->SetLocalPosition(m_findDiffLevelInfo->postList[size_t(index)].At());
        Vec2 scale = m_findDiffLevelInfo->scaleList[size_t(index)].At();
        ring->SetSize(ring->Size() * scale);
        auto image = ring->Get<Image>();
        if (isAni)
            NumberTo(ring, 0, 1, 0.35f, [=](float part) { image->SetFill(Image::Fill::Clock, part); });
    }
}

// Finding

void FindDifferent::ClickHotAreaItem(const AreaTapped& tap) {
    if (IsComplete() || m_findFaultInfo->IndexIsFind(tap.index))
        return;
    Chime();
    Layouts::Create("prefab_trueEff", Owner().Find("view"))->SetPosition(tap.at);
    // The light has served its purpose, and the pictures can be moved again once it is off.
    m_mask->Owner().SetActive(false);
    CreateQuan(tap.index, true);
    Find(tap.index, tap.at);
    if (Data().differentguidindex == 0)
        NextGuideStep();
    if (!IsComplete())
        return;
    for (auto& picture : m_pictures)
        picture->isDone = true;
    constexpr int kLastLesson = 3;
    // ShowGuideStep takes a complete level as step -1, so going on here puts away the hand and the
    // guide.
    if (Data().differentguidindex <= kLastLesson)
        NextGuideStep();
    End();
    After(&Owner(), 0.5f, [this] {
        // Asked again after the delay, because the level may have been begun anew in that half
        // second.
        ShowEndDesc(IsComplete());
        LineIsSaid();
    });
}

// The closing line takes the second picture's place, and a tap brings that back.
void FindDifferent::ShowEndDesc(bool shown) {
    m_end->SetActive(shown);
    Owner().Find("view/click")->SetActive(IsComplete());
    Owner().Find("view/root/k2")->SetActive(!shown);
    m_pictures[0]->Owner().Find("quanArea")->SetActive(!shown);
    for (auto& picture : m_pictures)
        picture->isDone = IsComplete();
    if (!shown)
        return;
    // Both pictures go back to the middle and to their full view, the hidden one too, so they
    // still match when a tap brings it back.
    for (auto& picture : m_pictures) {
        MoveLocal(&picture->Owner(), {}, 0.3f);
        ScaleTo(&picture->Owner(), m_rest, 0.3f);
    }
}

void FindDifferent::ClickEndDesc() { ShowEndDesc(!m_end->Active()); }

void FindDifferent::Restart() {
    m_mask->Owner().SetActive(false);
    for (auto& picture : m_pictures) {
        // The rings are children of quanArea and go with them; the areas have to be marked as not
        // found separately.
        picture->Owner().Find("quanArea")->DestroyChildren();
        for (int i = 0; i < m_levelInfo->threeStarNeed; ++i)
            picture->SetFound(i, false);
    }
    ShowEndDesc(false);
}

// Place and size. While the magnifier's light is on the pictures stay: pushed out of sight, it would leave all dark.

void FindDifferent::DragItemEvent(Vec2 place) {
    if (IsLit())
        return;
    // Both get the same local position, so the same part is seen in each frame.
    for (auto& picture : m_pictures)
        picture->Owner().SetLocalPosition(place);
}

void FindDifferent::AdjustZoom(const Pinched& pinch) {
    constexpr float kMost = 1.49f, kEach = 0.01f;
    // The lesson's first step lights a place too, and zooming would move it away from the hand.
    if (IsComplete() || IsLit() || (IsFirstLevel() && Data().differentguidindex == 0))
        return;
    float before = m_pictures[0]->Owner().LocalScale().x;
    // Each unit of pinch adds 0.01: from scale 1, a pinch of 10 leads to 1.1. The result stays
    // between the full view and 1.49.
    float scale = std::clamp(before + kEach * pinch.apart, m_rest, kMost);
    if (scale == before)
        return;
    // What lies between the fingers stays there.
    Object* frame = m_pictures[0]->Owner().Parent();
    for (auto& picture : m_pictures)
        if (Object* one = picture->Owner().Parent(); one->Box().Holds(one->ToLocal(pinch.middle)))
            frame = one;
    // The distance from the fingers grows with the scale. With the middle at 100, the picture at 0
    // and a scale from 1 to 1.1, the picture goes to 100 - 100 * 1.1 = -10, before Within limits
    // it.
    Vec2 middle = frame->ToLocal(pinch.middle), place = m_pictures[0]->Owner().LocalPosition().XY();
    for (auto& picture : m_pictures) {
        picture->Owner().SetLocalScale(scale);
        picture->Owner().SetLocalPosition(picture->Within(middle + (place - middle) * (scale / before)));
    }
}

// Help

int FindDifferent::FirstMissing() const {
    constexpr int kLesson = 1, kShown = 2;
    // In the lesson's magnifier step a fixed difference is shown, unless it has been found
    // already.
    if (IsFirstLevel() && Data().differentguidindex == kLesson && !m_findFaultInfo->IndexIsFind(kShown))
        return kShown;
    int index = 0;
    // The search has no upper bound, so something must still be missing when this is called.
    while (m_findFaultInfo->IndexIsFind(index))
        ++index;
    return index;
}

bool FindDifferent::Help() {
    if (IsLit())
        return false;  // it still shows one
    m_lightComes = true;
    // Chosen before NextGuideStep, since FirstMissing gives the lesson's difference only while the
    // step is 1.
    int index = FirstMissing();
    if (IsFirstLevel() && Data().differentguidindex == 1)
        NextGuideStep();
    Vec2 place = m_pictures[0]->PlaceFor(m_pictures[0]->Area(index)->Position());
    // Closer than one unit counts as being there, and the light needs no move first.
    if ((place - m_pictures[0]->Owner().LocalPosition().XY()).Length() < 1) {
        ShowFDJEffect(index);
        return true;
    }
    m_pictures[1]->MoveToTraget(place, {});
    // Both pictures take the same way, but only this one has the callback, so the effect starts
    // once.
    m_pictures[0]->MoveToTraget(place, [=, this] { ShowFDJEffect(index); });
    return true;
}

void FindDifferent::ShowFDJEffect(int index) {
    for (auto& picture : m_pictures) {
        Object* spark = Layouts::Create("pictureSpark", &Owner());
        spark->SetPosition(Owner().Find("right/fdj")->Position());
        MoveTo(spark, picture->Area(index)->Position(), 0.3f).OnEnd([=] { spark->Destroy(0.8f); });
    }
    // This waits as long as the sparks fly. The difference may be found in that time, and then the
    // light stays off.
    After(&Owner(), 0.3f, [=, this] {
        m_lightComes = false;
        if (!m_findFaultInfo->IndexIsFind(index))
            m_mask->Show(m_pictures[0]->Area(index), m_pictures[1]->Area(index));
    });
}

// The first lesson: a difference in both pictures, then the magnifier

void FindDifferent::NextGuideStep() {
    ++Data().differentguidindex;
    FindFaultDataCtl::Instance().SaveFindFaultData();
    ShowGuideStep();
}

void FindDifferent::ShowGuideStep() {
    constexpr int kFirst = 1;
    int step = IsFirstLevel() && !IsComplete() ? Data().differentguidindex : -1;
    // Going on leads back here with step 2, which shows neither hand nor guide.
    if (step == 1 && Data().fdjNum < 1)
        return NextGuideStep();  // nobody has to get a magnifier first
    if (m_guide)  // or it has been given up
        m_guide->Owner().SetActive(step == 1);
    Owner().Find("view/hand")->SetActive(step == 0);
    if (step == 0) {
        m_shown = Clock::Time();
        m_mask->Show(m_pictures[0]->Area(kFirst), m_pictures[1]->Area(kFirst));
        Owner().Find("view/hand")->SetPosition(m_pictures[0]->Area(kFirst)->Position());
    } else if (step == 1) {
        m_guide->Guid(Owner().Find("right/fdj"));
        m_guide->ShowArrowUI(Owner().Find("right/fdj"), GuideBase::kAbove);
        m_guide->givenUp = [this] { LeaveLesson(); };
    }
}

void FindDifferent::TapDark() {
    constexpr double kPatience = 4;
    // Early taps are ignored, so that a hasty one does not end the lesson before it was seen.
    if (IsFirstLevel() && Data().differentguidindex == 0 && Clock::Time() - m_shown > kPatience)
        LeaveLesson();
}

// Whoever has had enough of it plays without.
void FindDifferent::LeaveLesson() {
    constexpr int kOver = 2;
    // Step 2 has nothing to show, so the call at the end hides what is left of the lesson.
    Data().differentguidindex = kOver;
    FindFaultDataCtl::Instance().SaveFindFaultData();
    m_mask->Owner().SetActive(false);
    ShowGuideStep();
}
