#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "game/board/LessonDark.h"

struct Cell;
struct GuideStep;

// A lesson on the real board: all is dark but the items that it is about, somebody tells what to do, and a hand shows
// the way. A new player's first three merges are one, which goes on from where it was left. Three more come with the
// lands that hold what they need; whoever leaves one of them halfway knows enough.
//
// What is said never covers what it is about. And a lesson never holds the game fast: when what it is about has been gone or off
// the screen for a second, it goes there again, or on. Whoever finds no way on may tap the dark after some seconds.
class GuideDlg : public Component {
public:
    // The first lesson, until it is over.
    static void Open();
    // The lesson that a land brings when it opens.
    static bool HasLesson(int mapType);
    static Object* OpenFor(int mapType);
    // What is shown of the lesson that runs, or none.
    static Sought<Object> Shown();
    // A step about merging is about one item.
    static bool MayTouch(const std::string& itemId);
    static bool AsksToTap(const std::string& itemId);
    // The board has done what a step asks for.
    static void StepDone(int guidId, int guidStep);
    enum Lesson { FirstMerges = 0, FiveIntoTwo = 101, Wildcard = 103, RedWorkers = 105 };
    static bool IsLesson(int guidId);
    // Under this name the progress keeps whether its player has been told that five give two, or has seen it.
    static constexpr const char* fiveGiveTwo = "isGuidFifToTwo";
    enum { Told = 1, Seen };

    void OnFirstFrame() override;
    void OnUpdate() override;
    // The player has taken up the right item.
    void HideHandGuide();
    // It has merged, or was put down without that.
    void MosueUpFun(bool merged);
    // Another step has begun.
    void PlaySevenStep() { PlayBuyStep(); }

    void ClickNext();
    void ClickNextBtn();
    void onClickedResumeBtn();
    void TapDark();

private:
    Task ShowPlace();
    void PlayBuyStep();
    bool ShowStep(const GuideStep& step);
    bool ShowMove(const GuideStep& step);
    void ShowAround(Cell cell);
    bool IsInSight(const GuideStep& step) const;
    void ShowBox(const GuideStep& step);
    Task ShowHandGuide();
    Task DelayShowHand();
    Task DelayShowStep();
    Task DelayShowNext();
    void StopHand();
    void CloseView();

    Vec3 m_start, m_end;
    const GuideStep* m_aimed = nullptr;  // the camera has been moved for this one
    Ref<LessonDark> m_dark = Child("dark");
    Ref<Object> showIcon = Child("hand");
    TaskRef m_place, m_DelayShow, m_IenumerHander, m_next;
    double m_reached = 0;  // when the step could be done last
    float m_zoom = 0;  // the player's own, given back at the end
};
