/*
 * Fills a dialog with the title, explanation and pictures of the current star event, and lends its
 * text and scenery to other dialogs through two static helpers.
 */
#include "game/events/stars/ContestPanel.h"

#include "engine/anim/Figure.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"

COMPONENT(ContestPanel, BaseDialog);

std::string ContestPanel::Describe(const StarEvent::Kind& kind) {
    return Replace(Texts::Of(kind.text), "|star|", Texts::Sprite("buildActStar"));
}

void ContestPanel::ShowWorld(const StarEvent::Kind& kind, const Object& view) {
    view.At<Figure>("teller").SetData(kind.host);
    view.At<Image>("vista/scene/sky").SetPicture(kind.land);
}

void ContestPanel::InitUI() {
    StarEvent* event = StarEvent::Current();
    // Without a current event it describes the Build kind, so the dialog has something to show.
    const StarEvent::Kind& kind = (event ? *event : StarEvent::Of(StarEvent::Build)).GetKind();
    At<Label>("view/caitiao/title").SetText(Texts::Of(kind.title));
    At<Label>("view/desc").SetText(Describe(kind));
    At<Image>("view/steps/work").SetPicture(kind.picture);
    ShowWorld(kind, *m_baseView);
}
