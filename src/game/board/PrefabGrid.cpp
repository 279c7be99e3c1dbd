/*
 * Places an item's prefab with its id and picture under this object, and adds a test entry that
 * does so for a typed id.
 */
#include "game/board/PrefabGrid.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "game/board/PrefabItem.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/TestCtl.h"

COMPONENT(PrefabGrid, Component);

void PrefabGrid::Put(const std::string& id) {
    itemId = id;
    Object* item = Layouts::Create(itemprefab, &Owner());
    item->SetPosition({});
    item->Get<PrefabItem>()->itemId = id;
    item->Get<Sprite>()->SetPicture(ItemRows::IconOf(id));
}

// The constant is there for its initialiser, which registers the entry while the statics are set
// up.
static const bool s_row = TestCtl::Add(23, {"prop/spark", "1705", [](const std::string& typed) {
    auto grid = Scene::Find<PrefabGrid>();
    // Put doesn't check the id, so one without a row is turned away here.
    if (!grid || !ItemRows::GetItemInfoById(typed))
        return false;
    grid->Put(typed);
    return true;
}, "prototype"});
