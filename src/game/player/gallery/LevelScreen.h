#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/core/EventManager.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/player/gallery/GalleryScreen.h"

// The screen of one picture, with what all picture games have around it: progress and its stars, which pay coins, the
// magnifiers, the way on to the next picture. The game itself is in the classes that build on it.
class LevelScreen : public GalleryScreen {
public:
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void OnFirstFrame() override;

    // Messages: the idle timer's, the pictures' after too many wrong taps, and the end panel's
    virtual void PlayFdjAni();
    void PlayFdjScaleAni();
    void ShowNextDesc();
    void Missed() { m_inRow = 0; }

    void GreetPip();

    void ClickFdjBtn();
    void ClickNextBtn();
    void ClickChapterBtn();
    void ClickReadOn();  // somebody has read the closing line
    void ClickSetBtn();

    int type = 0, chapter = 0, level = 0;

    // For an opener's `pass`: which level it is, "1,102,3"
    static void SetLevel(Object& screen, const Value& key);

protected:
    // Shows the picture and what was found in it before.
    virtual void Build() = 0;
    // Back to the start, after the record has been emptied.
    virtual void Restart() = 0;
    // Shows one more. False when it can't now.
    virtual bool Help() = 0;
    virtual int HelpPause() const { return 3; }  // seconds between two magnifiers

    int Found() const { return int(m_findFaultInfo->findIndex.size()); }
    bool IsComplete() const { return Found() >= m_levelInfo->threeStarNeed; }
    // Notes a find, and pays for the stars that it reaches; what they pay comes from there.
    void Find(int index, Vec3 from);
    void UpdatePro();
    // One note higher for each right tap in a row
    void Chime();
    // The level is complete: its record is closed.
    void End();
    // The closing line can be read. After a while, or at a tap, the end panel comes, once.
    void LineIsSaid();
    bool IsFirstLevel() const { return chapter == 1 && level == 1; }
    FindFaultData& Data() const { return *FindFaultDataCtl::Instance().findFaultData; }

    Rec<FindFaultLevelInfo> m_levelInfo;
    Rec<FindFaultInfo> m_findFaultInfo;

private:
    void ShowWayOn();
    void UpdateFdjStatue();
    void AskForMagnifier();
    void ShowCoins(const EventData& = {});
    void AddPoint() const;
    void PipRuns();
    void Reset();

    Ref<Object> m_fdj = Child("right/fdj"), m_next = Child("right/nextBtn"), m_chapter = Child("right/chapterBtn");
    Ref<Object> m_progress = Child("top/pro"), m_reading = Child("reading");
    int m_shownStars = -1, m_inRow = 0;
    int m_earned = 0;
    bool m_ends = false;  // the end panel has yet to come
    bool m_handShown = false;
};
