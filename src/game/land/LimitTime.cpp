#include "game/land/LimitTime.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/data/Dict.h"
#include "engine/draw/Label.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/ui/MapSigns.h"

COMPONENT(LimitTime, Component);

void LimitTime::Show(Object* item, Stay stay) {
    if (auto before = Of(item))
        before->Destroy();
    auto time = Layouts::Create("LimitTime", item)->Get<LimitTime>();
    time->Start(time->Watch(std::move(stay)));
    MakeRoom(item);
}

Sought<Object> LimitTime::Of(const Object* item) { return item->Find("LimitTime"); }

void LimitTime::MakeRoom(const Object* item) {
    constexpr float kPlate = 0.34f;
    auto time = Of(item), badge = item->Find("ItemBadge");
    if (time && badge)
        badge->SetLocalPosition(time->LocalPosition() - Vec3(0, kPlate));
}

Task LimitTime::Watch(Stay stay) {
    constexpr int kTimeIsUp = 1458;
    constexpr float kBelow = -24;
    auto clock = Owner().Get<MapClock>();
    auto text = Owner().Find("view/text")->Get<Label>();
    auto hangs = [this](const char* name) {
        auto sign = Owner().Parent()->Find(name);
        return sign && sign->Active();
    };
    for (int64_t left = stay.left(); left > 0 || stay.busy(); left = stay.left()) {
        clock->left = int(left);
        // Something that is partly worked off has its bar here, and what costs nothing says so.
        clock->isAside = hangs("FellingProgress") || hangs("ItemBadge");
        Owner().Find("view")->SetLocalPosition({0, clock->isAside ? kBelow : 0});
        text->SetText(left > 0 ? TimeUtil::FormaTimeToKuang(int(left)) : Texts::Of(kTimeIsUp));
        co_await Seconds(1);
    }
    co_await NextFrame();  // its item may just be coming into being
    stay.over();
}
