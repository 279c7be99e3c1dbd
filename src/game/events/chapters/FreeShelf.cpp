/*
 * Shows how near the next free shelf is, on the figure on the map and on a button beside it, and
 * opens the shelf dialog from both. The two share ShowShelf, which reads the run unchecked, so
 * each tests HasRun before calling it. The button redraws whenever GiftTrack::changed fires, while
 * the figure does so in its Refresh.
 */
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/TrailNpc.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/chapters/IsolaGradeEvent.h"
#include "game/ui/DialogManager.h"
#include "game/ui/SideButtons.h"

static IsolaGradeEvent& Tale() { return IsolaGradeEvent::Instance(); }

static void ShowShelf(Object& icon, Object& num) {
    icon.Get<Image>()->SetPicture(ItemRows::IconOf(Tale().run->choseKuang));
    num.Get<Label>()->SetText(ToText(Tale().run->useTili) + "/" + ToText(IsolaGradeEvent::kShelfStamina));
}

namespace {
// Who reads from the story, on the map, with the chapter that is being told and the next free shelf
class TaleNpc : public TrailNpc {
public:
    void ClickFreeKuang() { DialogManager::Open("IsolaGradeKuang"); }

protected:
    void Refresh() override {
        TrailNpc::Refresh();
        if (!Tale().HasRun())
            return;
        At<Image>("tale").SetPicture("chapters/told" + ToText(Tale().GetCurChapter()));
        ShowShelf(*Owner().Find("shelf/icon"), *Owner().Find("shelf/num"));
    }
};

// The same beside the map
class ShelfBtn : public Component {
public:
    void OnFirstFrame() override {
        GiftTrack::changed.Add(this, [this] { UpdateView(); });
        // The signal tells of later changes, so the present state has to be drawn once by hand.
        UpdateView();
    }
    void UpdateView() {
        if (Tale().HasRun())
            ShowShelf(*Owner().Find("icon"), *Owner().Find("text"));
    }
    void ClickFreeKuang() { DialogManager::Open("IsolaGradeKuang"); }
};
}
COMPONENT(TaleNpc, TrailNpc, ClickFreeKuang);
COMPONENT(ShelfBtn, Component, UpdateView, ClickFreeKuang);

// The button depends on the event being open, whereas its view asks just for a run.
static const bool s_button = SideButtons::Add({"serverbtn", 45, "isolagradeTili", [] { return Tale().IsOpen(); }});
