#pragma once

#include <vector>

#include "engine/core/Object.h"
#include "game/player/gallery/FindFaultRows.h"
#include "game/player/gallery/GalleryScreen.h"

// The pictures of a chapter, each with its stars or with what keeps it shut. The painter's canvas is the chapter: he has come as
// far as its stars go, and goes on with each that is new.
class FindFaultLevelPanel : public GalleryScreen {
public:
    void OnFirstFrame() override;
    void OnResize() override;
    void ClickLevelItem(int level);
    void ClickBack();
    void ClickHome();

    int type = 0, chapter = 0;

private:
    void FitIn(size_t pictures);
    void InitChapterItem(const FindFaultLevelInfo& first);
    void ShowStars(float stars);
    Task PaintOn(std::vector<int> won);
    int NextToPlay() const;
    Task CreateLevelItem();
    void UpdateLevelItem(Object& card, const FindFaultLevelInfo& row);
    Task MoveToMaxLevel();
    void Explain(const FindFaultLevelInfo& row, LevelState state);
    void Refuse();
    void OpenByVideo(int level);
    void Play(int level);
    void ShowGuide();

    Ref<Object> m_model, m_content = Child("levels/content");
    Ref<Object> m_tips = Child("tips"), m_studio = Child("studio");
    struct Drawn {
        Ref<Object> part;
        Vec3 place, scale;
        Vec2 size;
    };
    std::vector<Drawn> m_drawn;  // as the layout has what is fitted in
    Ref<Object> m_last;  // the card of the last open level
};
