/*
 * Finds equal things that lie apart on a board, lifts them into view, and brings them together
 * around one of them. MayGather decides for both Lift and Ask, so a thing that stands out is also
 * one that can be asked. Gather notes where and when the finger confirmed; Pressed compares each
 * later press with that, and TapsOn reports whether the press just told still belongs to the same
 * tapping.
 */
#include "game/board/Likes.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/Window.h"
#include "engine/input/Fingers.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemPanel.h"
#include "game/core/BuildModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/Moment.h"

// Whether some of its likes don't lie with it yet, edge to edge, ready to be merged
static bool AnyApart(const BaseItem& item) {
    // Spreads from the item over neighbouring likes and strikes each one it reaches from the list;
    // what is left lies apart. For A, B and C in a row, A reaches B and B reaches C, so nothing is
    // left. A like is pushed only when it is struck, so none is visited twice and the loop ends.
    ItemCreateFactory& board = item.Board();
    auto apart = board.GetObjsWithOutSelf(item.Info()->itemId, &item.Owner());
    for (ItemCreateFactory::Items heap{&item.Owner()}; !heap.empty() && !apart.empty();) {
        Object* next = heap.back();
        heap.pop_back();
        for (Object* near : board.GetItemAroundItem(Cell::Of(next->Get<BaseItem>()->Tile()->localPos)))
            if (std::erase(apart, near))
                heap.push_back(near);
    }
    return !apart.empty();
}

// What has no next step is of no more use beside its likes, and a site waits for a worker: it only comes along.
static bool MayGather(const BaseItem& item) {
    return !item.Info()->composeId.empty() && item.Board().Sites().MayGive(*item.Tile()) && AnyApart(item);
}

std::vector<Ref<BaseItem>> Likes::Lift(ItemCreateFactory& board) {
    constexpr int kAboveTheVeil = 2;
    std::vector<Ref<BaseItem>> lifted;
    for (Object* object : board.Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit && tile.IsOpen(); })) {
        auto item = object->Get<BaseItem>();
        if (!MayGather(*item))
            continue;
        // orderAtRest is set along with the current order; Lower has to put both back to 0.
        item->UpdateSortOrder(item->orderAtRest = kAboveTheVeil);
        lifted.emplace_back(item);
    }
    return lifted;
}

void Likes::Lower(const std::vector<Ref<BaseItem>>& lifted) {
    // Things may have gone since Lift, hence the check.
    for (BaseItem* item : lifted)
        if (item)
            item->UpdateSortOrder(item->orderAtRest = 0);
}

void Likes::Ask(BaseItem& item) {
    constexpr int kGatherAll = 8356;
    Object* panel = MayGather(item) ? ItemPanel::Toggle("MagnetUI", &item.Owner()) : nullptr;
    if (!panel)
        return;
    const std::string& id = item.Info()->itemId;
    const size_t others = item.Board().GetObjsWithOutSelf(id, &item.Owner()).size();
    panel->At<Image>("view/icon").SetPicture(ItemRows::IconOf(id));
    panel->At<Label>("view/text").SetText(Replace(Texts::Of(kGatherAll), "|param1|", ToText(int(others) + 1)));
}

static Vec2 s_asked;
constexpr double kNever = -1e9;
static double s_tapped = kNever;

void Likes::Pressed(const Touch& touch) {
    constexpr double kSoon = 0.5;
    constexpr float kNear = 60;  // canvas units
    const double after = touch.since - s_tapped;
    // Each press that goes on renews the time, but the place stays where it was asked. After
    // gathering at 10.0, presses at 10.3 and 10.7 still count; one at 11.3 comes 0.6 seconds later
    // and ends it until the next Gather.
    const bool goesOn = after > 0 && after < kSoon && (touch.start - s_asked).Length() / Window::Scale() < kNear;
    s_tapped = goesOn ? touch.since : kNever;
}

// An exact comparison works because Pressed stored this very value.
bool Likes::TapsOn(const Touch& touch) { return touch.since == s_tapped; }

// The cells are known before anything moves.
void Likes::Gather(BaseItem& item) {
    constexpr float kComeTogether = 2.5f;
    if (const Touch* touch = NewestTouch()) {
        s_asked = touch->start;
        s_tapped = Clock::Time();
    }
    LookOn(kComeTogether);
    ItemPanel::Close(&item.Owner());
    GameMapInfoManager& map = item.Board().Map();
    auto likes = item.Board().GetObjsWithOutSelf(item.Info()->itemId, &item.Owner());
    auto around = map.GetRoundsItems(Cell::Of(item.Tile()->localPos), int(likes.size()));
    // When there are fewer cells than likes, the remaining likes stay where they are.
    for (size_t i = 0; i < std::min(likes.size(), around.size()); ++i) {
        auto like = likes[i]->Get<BaseMoveCtl>();
        Rec<MapTileInfo> cell = map.GetMapTileInfoByLocal(around[i]->localPos);
        if (cell == like->Tile())
            continue;
        if (Object* occupant = item.Board().GetItemByLocal(cell->localPos))
            like->SwitchItem(*like, *occupant->Get<BaseMoveCtl>());
        else
            like->moveToEmpty(cell);
    }
    Sounds::Play("object_release");
}
