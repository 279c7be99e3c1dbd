/*
 * Hangs a countdown on an item and runs it until the item may go. Show replaces an earlier
 * countdown, starts Watch on the new one and then lines up the signs at the item's foot. Watch
 * asks the callbacks of Stay once a second and calls over at the end.
 */
#include "game/land/LimitTime.h"

#include <algorithm>

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/data/Dict.h"
#include "engine/draw/Label.h"
#include "game/board/BaseItem.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/ui/MapSigns.h"

COMPONENT(LimitTime, Component);

void LimitTime::Show(Object* item, Stay stay) {
    if (auto before = Of(item))
        before->Destroy();
    auto time = Layouts::Create("LimitTime", item)->Get<LimitTime>();
    time->Start(time->Watch(std::move(stay)));
    Arrange(*item);
}

Sought<Object> LimitTime::Of(const Object* item) { return item->Find("LimitTime"); }

void LimitTime::Arrange(const Object& item) {
    constexpr float kFoot = -0.42f, kPlate = 0.34f;
    float foot = kFoot;
    // The order here is the order from top to bottom. A hidden sign takes no room: with only the
    // first and third active, they hang at -0.42 and -0.76.
    for (const char* name : {"FellingProgress", "LimitTime", "ItemBadge"})
        if (auto sign = item.Find(name); sign && sign->Active()) {
            if (auto clock = sign->Get<MapClock>())
                clock->Hang({0, foot});
            else
                sign->SetLocalPosition({0, foot});
            foot -= kPlate;
        }
}

Task LimitTime::Watch(Stay stay) {
    constexpr int kTimeIsUp = 1458;
    auto clock = Owner().Get<MapClock>();
    auto text = Owner().Find("view/text")->Get<Label>();
    const std::string family = Owner().GetUp<BaseItem>()->Info()->itemType;
    // The family's limit shortens only what is shown: with 500 seconds left and 120 for the
    // family, it tells 120. The loop itself ends by stay.left() and stay.busy().
    for (int64_t left = stay.left(); left > 0 || stay.busy(); left = stay.left()) {
        if (const int64_t all = allGoIn(family); all > 0)
            left = std::min(left, all);
        clock->left = int(left);
        text->SetText(left > 0 ? TimeUtil::FormaTimeToKuang(int(left)) : Texts::Of(kTimeIsUp));
        co_await Seconds(1);
    }
    co_await NextFrame();  // its item may just be coming into being
    stay.over();
}
