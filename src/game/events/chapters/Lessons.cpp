/*
 * Builds one guide per chapter and hands out the one asked for, its steps pointing at places in
 * the chapter dialog by their scene paths. Each guide is remembered under a key of its own, and
 * IsTold ties them all to the event being open.
 */
#include <array>

#include "engine/core/Scene.h"
#include "game/calendar/TrailRoad.h"
#include "game/events/chapters/IsolaGradeEvent.h"

static bool IsTold() { return IsolaGradeEvent::Instance().IsOpen(); }

// Looked up when the step asks, since the next stop moves as the player walks. Gives null while
// the dialog isn't in the scene.
static Object* NextStop() {
    auto trail = Scene::Find("IsolaGradeDlg/view/road/trail");
    return trail ? trail->Get<TrailRoad>()->Next() : nullptr;
}

constexpr const char *kName = "IsolaGradeDlg/view/told/name", *kPrize = "IsolaGradeDlg/view/told/prize",
                     *kTokens = "IsolaGradeDlg/view/act";

Guide& IsolaGradeEvent::LessonOf(int chapter) {
    // Static, so the returned reference stays valid. The guides must stand in the order of the
    // chapters.
    static std::array<Guide, kChapters> guides{
        Guide(Guide::Kept("isIsolaGradeGuid"), IsTold,
              {{.mark = 1, .target = kName, .text = 23683, .ends = Guide::AnyTouch, .arrow = GuideBase::kAbove},
               {.target = kPrize, .text = 23684, .ends = Guide::AnyTouch, .arrow = GuideBase::kAbove},
               {.find = NextStop, .text = 23685},
               {.mark = 2, .target = kTokens, .text = 23686, .arrow = GuideBase::kAbove}}),
        Guide(Guide::Kept("secondChapterGuide"), IsTold,
              {{.mark = 1, .target = kName, .text = 23687, .ends = Guide::AnyTouch, .arrow = GuideBase::kAbove},
               {.target = kPrize, .text = 23688, .ends = Guide::AnyTouch, .arrow = GuideBase::kAbove}}),
        Guide(Guide::Kept("lastChapterGuide"), IsTold,
              {{.mark = 1, .target = kName, .text = 23689, .ends = Guide::AnyTouch, .arrow = GuideBase::kAbove},
               {.target = kPrize, .text = 23693, .ends = Guide::AnyTouch, .arrow = GuideBase::kAbove}})};
    // Chapter 1 is at index 0; the chapter must be 1 to 3.
    return guides[size_t(chapter - 1)];
}
