#pragma once

#include "engine/core/Object.h"
#include "game/player/gallery/FindFaultRows.h"
#include "game/player/gallery/GalleryScreen.h"

// The pictures of a chapter, each with its stars or with what keeps it shut.
class FindFaultLevelPanel : public GalleryScreen {
public:
    void OnFirstFrame() override;
    void ClickLevelItem(int level);
    void ClickBack();
    void ClickHome();

    int type = 0, chapter = 0;

private:
    void InitChapterItem(const FindFaultLevelInfo& first);
    Task CreateLevelItem();
    void UpdateLevelItem(Object& card, const FindFaultLevelInfo& row);
    Task MoveToMaxLevel();
    void Explain(const FindFaultLevelInfo& row, LevelState state);
    void Refuse();
    void OpenByVideo(int level);
    void Play(int level);
    void ShowGuide();

    Ref<Object> m_model, m_content = Child("view/levels/content");
    Ref<Object> m_tips = Child("view/tips");
    Ref<Object> m_last;  // the card of the last open level
    double m_clickTime = -1;
};
