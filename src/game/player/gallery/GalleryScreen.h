#pragma once

#include "engine/core/Component.h"

// One of the gallery's screens, which take turns and cover the map. The gallery has a tune of its own; with the last screen the
// map's comes back.
class GalleryScreen : public Component {
public:
    // Its wall covers long phones, too.
    void OnResize() override;
    void OnDestroy() override;

    // A picture's, in place of whichever is open.
    static void ShowLevel(int type, int chapter, int level);
    // From a picture back to those of its chapter
    static void ShowChapter(int type, int chapter);
    // Those of all pictures
    static void CloseAll();

protected:
    static void PlayTune();
};
