/*
 * Picks the captain for an airship and shows a line of text in a bubble near it. Of chooses from
 * four constant records, and Speak takes the text for the moment from the chosen one. The captains
 * share one static reference to the bubble, so a new line replaces the old one, whoever said it.
 */
#include "game/maps/zoo/Captain.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/maps/zoo/ZooSidePanel.h"

const Captain& Captain::Of(bool fromTheZoo) {
    // The texts stand in the order of Moment. The zeros at the third and fifth place keep ivar and
    // vesper silent for FindsNoRoom and IsPushed.
    static constexpr Captain pim{"figure/zoo_pim", {95564, 95565, 95566, 95567, 95569}},
        sefa{"figure/zoo_sefa", {95570, 95571, 95572, 95573, 95574}}, ivar{"figure/zoo_ivar", {95578, 95579, 0, 95580, 0}},
        vesper{"figure/zoo_vesper", {95575, 95576, 0, 95577, 0}};
    switch (GameData::Instance().isChristmas) {
        case 1: return ivar;
        case 2: return vesper;
        default: return fromTheZoo ? pim : sefa;
    }
}

// Over the airship, but never under the display's buttons
static Vec3 PlaceFor(Vec3 airship) {
    constexpr Vec2 kRoom = Vec2(300, 140) * View::unit;
    Rect seen = View::ShownNow();
    // The bubble keeps kRoom away from each edge of the view. With a view from x = -10 to 10 and a
    // room of 3, an airship at 9 gets its bubble at 7. The view has to be at least twice the room
    // in both directions, as std::clamp needs its bounds in order.
    return {std::clamp(airship.x, seen.x + kRoom.x, seen.x + seen.w - kRoom.x),
            std::clamp(airship.y + 2.2f, seen.y + kRoom.y, seen.y + seen.h - kRoom.y), airship.z};
}

// Who arranges the land has buttons there.
void Captain::Speak(Vec3 place, Moment moment) const {
    constexpr float kSeconds = 3.5f;
    static Ref<Object> said;
    auto board = ItemCreateFactory::Shown();
    // Asked before the old bubble is removed, so a silent moment does not cut short what is being
    // said.
    if (!board || !texts[moment] || ZooSidePanel::IsShown())
        return;
    if (said)
        said->Destroy();
    said = Layouts::Create("zoocaptain", &board->Owner());
    said->SetPosition(PlaceFor(place));
    said->At<Image>("view/face").SetPicture(picture);
    said->At<Label>("view/text").SetText(Texts::Of(texts[moment]));
    auto view = said->Find("view");
    view->SetLocalScale(0.5f);
    ScaleTo(view, 1, 0.2f).SetEase(Ease::OutBack);
    said->Destroy(kSeconds);
}
