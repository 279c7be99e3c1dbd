/*
 * When a story dialog begins, the things its story names are looked for on the board, and the
 * first one found is lifted above the dark veil while the map's panel fades. The component hangs
 * on the dialog, so that its end puts all of this back. s_told holds the one now shining and also
 * tells the camera that a lesson runs.
 */
#include "game/land/ToldThing.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemSprite.h"
#include "game/core/EventManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MapVeil.h"
#include "game/story/BaseStoryDialog.h"
#include "game/story/Stories.h"
#include "game/ui/SetAside.h"

COMPONENT(ToldThing, Component);

static Ref<ToldThing> s_told;

static const bool s_begins = BaseStoryDialog::begins.Add([](int storyId, Object& dialog) {
    for (const std::string& item : Stories::ThingsOf(storyId))
        ToldThing::Show(dialog, item);
});
static const bool s_staysThere = GameCameraCtl::lessonRuns.Add([] { return bool(s_told); });

void ToldThing::Show(Object& dialog, const std::string& itemId) {
    auto* board = ItemCreateManager::Instance();
    // A dialog lights one thing only: once it has this component, the story's further things are
    // passed over.
    if (!board || dialog.Get<ToldThing>())
        return;
    const auto things = board->GetItemListById(itemId);
    const Vec3 middle = View::Main()->Owner().Position();
    const auto thing = std::ranges::min_element(things, {}, [=](Object* one) { return (one->Position().XY() - middle.XY()).Length(); });
    if (thing != things.end())
        dialog.Add<ToldThing>().Light(*(*thing)->Get<BaseItem>());
}

// It may still be on its way to its cell.
void ToldThing::Light(BaseItem& thing) {
    constexpr float kAboveTheWords = 0.25f;  // of half the view's height
    const Vec3 home = thing.Owner().Get<BaseMoveCtl>()->Home();
    // The camera aims below the thing, which therefore appears above the middle: with a view size
    // of 8 it aims 2 lower.
    EventManager::dispatchEvent(EventType::MOVECAMERA, home - Vec3(0, kAboveTheWords * View::Main()->Size()));
    if (!thing.Owner().Get<ItemSprite>())
        return;
    m_thing = &thing;
    s_told = this;
    // The order at rest changes too, so that going back to it doesn't drop the thing beneath the
    // veil.
    thing.UpdateSortOrder(thing.orderAtRest = MapVeil::overAll + 1);
    MapVeil::Show(true, MapVeil::overAll);
    m_display = Scene::Find("PrefabmainPanel");
    if (m_display)
        SetAside::Begin(*m_display);  // only faded: the guide that follows may point at one of its buttons
    Owner().Get<Image>()->SetTint(Color(0, 0, 0, 0));  // or it would be dark, too
}

void ToldThing::OnDestroy() {
    if (m_display)
        SetAside::End(*m_display);
    // If another one has taken over meanwhile, the veil is now its own and has to stay.
    if (s_told != this)
        return;
    if (m_thing)
        m_thing->UpdateSortOrder(m_thing->orderAtRest = 0);
    MapVeil::Show(false);
}
