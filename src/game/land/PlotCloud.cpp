/*
 * Places a cloud on a cell, hangs its price where it covers least, and at the end replaces it with
 * a fading picture. StandOn has to come before Hang, which measures from the stored cell.
 */
#include "game/land/PlotCloud.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameMapInfoManager.h"

COMPONENT(PlotCloud, Component);

void PlotCloud::StandOn(Cell cell) {
    m_cell = cell;
    Owner().SetPosition(Grid::Centre(cell));
    // Cell (2, 3) gets order -5 and (1, 3) gets -4.
    Owner().Get<Canvas>()->SetOrder(-(cell.x + cell.y));
}

void PlotCloud::Hang(Object& price) const {
    static constexpr Vec2 kPlaces[]{{0, 34}, {46, 0}, {-46, 0}, {0, -16}, {0, 11}};
    const Vec2 size = price.Size();
    // The first of equal places wins, so the spot above the cloud is kept unless another one hides
    // less.
    price.SetLocalPosition(*std::ranges::min_element(kPlaces, {}, [&](Vec2 at) {
        return Hides({at.x - size.x / 2, at.y - size.y / 2, size.x, size.y});
    }));
}

// The largest part of a thing that it covers, in canvas units from the cloud's middle
float PlotCloud::Hides(Rect price) const {
    constexpr Vec2 kThing{40, 42};
    constexpr int kFar = 2;
    float most = 0;
    for (int x = -kFar; x <= kFar; ++x)
        for (int y = -kFar; y <= kFar; ++y) {
            const Cell cell = m_cell + Cell{x, y};
            if (!GlobalManager::mainMapCtl().m_openDic.Has(cell.Key()))
                continue;
            const Vec2 thing = (Grid::Stand(cell) - Grid::Centre(m_cell)).XY() * (1 / View::unit);
            // Overlap is half of both widths less the distance of the middles. A price 60 wide and
            // 30 off gives 50 - 30 = 20, half of a thing's 40.
            const float wide = (price.w + kThing.x) / 2 - std::abs(price.Centre().x - thing.x);
            const float high = (price.h + kThing.y) / 2 - std::abs(price.Centre().y - thing.y);
            most = std::max(most, std::clamp(wide / kThing.x, 0.f, 1.f) * std::clamp(high / kThing.y, 0.f, 1.f));
        }
    return most;
}

void PlotCloud::DriftAway() {
    // The copy hangs on the parent, so it outlives the cloud, which is destroyed below.
    Object* picture = Owner().CopyLook(Owner().Parent());
    MoveY(picture, picture->Position().y + 0.8f, 0.7f);
    FadeTo(picture, 0, 0.7f).OnEnd([picture = Ref<Object>(picture)] { picture->Destroy(); });
    Owner().Destroy();
    Sounds::Play("fog_open");
}
