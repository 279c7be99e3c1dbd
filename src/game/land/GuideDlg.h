#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "engine/widgets/Veil.h"

struct Cell;
struct GuideStep;

// A lesson on the real board: all is dark but the items that it is about, somebody tells what to do, and a hand shows
// the way. A new player's first three merges are one, which goes on from where it was left. Three more come with the
// lands that hold what they need; whoever leaves one of them halfway knows enough.
class GuideDlg : public Component {
public:
    // The first lesson, until it is over.
    static void Open();
    // The lesson that a land brings when it opens.
    static bool HasLesson(int mapType);
    static Object* OpenFor(int mapType);
    // What is shown of the lesson that runs, or none.
    static Object* Shown();
    // A step about merging is about one item.
    static bool MayTouch(const std::string& itemId);
    // The board has done what a step asks for.
    static void StepDone(int guidId, int guidStep);
    enum Lesson { FirstMerges = 0, FiveIntoTwo = 101, Wildcard = 103, RedWorkers = 105 };
    static bool IsLesson(int guidId);

    void OnFirstFrame() override { Start(ShowPlace()); }
    // The player has taken up the right item.
    void HideHandGuide();
    // And has put it down: merged or not.
    void MosueUpFun(bool merged);
    // Another step has begun.
    void PlaySevenStep() { PlayBuyStep(); }

    void ClickNext();
    void ClickNextBtn();
    void onClickedResumeBtn();

private:
    Task ShowPlace();
    void PlayBuyStep();
    bool ShowStep(const GuideStep& step);
    bool ShowMove(const GuideStep& step);
    void ShowAround(Cell cell);
    void ShowHole(const std::vector<Vec3>& places);
    void ShowBox(const GuideStep& step);
    Task ShowHandGuide();
    Task DelayShowHand();
    Task DelayShowStep();
    Task DelayShowNext();
    void StopHand();
    void CloseView();

    Vec3 m_start, m_end;
    Ref<Veil> m_veil = Child("veil");
    Ref<Object> showIcon = Child("hand");
    TaskRef m_DelayShow, m_IenumerHander, m_next;
    float m_zoom = 0;  // the player's own, given back at the end
};
